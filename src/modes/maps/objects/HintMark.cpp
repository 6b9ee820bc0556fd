#include "modes/maps/objects/HintMark.h"

#include "engine/ui/SpriteEffects.h"

namespace vistrel::maps {

void HintMark::Show(bool flag, Vec2 scale) {
    StopRoutines();
    pulse.Kill();
    SetNodeActive(flag);
    GetNode().SetScale(scale);
    if (flag)
        StartRoutine(ShowHintAnimated());
}

Routine HintMark::ShowHintAnimated() {
    constexpr int steps = 8;
    RadialSprite& ring = *GetNode().Get<RadialSprite>();
    ring.angle = 0;
    for (int step = 1; step <= steps; ++step) {
        co_await Seconds{0.03};
        ring.angle = 360.f * step / steps;
    }
    pulse = tween::Scale(GetNode(), GetNode().Scale() * 1.2f, 0.7f).SetLoops(Forever, LoopType::Yoyo);
}

} // namespace vistrel::maps

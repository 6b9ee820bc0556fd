#include "modes/level/views/RemindItem.h"

namespace vistrel {

void RemindItem::StartRemind(ItemBase* target) {
    constexpr float pulseSeconds = 0.8f;
    if (!target)
        return;
    targetItem = target;
    SetNodeActive(true);
    GetNode().SetWorldPosition(target->GetCenterWorldPosition());
    pulse.Kill();
    GetNode().SetScale(1.4f);
    pulse = tween::Scale(GetNode(), 1, pulseSeconds).SetLoops(Forever);
}

void RemindItem::StopRemind() {
    t.Kill();
    pulse.Kill();
    SetNodeActive(false);
}

void RemindItem::FadeOutRemind(float delay) {
    if (!t.IsActive())
        t = tween::Delay(this, delay, [this] { StopRemind(); });
}

} // namespace vistrel

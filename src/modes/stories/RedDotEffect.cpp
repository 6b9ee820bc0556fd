#include "modes/stories/RedDotEffect.h"

#include "engine/motion/Tween.h"

namespace vistrel::stories {

void RedDotEffect::OnEnable() {
    GetNode().SetScale(1);
    tween::Scale(GetNode(), 0.7f, 1).SetEase(Ease::Linear).SetLoops(Forever, LoopType::Yoyo);
}

void RedDotEffect::OnDisable() {
    tween::KillAll(GetNode());
}

} // namespace vistrel::stories

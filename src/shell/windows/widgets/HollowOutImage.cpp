#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel {

void HollowOutImage::SetTarget(Vec2 origin, Hole from, Hole to, float duration, Node* targetRect, Action onComplete) {
    change.Kill();
    center = origin;
    target = targetRect;
    if (duration <= 0) {
        SetHole(to);
        Invoke(onComplete);
        return;
    }
    SetHole(from);
    change = tween::Value(this, 0, 1, duration, [this, from, to](float t) {
        SetHole({Lerp(from.radius, to.radius, t), Lerp(from.cornerSize, to.cornerSize, t)});
    });
    if (onComplete)
        tween::Delay(this, duration, std::move(onComplete));
}

void HollowOutImage::SetHole(Hole hole) {
    radius = hole.radius;
    halfSize = hole.cornerSize + Vec2{radius, radius};
}

} // namespace vistrel

#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel {

void HollowOutImage::SetTarget(Vec2 origin, Hole from, Hole to, float duration, Node* targetRect, Action onComplete) {
    change.Kill();
    last = to;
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

void HollowOutImage::Follow(Node* node) {
    followed = node;
    fittedSize = GetNode().Size();
    followedSize = node ? PlaceOf(*node).Size() : Vec2{};
}

void HollowOutImage::LateUpdate() {
    if (!followed)
        return;
    const Rect place = PlaceOf(*followed);
    center = place.Center();
    const Vec2 before = std::exchange(followedSize, place.Size());
    const Vec2 size = GetNode().Size();
    if (std::exchange(fittedSize, size) == size || before.x <= 0 || before.y <= 0)
        return;
    change.Kill();
    if (last.cornerSize == Vec2{})
        last.radius *= place.Size().Length() / before.Length();
    last.cornerSize = last.cornerSize * place.Size() * Vec2{1 / before.x, 1 / before.y};
    SetHole(last);
}

void HollowOutImage::SetHole(Hole hole) {
    radius = hole.radius;
    halfSize = hole.cornerSize + Vec2{radius, radius};
}

} // namespace vistrel

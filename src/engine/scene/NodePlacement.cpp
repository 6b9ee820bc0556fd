#include "engine/draw/Screen.h"
#include "engine/scene/Node.h"

namespace vistrel {

void Node::Change(Vec2& value, Vec2 newValue) {
    if (std::exchange(value, newValue) != newValue)
        Unsettle();
}

void Node::Unsettle() {
    // Below an unsettled node everything is unsettled already.
    if (!std::exchange(unsettled, true))
        for (const auto& child : children)
            child->Unsettle();
}

void Node::Settle() const {
    size = (place.anchorMax - place.anchorMin) * (parent ? parent->Size() : Vec2{}) + place.sizeDelta;
    const Affine local{place.turn.xAxis * place.scale.x, place.turn.yAxis * place.scale.y, LocalPosition()};
    world = parent ? parent->World() * local : local;
    const bool parentMirrored = parent && parent->mirrored;
    mirrored = place.mirror ? *place.mirror && Screen::I().rightToLeft : parentMirrored;
    if (mirrored != parentMirrored)
        world = world * Affine::Reflection((0.5f - place.pivot.x) * size.x);
    unsettled = false;
}

void Node::SetMirror(std::optional<bool> mirror) {
    place.mirror = mirror;
    Unsettle();
}

void Node::SetAnchors(Vec2 min, Vec2 max) {
    Change(place.anchorMin, min);
    Change(place.anchorMax, max);
}

Vec2 Node::LocalPosition() const {
    if (!parent)
        return place.position;
    const Vec2 anchor = place.anchorMin + (place.anchorMax - place.anchorMin) * place.pivot;
    return (anchor - parent->place.pivot) * parent->Size() + place.position;
}

void Node::SetLocalPosition(Vec2 position) {
    SetPosition(position - (LocalPosition() - place.position));
}

void Node::SetWorldPosition(Vec2 position) {
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Node::SetSize(Vec2 newSize) {
    SetSizeDelta(newSize - (place.anchorMax - place.anchorMin) * (parent ? parent->Size() : Vec2{}));
}

Insets Node::GetInsets() const {
    const Vec2 min = place.position - place.sizeDelta * place.pivot;
    const Vec2 max = min + place.sizeDelta;
    return {min.x, -max.y, -max.x, min.y};
}

void Node::SetInsets(Insets insets) {
    SetSizeDelta({-insets.left - insets.right, -insets.top - insets.bottom});
    SetPosition(Vec2{insets.left, insets.bottom} + place.sizeDelta * place.pivot);
}

void Node::Stretch(Insets insets) {
    SetAnchors({0, 0}, {1, 1});
    SetInsets(insets);
}

void Node::SetEuler(Vec3 degrees) {
    place.euler = {WrapDegrees(degrees.x), WrapDegrees(degrees.y), WrapDegrees(degrees.z)};
    const float x = Radians(place.euler.x);
    const float y = Radians(place.euler.y);
    const float z = Radians(place.euler.z);
    // About z, then x, then y, seen from the front.
    const Affine aboutZ{{std::cos(z), std::sin(z)}, {-std::sin(z), std::cos(z)}, {}};
    const Affine tilt{{std::cos(y), 0}, {std::sin(y) * std::sin(x), std::cos(x)}, {}};
    place.turn = tilt * aboutZ;
    Unsettle();
}

float Node::WorldRotation() const {
    return WrapDegrees(Rotation() + (parent ? parent->WorldRotation() : 0));
}

void Node::SetWorldRotation(float degrees) {
    SetRotation(degrees - (parent ? parent->WorldRotation() : 0));
}

Rect Node::LocalRect() const {
    const Vec2 min = -place.pivot * Size();
    return {min, min + Size()};
}

} // namespace vistrel

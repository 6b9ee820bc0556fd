#include "engine/ui/ScrollView.h"

#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Graphic.h"

namespace vistrel {
namespace {

constexpr float rubberReach = 300;    // the furthest that content can be pulled beyond its limits
constexpr float springRate = 14;      // of the way back from there, per second
constexpr float edgeBrakeRate = 35;   // of the speed out there
constexpr float speedSmoothing = 20;  // how quickly the fling's speed follows the finger's
constexpr float restingSpeed = 2;     // units a second
constexpr float wheelStepSpeed = 650; // what one notch adds
constexpr float trackpadStep = 18;    // units, about as far as the fingers move for it
constexpr float Vec2::* bothAxes[] = {&Vec2::x, &Vec2::y};

float Stretched(float pulled) {
    return pulled * rubberReach / (std::abs(pulled) + 2 * rubberReach);
}

float Unstretched(float shown) {
    return shown * 2 * rubberReach / std::max(rubberReach - std::abs(shown), 1.f);
}

int FingersDown() {
    return static_cast<int>(std::ranges::count(Input::I().Touches(), false, &Touch::HasLifted));
}

} // namespace

Node& ScrollView::Content() const {
    return content ? *content : movesItself ? GetNode() : GetNode().ChildAt(0);
}

Node& ScrollView::Viewport() const {
    return viewport ? *viewport : movesItself ? *GetNode().Parent() : GetNode();
}

void ScrollView::Wake() {
    if (Graphic* graphic = GetNode().Get<Graphic>())
        graphic->takesTaps = true;
}

Rect ScrollView::Limits() const {
    const Node& moved = Content();
    const Affine toParent = moved.Parent()->World().Inverse();
    const Rect view = (toParent * Viewport().World()).Bounds(Viewport().LocalRect());
    const Rect extent = (toParent * moved.World()).Bounds(moved.LocalRect());
    Rect limits{moved.Position() + view.max - extent.max, moved.Position() + view.min - extent.min};
    for (const auto axis : bothAxes)
        if (limits.min.*axis > limits.max.*axis)
            limits.min.*axis = limits.max.*axis = Lerp(limits.max.*axis, limits.min.*axis, moved.Pivot().*axis);
    return limits;
}

Vec2 ScrollView::Clamped(Vec2 position) const {
    const Rect limits = Limits();
    for (const auto axis : bothAxes)
        if (Axes().*axis != 0)
            position.*axis = std::max(limits.min.*axis, std::min(position.*axis, limits.max.*axis));
    return position;
}

Vec2 ScrollView::PositionShowing(const Node& node) const {
    const Vec2 offCentre = Viewport().WorldBounds().Center() - node.WorldBounds().Center();
    const Vec2 wanted = Content().Position() + Content().Parent()->World().Inverse().Vector(offCentre);
    const Rect limits = Limits();
    return {std::clamp(wanted.x, limits.min.x, limits.max.x), std::clamp(wanted.y, limits.min.y, limits.max.y)};
}

Vec2 ScrollView::NormalizedPosition() const {
    const Rect limits = Limits();
    Vec2 normalized;
    for (const auto axis : bothAxes)
        if (limits.Size().*axis > 0)
            normalized.*axis = (limits.max - Content().Position()).*axis / limits.Size().*axis;
    return normalized;
}

void ScrollView::SetNormalizedPosition(Vec2 normalized) {
    const Rect limits = Limits();
    const Vec2 position = Content().Position();
    Content().SetPosition(position + (limits.max - limits.Size() * normalized - position) * Axes());
    StopMovement();
}

void ScrollView::OnDisable() {
    dragging = false;
    StopMovement();
}

void ScrollView::OnPress(const PointerEvent&) {
    StopMovement();
}

void ScrollView::OnDragBegin(const PointerEvent&) {
    const Vec2 outside = Content().Position() - Clamped(Content().Position());
    pulled = {Unstretched(outside.x), Unstretched(outside.y)};
    dragging = true;
    StopMovement();
    onDragBegin.Emit();
}

void ScrollView::OnDrag(const PointerEvent& event) {
    if (!dragging || FingersDown() > 1)
        return;
    Node& moved = Content();
    const Vec2 step = moved.Parent()->World().Inverse().Vector(event.worldDelta) * Axes();
    const Vec2 wanted = Clamped(moved.Position()) + pulled + step;
    const Vec2 inside = Clamped(wanted);
    pulled = elastic ? wanted - inside : Vec2{};
    const Vec2 position = inside + Vec2{Stretched(pulled.x), Stretched(pulled.y)};
    dragged += position - moved.Position();
    moved.SetPosition(position);
}

void ScrollView::OnDragEnd(const PointerEvent&) {
    if (std::exchange(dragging, false))
        onDragEnd.Emit();
}

void ScrollView::OnWheel(const PointerEvent&, float steps) {
    if (!wheel)
        return;
    const Vec2 step = (vertical ? Vec2{0, -1} : Vec2{1, 0}) * steps;
    // A fine wheel sends its notches in eighths. A trackpad sends any parts, and so many that the list would run away.
    constexpr float partsOfNotch = 8;
    if (steps * partsOfNotch == std::round(steps * partsOfNotch))
        velocity += step * wheelStepSpeed;
    else
        Content().SetPosition(Clamped(Content().Position() + step * trackpadStep));
}

void ScrollView::LateUpdate() {
    const float seconds = Time::UnscaledDelta();
    if (seconds <= 0)
        return;
    if (dragging && inertia)
        velocity = Lerp(velocity, dragged / seconds, Clamp01(seconds * speedSmoothing));
    else if (!dragging)
        Glide(seconds);
    dragged = {};
    if (const Vec2 position = Content().Position(); std::exchange(lastPosition, position) != position)
        onMoved.Emit();
}

void ScrollView::Glide(float seconds) {
    velocity = velocity * Axes() * std::pow(deceleration, seconds);
    Vec2 position = Content().Position() + velocity * seconds;
    const Vec2 inside = Clamped(position);
    for (const auto axis : bothAxes) {
        // The limits are worked out through world space, so a hair's breadth is no overrun.
        if (const float outside = (position - inside).*axis; std::abs(outside) > 0.05f) {
            const float left = elastic ? outside * std::exp(-springRate * seconds) : 0;
            position.*axis = inside.*axis + (std::abs(left) > 0.5f ? left : 0);
            velocity.*axis *= elastic ? std::exp(-edgeBrakeRate * seconds) : 0;
        }
        if (std::abs(velocity.*axis) < restingSpeed)
            velocity.*axis = 0;
    }
    Content().SetPosition(position);
}

} // namespace vistrel

#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Pointer.h"

namespace vistrel {

// Lets a finger or the wheel move some content inside a viewport, with inertia and a rubber edge. By default its node
// is the viewport (give it a RectClip, and a graphic to take taps) and the first child is the content; with
// `movesItself` its node is the content and the parent the viewport. Code may move, size and scale the content at any
// time. Content smaller than the viewport rests where its pivot says. Two fingers do not drag.
class ScrollView : public Component, public PressHandler, public DragHandler, public WheelHandler {
public:
    bool horizontal = false;
    bool vertical = true;
    bool inertia = true;
    bool elastic = true;
    bool wheel = true;
    bool movesItself = false;
    float deceleration = 0.135f; // the share of the speed that is left after a second
    Vec2 velocity;               // units a second

    Signal<> onMoved; // by whatever cause, at most once a frame
    Signal<> onDragBegin;
    Signal<> onDragEnd;

    Node& Content() const;
    Node& Viewport() const;
    void SetViewport(Node& node) { viewport = node; }

    // Where the content's anchored position may lie.
    virtual Rect Limits() const;
    // The nearest anchored position within the limits.
    Vec2 Clamped(Vec2 position) const;
    // Where the content lies when that node is in the middle of the viewport, or as near as the limits allow, also
    // while scrolling is switched off.
    Vec2 PositionShowing(const Node& node) const;
    // (0, 0) shows the content's bottom left corner, (1, 1) its top right one.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 normalized);

    void StopMovement() { velocity = {}; }
    bool IsDragging() const { return dragging; }

    void Wake() override;
    void LateUpdate() override;
    void OnDisable() override;
    void OnPress(const PointerEvent& event) override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event, float steps) override;

    template <class F> friend void Describe(F& f, ScrollView& r) {
        f("horizontal", r.horizontal);
        f("vertical", r.vertical);
        f("inertia", r.inertia);
        f("elastic", r.elastic);
        f("wheel", r.wheel);
        f("movesItself", r.movesItself);
        f("deceleration", r.deceleration);
    }

private:
    Vec2 Axes() const { return {horizontal ? 1.f : 0.f, vertical ? 1.f : 0.f}; }
    void Glide(float seconds);

    Ref<Node> content;
    Ref<Node> viewport;
    bool dragging = false;
    Vec2 pulled;  // how far the finger has gone beyond the limits
    Vec2 dragged; // in this frame
    Vec2 lastPosition;
};

} // namespace vistrel

#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

struct PointerEvent {
    int finger = 0;   // the mouse is finger 0
    Vec2 screenPixel; // from the bottom left
    Vec2 world;       // by the camera that shows the pressed node
    Vec2 worldDelta;  // since the last event
    Vec2 pressWorld;
    Ref<Node> pressed; // the graphic that was hit when the finger came down
};

// Each kind of event goes from the graphic that was hit to the nearest running component, on it or above it, that
// handles this kind. Release and drag stay with whoever got their start. On release: OnRelease, OnClick, OnDragEnd.

struct PressHandler {
    virtual void OnPress(const PointerEvent&) {}
    virtual void OnRelease(const PointerEvent&) {}
};

// A drag makes no click, and neither does a finger that was joined by a second one.
struct ClickHandler {
    virtual void OnClick(const PointerEvent& event) = 0;
    // Whether a finger that strays, and lifts over it again, still clicks where nothing takes the drag.
    virtual bool ForgivesStraying() const { return false; }
    // Whether the second click of a double click counts, too.
    virtual bool TakesQuickClicks() const { return false; }
};

struct DragHandler {
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent& event) = 0;
    virtual void OnDragEnd(const PointerEvent&) {}
};

// A finger that is down moves onto the node.
struct EnterHandler {
    virtual void OnEnter(const PointerEvent& event) = 0;
};

// The mouse wheel; positive steps go up, or closer.
struct WheelHandler {
    virtual void OnWheel(const PointerEvent& event, float steps) = 0;
};

} // namespace vistrel

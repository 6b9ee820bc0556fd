#pragma once

#include "engine/base/Single.h"
#include "engine/input/Pointer.h"

namespace vistrel {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 screenPixel;
    Vec2 pixelDelta; // in this frame
};

enum class Key {
    Back,
    Enter,
    Backspace,
    Delete,
    Left,
    Right,
    Home,
    End,
    Paste,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F11,
    F12
};

// Fingers, mouse and keys. The window and scripted plays feed it alike; what they feed takes effect in the next frame.
class Input : public Single<Input> {
public:
    // This frame's fingers, with those that have just lifted.
    const std::vector<Touch>& Touches() const;
    // Where the first finger or the mouse is, or was last.
    Vec2 PointerPixel() const;
    // Whether the first finger came down in this frame, whatever it hit.
    bool WasPointerPressed() const;
    bool WasKeyPressed(Key key) const;
    const std::string& TypedText() const;

    // Every node whose graphic takes a tap at that point, front first.
    std::vector<Node*> RayCast(Vec2 screenPixel) const;

    void FeedPress(int finger, Vec2 screenPixel);
    // Also for the mouse while no button is down.
    void FeedMove(int finger, Vec2 screenPixel);
    void FeedRelease(int finger, Vec2 screenPixel);
    void FeedWheel(Vec2 screenPixel, float steps);
    void FeedKey(Key key);
    void FeedText(std::string text);

    // For the engine: hands out what was fed.
    void Dispatch();
};

} // namespace vistrel

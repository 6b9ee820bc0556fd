#pragma once

#include "engine/base/Single.h"
#include "engine/input/Pointer.h"

namespace vistrel {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int finger = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 screenPixel;
    Vec2 pixelDelta;            // in this frame
    bool isSecondClick = false; // of a double click

    bool HasLifted() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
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
    Copy,
    Cut,
    SelectAll,
    Shift, // comes with a key that is pressed while Shift is held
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
    // How far a finger may stray before that is a drag, in pixels. Hands tremble, and no less in a small window.
    static float DragThreshold();
    // Many people double-click everything, and mean one click. So a press that soon after another, at the same place,
    // makes no click, unless its handler takes quick clicks. It still is a press, which is what counts taps.
    static constexpr double doubleClickSeconds = 0.3;

    Input();
    ~Input();

    // When off, fingers that come down beside the first are ignored.
    bool multiTouch = true;

    // This frame's fingers, with those that have just lifted. Even the briefest touch begins in one frame and ends in
    // another.
    const std::vector<Touch>& Touches() const { return touches; }
    // On release: the player has not let go, but the game has lost the focus, for example.
    bool WasTakenAway(int finger) const;
    // Where the first finger or the mouse is, or was last.
    Vec2 PointerPixel() const { return pointerPixel; }
    // Whether the first finger came down in this frame, whatever it hit, but for the second click of a double click.
    bool WasPointerPressed() const { return pointerPressed; }
    bool WasKeyPressed(Key key) const;
    const std::string& TypedText() const { return typedText; }
    // What the input method is still putting together.
    const std::string& Composition() const { return composition; }
    // How far the wheel was turned in this frame, whatever it was over.
    float WheelSteps() const { return wheelSteps; }
    // Whether a press there would now be the second of a double click.
    bool IsSecondClick(Vec2 screenPixel) const;
    // Whether such a press is down, or has lifted in this frame.
    bool IsInSecondClick() const;
    // For how long no finger, mouse or key has done anything.
    double IdleSeconds() const;

    // Every node whose graphic takes a tap at that point, front first.
    std::vector<Node*> RayCast(Vec2 screenPixel) const;

    void FeedPress(int finger, Vec2 screenPixel);
    // Also for the mouse while no button is down.
    void FeedMove(int finger, Vec2 screenPixel);
    void FeedRelease(int finger, Vec2 screenPixel);
    // All fingers are let go, and none makes a click.
    void FeedCancel();
    void FeedWheel(Vec2 screenPixel, float steps);
    void FeedKey(Key key);
    void FeedText(std::string text);
    void FeedComposition(std::string text);

    // For the engine: hands out what was fed.
    void Dispatch();

private:
    class Gesture;

    void AgeTouches();
    void Press(int finger, Vec2 screenPixel);
    void Move(int finger, Vec2 screenPixel);
    void Lift(int finger, TouchPhase phase);
    void Wheel(Vec2 screenPixel, float steps);
    Gesture* FindGesture(int finger) const;
    Touch& TouchOf(int finger);

    std::vector<Action> fed;
    std::vector<std::unique_ptr<Gesture>> gestures; // of the fingers that are down, oldest first
    std::vector<Touch> touches;
    std::vector<Key> keys;
    std::string typedText;
    std::string composition;
    Vec2 pointerPixel;
    Vec2 lastClickPixel; // but for second clicks
    double lastClick = -doubleClickSeconds;
    float wheelSteps = 0;
    double lastInput = 0; // by the unscaled time
    bool pointerPressed = false;
};
extern template class Single<Input>;

} // namespace vistrel

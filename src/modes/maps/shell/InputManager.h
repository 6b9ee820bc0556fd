#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Input.h"

namespace vistrel::maps {

// Turns the fingers into presses, moves, releases, swipes and pinches. A turn of the mouse wheel is a whole pinch. It
// has no frame step of its own: the mode in play calls Update.
class InputManager : public Single<InputManager> {
public:
    enum class EventType { None, ScreenDown, ScreenMove, ScreenUp, ScreenSwipe, Zoom, ZoomEnd, ZoomBegin };

    // In screen pixels. What an event does not set is left from earlier ones.
    struct EventArg {
        EventType eventType = EventType::None;
        Vec2 pos;        // of a pinch: its middle
        Vec2 offset;     // of a move: since the last frame
        float scale = 0; // of a pinch: by how much the fingers have closed
        int fingerid1 = 0;
        int fingerid2 = 0;
    };

    static constexpr int noFinger = -1;

    // One handler for each owner: a second one is ignored.
    void RegisterInputEvent(Owner owner, std::function<void(const EventArg&)> handler);
    void Update();

    // Spares: nothing in the game calls these.
    void UnRegisterInputEvent(const Owner& owner);

private:
    void ReadFinger(const Touch& touch);
    void ReadPinch(const Touch& first, const Touch& second);
    void ReadWheel(float steps);
    void Send(EventType type);

    Signal<EventArg> OnInputEvent;
    std::vector<Owner> owners;
    EventArg m_EventArg;
    Vec2 m_TouchBeginPos;
    double m_TouchBeginTime = 0;
    float m_pinchDelta = 0; // the fingers' last distance; 0 outside a pinch
};

} // namespace vistrel::maps

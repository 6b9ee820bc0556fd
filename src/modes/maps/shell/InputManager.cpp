#include "modes/maps/shell/InputManager.h"

#include "engine/base/Time.h"
#include "engine/draw/Screen.h"

namespace vistrel::maps {
namespace {

constexpr double swipeSeconds = 0.18;
constexpr float swipePixels = 10;
constexpr float pinchPerWheelStep = 60; // in design units

} // namespace

void InputManager::RegisterInputEvent(Owner owner, std::function<void(const EventArg&)> handler) {
    if (!handler || std::ranges::count(owners, owner) > 0)
        return;
    owners.push_back(owner);
    OnInputEvent.Add(std::move(owner), std::move(handler));
}

void InputManager::Update() {
    std::erase_if(owners, [](const Owner& owner) { return !owner.IsAlive(); });
    if (owners.empty())
        return;
    const std::vector<Touch>& touches = Input::I().Touches();
    if (touches.size() == 1)
        ReadFinger(touches[0]);
    else if (touches.size() == 2)
        ReadPinch(touches[0], touches[1]);
    else if (touches.empty())
        ReadWheel(Input::I().WheelSteps());
}

void InputManager::ReadFinger(const Touch& touch) {
    if (touch.phase == TouchPhase::Stationary)
        return;
    m_EventArg.pos = touch.screenPixel;
    m_EventArg.fingerid1 = touch.finger;
    m_EventArg.fingerid2 = noFinger;
    if (touch.phase == TouchPhase::Began) {
        m_TouchBeginPos = touch.screenPixel;
        m_TouchBeginTime = Time::Now();
        return Send(EventType::ScreenDown);
    }
    if (touch.phase == TouchPhase::Moved) {
        m_EventArg.offset = touch.pixelDelta;
        return Send(EventType::ScreenMove);
    }
    m_EventArg.offset = {};
    if (Time::Now() - m_TouchBeginTime < swipeSeconds && (touch.screenPixel - m_TouchBeginPos).Length() > swipePixels)
        Send(EventType::ScreenSwipe);
    Send(EventType::ScreenUp);
}

void InputManager::ReadPinch(const Touch& first, const Touch& second) {
    const auto either = [&](TouchPhase phase) { return first.phase == phase || second.phase == phase; };
    const float distance = (first.screenPixel - second.screenPixel).Length();
    const auto sendAtMiddle = [&](EventType type) {
        m_EventArg.pos = (first.screenPixel + second.screenPixel) / 2;
        if (first.phase == TouchPhase::Ended)
            m_EventArg.fingerid1 = first.finger;
        if (second.phase == TouchPhase::Ended)
            m_EventArg.fingerid2 = second.finger;
        Send(type);
    };

    if (either(TouchPhase::Began)) {
        m_pinchDelta = distance;
        sendAtMiddle(EventType::ZoomBegin);
    }
    if (either(TouchPhase::Moved))
        if (const float before = std::exchange(m_pinchDelta, distance); before != 0) {
            m_EventArg.scale = before - distance;
            sendAtMiddle(EventType::Zoom);
        }
    if (either(TouchPhase::Ended)) {
        m_pinchDelta = 0;
        if (first.phase == TouchPhase::Ended)
            m_EventArg.fingerid1 = noFinger;
        if (second.phase == TouchPhase::Ended)
            m_EventArg.fingerid2 = noFinger;
        Send(EventType::ZoomEnd);
    }
}

void InputManager::ReadWheel(float steps) {
    m_pinchDelta = 0;
    if (steps == 0)
        return;
    m_EventArg = {.pos = Input::I().PointerPixel(),
                  .scale = -steps * pinchPerWheelStep * Screen::I().PixelsPerUnit(),
                  .fingerid2 = noFinger};
    for (const EventType type : {EventType::ZoomBegin, EventType::Zoom, EventType::ZoomEnd})
        Send(type);
}

void InputManager::Send(EventType type) {
    m_EventArg.eventType = type;
    OnInputEvent.Emit(m_EventArg);
}

// Spares: nothing in the game calls these.
void InputManager::UnRegisterInputEvent(const Owner& owner) {
    std::erase(owners, owner);
    OnInputEvent.Remove(owner);
}

} // namespace vistrel::maps

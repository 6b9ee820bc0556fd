#pragma once

#include "core/base/KeyValueUtils.h"
#include "core/base/MMEventManager.h"
#include "core/time/TimeUtility.h"
#include "support/GameTest.h"

namespace vistrel {

constexpr int oneHour = DateTime::secondsPerHour;
constexpr int oneDay = DateTime::secondsPerDay;

// A game whose time has been started. It is 10:00 on 2026-03-17.
class PlayerTest : public GameTest {
public:
    PlayerTest() { TimeUtility::Init(false); }

    // Real time goes by.
    void Pass(double seconds) {
        clock->Skip(seconds);
        TimeUtility::UpdateTime();
    }
};

// Keeps every event of one type.
template <class Event> struct HeardEvents : Object, MMEventListener<Event> {
    HeardEvents() { MMEventManager::AddListener<Event>(this); }
    void OnMMEvent(const Event& event) override { events.push_back(event); }

    std::vector<Event> events;
};

} // namespace vistrel

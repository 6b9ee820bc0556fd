#pragma once

#include "core/base/MMEventManager.h"
#include "core/base/OnlineParams.h"

#include <optional>

namespace vistrel {

struct TurnTableEvent {
    static void Trigger(std::string eventName, int data) {
        MMEventManager::TriggerEvent(TurnTableEvent{std::move(eventName), data});
    }

    std::string eventName;
    int data = 0; // the stars that the player has now
};

// The turntable event: for some days new stars are also collected for spins of a prize wheel.
struct TurnTableHelper {
    static constexpr const char* StarChangeEventName = "Star_Change_Event_Name";

    static bool TurnTableEventVaild();
    // Starts the event that is on offer when the player qualifies and has not had it yet. True when it did. Stars that
    // are left from the last one stay.
    static bool TryStartEvent(const TurnTableInfo& offer);
    static std::optional<TurnTableInfo> GetConfig();
    // In days, a begun one counting whole; 0 without an event.
    static int GetRemainTime();

    static int GetStarCount();
    // What a level gives or takes back; without an event it counts for nothing here.
    static void AddStars(int gained);
    // Stars that are taken back may leave a debt, which is not shown.
    static void ChangeStarCount(int starCount, bool force = false);
    static int GetTurnCount();
    static void AddTurnCount(int count = 1);
};

} // namespace vistrel

#pragma once

#include "shell/windows/WindowData.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

struct LocalNotificationData {
    std::string eventID;
    bool valid = false;
    int64_t endTime = 0;  // in trusted seconds
    bool changed = false; // the host has not heard of it yet
    std::vector<int> subData;
};

struct OpenNotifyWindowContextData : BaseWindowContextData {
    int type = 0; // the occasion: 1 offline income, 2 a free picture, 3 a new floor
};

// The reminders that the host shows while the game is closed, and the prompt that asks to allow them. The table lives
// in the preference store alone, so nobody needs to hold it.
struct NotifyHelper {
    using Table = std::map<std::string, LocalNotificationData>;

    static Table GetNotifyData();
    static void SetNotifyData(std::string_view eventId, bool valid, int64_t endSeconds = 0,
                              std::vector<int> subData = {});
    // Has all of them sent again, as after a change of language.
    static void SetAllNotifyChanged();
    // Sets tomorrow's reminder and hands the host all that has changed.
    static void SendNotifyData();
    // Whether the online switches allow that event.
    static bool IsNotifyVaild(std::string_view eventID);

    // Whether the player allows notifications.
    static bool IsNotifyOpen();
    // The prompt comes three times at most, and once a day.
    static bool CanShowNotifyOpenWindow();
    static void AddNotifyOpenCheckTime();
    static void ShowOpenNotifyWindow(int type);
};

} // namespace vistrel

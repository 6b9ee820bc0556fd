#pragma once

#include <string_view>

namespace vistrel {

// What may be done once a calendar day, what runs out on one, and the seven-day cycle of the check-in.
struct CheckInUtils {
    // Nothing has been claimed under this key today.
    static bool HasDailyBonus(std::string_view key);
    static void SaveGetDailyBonusDay(std::string_view key);

    // It runs out that many days from today.
    static void SetOverDue(std::string_view key, int day);
    // Also true for what was never set.
    static bool IsOverDue(std::string_view key);

    static bool CanCheckIn();
    // Counts the day; the window grants its reward.
    static void CheckIn();
    // The last claimed day of the cycle, 1 to 7; 0 before the first. Missed days cost nothing.
    static int GetCheckDayCount();
};

} // namespace vistrel

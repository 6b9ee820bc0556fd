#pragma once

#include "core/base/DateTime.h"

namespace vistrel {

// Who may enter the festival chapters, and when their levels become free.
struct FestivalHelper {
    static constexpr const char* UpdateTimeKey = "App_UpdateTime_Christmas";
    static constexpr const char* WatchedADKey = "ChristmasWatchedADKey";
    static constexpr const char* ChristmasFreeKey = "ChristmasAlreadyFreeKey";
    static constexpr const char* HalloweenFreeKey = "HalloweenAllReadyFreeKey";

    // The look of the menu: 0 is the everyday one, 1 Christmas.
    static int CurrentFestivalType() { return 0; }

    static bool CanEnterChristmas();
    static bool CanEnterFestivalChapter() { return CanEnterChristmas(); }

    // The seconds until the Christmas chapter is free, 0 once it is. Those who watched a video for it get all its
    // levels at that moment.
    static int64_t CheckChristmasUnlock();
    static bool IsUpdatedBeforeChristmas();

    // Only the first call counts.
    static void SetFirstEnterChristmasWindowTime();
    static int64_t GetFirstEnterChristmasWindowTime();
    // How long after the first visit that level opens.
    static int GetChristmasHourByLevelID(int levelID);
    static int64_t SecondsUntilChristmasLevel(int levelID);
    // The free levels whose hour has come.
    static void OpenDueChristmasLevels();

    // Spares: nothing in the game calls these.

    // From UTC to local time.
    static DateTime MilisecondsToDateTime(int64_t miliseconds);
};

} // namespace vistrel

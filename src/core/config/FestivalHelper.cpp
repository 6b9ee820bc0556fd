#include "core/config/FestivalHelper.h"

#include "core/base/KeyValueUtils.h"
#include "core/config/LevelStore.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"

namespace vistrel {
namespace {

constexpr const char* firstVisitKey = "FirstEnterChristmasDateTime";

DateTime ChristmasFreeTime() {
    return DateTime(2021, 12, 5);
}

void OpenAllChristmasLevels() {
    LevelStore& store = LevelStore::I();
    for (const NormalLevelConfig& level : store.christmasLevelConfig)
        store.UnlockLevel_Festival(level.assetName, false);
    store.WriteFestivalInfo();
}

} // namespace

bool FestivalHelper::CanEnterChristmas() {
    constexpr int levelsBefore = 4;
    return LevelStore::I().GetMaxLevel_Decode(false) >= levelsBefore;
}

int64_t FestivalHelper::CheckChristmasUnlock() {
    if (KeyValueUtils::GetInt(ChristmasFreeKey) == 1)
        return 0;
    const int64_t seconds = TimeUtility::ToTimestamp(ChristmasFreeTime()) - TimeUtility::TickCount();
    if (seconds > 0)
        return seconds;
    if (KeyValueUtils::HasKey(WatchedADKey))
        OpenAllChristmasLevels();
    KeyValueUtils::SetInt(ChristmasFreeKey, 1);
    return 0;
}

bool FestivalHelper::IsUpdatedBeforeChristmas() {
    return PersistentDate::LoadDatetime(UpdateTimeKey) < ChristmasFreeTime();
}

void FestivalHelper::SetFirstEnterChristmasWindowTime() {
    if (!KeyValueUtils::HasKey(firstVisitKey))
        PersistentDate::SaveDatetime(firstVisitKey);
}

int64_t FestivalHelper::GetFirstEnterChristmasWindowTime() {
    SetFirstEnterChristmasWindowTime();
    return PersistentDate::LoadPastTimestamp(firstVisitKey);
}

int FestivalHelper::GetChristmasHourByLevelID(int levelID) {
    constexpr int lastAtOnce = 3;
    constexpr int lastTimed = 6;
    constexpr int hoursApart = 6;
    return levelID > lastAtOnce && levelID <= lastTimed ? (levelID - lastAtOnce) * hoursApart : 0;
}

int64_t FestivalHelper::SecondsUntilChristmasLevel(int levelID) {
    const int64_t waited = TimeUtility::TickCount() - GetFirstEnterChristmasWindowTime();
    return std::max<int64_t>(GetChristmasHourByLevelID(levelID) * DateTime::secondsPerHour - waited, 0);
}

void FestivalHelper::OpenDueChristmasLevels() {
    if (KeyValueUtils::GetInt(ChristmasFreeKey) != 1 || IsUpdatedBeforeChristmas())
        return;
    LevelStore& store = LevelStore::I();
    for (const NormalLevelConfig& level : store.christmasLevelConfig)
        if (level.free && SecondsUntilChristmasLevel(level.levelID) == 0)
            store.UnlockLevel_Festival(level.assetName, true);
}

// Spares: nothing in the game calls these.
DateTime FestivalHelper::MilisecondsToDateTime(int64_t miliseconds) {
    return TimeUtility::ToLocalTime(miliseconds);
}

} // namespace vistrel

#include "shell/player/CheckInUtils.h"

#include "core/base/KeyValueUtils.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"

namespace vistrel {
namespace {

constexpr const char* checkInTimeKey = "CheckInTime";
constexpr const char* checkInDaysKey = "CheckInDays";
constexpr int daysPerCycle = 7;

} // namespace

bool CheckInUtils::HasDailyBonus(std::string_view key) {
    const DateTime claimed = PersistentDate::LoadDatetime(key);
    // It must not block the reward until then.
    if (TimeUtility::IsBeyondAllZones(claimed))
        SaveGetDailyBonusDay(key);
    return TimeUtility::Now().CalendarDaysSince(claimed) > 0;
}

void CheckInUtils::SaveGetDailyBonusDay(std::string_view key) {
    PersistentDate::SaveDatetime(key);
}

void CheckInUtils::SetOverDue(std::string_view key, int day) {
    PersistentDate::SaveDatetime(key, TimeUtility::Now().AddDays(day));
}

bool CheckInUtils::IsOverDue(std::string_view key) {
    return TimeUtility::Now().CalendarDaysSince(PersistentDate::LoadDatetime(key)) >= 0;
}

bool CheckInUtils::CanCheckIn() {
    return HasDailyBonus(checkInTimeKey);
}

void CheckInUtils::CheckIn() {
    KeyValueUtils::SetInt(checkInDaysKey, GetCheckDayCount() % daysPerCycle + 1);
    SaveGetDailyBonusDay(checkInTimeKey);
    PlayerDataHelper::AddRecord(PlayerRecord::CheckIn);
    TaskHelper::UpdateTaskProcess(TaskTarget::CheckIn);
}

int CheckInUtils::GetCheckDayCount() {
    const int day = KeyValueUtils::GetInt(checkInDaysKey);
    return day > daysPerCycle ? 1 : day; // as older saves count the first day of the next cycle
}

} // namespace vistrel

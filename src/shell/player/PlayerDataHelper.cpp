#include "shell/player/PlayerDataHelper.h"

#include "core/base/Counts.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/RuleTables.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "host/VexelAgent.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/TaskHelper.h"
#include "shell/player/TurnTableHelper.h"

namespace vistrel {
namespace {

constexpr const char* purchaseCountKey = "PurchaseTotalCountFlag";
constexpr const char* purchaseValueKey = "PurchaseTotalValueFlag";
constexpr const char* onlineDayKey = "LastOnlineDay";

constexpr std::pair<PlayerRecord, int> taskTargets[] = {
    {PlayerRecord::VideoTotal, TaskTarget::Videos},
    {PlayerRecord::GlassUsed, TaskTarget::GlassUsed},
    {PlayerRecord::CheckIn, TaskTarget::CheckInTotal},
    {PlayerRecord::MuseumLvUp, TaskTarget::MuseumLevelUps},
};

std::string RecordKey(PlayerRecord record) {
    return Concat("recordsk", record);
}

// A count that begins anew each calendar day.
class DailyCount {
public:
    explicit DailyCount(std::string key) : key(std::move(key)), dayKey(this->key + "_Day") {}

    int Get() const { return CheckInUtils::HasDailyBonus(dayKey) ? 0 : KeyValueUtils::GetInt(key); }

    void AddOne() const {
        if (CheckInUtils::HasDailyBonus(dayKey)) {
            CheckInUtils::SaveGetDailyBonusDay(dayKey);
            KeyValueUtils::DeleteKey(key);
        }
        AddToCount(key, 1);
    }

private:
    std::string key;
    std::string dayKey;
};

DailyCount VideosToday() {
    return DailyCount(RecordKey(PlayerRecord::VideoToday));
}

// The built-in price; 0 for an unknown product.
float PriceOf(std::string_view id) {
    const LocalPriceConfig* row = FindRow(RuleTables::I().localPriceConfig, &LocalPriceConfig::id, id);
    return row ? row->Amount() : 0;
}

} // namespace

int PlayerDataHelper::GetRecord(PlayerRecord record) {
    return KeyValueUtils::GetInt(RecordKey(record));
}

int PlayerDataHelper::AddRecord(PlayerRecord record, int count) {
    const int total = AddToCount(RecordKey(record), count);
    for (const auto& [counted, target] : taskTargets)
        if (counted == record)
            TaskHelper::UpdateTaskProcess(target, Concat(count));
    return total;
}

void PlayerDataHelper::AddVideoCount() {
    VideosToday().AddOne();
    AddRecord(PlayerRecord::VideoTotal);
}

int PlayerDataHelper::GetVideoTodayCount() {
    return VideosToday().Get();
}

void PlayerDataHelper::AddCompleteNum(PlayerRecord mode) {
    AddRecord(mode);
    AddRecord(PlayerRecord::CompleteTotal);
}

void PlayerDataHelper::AddStars(int gained) {
    if (gained == 0)
        return;
    TurnTableHelper::AddStars(gained);
    TaskHelper::UpdateTaskProcess(TaskTarget::TotalStars);
}

void PlayerDataHelper::AddPurchaseCount(std::string_view id) {
    AddToCount(purchaseCountKey, 1);
    DailyCount("PurchaseTodayCountFlag").AddOne();
    KeyValueUtils::SetFloat(purchaseValueKey, GetPurchaseTotalValue() + PriceOf(id));
}

int PlayerDataHelper::GetPurchaseTotalCount() {
    return KeyValueUtils::GetInt(purchaseCountKey);
}

float PlayerDataHelper::GetPurchaseTotalValue() {
    return KeyValueUtils::GetFloat(purchaseValueKey);
}

void PlayerDataHelper::SetFirstInGameDay() {
    PersistentDate::SaveDatetime(NEW_START_GAME_TIME);
}

int PlayerDataHelper::DaysSinceFirstGameDay() {
    const int64_t first = PersistentDate::LoadPastTimestamp(NEW_START_GAME_TIME);
    return first == 0 ? 0 : TimeUtility::Now().CalendarDaysSince(TimeUtility::ToLocalTime(first * 1000));
}

void PlayerDataHelper::OnlineDayCheckin() {
    if (!CheckInUtils::HasDailyBonus(onlineDayKey))
        return;
    CheckInUtils::SaveGetDailyBonusDay(onlineDayKey);
    AddRecord(PlayerRecord::OnlineDay);
    VexelAgent::SendMessage(SystemDefine::RetentionDay, DaysSinceFirstGameDay());
}

} // namespace vistrel

#include "shell/player/NotifyHelper.h"

#include "core/base/Counts.h"
#include "core/base/OnlineParams.h"
#include "core/base/Search.h"
#include "core/base/StoredRecord.h"
#include "core/base/SystemDefine.h"
#include "core/config/ReadTable.h"
#include "core/time/TimeUtility.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"
#include "shell/player/CheckInUtils.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

template <class F> void Describe(F& f, LocalNotificationData& r) {
    f("eventID", r.eventID);
    f("valid", r.valid);
    f("endTime", r.endTime);
    f("changed", r.changed);
    f("subData", r.subData);
}

namespace {

constexpr const char* tableKey = "NotifyDataSaveKey";
// Saved games have these two with the space.
constexpr const char* promptCountKey = " NotifyOpenCheck";
constexpr const char* promptDayKey = " NotifyOpenCheckDay";
constexpr int mostPrompts = 3;

struct NotifyConfig {
    std::string eventID;
    std::string switchID;
    std::string textKey;
};

template <class F> void Describe(F& f, NotifyConfig& r) {
    f("eventID", r.eventID);
    f("switchID", r.switchID);
    f("textKey", r.textKey);
}

struct NotifyConfigs : Single<NotifyConfigs> {
    const NotifyConfig* Find(std::string_view eventID) const { return FindRow(rows, &NotifyConfig::eventID, eventID); }

    const std::vector<NotifyConfig> rows = ReadResourcesCfg<std::vector<NotifyConfig>>("NotifyConfig");
};

Json HostEntry(const LocalNotificationData& data) {
    const int64_t secondsLeft = data.endTime - TimeUtility::TickCount();
    const bool isPending = data.valid && secondsLeft > 0;
    const NotifyConfig* config = NotifyConfigs::I().Find(data.eventID);
    const int subject = data.subData.empty() ? 0 : data.subData.front();
    return Json::Object({{"id", data.eventID},
                         {"valid", isPending},
                         {"seconds", isPending ? secondsLeft : 0},
                         {"text", config ? GameUtility::GetFormattedText(config->textKey, subject) : ""}});
}

} // namespace

NotifyHelper::Table NotifyHelper::GetNotifyData() {
    return LoadRecord<Table>(tableKey).value_or(Table{});
}

void NotifyHelper::SetNotifyData(std::string_view eventId, bool valid, int64_t endSeconds, std::vector<int> subData) {
    Table table = GetNotifyData();
    LocalNotificationData& data = table[std::string(eventId)];
    if (!valid && !data.valid)
        return;
    data = {.eventID = std::string(eventId),
            .valid = valid,
            .endTime = TimeUtility::TickCount() + endSeconds,
            .changed = true,
            .subData = std::move(subData)};
    SaveRecord(tableKey, table);
}

void NotifyHelper::SetAllNotifyChanged() {
    Table table = GetNotifyData();
    for (auto& [eventID, data] : table)
        data.changed = true;
    SaveRecord(tableKey, table);
}

void NotifyHelper::SendNotifyData() {
    SetNotifyData(SystemDefine::NotifyEventID_1, true, DateTime::secondsPerDay);

    Table table = GetNotifyData();
    Json::Array entries;
    for (auto& [eventID, data] : table) {
        if (!data.changed || !IsNotifyVaild(eventID))
            continue;
        entries.push_back(HostEntry(data));
        data.changed = false;
    }
    if (!entries.empty())
        VexelAgent::SendMessage(SystemDefine::SendNotifyData, 0, Json(std::move(entries)).Dump());
    SaveRecord(tableKey, table);
}

bool NotifyHelper::IsNotifyVaild(std::string_view eventID) {
    const NotifyConfig* config = NotifyConfigs::I().Find(eventID);
    const std::string_view switchID = config ? std::string_view(config->switchID) : eventID;
    const auto switches = LoadRecord<std::vector<NotifyParam>>(NotifyParam::SaveKey);
    return !switches || std::ranges::none_of(*switches, [&](const NotifyParam& param) {
        return param.eventID == switchID && !param.vaild;
    });
}

bool NotifyHelper::IsNotifyOpen() {
    const auto answer = VexelAgent::CallNativeReturn<BoolNativeData>(SystemDefine::CheckNotifyOpen);
    return answer && answer->Data;
}

bool NotifyHelper::CanShowNotifyOpenWindow() {
    return !IsNotifyOpen() && KeyValueUtils::GetInt(promptCountKey) < mostPrompts &&
           CheckInUtils::HasDailyBonus(promptDayKey);
}

void NotifyHelper::AddNotifyOpenCheckTime() {
    AddToCount(promptCountKey, 1);
    CheckInUtils::SaveGetDailyBonusDay(promptDayKey);
}

void NotifyHelper::ShowOpenNotifyWindow(int type) {
    UnaskedQueue::I().Add(Owner::None(), [type] {
        if (!GameUtility::MayInterrupt() || !CanShowNotifyOpenWindow())
            return false;
        UICenterMasterManager::I().ShowWindow(WindowID_OpenNotify, OpenNotifyWindowContextData{.type = type});
        return true;
    });
}

} // namespace vistrel

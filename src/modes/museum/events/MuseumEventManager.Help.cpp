#include "modes/museum/events/MuseumEventManager.h"

#include "core/base/KeyValueUtils.h"
#include "core/config/MuseumStore.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Random.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventRecords.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

// Who asks for help after a level-up, the balloon, and the bonus for a video.

namespace vistrel::museum {
namespace {

constexpr int firstHelpPool = 110002;
constexpr const char* permanentTimeKey = "PermanentTime";

// The one below the newest, if there is one.
int DogsFloor() {
    return std::max(MuseumStore::I().GetMaxUnlockFloorID() - 1, 1);
}

bool CanDogHelp() {
    const FloorInfo* floor = MuseumStore::I().GetWebMuseumFloorInfosForID(DogsFloor());
    const auto canRise = [](const TableInfo& stand) {
        return MuseumStore::I().GetWebMuseumBasicOutputConfig(StandID::Key(stand.floorID, stand.id), stand.level + 1);
    };
    return floor &&
           (std::ranges::any_of(floor->tableInfos, canRise) || std::ranges::any_of(floor->frameInfos, canRise));
}

} // namespace

using namespace events;

// Help

void MuseumEventManager::GetHoboTypeEvent() {
    const MuseumEventSaveData& saved = Saved();
    const MuseumEventConfig* last = FindConfig(saved.curEventID_3);
    if (saved.hasEvent3 || saved.hasEvent1 || saved.hasStarBuff || !last ||
        MuseumStore::I().GetMaxUnlockFloorID() < last->LeastFloor() || Random::Range(0, 100) > last->Chance())
        return;
    MuseumEventData* record = FindRecord(last->id);
    if (record && !HasPassed(*record, record->nextTimeCold))
        return;
    const MuseumEventConfig* next = Draw(record ? record->nextPoolId : firstHelpPool, MuseumTriggerType::lvup);
    if (next && next->event_type == dog && !CanDogHelp())
        next = FindConfig(tutEvent3ID);
    if (next)
        StartHelp(*next);
    else
        Log::Error("s升级事件概率出错: no museum event can follow ", last->id);
}

void MuseumEventManager::StartHelp(const MuseumEventConfig& config) {
    MuseumEventSaveData& saved = Saved();
    saved.eventDataPairs.erase(std::exchange(saved.curEventID_3, config.id));
    saved.hasEvent3 = true;
    Begin({.eventID = config.id, .nextPoolId = config.HelpPool(), .nextTimeCold = config.time, .active = true});
    Write();
}

void MuseumEventManager::GiveHelp(const MuseumEventConfig& config) {
    UpdateDogOrPoorMan(config); // now, lest he pay again after a restart
    const int floorID = DogsFloor();
    if (config.event_type != dog)
        PayReward(ProfitManager::AllFloorsProfitWithTime(config.Coins()), "event", config.id);
    else if (MuseumRect* page = MuseumRect::I())
        page->SetFloorAllTableUpLevel(floorID, config.Levels(), false);
    UICenterMasterManager::I().ShowWindow(WindowID_MuseumRequiteWindow,
                                          MuseumEventConfigContextData{.config = config, .floorID = floorID});
}

void MuseumEventManager::DogOrPoorManLevelUp(const MuseumEventConfig& config, int floorID) {
    FloorItem* row = config.event_type == dog && FindRecord(config.id) ? BringIntoView(floorID) : nullptr;
    if (!row)
        return UpdateDogOrPoorMan(config);
    row->ShowDogAnimation([this, config, floorID] {
        UpdateDogOrPoorMan(config);
        MuseumRect::I()->SetFloorAllTableUpLevel(floorID, config.Levels(), true);
    });
}

void MuseumEventManager::UpdateDogOrPoorMan(const MuseumEventConfig& config) {
    MuseumEventData* record = FindRecord(config.id);
    if (!record)
        return;
    Saved().hasEvent3 = record->active = false;
    record->nextTimeCold = config.HelpPause();
    MuseumCommon::StampDate(record->lastDT);
    ReSetLastEvent1DT();
    Write();
}

// The balloon

void MuseumEventManager::GetGiftTypeEvent() {
    const MuseumEventConfig* gift = FindConfig(GiftID);
    if (gift && MuseumStore::I().GetMaxUnlockFloorID() >= gift->LeastFloor() &&
        Random::Range(1, 101) <= gift->Chance() && !IsActive(GiftID))
        StartGift();
}

void MuseumEventManager::StartGift() {
    Init();
    ShowBalloon(Begin({.eventID = GiftID, .nextTimeCold = FindConfig(GiftID)->time, .active = true}));
    Write();
}

void MuseumEventManager::ShowBalloon(const MuseumEventData& record) {
    if (!giftEventItem)
        return;
    giftEventItem->SetInfo(record.state < 1, [] {
        if (MuseumEventData* landed = FindRecord(GiftID)) {
            landed->state = 1;
            Write();
        }
    });
}

void MuseumEventManager::HideGift() {
    if (giftEventItem)
        giftEventItem->HideGift();
}

void MuseumEventManager::ResetGiftEvent() {
    if (MuseumEventData* record = FindRecord(GiftID)) {
        record->active = false;
        Write();
    }
}

// The bonus for a video

void MuseumEventManager::PermanentEvent() {
    const MuseumEventConfig* bonus = FindConfig(PermanentID);
    if (!bonus)
        return;
    Init();
    MuseumEventData* record = FindRecord(PermanentID);
    if (!record || HasPassed(*record, record->nextTimeCold))
        record = &Begin({.eventID = PermanentID});
    record->nextTimeCold += bonus->Duration();
    record->active = true;
    ChangeEventRate(Saved().EventRate2, bonus->Percent());
}

void MuseumEventManager::ResetPermanentEvent() {
    if (Saved().eventDataPairs.erase(PermanentID) > 0)
        Write();
}

// Spares: nothing in the game calls these.
int64_t PermanentEventHelper::GetTargetTime() {
    if (!KeyValueUtils::HasKey(permanentTimeKey))
        SetTargetTime(0);
    return PersistentDate::LoadTimestamp(permanentTimeKey);
}

void PermanentEventHelper::SetTargetTime(int64_t secondsFromNow) {
    PersistentDate::SaveTimestamp(permanentTimeKey, PersistentDate::GetCurrentTimestamp() + secondsFromNow);
}

void PermanentEventHelper::ChangeTargetTime(int64_t bySeconds) {
    SetTargetTime(GetRemainTime() + bySeconds);
}

int64_t PermanentEventHelper::GetRemainTime() {
    return GetTargetTime() - PersistentDate::GetCurrentTimestamp();
}

void PermanentEventHelper::DeleteTarget() {
    KeyValueUtils::DeleteKey(permanentTimeKey);
}

} // namespace vistrel::museum

#include "modes/museum/events/MuseumEventManager.h"

#include "core/base/Search.h"
#include "core/config/MuseumStore.h"
#include "core/time/TimeUtility.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventRecords.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/tutorials/MuseumTutorials.h"

namespace vistrel::museum {
using namespace events;

MuseumEventManager::MuseumEventManager() = default;

MuseumEventManager::~MuseumEventManager() = default;

const MuseumEventConfig* MuseumEventManager::FindConfig(int id) {
    return FindRow(MuseumStore::I().museumEventConfig, &MuseumEventConfig::id, id);
}

MuseumEventData* MuseumEventManager::FindRecord(int id) {
    const auto found = Saved().eventDataPairs.find(id);
    return found == Saved().eventDataPairs.end() ? nullptr : &found->second;
}

bool MuseumEventManager::IsActive(int id) {
    const MuseumEventData* record = FindRecord(id);
    return record && record->active;
}

int64_t MuseumEventManager::SecondsLeft(MuseumEventData& record, int span) {
    return span - (TimeUtility::TickCount() - MuseumCommon::ReadDate(record.lastDT));
}

// Entering the page

// A video's reward may need the records before the page is entered.
void MuseumEventManager::Init() {
    const MuseumEventConfig* star = FindConfig(tutEvent1ID);
    const MuseumEventConfig* help = FindConfig(tutEvent3ID);
    MuseumEventSaveData& saved = Saved();
    if (!star || !help || (FindConfig(saved.curEventID_1) && FindRecord(saved.curEventID_1)))
        return;
    if (saved.eventDataPairs.empty()) {
        saved.eventTutorial = saved.richTut = saved.thiefTut = true;
        saved.curEventID_3 = tutEvent3ID;
    }
    BeginVisit(*star, saved.eventTutorial);
    if (saved.curEventID_3 == tutEvent3ID && !FindRecord(tutEvent3ID))
        Begin({.eventID = tutEvent3ID, .nextPoolId = help->HelpPool()});
    Write();
}

void MuseumEventManager::AddWidgets() {
    if (manEventItem)
        return;
    Node& bar = *MuseumRect::I()->TopContainer;
    const Node& column = MuseumResources::Instantiate("events/Widgets", bar);
    manEventItem = column.Child<ManEventItem>("manEventItem");
    adHoboEventItem = column.Child<AdHoboEventItem>("adHoboEventItem");
    adPermanentEventItem = column.Child<AdPermanentEventItem>("adPermanentEventItem");
    Node& sky = MuseumResources::Instantiate("events/Balloon", *bar.Parent());
    sky.SetSiblingIndex(bar.SiblingIndex());
    giftEventItem = sky.Child<GiftEventItem>("giftEventItem");
}

void MuseumEventManager::CheckAndUpdateEvent() {
    Init();
    AddWidgets();
    IsTutorial = false;
    adPermanentEventItem->HideTime();
    manEventItem->Hide();
    adHoboEventItem->Hide();
    giftEventItem->HideGift();
    if (IsActive(GiftID))
        ShowBalloon(*FindRecord(GiftID));

    MuseumEventSaveData& saved = Saved();
    for (const MuseumEventConfig& config : MuseumStore::I().museumEventConfig) {
        MuseumEventData* record = FindRecord(config.id);
        if (!record)
            continue;
        record->isShow &= !firstIn;
        if (config.trigger_type != MuseumTriggerType::avatar)
            continue;
        if (config.id != saved.curEventID_1) {
            saved.eventDataPairs.erase(config.id);
        } else if (firstIn && !saved.eventTutorial && record->active && HasPassed(*record, config.time)) {
            SettleDebts(config, *record);
            record->active = false;
            MuseumCommon::StampDate(record->lastDT, MuseumCommon::ReadDate(record->lastDT) + config.time);
        }
    }
    saved.hasEvent3 = IsActive(saved.curEventID_3);
    saved.hasStarBuff = IsActive(StarBuffID);
    Write();
    firstIn = false;
    CanUpdate = true;
}

// The pass

void MuseumEventManager::Update() {
    if (!CanUpdate)
        return;
    for (const MuseumEventConfig& config : MuseumStore::I().museumEventConfig) {
        MuseumEventData* record = FindRecord(config.id);
        if (!record)
            continue;
        switch (config.trigger_type) {
        case MuseumTriggerType::avatar:
            if (config.id == Saved().curEventID_1 && !Saved().eventTutorial)
                StepVisitor(config, *record);
            break;
        case MuseumTriggerType::live:
            StepPermanent(*record);
            break;
        case MuseumTriggerType::lvup:
            if (config.id == Saved().curEventID_3)
                StepHelp(config, *record);
            break;
        case MuseumTriggerType::unlock:
            StepGift(*record);
            break;
        case MuseumTriggerType::starBuff:
            StepStarBuff(config, *record);
            break;
        }
    }
    // The visitors and the star's bonus share it.
    if (!Saved().hasEvent1 && !Saved().hasStarBuff)
        manEventItem->Hide();
}

void MuseumEventManager::StepVisitor(const MuseumEventConfig& config, MuseumEventData& record) {
    MuseumEventSaveData& saved = Saved();
    const int64_t secondsLeft = SecondsLeft(record, config.time);
    saved.hasEvent1 = record.active && secondsLeft >= 0;
    if (!record.active) {
        if (saved.hasEvent3 || saved.hasStarBuff || !HasPassed(record, record.nextTimeCold))
            return;
        const MuseumEventConfig* next = GetType1Event(record.nextPoolId);
        return next ? StartVisitor(*next) : EndVisit(config.id);
    }
    // Nobody is left to walk off or to close a window, as after a restart.
    if (record.readyHide && !CurrentVisitor() && !isSettlingThief) {
        SettleDebts(config, record);
        return EndVisit(config.id);
    }

    if (saved.hasEvent1) {
        manEventItem->SetInfo(config, secondsLeft);
        manEventItem->Show(true);
        if (!record.readyHide && !CurrentVisitor())
            EventAvatarShow(config, record);
        return;
    }
    MuseumTutorials::I().Abort(MuseumTutorials::Event); // the lesson leads to this star
    if (EventVisitor* visitor = CurrentVisitor(); !std::exchange(record.readyHide, true) && visitor)
        visitor->AutoEnd();
}

void MuseumEventManager::StepPermanent(MuseumEventData& record) {
    const int64_t secondsLeft = SecondsLeft(record, record.nextTimeCold);
    record.active = secondsLeft >= 0;
    if (record.active)
        return adPermanentEventItem->UpdateTimeSpan(secondsLeft);
    ChangeEventRate(Saved().EventRate2, 0);
    ResetPermanentEvent();
    adPermanentEventItem->HideTime();
}

void MuseumEventManager::StepHelp(const MuseumEventConfig& config, MuseumEventData& record) {
    if (record.active && HasPassed(record, record.nextTimeCold)) {
        Saved().hasEvent3 = record.active = false;
        ReSetLastEvent1DT();
        Write();
    }
    Saved().hasEvent3 = record.active;
    record.active ? adHoboEventItem->Show(config) : adHoboEventItem->Hide();
}

void MuseumEventManager::StepGift(MuseumEventData& record) {
    if (record.active && HasPassed(record, record.nextTimeCold))
        ResetGiftEvent();
    if (!record.active)
        HideGift();
    else if (!MuseumRect::I()->GetDecoration())
        giftEventItem->SetNodeActive(true);
}

void MuseumEventManager::StepStarBuff(const MuseumEventConfig& config, MuseumEventData& record) {
    if (!record.active)
        return;
    const int64_t secondsLeft = SecondsLeft(record, config.Duration());
    Saved().hasStarBuff = record.active = secondsLeft >= 0;
    if (record.active) {
        manEventItem->SetInfo(config, secondsLeft);
        return manEventItem->Show(false);
    }
    ChangeEventRate(Saved().EventRate5, 0);
    ReSetLastEvent1DT();
}

// The lesson

bool MuseumEventManager::CheckEventTutorail() {
    const TableInfo* table = MuseumStore::I().GetStand(StandID::Key(1, TutrailTableID));
    return table && table->unlock && (MuseumRect::I()->CheckAvatarTutorail() || MuseumEventStartTutorial());
}

bool MuseumEventManager::MuseumEventStartTutorial() {
    Init();
    if (!std::exchange(Saved().eventTutorial, false))
        return false;
    IsTutorial = false;
    if (MuseumEventData* record = FindRecord(Saved().curEventID_1))
        MuseumCommon::StampDate(record->lastDT);
    Write();
    MuseumTutorials::I().Start({.index = MuseumTutorials::Event});
    return true;
}

void MuseumEventManager::SkipTutorial() {
    Init();
    if (std::exchange(Saved().eventTutorial, false))
        EndVisit(Saved().curEventID_1);
}

void MuseumEventManager::ContinueStaffTutorial() {
    if (IsTutorial)
        MuseumEventStartTutorial();
}

} // namespace vistrel::museum

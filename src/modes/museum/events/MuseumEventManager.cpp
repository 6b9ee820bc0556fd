#include "modes/museum/events/MuseumEventManager.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/config/ConfigurationManager.h"
#include "engine/base/Random.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/MuseumReports.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/player/PersistentDate.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::museum {
namespace {

constexpr int firstHelpPool = 110002;
constexpr const char* permanentTimeKey = "PermanentTime";

// The places in a row's `trigger_value`: of a visitor, and of the help events and the balloon.
enum VisitorTrigger { LeastPause, MostPause, VisitorPool };
enum ChanceTrigger { LeastFloor, Chance, HelpPause, HelpPool };
// In the `event_value` of the two bonuses.
enum BonusValue { Percent, Duration };
// In the `event_value` of the rich man.
enum RichValue { Donation, Taps };

ConfigurationManager& Config() {
    return ConfigurationManager::I();
}

MuseumEventSaveData& Saved() {
    return Config().museumEventSaveData;
}

void Write() {
    Config().WriteMuseumEventSaveData();
}

bool HasPassed(MuseumEventData& record, int span) {
    return MuseumEventManager::SecondsLeft(record, span) < 0;
}

// In the place of any earlier record of that event, from now.
MuseumEventData& Begin(MuseumEventData record) {
    MuseumCommon::StampDate(record.lastDT);
    return Saved().eventDataPairs[record.eventID] = record;
}

MuseumEventData& BeginVisit(const MuseumEventConfig& config, bool isTutorial) {
    const std::vector<int>& trigger = config.trigger_value;
    Saved().curEventID_1 = config.id;
    return Begin({.eventID = config.id,
                  .nextPoolId = trigger.at(VisitorPool),
                  .nextTimeCold = Random::Range(trigger.at(LeastPause), trigger.at(MostPause)),
                  .active = true,
                  .isTutorial = isTutorial});
}

// The pause before the next visitor counts from here.
void EndVisit(int id) {
    if (MuseumEventData* record = MuseumEventManager::FindRecord(id)) {
        record->active = false;
        MuseumCommon::StampDate(record->lastDT);
        Write();
    }
}

// For a rich man who is no longer there to drop them: the coins of so many of his taps.
void PayInHisStead(const MuseumEventConfig& rich, int taps) {
    const double share = 1.0 * taps / rich.event_value.at(Taps);
    PayReward(ProfitManager::AllFloorsProfitWithTime(rich.event_value.at(Donation)) * share, "event", rich.id);
}

// A visit ends without its figure. A rich man's `state` is 1 from his video on, and grows with each tap.
void SettleDebts(const MuseumEventConfig& visitor, MuseumEventData& record) {
    if (visitor.event_type != MuseumEventType::rich || record.state < 1)
        return;
    const int paidUp = visitor.event_value.at(Taps) + 1;
    if (record.state < paidUp)
        PayInHisStead(visitor, paidUp - std::exchange(record.state, paidUp));
}

// Begins that pause anew. A visit that has begun meanwhile keeps its time.
void ReSetLastEvent1DT() {
    if (!MuseumEventManager::IsActive(Saved().curEventID_1))
        EndVisit(Saved().curEventID_1);
}

// With a factor for the weights of thieves and one for those of stars.
const MuseumEventConfig* Draw(int poolID, MuseumTriggerType family, float thiefFactor = 1, float starFactor = 1) {
    const MuseumEventPoolConfig* pool = FindRow(Config().museumEventPoolConfig, &MuseumEventPoolConfig::id, poolID);
    if (!pool)
        return nullptr;
    std::vector<int> weights = pool->weights;
    for (size_t i = 0; i < std::min(weights.size(), pool->event_Ids.size()); ++i)
        if (const MuseumEventConfig* event = MuseumEventManager::FindConfig(pool->event_Ids[i])) {
            const float factor = event->event_type == MuseumEventType::thief  ? thiefFactor
                                 : event->event_type == MuseumEventType::star ? starFactor
                                                                              : 1;
            weights[i] = std::max(static_cast<int>(weights[i] * factor), 0);
        }
    const MuseumEventConfig* drawn =
        MuseumEventManager::FindConfig(MuseumCommon::GetRandomByWeight(pool->event_Ids, weights));
    return drawn && drawn->trigger_type == family ? drawn : nullptr;
}

// What the stands have earned so far is settled at the old rate.
void ChangeEventRate(double& rate, double percent) {
    ProfitManager::I().ChangeAllFloorEventRate();
    rate = percent;
    Write();
    if (MuseumRect* page = MuseumRect::I())
        page->ChangeAllFloorSpeed();
}

// Null when the player is elsewhere.
FloorItem* BringIntoView(int floorID) {
    MuseumRect* page = MuseumRect::I();
    FloorItem* row = page && page->IsRunning() ? page->GetFloorByID(floorID) : nullptr;
    if (row)
        page->paintingListWindow->HideTowards(floorID);
    return row;
}

// The one below the newest, if there is one.
int DogsFloor() {
    return std::max(Config().GetMaxUnlockFloorID() - 1, 1);
}

} // namespace

MuseumEventManager::MuseumEventManager() = default;

MuseumEventManager::~MuseumEventManager() = default;

const MuseumEventConfig* MuseumEventManager::FindConfig(int id) {
    return FindRow(Config().museumEventConfig, &MuseumEventConfig::id, id);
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
    return span - static_cast<int64_t>(MuseumCommon::Now().SecondsSince(MuseumCommon::ReadDate(record.lastDT)));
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
        Begin({.eventID = tutEvent3ID, .nextPoolId = help->trigger_value.at(HelpPool)});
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
    for (const MuseumEventConfig& config : Config().museumEventConfig) {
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
            MuseumCommon::StampDate(record->lastDT, MuseumCommon::ReadDate(record->lastDT).AddSeconds(config.time));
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
    for (const MuseumEventConfig& config : Config().museumEventConfig) {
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
    // A star stays for as long as the lesson that leads to it.
    if (MuseumTutorials::I().Current() == MuseumTutorials::Event)
        MuseumCommon::StampDate(record.lastDT);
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
    const int64_t secondsLeft = SecondsLeft(record, config.event_value.at(Duration));
    Saved().hasStarBuff = record.active = secondsLeft >= 0;
    if (record.active) {
        manEventItem->SetInfo(config, secondsLeft);
        return manEventItem->Show(false);
    }
    ChangeEventRate(Saved().EventRate5, 0);
    ReSetLastEvent1DT();
}

// Visitors

const MuseumEventConfig* MuseumEventManager::GetType1Event(int poolID) {
    const Vec2 skills = ProfitManager::EventBuff();
    const MuseumEventConfig* drawn = Draw(poolID, MuseumTriggerType::avatar, 1 - skills.y, 1 + skills.x);
    if (!drawn)
        Log::Error("The event pool ", poolID, " gives no visitor");
    return drawn;
}

void MuseumEventManager::StartVisitor(const MuseumEventConfig& config) {
    MuseumEventSaveData& saved = Saved();
    const bool isFirstOfItsKind = (config.event_type == MuseumEventType::rich && saved.richTut) ||
                                  (config.event_type == MuseumEventType::thief && saved.thiefTut);
    saved.hasEvent1 = true;
    EventAvatarShow(config, BeginVisit(config, isFirstOfItsKind));
    Write();
}

EventVisitor* MuseumEventManager::CurrentVisitor() const {
    const auto found = eventDisplayPair.find(Saved().curEventID_1);
    return found != eventDisplayPair.end() && found->second->IsOnFloor() ? found->second.get() : nullptr;
}

void MuseumEventManager::SetCurEventProfit(const MuseumEventConfig& config) {
    const auto income = [&](int index) { return ProfitManager::AllFloorsProfitWithTime(config.event_value.at(index)); };
    const bool isThief = config.event_type == MuseumEventType::thief;
    curEventProfit = isThief ? income(1) : config.event_type == MuseumEventType::rich ? income(0) : BigNum();
    curEventDeficit = isThief ? income(0) : BigNum();
}

// One who leaves a floor before the event is over comes to another floor in the next pass.
void MuseumEventManager::EventAvatarShow(const MuseumEventConfig& config, MuseumEventData& record) {
    SetCurEventProfit(config);
    std::unique_ptr<EventVisitor>& visitor = eventDisplayPair[config.id];
    // A figure goes with the floor that it was last on, when the page is built anew.
    if (!visitor || !visitor->rootRect)
        visitor = std::make_unique<EventVisitor>();
    visitor->Reset(config);
    record.isShow = true;
    curEventFloorID = ProfitManager::I().EventAvatarShow(*visitor, [id = config.id](bool) {
        if (MuseumEventData* left = FindRecord(id))
            left->isShow = false;
    });
}

void MuseumEventManager::AnswerOffer(const MuseumEventConfig& config, bool accepted) {
    EventVisitor* visitor = config.id == Saved().curEventID_1 ? CurrentVisitor() : nullptr;
    if (config.event_type == MuseumEventType::star) {
        if (visitor)
            visitor->OnStarAnswer(accepted);
        if (accepted)
            StarPerform(config);
    } else if (visitor && visitor->CurEventData().state < 1) {
        visitor->OnRichManAnswer(accepted);
    } else if (accepted) {
        PayInHisStead(config, config.event_value.at(Taps));
    }
}

void MuseumEventManager::RichManEnd(EventAvatarDisplay& figure) {
    MuseumRect::I()->ShowInTurn([context = MuseumEventConfigContextData{.config = figure.curConfig}] {
        UICenterMasterManager::I().ShowWindow(WindowID_MuseumManRequiteWindow, context);
        return true;
    });
}

void MuseumEventManager::ThiefEnd(const MuseumEventConfig& config, bool caught) {
    constexpr float secondsAfterTheCatch = 0.2f;
    isSettlingThief = true;
    const MuseumEventRichContextData context{
        .state = caught ? 1 : 0, .config = config, .call = WhileAlive(this, [this, id = config.id](bool rewarded) {
                                                       isSettlingThief = false;
                                                       if (MuseumEventData* record = FindRecord(id))
                                                           record->state += rewarded;
                                                       EndVisit(id);
                                                   })};
    if (caught)
        return static_cast<void>(UICenterMasterManager::I().ShowWindowDelay(
            secondsAfterTheCatch, WindowID_MuseumThiefEventWindow, {context}));
    UnaskedQueue::I().Add(Owner::None(), [this, context] {
        const MuseumRect* page = MuseumRect::I();
        if (!page || !page->IsRunning())
            return isSettlingThief = false; // the next pass ends the visit
        UICenterMasterManager::I().ShowWindow(WindowID_MuseumThiefEventWindow, context);
        return true;
    });
}

void MuseumEventManager::StarPerform(const MuseumEventConfig& star) {
    constexpr int accepted = 3;
    const MuseumEventConfig* bonus = FindConfig(StarBuffID);
    EndVisit(star.id);
    if (!bonus)
        return;
    Saved().hasEvent1 = false;
    Saved().hasStarBuff = true;
    const MuseumEventConfigContextData context{
        .config = star, .data = Begin({.eventID = StarBuffID, .state = accepted, .active = true})};
    ChangeEventRate(Saved().EventRate5, bonus->event_value.at(Percent));
    manEventItem->Hide();
    if (FloorItem* row = BringIntoView(curEventFloorID))
        row->ShowStarStage([context] {
            if (MuseumRect* page = MuseumRect::I())
                page->ShowInTurn([context] {
                    UICenterMasterManager::I().ShowWindow(WindowID_MuseumStarRequiteWindow, context);
                    return true;
                });
        });
}

// Help

void MuseumEventManager::GetHoboTypeEvent() {
    const MuseumEventSaveData& saved = Saved();
    const MuseumEventConfig* last = FindConfig(saved.curEventID_3);
    if (saved.hasEvent3 || saved.hasEvent1 || saved.hasStarBuff || !last ||
        Config().GetMaxUnlockFloorID() < last->trigger_value.at(LeastFloor) ||
        Random::Range(0, 100) > last->trigger_value.at(Chance))
        return;
    MuseumEventData* record = FindRecord(last->id);
    if (record && !HasPassed(*record, record->nextTimeCold))
        return;
    if (const MuseumEventConfig* next = Draw(record ? record->nextPoolId : firstHelpPool, MuseumTriggerType::lvup))
        StartHelp(*next);
    else
        Log::Error("s升级事件概率出错");
}

void MuseumEventManager::StartHelp(const MuseumEventConfig& config) {
    MuseumEventSaveData& saved = Saved();
    saved.eventDataPairs.erase(std::exchange(saved.curEventID_3, config.id));
    saved.hasEvent3 = true;
    Begin({.eventID = config.id,
           .nextPoolId = config.trigger_value.at(HelpPool),
           .nextTimeCold = config.time,
           .active = true});
    Write();
}

void MuseumEventManager::GiveHelp(const MuseumEventConfig& config) {
    const int amount = config.event_value.at(0);
    const int floorID = DogsFloor();
    if (config.event_type != dog)
        PayReward(ProfitManager::AllFloorsProfitWithTime(amount), "event", config.id);
    else if (MuseumRect* page = MuseumRect::I())
        page->SetFloorAllTableUpLevel(floorID, amount, false);
    UICenterMasterManager::I().ShowWindow(WindowID_MuseumRequiteWindow,
                                          MuseumEventConfigContextData{.config = config, .floorID = floorID});
}

void MuseumEventManager::DogOrPoorManLevelUp(const MuseumEventConfig& config, int floorID) {
    MuseumEventData* record = FindRecord(config.id);
    FloorItem* row = config.event_type == dog && record ? BringIntoView(floorID) : nullptr;
    if (!row)
        return UpdateDogOrPoorMan(config);
    record->isShow = true;
    row->ShowDogAnimation([this, config, floorID] {
        UpdateDogOrPoorMan(config);
        MuseumRect::I()->SetFloorAllTableUpLevel(floorID, config.event_value.at(0), true);
    });
}

void MuseumEventManager::UpdateDogOrPoorMan(const MuseumEventConfig& config) {
    MuseumEventData* record = FindRecord(config.id);
    if (!record)
        return;
    Saved().hasEvent3 = record->active = false;
    record->nextTimeCold = config.trigger_value.at(HelpPause);
    MuseumCommon::StampDate(record->lastDT);
    ReSetLastEvent1DT();
    Write();
}

// The balloon

void MuseumEventManager::GetGiftTypeEvent() {
    const MuseumEventConfig* gift = FindConfig(GiftID);
    if (gift && Config().GetMaxUnlockFloorID() >= gift->trigger_value.at(LeastFloor) &&
        Random::Range(1, 101) <= gift->trigger_value.at(Chance) && !IsActive(GiftID))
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
    record->nextTimeCold += bonus->event_value.at(Duration);
    record->active = true;
    ChangeEventRate(Saved().EventRate2, bonus->event_value.at(Percent));
}

void MuseumEventManager::ResetPermanentEvent() {
    if (Saved().eventDataPairs.erase(PermanentID) > 0)
        Write();
}

// The lesson

bool MuseumEventManager::CheckEventTutorail() {
    const TableInfo* table = Config().GetStand(StandID::Key(1, TutrailTableID));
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
    MuseumTutorials::I().Start({.index = MuseumTutorials::Event, .canDestroyTutorialWindow = true});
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

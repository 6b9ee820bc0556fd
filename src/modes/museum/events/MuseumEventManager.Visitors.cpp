#include "modes/museum/events/MuseumEventManager.h"

#include "modes/museum/Contexts.h"
#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventRecords.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/floors/FloorItem.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/page/MuseumRect.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

// The rich man, the star and the thief.

namespace vistrel::museum {
namespace {

// False when the player has left the page.
bool ShowOnPage(WindowID id, const WindowContext& context) {
    const MuseumRect* page = MuseumRect::I();
    if (!page || !page->IsRunning())
        return false;
    UICenterMasterManager::I().ShowWindow(id, context);
    return true;
}

} // namespace

using namespace events;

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
    const auto income = &ProfitManager::AllFloorsProfitWithTime;
    const bool isThief = config.event_type == MuseumEventType::thief;
    const bool isRich = config.event_type == MuseumEventType::rich;
    curEventProfit = isThief ? income(config.ThiefsReward()) : isRich ? income(config.Coins()) : BigNum();
    curEventDeficit = isThief ? income(config.Coins()) : BigNum();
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
        PayInHisStead(config, config.RichTaps());
    }
}

void MuseumEventManager::RichManEnd(EventAvatarDisplay& figure) {
    MuseumTutorials::I().ShowOutside([context = MuseumEventConfigContextData{.config = figure.curConfig}] {
        return ShowOnPage(WindowID_MuseumManRequiteWindow, context);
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
    // Without it the next pass ends the visit.
    MuseumTutorials::I().ShowOutside(
        [this, context] { return isSettlingThief = ShowOnPage(WindowID_MuseumThiefEventWindow, context); });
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
    ChangeEventRate(Saved().EventRate5, bonus->Percent());
    manEventItem->Hide();
    if (FloorItem* row = BringIntoView(curEventFloorID))
        row->ShowStarStage([context] {
            MuseumTutorials::I().ShowOutside(
                [context] { return ShowOnPage(WindowID_MuseumStarRequiteWindow, context); });
        });
}

} // namespace vistrel::museum

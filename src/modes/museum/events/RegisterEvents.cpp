#include "modes/museum/events/RegisterEvents.h"

#include "core/config/MuseumStore.h"
#include "engine/scene/Templates.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/MuseumCommon.h"
#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel::museum {

constexpr WindowRow eventWindows[] = {
    {WindowID_MuseumGotoDecodeWindow, "MuseumGotoDecodeWindow", ClassOf<class UIMuseumGotoDecodeWindow>},
    {WindowID_UIMuseumHoboEventWindow, "UIMuseumHoboEventWindow", ClassOf<class UIMuseumHoboEventWindow>},
    {WindowID_MuseumRequiteWindow, "MuseumRequiteWindow", ClassOf<class UIMuseumRequiteWindow>},
    {WindowID_MuseumGiftWindow, "MuseumGiftWindow", ClassOf<class UIMuseumGiftWindow>},
    {WindowID_MuseumThiefEventWindow, "MuseumThiefEventWindow", ClassOf<class UIMuseumThiefEventWindow>},
    {WindowID_MuseumManEventWindow, "MuseumManEventWindow", ClassOf<class UIMuseumManEventWindow>},
    {WindowID_MuseumPermanentEventWindow, "MuseumPermanentEventWindow", ClassOf<class UIMuseumPermanentEventWindow>},
    {WindowID_MuseumFoundStarWindow, "MuseumFoundStarWindow", ClassOf<class UIMuseumFoundStarWindow>},
    {WindowID_MuseumStarEventWindow, "MuseumStarEventWindow", ClassOf<class UIMuseumStarEventWindow>},
    {WindowID_MuseumManRequiteWindow, "MuseumManRequiteWindow", ClassOf<class UIMuseumManRequiteWindow>},
    {WindowID_MuseumStarRequiteWindow, "MuseumStarRequiteWindow", ClassOf<class UIMuseumStarRequiteWindow>},
};

namespace {

using Events = MuseumEventManager;
using Text = const std::string&;

// Empty for the bonuses.
std::string NameOf(const MuseumEventConfig& event) {
    switch (event.trigger_type) {
    case MuseumTriggerType::avatar:
        return event.event_type == MuseumEventType::rich   ? "rich"
               : event.event_type == MuseumEventType::star ? "star"
                                                           : "thief";
    case MuseumTriggerType::lvup:
        return event.event_type == Events::dog ? "dog" : "hobo";
    case MuseumTriggerType::unlock:
        return "gift";
    default:
        return "";
    }
}

std::string RunningEvent(Text) {
    const MuseumStore& store = MuseumStore::I();
    for (const MuseumEventConfig& event : store.museumEventConfig) {
        const bool isHeldBack =
            event.trigger_type == MuseumTriggerType::avatar && store.museumEventSaveData.eventTutorial;
        if (Events::IsActive(event.id) && !isHeldBack && !NameOf(event).empty())
            return NameOf(event);
    }
    return "none";
}

void BeginEvent(Text, Text name) {
    MuseumStore& store = MuseumStore::I();
    const auto event = std::ranges::find(store.museumEventConfig, name, NameOf);
    if (event == store.museumEventConfig.end() || !Events::I().CanUpdate ||
        (event->trigger_type != MuseumTriggerType::unlock && Events::I().CurrentVisitor()))
        throw std::runtime_error("the event \"" + name + "\" cannot begin now");
    if (event->trigger_type == MuseumTriggerType::unlock)
        return Events::I().StartGift();
    if (event->trigger_type == MuseumTriggerType::lvup)
        return Events::I().StartHelp(*event);
    Events::I().SkipTutorial();
    Events::I().StartVisitor(*event);
}

// A figure never comes to rest, so the usual tap would wait for ever.
void Greet(Pilot& pilot, const Script::Words&) {
    constexpr float reach = 330; // from the floor's middle: clear of the widgets
    constexpr Vec2 head{0, 240}; // clear of the coins
    constexpr double scrollSeconds = 0.8;
    const Events& events = Events::I();
    int floorInView = 0;
    for (int attempt = 0; attempt < 5; ++attempt) {
        if (std::exchange(floorInView, events.curEventFloorID) != events.curEventFloorID) {
            MuseumRect::I()->MoveToTargetSite(floorInView);
            pilot.Wait(scrollSeconds);
        }
        const auto isInReach = [&] {
            const EventVisitor* visitor = events.CurrentVisitor();
            return visitor && std::abs(visitor->rootRect->GetNode().LocalPosition().x) < reach;
        };
        if (pilot.RunUntil(isInReach, pilot.patience) && floorInView == events.curEventFloorID)
            return pilot.TapAt(
                GameUtility::WorldToScreenPoint(events.CurrentVisitor()->rootRect->GetNode().ToWorld(head)));
    }
    throw std::runtime_error("no visitor has come into reach");
}

} // namespace

void RegisterEvents() {
    WindowTable::I().Add(eventWindows);
    Templates& templates = Templates::I();
    templates.Register<AdHoboEventItem>("Museum.AdHoboEventItem");
    templates.Register<AdPermanentEventItem>("Museum.AdPermanentEventItem");
    templates.Register<GiftEventItem>("Museum.GiftEventItem");
    templates.Register<ManEventItem>("Museum.ManEventItem");

    ScriptVocabulary& words = ScriptVocabulary::I();
    words.commands["greet"] = {0, Greet};
    words.values["museum.event"] = {RunningEvent, BeginEvent};
    words.values["museum.rate"] = {[](Text) { return Concat(MuseumCommon::Percent(Events::GetEventRate())); }, {}};
}

} // namespace vistrel::museum

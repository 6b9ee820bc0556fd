/*
 * Moves one event figure, a thief, a star or a rich man, through its visit as a small state
 * machine. Reset picks the event, SetFloor then restores state, tap limit and slider from the
 * saved record, and SetTarget places the figure and announces its first state; they must run in
 * that order. From then on TimeGo walks or waits and asks NextState for a change, while taps and
 * answers set the state or `pause` directly. The progress of the visit is kept in the record's
 * `state`, apart from the figure's own `state`, so a visit can be taken up again from the save.
 */
#include "modes/museum/events/EventVisitor.h"

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/reports/AdjustHelper.h"
#include "engine/base/Time.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/events/EventRecords.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/income/ProfitManager.h"
#include "modes/museum/tutorials/MuseumTutorials.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/widgets/IdleMotion.h"

namespace vistrel::museum {
namespace {

using enum MuseumEventType;

// It goes to the engine, since the figure may have gone by the end of a video.
FlagAction AnswerTo(const MuseumEventConfig& offer) {
    // The config is captured by value, because Reset may have put another event into curConfig by
    // the time the answer comes.
    return [offer](bool accepted) { MuseumEventManager::I().AnswerOffer(offer, accepted); };
}

} // namespace

EventVisitor::EventVisitor() {
    // This has to come first: Root() dereferences rootRect, and nothing else in the constructor
    // sets it.
    ProfitManager::I().SpawnEventAvatarDisplay(*this);
    const auto add = [this](const char* name) {
        return &Templates::I().Instantiate(Concat("UIPrefab/Visitor/", name), Root());
    };
    avaBtn = Root().Child("Btn");
    headBtn = add("Event_rich_Btn");
    slider = add("EventSlider");
    sliderProcess = slider->Child<Image>("Fill");
    tutHand = add("EventTutHand");
    for (const Node* button : {avaBtn, headBtn})
        button->Get<Button>()->onClick.Add(this, [this] { BtnClick(); });
}

Node& EventVisitor::Root() const {
    return rootRect->GetNode();
}

MuseumEventData& EventVisitor::CurEventData() {
    return events::Saved().eventDataPairs[curConfig.id];
}

void EventVisitor::Reset(const MuseumEventConfig& config) {
    constexpr float handSeconds = 0.8f;
    curConfig = config;
    // UpdateSlider switches this button off after a rich man's last tap, so it has to be restored
    // for the next visit.
    avaBtn->SetActive(true);
    for (IdleMotion* motion : tutHand->GetAll<IdleMotion>())
        motion->period = config.event_type == thief ? handSeconds / 2 : handSeconds;
}

// For a thief the saved taps drain the bar: with clickMax 5 and 2 taps it shows 3/5. For a rich
// man they fill it, less the 1 that the video added, so `state` 4 shows 3 taps. A star who was
// tapped before comes back as Leaving, with clickMax 2 so that he can be tapped again.
void EventVisitor::SetFloor(StateCall changeStateCall) {
    ChangeStateCall = std::move(changeStateCall);
    const int taps = CurEventData().state;
    pause = false;
    slider->SetActive(false);
    headBtn->SetActive(curConfig.event_type == rich);
    rootRect->PlayParticle(static_cast<int>(curConfig.event_type));
    switch (curConfig.event_type) {
    case thief:
        state = SneakingIn;
        clickMax = curConfig.ThiefTaps();
        sliderProcess->color = *Color::Parse("coral");
        UpdateSlider(clickMax - taps);
        break;
    case star:
        state = taps < 1 ? Disguised : Leaving;
        clickMax = taps < 1 ? 1 : 2;
        break;
    case rich:
        // Besides holding him in Standing, `pause` makes SetTarget put him at 0 instead of at the
        // start of the path.
        pause = taps >= 1;
        state = pause ? Standing : Strolling;
        clickMax = curConfig.RichTaps();
        sliderProcess->color = *Color::Parse("leaf");
        if (pause)
            UpdateSlider(taps - 1);
        break;
    }
}

void EventVisitor::SetTarget(float speed, Node& line, std::vector<float> path) {
    pathArray = std::move(path);
    moveSpeed = speed;
    idleTimmer = 0;
    Root().SetParent(line);
    Root().SetLocalPosition({pause ? 0 : pathArray.front(), 0});
    // What hangs on the figure is turned twice, and so reads the right way round.
    for (Node* node : {&Root(), headBtn, slider, tutHand})
        node->SetScale({speed < 0 ? -1.f : 1.f, 1});
    SetRoot(true);
    // TimeGo announces only changes, so the state that SetFloor chose is announced here.
    Invoke(ChangeStateCall, false);
}

void EventVisitor::SetRoot(bool shown) {
    Root().SetActive(shown);
    if (shown)
        rootRect->ShowAnim();
}

void EventVisitor::UpdateSlider(int filled) {
    slider->SetActive(true);
    headBtn->SetActive(false);
    // The divisor is at least 1, so a tap limit of 0 does not divide by zero.
    sliderProcess->fillAmount = 1.f * filled / std::max(clickMax, 1);
    if (curConfig.event_type == rich && filled >= clickMax)
        avaBtn->SetActive(false);
}

// Walking

bool EventVisitor::IsWalking() const {
    // HitWalking does not count as walking: idleTimmer grows only while the figure stands, and
    // NextState needs it to end that state.
    switch (curConfig.event_type) {
    case thief:
        return state == SneakingIn || state == Fleeing;
    case star:
        return state == Disguised || state == Leaving;
    case rich:
        return state == Strolling;
    }
    return false;
}

// Multiplying by the speed makes the test work in both directions: at speed -2, x -5 and point -3
// the product is (-5 + 3) * -2 = 4, so the point is passed. A thief needs three points in his
// path, the others two.
bool EventVisitor::HasPassed(size_t point) const {
    return (Root().LocalPosition().x - pathArray.at(point)) * moveSpeed > 0;
}

// Point 1 is where a thief steals, but where a star or a rich man leaves; the thief leaves at
// point 2. Paying and Gone have no way out here.
int EventVisitor::NextState() const {
    const auto when = [this](bool condition, int next) { return condition ? next : state; };
    if (curConfig.event_type == rich)
        return state == Strolling ? (pause ? Standing : when(HasPassed(1), Gone))
                                  : when(state == Standing && !pause, Strolling);
    // A running lesson holds the star in Performing, which keeps his offer from opening during it.
    if (curConfig.event_type == star)
        return state == Performing ? when(HasStood(0) && !MuseumTutorials::I().IsRunning(), Waiting)
               : state == Waiting  ? when(!pause, Leaving)
                                   : when(HasPassed(1), Gone);
    switch (state) {
    case SneakingIn:
        return when(HasPassed(1), Stealing);
    case Stealing:
        return when(HasStood(0), Fleeing);
    // idleTimmer is not reset on the way back to Stealing, so the time since the hit counts
    // towards the theft. With durations 3 and 1 at indexes 0 and 1, he recovers 1 second after the
    // hit and flees 3 seconds after it.
    case HitStanding:
        return when(HasStood(1), Stealing);
    case HitWalking:
        return when(HasStood(2), Fleeing);
    default:
        return when(HasPassed(2), Gone);
    }
}

void EventVisitor::TimeGo() {
    if (IsWalking())
        Root().SetX(Root().Position().x + moveSpeed * Time::Delta());
    else
        idleTimmer += Time::Delta();

    // The hand points at the star until the first tap, and at the rich man from when he gives. A lesson has its own.
    const MuseumEventData& record = CurEventData();
    const bool invites = curConfig.event_type == rich ? record.state >= 1 : record.state < 1;
    tutHand->SetActive(record.isTutorial && invites && !MuseumTutorials::I().IsRunning());
    // The floor puts the skeleton in front whenever it dresses the figure.
    if (tutHand->SiblingIndex() + 2 < Root().ChildCount())
        for (Node* node : {headBtn, slider, tutHand})
            node->MoveToFront();

    const int next = NextState();
    // The exchange stores the new state and returns the old one, so what follows runs only in the
    // frame of a change, and the star's offer opens once for each Waiting.
    if (std::exchange(state, next) == next)
        return;
    if (curConfig.event_type == star && state == Waiting)
        UICenterMasterManager::I().ShowWindow(
            WindowID_MuseumStarEventWindow,
            MuseumEventConfigContextData{.config = curConfig, .data = record, .callBack = AnswerTo(curConfig)});
    Invoke(ChangeStateCall, false);
}

// Taps

void EventVisitor::BtnClick() {
    if (!IsOnFloor())
        return;
    MuseumEventData& record = CurEventData();
    if (!(curConfig.event_type == thief  ? HitThief(record)
          : curConfig.event_type == star ? RecognizeStar(record)
                                         : GreetRichMan(record)))
        return;
    Invoke(ChangeStateCall, true);
    events::Write();
}

bool EventVisitor::HitThief(MuseumEventData& record) {
    if (record.state >= clickMax)
        return false;
    // Only a hit in Stealing leads back to Stealing. A hit in another state, a second one during
    // HitStanding included, leads through HitWalking to Fleeing.
    state = state == Stealing ? HitStanding : HitWalking;
    idleTimmer = 0;
    record.isTutorial = events::Saved().thiefTut = false;
    AudioManager::I().PlaySound(AudioName::museum_event_thief);
    UpdateSlider(clickMax - ++record.state);
    if (record.state == clickMax) {
        state = Gone;
        record.readyHide = true;
        MuseumEventManager::I().ThiefEnd(curConfig, true);
    }
    return true;
}

bool EventVisitor::RecognizeStar(MuseumEventData& record) {
    constexpr float longAgo = 100; // a second tap skips the performance
    // Until the first offer is refused clickMax is 1, so a tap during the first performance is
    // ignored. Afterwards it is 2, and a tap on the leaving star brings the offer back.
    if (record.state >= clickMax)
        return false;
    state = Performing;
    pause = true;
    idleTimmer = record.state < 1 ? 0 : longAgo;
    if (record.state < 1 && record.isTutorial)
        AdjustHelper::SendMuseumDepthReport("noobguide", "", "5-3");
    record.state = 1;
    return true;
}

bool EventVisitor::GreetRichMan(MuseumEventData& record) {
    // With clickMax 10 the video sets the record to 1 and ten taps bring it to 11, the first value
    // refused here. The slider gets the value before the increment, so the tenth tap shows 10/10.
    if (record.state > clickMax)
        return false;
    if (record.state < 1) {
        pause = true;
        UICenterMasterManager::I().ShowWindow(
            WindowID_MuseumManEventWindow,
            MuseumEventRichContextData{.count = clickMax, .config = curConfig, .call = AnswerTo(curConfig)});
        return true;
    }
    state = Paying;
    brustCount = 1;
    UpdateSlider(record.state++);
    return true;
}

void EventVisitor::OnStarAnswer(bool accepted) {
    idleTimmer = 0;
    pause = accepted;
    state = accepted ? Gone : Leaving;
    clickMax = 2;
    CurEventData().state += accepted;
    Invoke(ChangeStateCall, true);
}

void EventVisitor::OnRichManAnswer(bool accepted) {
    // A refusal only lifts the pause; NextState then sends him from Standing back to Strolling.
    pause = accepted;
    if (!accepted)
        return;
    MuseumEventData& record = CurEventData();
    // This must come before AutoEnd, which pays only from 1 on. With readyHide already set, all
    // his coins drop at once.
    ++record.state;
    Root().SetLocalPosition({});
    UpdateSlider(0);
    events::Write();
    if (record.readyHide)
        AutoEnd();
}

void EventVisitor::AutoEnd() {
    MuseumEventData& record = CurEventData();
    if (curConfig.event_type == thief) {
        state = Gone;
        MuseumEventManager::I().ThiefEnd(curConfig, false);
        Invoke(ChangeStateCall, false);
    } else if (curConfig.event_type == rich && record.state >= 1) {
        state = Paying;
        // One burst stands for each tap still open: with clickMax 10 and a record of 4, 3 taps are
        // done and 11 - 4 = 7 remain. Raising the record to 11 keeps later taps from paying again.
        brustCount = clickMax + 1 - std::exchange(record.state, clickMax + 1);
        UpdateSlider(clickMax);
        Invoke(ChangeStateCall, true);
    }
}

} // namespace vistrel::museum

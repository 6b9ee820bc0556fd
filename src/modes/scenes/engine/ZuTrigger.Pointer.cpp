#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/ScrollView.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/engine/EventsOf.h"
#include "modes/scenes/watchers/Watcher.h"

namespace vistrel::scenes {
namespace {

// Squared screen pixels between a press and its release.
constexpr float clickDis = 100;
constexpr float forcedClickDis = 250;
constexpr float clickIntervalTime = 1; // the longest press that is a click

float SquaredDistanceFromPointer(Vec2 screenPixel) {
    const Vec2 way = Input::I().PointerPixel() - screenPixel;
    return way.x * way.x + way.y * way.y;
}

} // namespace

void ZuTrigger::OnPress(const PointerEvent&) {
    scene.mayAskForVideo = true;
    operationState = Operation::Pressed;
    beginPos = Input::I().PointerPixel();
    pressDownTime = Time::Now();
    rubbing.checkDrag = beginPos;
    rubbing.eratimmer = 0;
    Raise(ActionType::PressDown);
}

void ZuTrigger::OnDragBegin(const PointerEvent& event) {
    operationState = Operation::Dragging;
    Raise(ActionType::BeginDrag);
    // A script that has no use for the drag leaves it to the scene.
    ScrollView* view = heedsDrags ? nullptr : scene.GetNode().GetAbove<ScrollView>();
    scrolled = view && view->IsRunning() ? view : nullptr;
    if (scrolled)
        scrolled->OnDragBegin(event);
}

void ZuTrigger::OnDrag(const PointerEvent& event) {
    if (scrolled)
        scrolled->OnDrag(event);
    if (CurrentClause())
        dragList.FollowDragHandle();
}

void ZuTrigger::OnDragEnd(const PointerEvent& event) {
    if (scrolled)
        scrolled->OnDragEnd(event);
    scrolled = nullptr;
    if (IsRunning())
        Raise(ActionType::EndDrag);
}

void ZuTrigger::OnRelease(const PointerEvent& event) {
    operationState = Operation::Released;
    // A clip that was hidden under the finger only lets go.
    const bool answers = IsRunning();
    const bool isMeant = answers && !Input::I().WasTakenAway(event.finger);
    if (isMeant) {
        if (!isTappedByHost)
            CheckAction_Click(false);
        CheckSlide();
    }
    dragList.Drop();
    if (answers)
        Raise(ActionType::PressUp);
    if (isMeant && !isTappedByHost && scene.dialect.findsOnRelease && IsOpenGoal())
        FindGoal();
    scene.host.CloseTips();
    rubbing.lastVertical = rubbing.lastHorizontal = 0;
}

void ZuTrigger::LetGo() {
    const Operation before = std::exchange(operationState, Operation::Released);
    if (before == Operation::Released)
        return;
    dragList.Drop();
    Raise(ActionType::PressUp);
    if (before == Operation::Dragging)
        Raise(ActionType::EndDrag);
}

bool ZuTrigger::IsCarrying() const {
    return operationState != Operation::Released && IsShown() && !dragList.IsEmpty();
}

void ZuTrigger::CheckAction_Click(bool forceClick) {
    if (!forceClick &&
        (SquaredDistanceFromPointer(beginPos) > clickDis || Time::Now() - pressDownTime > clickIntervalTime))
        return;
    Invoke(std::exchange(tempClickAction, {}));
    if (!IsOpenGoal() || FindGoal() == scene.dialect.clicksAfterFind)
        CountClick();
}

bool ZuTrigger::IsOpenGoal() const {
    return script->goalItem && !found;
}

bool ZuTrigger::FindGoal() {
    if (!scene.host.CanClickGoalItem(*this))
        return false;
    scene.host.ClickGoalItemHandle(*this);
    found = true;
    Raise(ActionType::GoalItemFound);
    HideItem();
    return true;
}

void ZuTrigger::CountClick() {
    ZuEvent* event = FirstEvent(ActionType::Click);
    if (!event || SquaredDistanceFromPointer(beginPos) > forcedClickDis)
        return;
    if (!event->clickSound.empty())
        scene.host.PlaySound(event->clickSound, false);
    if (currentClickCount == 0 || duralbeClickTimer <= event->clickInterval) {
        ++currentClickCount;
        duralbeClickTimer = 0;
    }
    if (currentClickCount >= event->clickCount) {
        currentClickCount = 0;
        Test(*CurrentClause(), *event);
    }
}

void ZuTrigger::ExpireClicks() {
    const ZuEvent* event = currentClickCount > 0 ? FirstEvent(ActionType::Click) : nullptr;
    if (!event)
        return;
    duralbeClickTimer += Time::Delta();
    if (duralbeClickTimer > event->clickInterval)
        currentClickCount = 0;
}

void ZuTrigger::CheckSlide() {
    Clause* clause = CurrentClause();
    if (!clause)
        return;
    const Vec2 way = Input::I().PointerPixel() - beginPos;
    for (ZuEvent& event : EventsOf(*clause, ActionType::Slide))
        if (event.slideDir <= Direction::Down && HasSlid(way, event.slideDir, event.slideDis))
            Test(*clause, event);
}

} // namespace vistrel::scenes

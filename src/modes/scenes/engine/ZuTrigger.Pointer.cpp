#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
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

// What is no drag yet is a click, also where a screen has so many pixels that it takes more of them.
bool HasPointerLeft(Vec2 screenPixel, float squaredReach) {
    const Vec2 way = Input::I().PointerPixel() - screenPixel;
    const float stillNoDrag = Input::DragThreshold();
    return way.x * way.x + way.y * way.y > std::max(squaredReach, stillNoDrag * stillNoDrag);
}

// As much of that way as the view can go. Of a picture that is seen whole it is nothing.
Vec2 Scrollable(const ScrollView& view, Vec2 way) {
    constexpr float leastUnits = 1;
    const Vec2 room = view.Limits().Size();
    return {view.horizontal && room.x > leastUnits ? way.x : 0, view.vertical && room.y > leastUnits ? way.y : 0};
}

} // namespace

void ZuTrigger::OnPress(const PointerEvent&) {
    scene.mayAskForVideo = true;
    operationState = Operation::Pressed;
    isDragInVain = false;
    beginPos = Input::I().PointerPixel();
    pressDownTime = Time::Now();
    isSecondClick = Input::I().IsInSecondClick();
    rubbing.checkDrag = beginPos;
    rubbing.eratimmer = 0;
    Raise(ActionType::PressDown);
}

void ZuTrigger::OnDragBegin(const PointerEvent& event) {
    operationState = Operation::Dragging;
    Raise(ActionType::BeginDrag);
    // A script that has no use for the drag leaves it to the scene.
    ScrollView* view = heedsDrags ? nullptr : scene.GetNode().GetAbove<ScrollView>();
    scrolled = view && view->IsRunning() && Scrollable(*view, {1, 1}) != Vec2{} ? view : nullptr;
    isDragInVain = !heedsDrags && Input::I().Touches().size() == 1;
    if (scrolled)
        scrolled->OnDragBegin(event);
}

void ZuTrigger::OnDrag(const PointerEvent& event) {
    if (scrolled)
        scrolled->OnDrag(event);
    isDragInVain &= Input::I().Touches().size() == 1;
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
    if (const Vec2 way = Input::I().PointerPixel() - beginPos; scrolled)
        isDragInVain &= Scrollable(*scrolled, way).Length() < way.Length() / 2;
    // A clip that was hidden under the finger only lets go.
    const bool answers = IsRunning();
    if (answers && !Input::I().WasTakenAway(event.finger)) {
        if (!isTappedByHost)
            CheckAction_Click(false);
        CheckSlide();
    }
    dragList.Drop();
    if (answers)
        Raise(ActionType::PressUp);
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
    if (!forceClick && !isDragInVain &&
        (HasPointerLeft(beginPos, clickDis) || Time::Now() - pressDownTime > clickIntervalTime))
        return;
    if (!forceClick && isSecondClick && !countsClicks)
        return;
    Invoke(std::exchange(tempClickAction, {}));
    const int clause = curentLogicID;
    scene.hasCounted = false;
    const bool isOpenGoal = script->goalItem && !found;
    if (!isOpenGoal || FindGoal() == scene.dialect.clicksAfterFind)
        CountClick();
    countsClicks = currentClickCount > 0 || scene.hasCounted || curentLogicID != clause;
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
    if (!event || (!isDragInVain && HasPointerLeft(beginPos, forcedClickDis)))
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

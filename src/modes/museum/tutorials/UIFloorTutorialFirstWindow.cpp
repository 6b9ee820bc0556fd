#include "modes/museum/tutorials/UIFloorTutorialFirstWindow.h"

#include "core/base/ClickGate.h"
#include "core/reports/AdjustHelper.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/script/Pilot.h"
#include "engine/ui/ScrollView.h"
#include "modes/museum/income/Coins.h"
#include "modes/museum/tutorials/Lessons.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel {
namespace {

using museum::MuseumRect;
using museum::MuseumTutorials;
using museum::ProfitManager;

constexpr float cueSeconds = 0.4f;
constexpr double comingSeconds = 6;
constexpr double outOfReachSeconds = 2;
constexpr double restSeconds = 0.5; // for what moves into view by itself

// A gated button would ignore an earlier tap, which the lesson would count.
static_assert(cueSeconds > ClickGate::interval);

} // namespace

void UIFloorTutorialFirstWindow::Wake() {
    Child("handImg")->MoveToFront();
    stage = &GetNode().Add<UITutorialWindow>();
}

void UIFloorTutorialFirstWindow::ShowWindow(const TutorialContextData& contextData) {
    lesson = contextData.index;
    GameCenterController::I().CanPopWindowTwo.Hold(this);
    UnaskedQueue::I().gate.Hold(this);
    SetNodeActive(true);
    stage->Veil();
    StartRoutine(Run(contextData.onComplete));
}

Routine UIFloorTutorialFirstWindow::Run(Action callback) {
    try {
        co_await museum::RunLesson(lesson, *this);
    } catch (const EarlyEnd&) {
        MuseumTutorials::I().NoteEarlyEnd(lesson);
        // The action would only start this lesson again.
        if (!SystemDefine::CompletedMuseumTutorial(lesson))
            callback = {};
    } catch (...) {
        DestoryWindow();
        throw;
    }
    DestoryWindow();
    Invoke(callback);
}

void UIFloorTutorialFirstWindow::DestoryWindow() {
    EndStep();
    ProfitManager& profit = ProfitManager::I();
    profit.TutorialEnd();
    profit.TutorialCanSelCoin = false;
    if (MuseumRect* page = MuseumRect::I()) {
        museum::ForbidStands(false);
        page->EndSweep();
    }
    GameCenterController::I().CanPopWindowTwo.Release(this);
    UnaskedQueue::I().gate.Release(this);
    stage->DestoryWindow();
}

void UIFloorTutorialFirstWindow::LateUpdate() {
    if (const MuseumRect* page = MuseumRect::I(); !page || (!page->IsRunning() && !mayLeaveThePage))
        DestoryWindow();
}

// Steps

bool UIFloorTutorialFirstWindow::IsInReach(const Node& node) const {
    const Vec2 pixel = Pilot::MiddlePixel(node);
    const Button* button = node.Get<Button>();
    if (!node.IsActive() || (button && !button->IsUsable()) || !Rect{{}, Screen::I().pixelSize}.Contains(pixel))
        return false;
    for (const Node* hit : Input::I().RayCast(pixel)) {
        if (hit->IsWithin(node))
            return true;
        // A coin in the way goes with the first tap.
        if (!hit->IsWithin(GetNode()) && !hit->GetAbove<museum::CoinButton>())
            return node.IsWithin(*hit);
    }
    return false;
}

void UIFloorTutorialFirstWindow::BringIntoView(const Node& node) {
    constexpr float scrollSeconds = 0.3f;
    if (const ScrollView* list = node.GetAbove<ScrollView>(); list && !scrolling.IsActive())
        scrolling = tween::Move(list->Content(), list->PositionShowing(node), scrollSeconds);
}

Routine UIFloorTutorialFirstWindow::Guide(Finder<Node> find, Cue cue, Condition isDone) {
    constexpr float openRadius = 300;
    const Ref<Node> handAt = cue.handAt;
    double lastInReach = Time::Now();
    const auto isInReach = [&] {
        // Coins may lie at the foot of a target that is higher than the page.
        const Node* aim = cue.gesture == Gesture::Sweep && handAt ? handAt.Get() : target.Get();
        const bool isReached = aim && IsInReach(*aim);
        if (isReached || !aim)
            lastInReach = Time::Now();
        else if (Time::Now() > lastInReach + restSeconds)
            BringIntoView(*aim);
        return isReached;
    };
    const auto isThere = [&] {
        target = find();
        return isInReach();
    };
    co_await Await(isThere, comingSeconds);
    if ((heldList = target->GetAbove<ScrollView>()))
        heldList->SetEnabled(false);

    if (cue.highlight > 0)
        co_await stage->Spotlight(*target, {openRadius}, {cue.highlight}, cueSeconds);
    else
        co_await Seconds{cueSeconds};
    if (!target)
        throw EarlyEnd();
    if (!cue.say.empty())
        cue.highlight > 0 ? stage->Say(cue.say) : stage->SayAt(cue.say, *target);
    cue.handAt = handAt.Get();
    ShowHand(cue);
    stage->PassThrough(target.Get());
    asked = cue.gesture;

    for (lastInReach = Time::Now(); !isDone();) {
        // In a gesture, the finger may be dragging the target, or something over it.
        if (target && asked != Gesture::Tap && !Input::I().Touches().empty())
            lastInReach = Time::Now();
        else if (!isInReach() && Time::Now() > lastInReach + outOfReachSeconds)
            throw EarlyEnd();
        co_await NextFrame{};
    }
    EndStep();
}

Routine UIFloorTutorialFirstWindow::Click(Finder<Button> find, Cue cue) {
    const Object listening;
    Ref<Button> button;
    bool clicked = false;
    const auto findAndListen = [&]() -> Node* {
        if (Button* found = find(); found != button.Get() && (button = found))
            found->onClick.Add(listening, [&clicked] { clicked = true; });
        return button ? &button->GetNode() : nullptr;
    };
    co_await Guide(findAndListen, cue, [&] { return clicked; });
}

Routine UIFloorTutorialFirstWindow::Announce(std::string_view card, float seconds) {
    Node& shown = *Child(card);
    shown.SetActive(true);
    shown.SetScale(0);
    tween::Scale(shown, 1, cueSeconds).SetEase(Ease::OutBack);
    if (const std::vector<Button*> buttons = shown.GetAll<Button>(); !buttons.empty())
        co_await Click([&] { return buttons.front(); }, {});
    else
        co_await Seconds{seconds};
    shown.SetActive(false);
}

void UIFloorTutorialFirstWindow::Say(std::string_view key, float y) {
    stage->SayLarge(GameUtility::GetText(key), y);
}

Routine UIFloorTutorialFirstWindow::Remark(std::string_view key, Node& subject) {
    stage->SayAt(key, subject);
    co_await Seconds{0.5};
    tween::Delay(this, cueSeconds, [this] { stage->HideBubbles(); });
}

Routine UIFloorTutorialFirstWindow::WaitForAnyTap(float readSeconds, Node* pointAt) {
    if (pointAt)
        stage->HandPulse(*pointAt, true);
    co_await Seconds{readSeconds};
    asked = Gesture::TapAnywhere;
    co_await stage->WaitForTap();
    EndStep();
    co_await NextFrame{};
}

Routine UIFloorTutorialFirstWindow::Await(Condition condition, double seconds) {
    for (const double end = Time::Now() + seconds; !condition();) {
        if (Time::Now() > end)
            throw EarlyEnd();
        co_await NextFrame{};
    }
}

void UIFloorTutorialFirstWindow::Report(int step) const {
    AdjustHelper::SendMuseumDepthReport("noobguide", {}, Concat(lesson, "-", step));
}

void UIFloorTutorialFirstWindow::EndStep() {
    asked = Gesture::None;
    target = nullptr;
    if (ScrollView* list = std::exchange(heldList, {}).Get())
        list->SetEnabled(true);
    stage->Hush();
    stage->Veil();
}

// The hand

void UIFloorTutorialFirstWindow::ShowHand(const Cue& cue) {
    Node& subject = cue.handAt ? *cue.handAt : *target;
    switch (cue.gesture) {
    case Gesture::Stroke:
        return MoveHand(subject, {{-100, -80}, {100, 80}}, 1, LoopType::Yoyo);
    case Gesture::Sweep:
        // Over both rows of coins, which lie just above the subject.
        return MoveHand(subject, {{-400, 90}, {400, 90}, {-400, 10}, {400, 10}}, 2, LoopType::Restart);
    case Gesture::Drag:
        return stage->HandSlide(*target, subject, 1.5f);
    default:
        return stage->HandPulse(subject, cue.mirrored);
    }
}

void UIFloorTutorialFirstWindow::MoveHand(Node& subject, std::vector<Vec2> way, float seconds, LoopType loop) {
    Node& hand = stage->ShowHand({});
    const int legs = static_cast<int>(way.size()) - 1;
    const auto step = [=, this, &hand, subject = Ref(subject)](float passed) {
        const int leg = std::min(static_cast<int>(passed), legs - 1);
        if (subject)
            hand.SetLocalPosition(GetNode().ToLocal(subject->WorldBounds().Center()) +
                                  Lerp(way[leg], way[leg + 1], passed - leg));
    };
    step(0);
    tween::Value(&hand, 0, legs, seconds, step).SetEase(Ease::Linear).SetLoops(Forever, loop);
}

} // namespace vistrel

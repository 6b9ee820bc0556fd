#include "modes/stories/DetectiveTutorial.h"

#include "core/base/Events.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DialogManager.h"
#include "modes/stories/PlHelper.h"
#include "shell/guides/GuideBubble.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel::stories {
namespace {

constexpr float holeSeconds = 0.15f;
constexpr float holeStartRadius = 300;
constexpr float readingSeconds = 2.5f;
constexpr float bubbleGap = 200;
constexpr float handReach = 140; // sideways from the fingertip
constexpr float sideOfScene = 380;

// The clips of the first two stories that the steps are about.
constexpr int slidAside = 17;
constexpr int slidUp = 38;
constexpr int uncovered = 37;

} // namespace

void DetectiveTutorial::Wake() {
    m_Mask = Child("Mask");
    m_Hallow = Child<HollowOutImage>("Hollow");
    m_Dialog = Child<GuideBubble>("Dialog");
    m_Hand = Child("Hand");
    m_Finger = Child("Hand/Finger");
    m_Horizon = Child("Horizon");
    HideAll();
}

// The list rises into view, and the scene may still glide.
void DetectiveTutorial::LateUpdate() {
    if (handTarget)
        m_Hand->SetWorldPosition(handTarget->WorldBounds().Center());
}

void DetectiveTutorial::Hide() {
    SetNodeActive(false);
    tween::KillAll(this);
    Invoke(std::exchange(restore, {}));
    GetNode().Destroy();
}

void DetectiveTutorial::HideAll() {
    for (Node* node : {m_Mask, &m_Hallow->GetNode(), m_Hand, m_Horizon})
        node->SetActive(false);
    m_Dialog->Hide();
}

void DetectiveTutorial::ShowHallowAtBtn(Node& target, float endRadius) {
    m_Hallow->SetNodeActive(true);
    m_Hallow->Follow(&target);
    m_Hallow->SetTarget({}, holeStartRadius, endRadius, holeSeconds, &target);
    ShowHand(target);
}

void DetectiveTutorial::ShowHand(Node& target, Vec2 way) {
    handTarget = target;
    m_Hand->SetActive(true);
    m_Hand->SetWorldPosition(target.WorldBounds().Center());
    // Beside the right edge there is room for it on the left only.
    const bool isCut = m_Hand->Position().x + handReach > GetNode().Size().x / 2;
    m_Finger->SetScale({isCut ? -1.f : 1.f, 1});
    tween::KillAll(*m_Finger);
    m_Finger->SetPosition(way * -0.5f);
    tween::Move(*m_Finger, way * 0.5f, 1.1f).SetLoops(Forever);
}

void DetectiveTutorial::ShowListStep(BaseMenuRect& list, Node& firstCell) {
    GameCenterController::I().CanPopWindow.Hold(this);
    UnaskedQueue::I().gate.Hold(this);
    MenuVisEvent::LeftVisiable(false);
    list.AllowScrolling(false);
    restore = WhileAlive(&list, [&list] {
        MenuVisEvent::LeftVisiable(true);
        list.AllowScrolling(true);
    });
    ShowHallowAtBtn(firstCell, firstCell.WorldBounds().Size().x / Screen::worldPerUnit * 0.53f);
}

void DetectiveTutorial::Show(DelTutorialStep step, DetectiveGameWindow& playWindow) {
    window = &playWindow;
    restore = WhileAlive(window, [&playWindow] {
        playWindow.Scene().ActiveScroll(true);
        playWindow.Dialog().GetTipBackBtn().SetActive(true);
    });
    StartRoutine(Play(step));
}

Routine DetectiveTutorial::Play(DelTutorialStep step) {
    if (step == DelTutorialStep::Step2)
        co_await Step2();
    else if (step == DelTutorialStep::Step3)
        co_await Step3();
    else if (step == DelTutorialStep::Step4)
        co_await Step4();
    else
        co_await Step5();
    DetectiveManager::EndTutorial(step);
    DetectiveManager::I().HideTutorialWindow();
}

Routine DetectiveTutorial::PointAtPanel(std::string textKey) {
    Node& panel = window->Dialog().GetTulRt();
    const Vec2 half = panel.Size() / 2 - Vec2{45, 20};
    constexpr float corner = 36;
    m_Hallow->SetNodeActive(true);
    m_Hallow->Follow(&panel);
    m_Hallow->SetTarget(&panel, {}, {}, corner, corner, half * 2, half, holeSeconds);
    m_Dialog->Show(GameUtility::GetText(textKey), &panel, half.y + 60);
    co_await Seconds{readingSeconds};
    HideAll();
}

// A clip that is missing or gone already needs no lesson.
Routine DetectiveTutorial::AwaitSlide(int clipID, std::string textKey, Vec2 way) {
    const scenes::ZuTrigger* clip = window->Scene().GetTriggerScriptByID(clipID);
    if (!clip || !clip->IsShown())
        co_return;
    ShowHand(clip->GetNode(), way);
    m_Dialog->Show(GameUtility::GetText(textKey), &clip->GetNode(), bubbleGap);
    co_await WaitUntil([clip] { return !clip->IsShown(); });
    HideAll();
}

// Answering a question.
Routine DetectiveTutorial::Step2() {
    const scenes::ZuTrigger* goal = &window->GetCurTarget();
    co_await PointAtPanel("Decode_Guide_1");
    PlHelper::TulReport("guide_check");
    window->Scene().ActiveScroll(false);
    ShowHand(goal->GetNode());
    m_Dialog->Show(GameUtility::GetText("Decode_Guide_2"), &goal->GetNode(), bubbleGap);
    co_await WaitUntil([goal] { return goal->found; });
}

// Looking around.
Routine DetectiveTutorial::Step3() {
    if (!window->CanScroll())
        co_return;
    m_Mask->SetActive(true);
    m_Horizon->SetActive(true);
    ShowHand(*m_Horizon, {-250, 0});
    m_Dialog->Show(GameUtility::GetText("Decode_Guide_3"), m_Horizon, bubbleGap);
    co_await Seconds{0.5};
    Node& layers = window->Scene().GetNode();
    co_await tween::MoveX(layers, layers.Position().x - 250, 1)
        .SetEase(Ease::Linear)
        .SetLoops(2, LoopType::Yoyo)
        .EndsWith(this);
}

// Sliding something aside.
Routine DetectiveTutorial::Step4() {
    window->ScrollTo(-sideOfScene);
    window->Scene().ActiveScroll(false);
    co_await AwaitSlide(slidAside, "Decode_Guide_4", {220, 0});
}

// The magnifier.
Routine DetectiveTutorial::Step5() {
    Node& glass = window->GlassButton();
    window->SetFreeuseGlass();
    ShowHallowAtBtn(glass, 120);
    m_Dialog->Show(GameUtility::GetText("Decode_Guide_13"), &glass, 140);
    const auto isTapped = std::make_shared<bool>(false);
    glass.Get<Button>()->onClick.Add(this, [isTapped] { *isTapped = true; });
    co_await WaitUntil([&isTapped] { return *isTapped; });

    HideAll();
    window->Scene().ActiveScroll(false);
    window->Dialog().GetTipBackBtn().SetActive(false);
    co_await PointAtPanel("Decode_Guide_14");
    window->ScrollTo(sideOfScene);
    co_await AwaitSlide(slidUp, "Decode_Guide_12", {0, 220});
    Invoke(restore);
    DetectiveManager::EndTutorial(DelTutorialStep::Step5);

    const scenes::ZuTrigger* clue = window->Scene().GetTriggerScriptByID(uncovered);
    if (!clue || !clue->IsShown())
        co_return;
    co_await WaitUntil([clue] { return !clue->IsShown(); });
    m_Dialog->Show(GameUtility::GetText("Decode_Guide_15"));
    co_await Seconds{2};
}

// Spares: nothing in the game calls these.
void DetectiveTutorial::ShowClickImg(Node& target, Vec2 offset, Vec2 signs) {
    ShowHand(target);
    tween::KillAll(*m_Finger);
    m_Finger->SetScale(signs);
    m_Finger->SetPosition(offset);
    tween::Move(*m_Finger, offset + Vec2{50 * signs.x, -40 * signs.y}, 0.3f)
        .SetEase(Ease::Linear)
        .SetLoops(Forever, LoopType::Yoyo);
}

} // namespace vistrel::stories

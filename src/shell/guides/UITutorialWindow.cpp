#include "shell/guides/UITutorialWindow.h"

#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/guides/GuideBubble.h"
#include "shell/guides/GuideRoles.h"
#include "shell/guides/GuideTable.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/widgets/HollowOutImage.h"

namespace vistrel {
namespace {

constexpr float openRadius = 960;
constexpr float spotRadius = 120;
constexpr float maxSpotRadius = 300;
constexpr float spotSeconds = 0.4f;
constexpr float bubbleGap = 50;
constexpr float pinchSpread = 2.4f;
constexpr float pinchReach = 300; // of the two hands, when they are furthest apart
constexpr float pinchSeconds = 0.5f;
constexpr float pinchLessonSeconds = 2.5f;
constexpr float handReach = 120; // sideways from the fingertip
constexpr float slideRestSeconds = 0.5f;
constexpr float popSeconds = 0.3f;

Vec2 MiddleOf(const Node& node) {
    return node.WorldBounds().Center();
}

// By a window that the player opens from the level, or by what has been asked for earlier and comes only now.
bool IsInterrupted() {
    constexpr WindowID interruptions[] = {WindowID_Pause, WindowID_Shop2Window, WindowID_TipsFeedBack2Window,
                                          WindowID_GameSuccessB, WindowID_AcquireItem};
    const UICenterMasterManager& windows = UICenterMasterManager::I();
    return std::ranges::any_of(interruptions, [&](WindowID id) { return windows.HasWindowShown(id); });
}

} // namespace

void UITutorialWindow::Wake() {
    hoImg = Child<HollowOutImage>("hollowImg");
    hoNormalColor = hoImg->color;
    dialog = Child<GuideBubble>("dialogImg");
    handImg = Child("handImg");
    zoomAim = Child("Zoom");
    m_Mask = Child<Image>("Mask");
    m_HeadDialog = Child("HeadDialog");
    m_ChristmasHeadDialog = Child("HeadDialog/Owl/Festive");
    m_HeadDialogText = Child<Label>("HeadDialog/Text");
    HideWindow();
}

void UITutorialWindow::ShowWindow(const TutorialContextData& contextData) {
    HideWindow();
    callback = contextData.onComplete;
    GameCenterController::I().CanPopWindow.Hold(this);
    UnaskedQueue::I().gate.Hold(this);
    SetNodeActive(true);
    StartRoutine(Run(contextData.index));
}

Routine UITutorialWindow::Run(int guideId) {
    if (const Guide guide = GuideTable::I().Find(guideId))
        co_await guide(*this);
    Finish();
}

// It has gone before the action runs, which may start the next guide.
void UITutorialWindow::Finish() {
    DestoryWindow();
    Invoke(std::exchange(callback, {}));
}

void UITutorialWindow::HideWindow() {
    ReleaseBackKey();
    UnaskedQueue::I().gate.Release(this);
    Hush();
    HideHole();
    HideMask();
    lifeline.reset();
    SetNodeActive(false);
}

void UITutorialWindow::DestoryWindow() {
    HideWindow();
    GetNode().Destroy();
}

void UITutorialWindow::LateUpdate() {
    if (lifeline && !(*lifeline && (*lifeline)->IsActive()))
        return DestoryWindow();
    if (const bool wasBehind = std::exchange(isBehind, IsInterrupted()); isBehind)
        GetNode().MoveToBack();
    else if (wasBehind)
        GetNode().MoveToFront();
    if (handTarget)
        handImg->SetWorldPosition(MiddleOf(*handTarget));
}

void UITutorialWindow::ReleaseBackKey() {
    GameCenterController::I().CanPopWindow.Release(this);
}

// Masks

void UITutorialWindow::Veil(Node* passThrough) {
    focus = nullptr;
    hoImg->Follow(nullptr);
    tween::KillAll(hoImg->GetNode());
    hoImg->SetNodeActive(true);
    hoImg->color = Color::Clear();
    hoImg->SetTarget(passThrough);
}

Routine UITutorialWindow::Spotlight(Node& subject, Node* passThrough) {
    const Rect bounds = hoImg->GetNode().World().Inverse().Bounds(subject.WorldBounds());
    const float radius = std::clamp(bounds.Size().Length() / 2, spotRadius, maxSpotRadius);
    return Spotlight(subject, {openRadius}, {radius}, spotSeconds, passThrough);
}

Routine UITutorialWindow::Spotlight(Node& subject, Hole from, Hole to, float seconds, Node* passThrough) {
    Veil();
    focus = subject;
    hoImg->Follow(&subject);
    hoImg->SetTarget(passThrough, {}, hoImg->GetNode().ToLocal(MiddleOf(subject)), from.radius, to.radius,
                     from.cornerSize, to.cornerSize, seconds);
    tween::Tint(*hoImg, hoNormalColor, seconds / 2);
    co_await Seconds{seconds};
}

Routine UITutorialWindow::ButtonSpotlight(Node& button, float seconds, float fromRadius, float toRadius) {
    return Spotlight(button, {fromRadius}, {toRadius}, seconds, &button);
}

void UITutorialWindow::PassThrough(Node* target) {
    hoImg->SetTarget(target);
}

void UITutorialWindow::HideHole() {
    focus = nullptr;
    hoImg->SetNodeActive(false);
}

void UITutorialWindow::ShowMask(Shade shade) {
    m_Mask->color = shade == Shade::Dim ? hoNormalColor : Color::Clear();
    m_Mask->SetNodeActive(true);
}

void UITutorialWindow::HideMask() {
    m_Mask->SetNodeActive(false);
}

// Bubbles

void UITutorialWindow::Say(std::string_view key) {
    dialog->Show(GameUtility::GetText(key), focus.Get(), hoImg->HalfSize().y + bubbleGap);
}

void UITutorialWindow::SayAt(std::string_view key, Node& subject) {
    dialog->Show(GameUtility::GetText(key), &subject, subject.Size().y / 2 + bubbleGap);
}

void UITutorialWindow::SayLarge(std::string text, float y, bool festive) {
    m_HeadDialogText->SetText(std::move(text));
    m_ChristmasHeadDialog->SetActive(festive);
    m_HeadDialog->SetActive(true);
    m_HeadDialog->SetY(y);
    m_HeadDialog->SetScale(0.6f);
    tween::Scale(*m_HeadDialog, 1, popSeconds).SetEase(Ease::OutBack);
}

void UITutorialWindow::HideBubbles() {
    dialog->Hide();
    m_HeadDialog->SetActive(false);
}

// The hand

void UITutorialWindow::HandPulse() {
    if (focus)
        HandPulse(*focus);
}

void UITutorialWindow::HandPulse(Node& subject, bool mirrored) {
    Node& hand = ShowHand({});
    // A button may have a place for it where it covers no price.
    Node* place = subject.FindBelow("HandPlace");
    handTarget = place ? place : &subject;
    const Vec2 at = MiddleOf(*handTarget);
    hand.SetWorldPosition(at);
    // Beside the window's edge there may be room on one side only.
    const float side = mirrored ? -1 : 1;
    const bool isCut = GetNode().ToLocal(at).x * side + handReach > GetNode().Size().x / 2;
    hand.SetScale({isCut ? -side : side, 1});
}

void UITutorialWindow::HandSlide(Node& from, Node& to, float seconds, float degrees) {
    // It starts from where the thing lay, also while the player drags that away.
    Node& bed = *from.Parent();
    ShowHand({}).SetWorldPosition(MiddleOf(from));
    handImg->SetRotation(degrees);
    const float loopSeconds = seconds + 2 * slideRestSeconds;
    const auto step = [this, bed = Ref(bed), start = bed.ToLocal(MiddleOf(from)), end = Ref(to), seconds](float time) {
        const float t = Clamp01((time - slideRestSeconds) / seconds);
        if (bed && end)
            handImg->SetWorldPosition(Lerp(bed->ToWorld(start), MiddleOf(*end), t * t * (3 - 2 * t)));
    };
    handtwe = tween::Value(this, 0, loopSeconds, loopSeconds, step).SetEase(Ease::Linear).SetLoops(Forever);
}

Node& UITutorialWindow::ShowHand(Vec2 position) {
    HideHand();
    handImg->SetActive(true);
    handImg->SetScale(1);
    handImg->SetRotation(0);
    handImg->SetPosition(position);
    return *handImg;
}

void UITutorialWindow::HideHand() {
    handtwe.Kill();
    tween::KillAll(*handImg);
    handTarget = nullptr;
    handImg->SetActive(false);
}

Routine UITutorialWindow::PinchDemonstration(IZoomLessonHost& level, std::string_view key) {
    Veil();
    zoomAim->SetActive(true);
    zoomAim->SetLocalPosition({});
    if (const Node* picture = level.Tutor_Picture())
        zoomAim->SetWorldPosition(MiddleOf(*picture));
    dialog->Show(GameUtility::GetText(key), zoomAim, pinchReach);
    co_await Seconds{readSeconds};
    for (const auto& finger : zoomAim->Children())
        tween::Sequence(*finger)
            .Append(tween::Move(*finger, finger->Position() * pinchSpread, pinchSeconds))
            .Wait(pinchSeconds)
            .Append(tween::Move(*finger, finger->Position(), pinchSeconds));
    level.Tutor_Zoom(pinchSeconds);
    co_await Seconds{pinchLessonSeconds};
    Hush();
}

void UITutorialWindow::Hush() {
    HideBubbles();
    HideHand();
    zoomAim->SetActive(false);
}

// Waits

Routine UITutorialWindow::WaitForTap() {
    co_await WaitUntil([] { return Input::I().WasPointerPressed() && !IsInterrupted(); });
}

Routine UITutorialWindow::ReadAndTap() {
    co_await Seconds{readSeconds};
    co_await WaitForTap();
}

Routine UITutorialWindow::WaitForClick(Ref<Button> button) {
    const Object waiting;
    bool clicked = false;
    if (button)
        button->onClick.Add(waiting, [&clicked] { clicked = true; });
    co_await WaitUntil([&] { return clicked || !button; });
}

} // namespace vistrel

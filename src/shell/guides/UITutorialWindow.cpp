#include "shell/guides/UITutorialWindow.h"

#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "shell/ads/AdManager.h"
#include "shell/guides/GuideBubble.h"
#include "shell/guides/GuideTable.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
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

bool IsPaused() {
    return UICenterMasterManager::I().HasWindowShown(WindowID_Pause);
}

} // namespace

void UITutorialWindow::Wake() {
    hoImg = Child<HollowOutImage>("hollowImg");
    hoNormalColor = hoImg->color;
    dialog = Child<GuideBubble>("dialogImg");
    handImg = Child("handImg");
    zoomAim = Child("Zoom");
    Field<Button>("Skip")->onClick.Add(this, [this] { Finish(); });
    HideWindow();
}

void UITutorialWindow::ShowWindow(const TutorialContextData& contextData) {
    HideWindow();
    callback = contextData.onComplete;
    GameCenterController::I().CanPopWindow.Hold(this);
    AdManager::I().offerGate.Hold(this);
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
    GameCenterController::I().CanPopWindow.Release(this);
    AdManager::I().offerGate.Release(this);
    Hush();
    hoImg->SetNodeActive(false);
    focus = nullptr;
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
    if (IsPaused())
        GetNode().MoveToBack();
    if (!focus)
        return;
    const Vec2 world = focus->WorldBounds().Center();
    hoImg->center = hoImg->GetNode().ToLocal(world);
    handImg->SetWorldPosition(world);
}

void UITutorialWindow::Veil() {
    focus = nullptr;
    hoImg->SetNodeActive(true);
    hoImg->color = Color::Clear();
    hoImg->target = nullptr;
}

Routine UITutorialWindow::Spotlight(Node& subject, Node* passThrough) {
    const Rect bounds = hoImg->GetNode().World().Inverse().Bounds(subject.WorldBounds());
    const float radius = std::clamp(bounds.Size().Length() / 2, spotRadius, maxSpotRadius);
    Veil();
    focus = subject;
    hoImg->SetTarget(bounds.Center(), openRadius, radius, spotSeconds, passThrough);
    tween::Tint(*hoImg, hoNormalColor, spotSeconds / 2);
    co_await Seconds{spotSeconds};
}

void UITutorialWindow::Say(std::string_view key) {
    dialog->Show(GameUtility::GetText(key), focus.Get(), hoImg->radius + bubbleGap);
}

void UITutorialWindow::HandPulse() {
    handImg->SetActive(true);
}

void UITutorialWindow::ShowPinch() {
    zoomAim->SetActive(true);
}

void UITutorialWindow::PlayPinch(float seconds) {
    for (const auto& finger : zoomAim->Children())
        tween::Sequence(*finger)
            .Append(tween::Move(*finger, finger->Position() * pinchSpread, seconds))
            .Wait(seconds)
            .Append(tween::Move(*finger, finger->Position(), seconds));
}

void UITutorialWindow::Hush() {
    dialog->Hide();
    handImg->SetActive(false);
    zoomAim->SetActive(false);
}

Routine UITutorialWindow::WaitForTap() {
    co_await WaitUntil([] { return Input::I().WasPointerPressed() && !IsPaused(); });
}

} // namespace vistrel

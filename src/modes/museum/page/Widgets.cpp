#include "modes/museum/page/Widgets.h"

#include "core/content/ImageHeader.h"
#include "core/content/ResourcesUtils.h"
#include "engine/base/Time.h"
#include "engine/io/Bundle.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/SpriteRenderer.h"
#include "modes/museum/page/MuseumRect.h"
#include "shell/shop/RewardContexts.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr float slideSeconds = 0.2f;

} // namespace

void MuseumButton::OnPress(const PointerEvent& event) {
    Button::OnPress(event);
    if (IsUsable())
        onPointerDown.Emit();
}

void MuseumButton::OnRelease(const PointerEvent& event) {
    Button::OnRelease(event);
    onPointerUp.Emit();
}

void MuseumTaskBtn::Wake() {
    GetTaskBtn()->onClick.Add(this, [] {
        UICenterMasterManager::I().ShowWindow(
            WindowID_MuseumTaskWindow, MuseumTaskWindowContextData{.data = MuseumTaskHelper::GetCurrentTaskState()});
    });
}

void MuseumTaskBtn::CheckTask(bool showTip) {
    const MuseumTaskContext task = MuseumTaskHelper::GetCurrentTaskState();
    const bool isDone = task.canComplete && !task.finished;
    Child("CompleteImg")->SetActive(isDone);
    Child("RedDot")->SetActive(!isDone);
    isTipDue = isDone && showTip;
}

void MuseumTaskBtn::Update() {
    if (isTipDue && UnaskedQueue::I().IsIdle()) {
        isTipDue = false;
        GameUtility::ShowTip(GameUtility::GetText("MuseumTip_2"));
    }
}

void StandPanel::Wake() {
    containerRect = Child("Container");
    lockY = containerRect->Position().y;
    GetCloseBtn()->onClick.Add(this, [this] { HideWindow({}); });
}

void StandPanel::LateUpdate() {
    constexpr float margin = 24;
    const Node& page = *GetNode().Parent();
    const float room = page.Size().x - GetNode().Size().x;
    const bool isStandOnTheRight =
        currentData.targetRect && page.ToLocal(currentData.targetRect->WorldPosition()).x > 0;
    GetNode().SetX(isStandOnTheRight ? std::min(margin, room) : std::max(room - margin, 0.f));
}

void StandPanel::ShowWindow(const PaintingListWindowContextData& stand) {
    currentData = stand;
    isShown = true;
    UnaskedQueue::I().gate.Hold(this);
    SetNodeActive(true);
    GetNode().GetOrAdd<CanvasGroup>().interactable = true;
    MuseumRect::I()->ZoomTo(*stand.targetRect);
    enterTwn.Kill();
    containerRect->SetY(lockY);
    enterTwn = tween::MoveY(*containerRect, 0, slideSeconds);
}

void StandPanel::HideWindow(Action onComplete) {
    if (!isShown)
        return Invoke(onComplete);
    MuseumRect::I()->ZoomBack(true);
    SlideOut(std::move(onComplete));
}

void StandPanel::HideKeepingPosition() {
    if (!isShown)
        return;
    MuseumRect::I()->ZoomBack(false);
    SlideOut({});
}

void StandPanel::HideTowards(int floorID) {
    MuseumRect::I()->ZoomBackTo(floorID);
    if (isShown)
        SlideOut({});
}

void StandPanel::SlideOut(Action onComplete) {
    isShown = false;
    UnaskedQueue::I().gate.Release(this);
    OnHiding();
    GetNode().GetOrAdd<CanvasGroup>().interactable = false;
    enterTwn.Kill();
    enterTwn = tween::MoveY(*containerRect, lockY, slideSeconds).OnComplete([this, onComplete] {
        SetNodeActive(false);
        Invoke(onComplete);
    });
}

void StandPanel::HideWindowDirectly() {
    if (std::exchange(isShown, false))
        OnHiding();
    UnaskedQueue::I().gate.Release(this);
    enterTwn.Kill();
    SetNodeActive(false);
}

// Spares: nothing in the game uses these.
float GridLayoutCtrl::Repaire() {
    constexpr int COL = 3, CELLSIZE = 210, SPACING = 18, PADBOTTOM = 12;
    const int rows = (GetNode().ChildCount() + COL - 1) / COL;
    GetNode().SetHeight(rows * CELLSIZE + (rows - 1) * SPACING + PADBOTTOM);
    return GetNode().Size().y;
}

float VerticalLayoutCtrl::Repaire() {
    const VerticalLayout& layout = GetNode().GetOrAdd<VerticalLayout>();
    float height = layout.padding.top + layout.padding.bottom - layout.spacing;
    for (int i = 0; i < GetNode().ChildCount(); ++i)
        height += GetNode().ChildAt(i).Size().y + layout.spacing;
    Repaire(height);
    return height;
}

void ShowFPS::Wake() {
    label = &GetNode().GetOrAdd<Label>();
    label->style.size = 50;
    label->color = {1, 0, 0, 1};

    const BundlePtr atlas = Bundle::Open(ResourcesUtils::StreamingPathHead() + "LEL/Atlas.vexel3d");
    if (!atlas)
        return;
    Log::Error("Atlas.vexel3d");
    for (const Bundle::Entry& entry : atlas->Entries())
        if (entry.kind == Bundle::Kind::Sprite)
            GetNode().AddChild(entry.name).Add<SpriteRenderer>().sprite =
                ImageHeader::Parser2Sprite(entry.bytes, entry.name);
}

void ShowFPS::Update() {
    constexpr float updateInterval = 0.5f;
    ++frames;
    if ((seconds += Time::UnscaledDelta()) >= updateInterval)
        label->SetText(Concat("FPS: ", std::exchange(frames, 0) / std::exchange(seconds, 0.f)));
}

} // namespace vistrel::museum

// The magnifier, the scanner, and what the guide borrows of them.

#include "modes/puzzle/bigmap/UIBigMapModeWindow.h"

#include "core/audio/AudioManager.h"
#include "engine/draw/Screen.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "modes/level/views/TargetRings.h"
#include "modes/puzzle/bigmap/BigMapViews.h"
#include "modes/puzzle/bigmap/FindObjScrollRect.h"
#include "modes/scenes/engine/ZuTrigger.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/widgets/OperateHandle.h"

namespace vistrel {
namespace {

constexpr float findTargetScale = 3; // times the scale at which the whole map is as wide as the canvas
constexpr float focusSeconds = 0.25f;
constexpr float smallestLensRadius = 40;

constexpr int mostScanned = 3;
constexpr float scanGlideSeconds = 0.3f;
constexpr float sweepDownSeconds = 1;
constexpr float sweepUpSeconds = 1.2f;
constexpr float markerSeconds = 0.2f;
constexpr float markerScale = 1.1f;

} // namespace

void UIBigMapModeWindow::RefreshPropsCount() {
    m_TipCount->Show(PropsHelper::GetProp_Glass(), PropsHelper::HasInfiniteGlass());
    m_ScanCount->Show(PropsHelper::GetProp_Scanner());
}

// The magnifier

void UIBigMapModeWindow::TipWindowBtnOnClick() {
    const auto* entry = dynamic_cast<const BigMapShowItem*>(m_Tip->Entry());
    if (!entry || !IsAtRest())
        return;
    const std::vector<BigMapClip*> open = OpenClips();
    if (const auto clip = std::ranges::find(open, entry->SpriteName(), &BigMapClip::goalName); clip != open.end())
        GlassToolOnClick((*clip)->id, true);
    else
        CloseTips();
}

void UIBigMapModeWindow::MarkItem(ItemBase& item) {
    Node& node = item.GetRaycastRect();
    const float scale = std::max(findTargetScale * Screen::designSize.x / recttf_layers->Size().x, overviewScale);
    const float radius = std::max((node.Size() * scale / 2).Length(), smallestLensRadius);
    boosters.targetGlassItem = item;
    node.MoveToFront();
    CloseTips();
    CloseZoom(true);
    CloseScroll(true);
    GlideTo(-item.GetCenterAnchorPosition() * scale, scale, focusSeconds).OnComplete([this, radius] {
        // The player may have been quicker than the lens.
        if (boosters.targetGlassItem)
            GlassToolShowingItem::Fetch().ShowAndFollow(radius, boosters.targetGlassItem->GetRaycastRect());
    });
}

void UIBigMapModeWindow::CloseGlassToolView() {
    StarLevelWindow::CloseGlassToolView();
    CloseZoom(false);
    CloseScroll(false);
}

// The scanner

void UIBigMapModeWindow::ScannerBtnOnClick() {
    if (!IsAtRest())
        return;
    if (PropsHelper::GetProp_Scanner() < 1)
        return OnUseScannerFail();
    boosters.SpendScanner();
    Routines::I().Start(play.get(), Sweep(GetScanItems()));
}

std::vector<BigMapClip*> UIBigMapModeWindow::GetScanItems() const {
    std::vector<BigMapClip*> open = OpenClips();
    std::erase_if(open, [this](const BigMapClip* clip) { return findScanItemDic.contains(clip->id); });
    if (open.empty())
        return {};
    const int area = std::ranges::max(open, {}, &BigMapClip::area)->area;
    std::erase_if(open, [area](const BigMapClip* clip) { return clip->area != area; });

    const int count = static_cast<int>(open.size());
    std::vector<BigMapClip*> chosen;
    for (const int index : GameUtility::GetRandomRangeIndex(0, count, std::min(count, mostScanned)))
        chosen.push_back(open[index]);
    return chosen;
}

// A wide window is lower than an area, also at the smallest scale.
Vec2 UIBigMapModeWindow::PositionShowing(int area, const std::vector<BigMapClip*>& clips) const {
    const Vec2 resting = GetLevelMapAnchorPos(area);
    if (!Screen::I().IsWide() || clips.empty())
        return resting;
    const auto heightOf = [](const BigMapClip* clip) { return clip->GetCenterAnchorPosition().y; };
    const auto [lowest, highest] = std::ranges::minmax(clips, {}, heightOf);
    return {resting.x, -overviewScale * (heightOf(lowest) + heightOf(highest)) / 2};
}

Routine UIBigMapModeWindow::Sweep(std::vector<BigMapClip*> chosen) {
    // From beyond one edge of the view to beyond the other, with its glow trailing.
    const auto moveBeam = [this](float direction, float seconds) {
        const float reach = m_Scroll->Viewport().Size().y / 2;
        m_ScanImage->SetActive(true);
        m_ScanImage->SetScale({1, -direction});
        m_ScanImage->SetY(-direction * reach);
        return tween::MoveY(*m_ScanImage, direction * reach, seconds).SetEase(Ease::Linear).EndsWith(play.get());
    };
    HoldTaps(true);
    m_ScanMask->SetActive(true);
    AudioManager::I().PlaySound(AudioName::Scan);
    const int area = chosen.empty() ? 0 : chosen.front()->area;
    co_await GlideTo(PositionShowing(area, chosen), overviewScale, scanGlideSeconds);
    co_await moveBeam(-1, sweepDownSeconds);
    Routines::I().Start(play.get(), ShowFindScanItem(std::move(chosen)));
    co_await moveBeam(1, sweepUpSeconds);
    for (Node* node : {m_ScanImage, m_ScanMask})
        node->SetActive(false);
    HoldTaps(false);
}

Routine UIBigMapModeWindow::ShowFindScanItem(std::vector<BigMapClip*> chosen) {
    for (BigMapClip* clip : chosen) {
        co_await Seconds{markerSeconds};
        findScanItemDic[clip->id] = FindScanItem::Show(*m_Rings, *clip, markerScale);
    }
}

// For the guide

void UIBigMapModeWindow::CloseZoom(bool close) {
    m_OperateHandle->SetEnabled(!close);
}

void UIBigMapModeWindow::CloseScroll(bool close) {
    m_Scroll->SetEnabled(!close);
}

void UIBigMapModeWindow::Tutor_Zoom(float seconds) {
    constexpr float closer = 1.5f;
    const Vec2 position = recttf_layers->Position();
    const float scale = recttf_layers->Scale().x;
    GlideTo(position * closer, scale * closer, seconds);
    tween::Delay(play.get(), 2 * seconds, [=, this] { GlideTo(position, scale, seconds); });
}

Node* UIBigMapModeWindow::GetFirstBigMapShowItem() {
    const auto open = std::ranges::find(m_Bar->Entries(), false, &ShowingItem::completed);
    return open == m_Bar->Entries().end() ? nullptr : &(*open)->GetNode();
}

Node* UIBigMapModeWindow::GetFirstItem() {
    const std::vector<BigMapClip*> open = OpenClips();
    for (const BigMapShowItem* entry : m_Bar->Entries())
        for (const BigMapClip* clip : open)
            if (clip->goalName == entry->SpriteName() && clip->area == 0 && clip->trigger.IsShown())
                return &clip->GetNode();
    return nullptr;
}

void UIBigMapModeWindow::MarkTulItem(Node& goal) {
    MarkItem(*goal.Get<BigMapClip>());
}

} // namespace vistrel

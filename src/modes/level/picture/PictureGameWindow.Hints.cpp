// The magnifier, the scanner and their buttons, and what the guides may do to the picture.

#include "modes/level/picture/PictureGameWindow.h"
#include "core/base/ABTests.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/AdRemovalOffer.h"

namespace vistrel {
namespace {

constexpr int glassByTip = 2; // of ABTest_005::GetGlassFunctionType
constexpr float zoomSeconds = 0.25f;
constexpr float spotlightSeconds = 0.3f;
constexpr float spotlightStartFactor = 4;

} // namespace

void PictureGameWindow::BindBoosters() {
    BindButton("btn_glassTool", &PictureGameWindow::GlassBtnOnClick);
    BindButton("tipBtn", &PictureGameWindow::TipWindowBtnOnClick);
    BindButton("scanBtn", &PictureGameWindow::ScannBtnOnClick);
    BindButton("m_TakeoutADBtn", &PictureGameWindow::TakeoutADBtnOnClick);
    m_Bar->onEntryTapped.Add(this, [this](ShowingItem_FindObj& entry) { ShowTipWindow(entry); });
}

void PictureGameWindow::TopMenuRefreshShow() {
    const bool offersTakeout = AdRemovalOffer::IsPresented();
    Field("scanBtn")->SetActive(ABTest_005::HaveScanFunction());
    Field("m_TakeoutADBtn")->SetActive(offersTakeout);
    if (offersTakeout)
        AdRemovalOffer::ReportShown(AdRemovalOffer::InLevel);
}

void PictureGameWindow::RefreshPropsCount() {
    for (const char* field : {"glassCount", "tipCount"})
        Field<BoosterCount>(field)->Show(PropsHelper::GetProp_Glass(), HasInfiniteGlass());
    Field<BoosterCount>("scanCount")->Show(PropsHelper::GetProp_Scanner());
}

void PictureGameWindow::TakeoutADBtnOnClick() {
    AdRemovalOffer::OpenWindow(AdRemovalOffer::InLevel, WhileAlive(this, [this] { TopMenuRefreshShow(); }));
}

// The magnifier

void PictureGameWindow::GlassBtnOnClick() {
    // What the scanner has ringed needs no second hint, while there is anything else.
    const std::vector<SpriteClip*> unrevealed = m_Scanner->Unrevealed(spriteClips);
    GlassToolOnClick(unrevealed.empty() ? anyTarget : unrevealed.front()->id, true);
}

void PictureGameWindow::ShowTipWindow(ShowingItem_FindObj& entry) {
    if (!IsInGame || ABTest_005::GetGlassFunctionType() != glassByTip || progress->IsFound(entry.id))
        return;
    if (m_Tip->Entry() == &entry)
        return m_Tip->CloseTipWindow();
    m_Bar->MoveShowingItemToCenter(entry);
    m_Tip->ShowTipWindow(entry);
}

void PictureGameWindow::TipWindowBtnOnClick() {
    if (const ShowingItem_FindObj* entry = m_Tip->Entry())
        GlassToolOnClick(entry->id, true);
}

SpriteClip* PictureGameWindow::FindOneItem() {
    const auto open = std::ranges::find(spriteClips, false, &SpriteClip::completed);
    return open == spriteClips.end() ? nullptr : FindTargetItem((*open)->id);
}

SpriteClip* PictureGameWindow::FindTargetItem(int id) {
    const auto found = std::ranges::find(spriteClips, id, &SpriteClip::id);
    if (found == spriteClips.end() || (*found)->completed)
        return nullptr;
    currentTagetID = (*found)->targetSpriteName;
    return *found;
}

void PictureGameWindow::MarkItem(ItemBase& item) {
    targetGlassItem = item;
    item.GetNode().MoveToFront();
    m_Tip->CloseTipWindow();
    GetErrorItem().Hide();
    limitTimeAD->Hide();
    if (const auto* target = dynamic_cast<const SpriteClip*>(&item)) {
        m_Bar->MoveShowingItemToCenter(*m_Bar->GetShowingItemForID(target->id));
        m_Scanner->Forget(*target);
    }
    CloseZoom(true);
    maskObj->SetActive(true);
    MoveToSpriteClipSite(item, [this] { ShowSpotlight(); });
}

void PictureGameWindow::ShowSpotlight() {
    maskObj->SetActive(false);
    if (!targetGlassItem)
        return;
    CloseScroll(true);
    Node& area = targetGlassItem->GetRaycastRect();
    const float radius = area.Size().Length() / 2 * m_View->RestScale() * PictureView::findTargetScale;
    GlassToolShowingItem& spotlight = GlassToolShowingItem::Fetch();
    // As a part of this window it stays behind the pause window.
    spotlight.GetNode().SetParent(GetNode());
    spotlight.ShowAndFollow(radius * spotlightStartFactor, radius, spotlightSeconds, area);
}

void PictureGameWindow::CloseGlassToolView() {
    BaseGameWindow::CloseGlassToolView();
    CloseZoom(false);
    CloseScroll(false);
}

// The scanner

void PictureGameWindow::ScannBtnOnClick() {
    const std::vector<SpriteClip*> candidates = m_Scanner->Unrevealed(spriteClips);
    if (candidates.empty())
        return m_Scanner->Remind();
    if (PropsHelper::GetProp_Scanner() < 1)
        return OnUseScannerFail();
    SpendScanner();
    limitTimeAD->Hide();
    maskObj->SetActive(true);
    m_Scanner->Scan(candidates, traits.scanPace, [this] { maskObj->SetActive(false); });
}

// For the guides

ShowingItem_FindObj* PictureGameWindow::GetShowingItemForID(int id) const {
    return m_Bar->GetShowingItemForID(id);
}

void PictureGameWindow::MoveShowingItemToCenter(const ShowingItem_FindObj& entry, Action onComplete) {
    m_Bar->MoveShowingItemToCenter(entry, std::move(onComplete));
}

void PictureGameWindow::MoveToSpriteClipSite(ItemBase& item, Action onComplete) {
    zoomedItem = item;
    CloseScroll(true);
    m_View->GlideTo(PictureView::findTargetScale, item.GetCenterAnchorPosition(), zoomSeconds);
    tween::Delay(play.get(), zoomSeconds, [this, onComplete] {
        CloseScroll(false);
        Invoke(onComplete);
    });
}

void PictureGameWindow::CloseZoom(bool close) {
    m_View->AllowZoom(!close);
}

void PictureGameWindow::CloseScroll(bool close) {
    m_View->AllowPan(!close);
}

void PictureGameWindow::Tutor_Zoom(float seconds) {
    m_View->DemonstrateZoom(seconds);
}

} // namespace vistrel

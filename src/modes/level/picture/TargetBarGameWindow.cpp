#include "modes/level/picture/TargetBarGameWindow.h"

#include "modes/level/picture/BoosterCount.h"
#include "modes/level/picture/PictureGameWindow.h"
#include "modes/level/picture/Scanner.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/picture/TargetTip.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/ItemBase.h"
#include "modes/level/views/ShowingItem_FindObj.h"
#include "modes/level/views/SpriteClip.h"
#include "modes/level/views/TargetRings.h"
#include "shell/player/PropsHelper.h"

namespace vistrel {
namespace {

constexpr float hopScale = 1.25f;
constexpr float hopSeconds = 0.16f;

} // namespace

void TargetBarGameWindow::InitWindowOnAwake() {
    PictureGameWindow::InitWindowOnAwake();
    m_Bar = Field<TargetBar>("bar");
    m_Tip = &GetNode().GetOrAdd<TargetTip>();
    m_Scanner = &GetNode().GetOrAdd<Scanner>();
    m_TipCount = Field<BoosterCount>("tipCount");
    m_ScanCount = Field<BoosterCount>("scanCount");
    btn_glassTool->SetActive(false); // a target's tip takes its place
    m_Rings = Field("rings");
    BindButton("tipBtn", [this] { TipWindowBtnOnClick(); });
    BindButton("scanBtn", [this] { ScannBtnOnClick(); });
    m_Bar->onEntryTapped.Add(this, [this](ShowingItem_FindObj& entry) { ShowTipWindow(entry); });
}

void TargetBarGameWindow::RefreshText() {
    m_Bar->RefreshText();
}

void TargetBarGameWindow::OnPlayStarted() {
    m_Bar->CheckShowingItemsOnCenter();
}

void TargetBarGameWindow::EndPlay() {
    m_Tip->CloseTipWindow();
    m_Scanner->Clear();
    m_Bar->Clear();
    m_Rings->DestroyChildren();
    PictureGameWindow::EndPlay();
}

// The bar

void TargetBarGameWindow::AddTarget(SpriteClip& target, SpritePtr icon) {
    PictureGameWindow::AddTarget(target);
    m_Bar->Add(target.id, std::move(icon), target.targetSpriteName);
}

ShowingItem_FindObj* TargetBarGameWindow::GetShowingItemForID(int id) const {
    return m_Bar->GetShowingItemForID(id);
}

void TargetBarGameWindow::MoveShowingItemToCenter(const ShowingItem_FindObj& entry, Action onComplete) {
    m_Bar->MoveShowingItemToCenter(entry, std::move(onComplete));
}

void TargetBarGameWindow::ShowEarlierFind(SpriteClip& target) {
    GetShowingItemForID(target.id)->Complete(false);
}

// Targets and entries last as long as the play does.
void TargetBarGameWindow::ShowFind(SpriteClip& target, bool passed) {
    m_Scanner->Forget(target);
    Celebration::Found({target.GetCenterWorldPosition()});
    Node& node = target.GetNode();
    node.MoveToFront();
    tween::Scale(node, node.Scale() * hopScale, hopSeconds).SetLoops(2, LoopType::Yoyo);
    FindItem::Show(*m_Rings, target);

    ShowingItem_FindObj& entry = *GetShowingItemForID(target.id);
    if (!traits.showStarAnim) {
        Celebration::Land(entry.GetCenterWorldPosition());
        return Land(entry, passed);
    }
    m_Bar->MoveShowingItemToCenter(entry);
    Celebration::Fly({.from = target.GetCenterWorldPosition(),
                      .to = m_Bar->LandingPoint(entry),
                      .owner = play.get(),
                      .onLanded = [this, &entry, passed] { Land(entry, passed); }});
}

void TargetBarGameWindow::Land(ShowingItem_FindObj& entry, bool passed) {
    entry.Complete(true);
    CheckComplete(passed);
    if (ShownCount() == FoundCount()) // else the next star would miss its entry
        m_Bar->CheckShowingItemsOnCenter();
}

// Boosters

void TargetBarGameWindow::RefreshPropsCount() {
    PictureGameWindow::RefreshPropsCount();
    m_TipCount->Show(PropsHelper::GetProp_Glass(), PropsHelper::HasInfiniteGlass());
    m_ScanCount->Show(PropsHelper::GetProp_Scanner());
}

void TargetBarGameWindow::ShowTipWindow(ShowingItem_FindObj& entry) {
    if (!IsInGame() || progress->IsFound(entry.id))
        return;
    m_Bar->MoveShowingItemToCenter(entry);
    m_Tip->ShowTipWindow(entry);
}

void TargetBarGameWindow::CloseTipWindow() {
    m_Tip->CloseTipWindow();
}

void TargetBarGameWindow::TipWindowBtnOnClick() {
    if (const ShowingItem* entry = m_Tip->Entry())
        GlassToolOnClick(entry->id, true);
}

void TargetBarGameWindow::MarkItem(ItemBase& item) {
    m_Tip->CloseTipWindow();
    Field("boosters")->SetActive(false); // what is marked may lie below a button
    if (const auto* target = dynamic_cast<const SpriteClip*>(&item))
        m_Bar->MoveShowingItemToCenter(*GetShowingItemForID(target->id));
    PictureGameWindow::MarkItem(item);
}

void TargetBarGameWindow::CloseGlassToolView() {
    PictureGameWindow::CloseGlassToolView();
    Field("boosters")->SetActive(true);
}

void TargetBarGameWindow::ScannBtnOnClick() {
    if (PropsHelper::GetProp_Scanner() < 1)
        return OnUseScannerFail();
    if (progress->IsComplete())
        return;
    boosters.SpendScanner();
    HoldTaps(true);
    m_Scanner->Scan(m_Scanner->Unrevealed(Targets()), traits.scanPace, [this] { HoldTaps(false); });
}

} // namespace vistrel

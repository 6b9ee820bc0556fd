// How UIMenuWindow goes from one panel to another.

#include "shell/menu/UIMenuWindow.h"
#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/FestivalHelper.h"
#include "core/config/PlayerStore.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/menu/bars/MenuBottomBar.h"
#include "shell/menu/bars/MenuLeftItemList.h"
#include "shell/menu/bars/ViceTopMenu.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/FestivalStyleTool.h"
#include "shell/player/Under18Helper.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr double entrySeconds = 1;
constexpr int panelPageType = 2;

// The first panel of a family that the player may open; else one whose lock can be explained.
int FirstPanelOf(ModeFamily family) {
    const std::vector<int> ids = MenuPanels::InFamily(family);
    if (const auto open = std::ranges::find_if(ids, [](int id) { return MenuPanels::IsOpen(id); });
        open != ids.end() && MenuPanels::IsOpen(family))
        return *open;
    return ids.front();
}

// The lock on decode is only a mark, and find hidden opens at the first try when it asks for no level.
bool TryOpen(int panelID) {
    PlayerStore& store = PlayerStore::I();
    if (panelID == PanelID::FindHide && ABTest_007::GetFindHideUnlockCondition() <= 0 &&
        !std::exchange(store.props.unlockFindHide, true))
        store.WriteProps();
    return panelID == PanelID::Decode || MenuPanels::IsOpen(panelID);
}

} // namespace

bool UIMenuWindow::IsFindMode(int index) {
    const PanelRow* row = MenuPanels::Find(index);
    return row && row->family == ModeFamily::Find;
}

void UIMenuWindow::GotoTargetPanel(int index, bool needMove, bool forceShow) {
    needMoveThisTime = needMove;
    if (index == PanelID::LastFind) {
        if (IsFindMode(currentPanelID))
            return;
        index = MenuPanels::IsOpen(lastviceid) ? lastviceid : FirstPanelOf(ModeFamily::Find);
    }
    if (!MenuPanels::Find(index) || (index == currentPanelID && !forceShow))
        return;

    currentPanelID = index;
    if (index == PanelID::Museum)
        CloseDailyBonus();
    UICenterMasterManager::I().CloseTootip();
    if (IsShown())
        EnterAnimation({});
}

void UIMenuWindow::OnModeButton(ModeFamily family) {
    if (family == ModeFamily::Museum)
        AdjustHelper::SendMuseumBtnDepthReport("art");
    if (family == ModeFamily::Decode ? !TryOpen(PanelID::Decode) : !MenuPanels::IsOpen(family))
        return UnlockModeUtils::ShowLockedTip(FirstPanelOf(family));
    if (family != ModeFamily::Find)
        return GotoTargetPanel(FirstPanelOf(family));

    GotoTargetPanel(PanelID::LastFind);
    MenuGuides::FinishFindModeHint();
    bottomBar->ShowFindModeHint(false);
    MakeRoomForBars();
}

void UIMenuWindow::OnModeTab(int panelID) {
    if (TryOpen(panelID))
        GotoTargetPanel(panelID);
    else
        UnlockModeUtils::ShowLockedTip(panelID);
}

void UIMenuWindow::ForceFreshCurrentRect() {
    if (BaseMenuRect* panel = FindPanel(PanelID::Decode); panel && panel->IsRunning()) {
        panel->Hide();
        panel->Show({});
    }
}

void UIMenuWindow::MoveToFirstItemPos() {
    if (BaseMenuRect* panel = FindPanel(currentPanelID))
        panel->MoveToFirstUnlockItem();
}

void UIMenuWindow::DecodeRectToFirstLevel() {
    GotoTargetPanel(PanelID::Decode);
    if (BaseMenuRect* panel = FindPanel(PanelID::Decode))
        panel->MoveToFirstUnlockItem();
}

void UIMenuWindow::DecodeRectToFirstLimitTimeLevel() {
    GotoTargetPanel(PanelID::Decode, false);
    if (BaseMenuRect* panel = FindPanel(PanelID::Decode))
        panel->MoveToFirstLimitLevelItem();
}

void UIMenuWindow::UnlockAllADLevel() {
    for (const auto& [id, panel] : panels)
        if (panel)
            panel->UnlockAllADLevel();
}

// The step that every show, every switch and every change of language runs.
void UIMenuWindow::EnterAnimation(Action onComplete) {
    Debuger::Log("已进入主菜单");
    const BaseMenuRect* previous = FindPanel(lastPanelID);
    const float stopInterval = previous ? previous->StopInterval() : BaseMenuRect::usualStopInterval;
    if (lastPanelID == PanelID::None)
        currentPanelID = PanelID::Decode;
    if (IsFindMode(currentPanelID))
        lastviceid = currentPanelID;
    for (const auto& [id, panel] : panels)
        if (panel && (id != currentPanelID || !panel->StaysOnReentry()))
            panel->Hide();
    OnlineParaManager::I().RemoveBanndedListAction();
    if (currentPanelID != PanelID::Museum)
        PlReportHelper::PublicContentReport(PlAreaID::Non);

    const PanelRow& row = *MenuPanels::Find(currentPanelID);
    ShowBars(row);
    ShowPanel(row, std::exchange(lastPanelID, currentPanelID) != currentPanelID);

    if (BlockAdManager& houseAds = BlockAdManager::I(); !houseAds.adsReady || !houseAds.CanShowAD)
        houseAds.StartLoadAds();
    m_BottomMask->SetActive(true);
    bottomMaskTimer.Kill();
    bottomMaskTimer = tween::Delay(this, stopInterval, [this] { m_BottomMask->SetActive(false); });
    StartRoutine(FinishEntry(std::move(onComplete)));
    SendLoadOver();
}

// A later entry does not end it; hiding the menu does.
Routine UIMenuWindow::FinishEntry(Action onComplete) {
    co_await Seconds{entrySeconds};
    ChangeMask(false);
    Invoke(onComplete);
    AdjustHelper::SendStarReport();
}

void UIMenuWindow::ShowBars(const PanelRow& row) {
    const bool isMuseum = row.family == ModeFamily::Museum;
    bottomBar->Select(row.family);
    bottomBar->ShowFindModeHint(MenuGuides::NeedsFindModeHint());
    viceTopMenu->Select(row.id);

    MakeRoomForBars();

    m_MenuLeftItemList->SetNodeActive(!isMuseum);
    if (!isMuseum)
        m_MenuLeftItemList->CheckAllItem();
    if (row.family == ModeFamily::Decode)
        m_FestivalLevelList->Show();
    else
        m_FestivalLevelList->Hide();
    m_FestivalStyleTool->ShowAnim(FestivalHelper::CurrentFestivalType(), !isMuseum);
}

// The hint above the lower bar has its own height in a wide window.
void UIMenuWindow::Update() {
    if (m_Page->GetInsets().bottom != bottomBar->FindModeHintHeight())
        MakeRoomForBars();
}

void UIMenuWindow::MakeRoomForBars() {
    m_Page->Stretch({.top = viceTopMenu->Height(), .bottom = bottomBar->FindModeHintHeight()});
}

void UIMenuWindow::ShowPanel(const PanelRow& row, bool changed) {
    if (!row.visitedKey.empty())
        KeyValueUtils::SetInt(row.visitedKey, 0);
    if (!row.tutorKey.empty())
        KeyValueUtils::SetFlag(row.tutorKey);
    if (row.id == PanelID::BigMap)
        UnlockModeUtils::CheckOtherModeBtnReport(true, SubGameType::FindLarge);
    if (row.id == PanelID::Detective2)
        UnlockModeUtils::CheckOtherModeBtnReport(true, SubGameType::Detective);

    BaseMenuRect& panel = MakePanel(row.id);
    if (row.family == ModeFamily::Decode)
        panel.needMove = std::exchange(needMoveThisTime, true);
    panel.Show({});
    if (row.id == PanelID::Decode)
        OnlineParaManager::I().RegisterBannedListAction(this, [this] {
            Debuger::Log(Format("屏蔽关卡：数量:{0}", Under18Helper::GetDecodeBannedList().size()));
            ForceFreshCurrentRect();
        });
    bottomBar->RefreshLocks();
    if (changed && !row.pageEvent.empty())
        AdjustHelper::SendPageOpenEvent(row.pageEvent, panelPageType);
}

BaseMenuRect& UIMenuWindow::MakePanel(int id) {
    if (!FindPanel(id))
        panels[id] = MenuPanels::I().Original(id)->Clone(*LevelContainer).Get<BaseMenuRect>();
    return *panels[id];
}

BaseMenuRect* UIMenuWindow::FindPanel(int id) const {
    const auto found = panels.find(id);
    BaseMenuRect* panel = found == panels.end() ? nullptr : found->second.Get();
    return panel && !panel->GetNode().IsDoomed() ? panel : nullptr;
}

} // namespace vistrel

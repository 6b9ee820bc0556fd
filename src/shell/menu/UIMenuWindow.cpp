#include "shell/menu/UIMenuWindow.h"

#include "core/audio/AudioManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/menu/bars/MenuBottomBar.h"
#include "shell/menu/bars/MenuLeftItemList.h"
#include "shell/menu/bars/MenuTopContent.h"
#include "shell/menu/bars/ViceTopMenu.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/AcquirePicHelper.h"
#include "shell/player/FestivalStyleTool.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {

UIMenuWindow* UIMenuWindow::Find() {
    return UICenterMasterManager::I().GetGameWindowScript<UIMenuWindow>(WindowID_Menu);
}

void UIMenuWindow::InitWindowOnAwake() {
    m_Page = Field("Page");
    LevelContainer = Field("LevelContainer");
    m_TopContainer = Field("TopContainer");
    m_LeftContainer = Field("LeftContainer");
    m_BottomMask = Field("BottomMask");
    maskImg = Child("maskImage");
    topContent = m_TopContainer->Child<MenuTopContent>("MenuTopContent");
    viceTopMenu = m_TopContainer->Child<ViceTopMenu>("ViceTopContainer");
    bottomBar = Field<MenuBottomBar>("BottomContainer");
    m_MenuLeftItemList = m_LeftContainer->Child<MenuLeftItemList>("MenuLeftItemList");
    m_FestivalLevelList = m_LeftContainer->Child<FestivalLevelList>("FestivalLevelList");
    m_FestivalStyleTool = &GetNode().GetOrAdd<FestivalStyleTool>();

    bottomBar->onChosen.Add(this, [this](ModeFamily family) { OnModeButton(family); });
    viceTopMenu->onChosen.Add(this, [this](int panelID) { OnModeTab(panelID); });
    viceTopMenu->onResized.Add(this, [this] { MakeRoomForBars(); });
    returnPreLogic = [this] { return ReturnLogic(); };
    EventRegister::MMEventStartListening<MenuVisEvent>(this);
}

// Showing and hiding

void UIMenuWindow::ShowWindow(const WindowContext& context) {
    PlayerDataHelper::OnlineDayCheckin();
    UIWindowBase::ShowWindow(context);
    UnlockModeUtils::CheckAllGameModeUnlockState();
    RefreshMenuBottomBtn();
    ChangeMask(true);
    // One may have become ready while the player was away. The first begins with the first visit to its list.
    if (AcquirePicHelper::HasTargetAcquireStateFindHideLevel(AcquireState::InTiming))
        AcquirePicHelper::CalculateFindHideAcquiredPicture();
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Menu);

    const int guide = MenuGuides::CheckTutorial();
    if (!first)
        return EnterAnimation([this, guide] { CompleteLaterShow(guide); });
    BeginFirstShow();
    if (std::exchange(needAction, true))
        EnterAnimation([this, guide] { CompleteFirstShow(guide); });
    else
        EnterAnimation({});
}

void UIMenuWindow::HideWindow(Action onComplete) {
    ChangeMask(false);
    DestroyModeRes();
    UIWindowBase::HideWindow(std::move(onComplete));
}

void UIMenuWindow::HideWindowDirectly() {
    ChangeMask(false);
    DestroyModeRes();
    UIWindowBase::HideWindowDirectly();
}

void UIMenuWindow::ShowDecodePanel(bool forceShow) {
    UnlockModeUtils::CheckAllGameModeUnlockState();
    RefreshMenuBottomBtn();
    GotoTargetPanel(PanelID::Decode, true, forceShow);
}

void UIMenuWindow::DestroyModeRes() {
    OnlineParaManager::I().RemoveBanndedListAction();
    for (const auto& [id, panel] : panels)
        if (panel) {
            panel->Hide();
            panel->DestroyUnUseRes();
        }
    m_FestivalStyleTool->ActiveFestivalAnim(false);
    ResourcesUtils::ClearAssetDic();
}

// A hidden menu gets its texts at its next show.
void UIMenuWindow::RefreshText() {
    if (IsShown())
        EnterAnimation({});
}

bool UIMenuWindow::ReturnLogic() {
    UICenterMasterManager& manager = UICenterMasterManager::I();
    if (!GameCenterController::I().IsNormalReturn())
        VexelAgent::Return(ReturnState::Refresh, 0);
    else if (!manager.GetGameWindow(WindowID_Confirm))
        manager.ShowWindow(WindowID_Confirm,
                           ConfirmContextData{.text = GameUtility::GetText("ExitGame"),
                                              .confirmCallback = [] { VexelAgent::Return(ReturnState::Normal, 0); }});
    return true;
}

// The bars

void UIMenuWindow::RefreshMenuBottomBtn() {
    bottomBar->RefreshModeSequence();
    bottomBar->RefreshLocks();
    viceTopMenu->Refresh();
    topContent->Refresh();
}

Node& UIMenuWindow::Level() const {
    return topContent->GetHeadT();
}

Node& UIMenuWindow::GetModeBtn(ModeFamily family) const {
    return bottomBar->ButtonOf(family);
}

void UIMenuWindow::OnMMEvent(const MenuVisEvent& event) {
    if (event.type == MenuVisEvent::leftType)
        m_MenuLeftItemList->ChangeVisiable(event.leftShow);
}

void UIMenuWindow::ChangeVisiable(bool show) {
    TransparencyWindow(!show);
}

void UIMenuWindow::ChangeMask(bool showMask) {
    maskImg->SetActive(showMask);
    // What is due on entering comes first.
    if (showMask)
        UnaskedQueue::I().gate.Hold(*maskImg);
    else
        UnaskedQueue::I().gate.Release(*maskImg);
}

void UIMenuWindow::ActiveAllRect(bool active) {
    m_LeftContainer->SetActive(active);
    m_TopContainer->SetActive(active);
    bottomBar->SetNodeActive(active);
    m_FestivalStyleTool->ActiveFestivalAnim(active);
}

// Sub-games. Their areas have the numbers of their panels.

void UIMenuWindow::EnterSubGame(PlAreaID areaID) {
    using enum PlAreaID;
    GameCenterController& hub = GameCenterController::I();
    hub.IsInMainGame = false;
    UnaskedQueue::I().gate.Hold(this);
    if (BaseMenuRect* museum = FindPanel(PanelID::Museum))
        museum->DestroyUnUseRes();
    AudioManager::I().StopMusic();
    if (areaID == FindLarge || areaID == BlackWhite || areaID == AIFind || areaID == Del2)
        hub.returnLogicAction.Clear();
    for (const int id : {PanelID::BigMap, PanelID::FindCat, PanelID::Detective2})
        if (id != static_cast<int>(areaID))
            ReleaseList(id);
}

void UIMenuWindow::ExitSubGame(PlAreaID) {
    GameCenterController& hub = GameCenterController::I();
    hub.IsInMainGame = true;
    UnaskedQueue::I().gate.Release(this);
    PlReportHelper::PublicContentReport(PlAreaID::Non);
    AudioManager::I().StartMusic();
    hub.returnLogicAction.Clear();
}

void UIMenuWindow::ReleaseSubGameList() {
    ReleaseList(PanelID::BigMap);
    ReleaseList(PanelID::FindCat);
}

void UIMenuWindow::ReleaseList(int id) {
    if (BaseMenuRect* panel = FindPanel(id))
        panel->ReleaseList();
}

template WindowClass ClassOf<UIMenuWindow>();

// Spares: nothing in the game calls these.
void UIMenuWindow::RestartMenu() {
    ResetMenuData(true);
    UICenterMasterManager& manager = UICenterMasterManager::I();
    if (!manager.GetGameWindow(WindowID_GameTypeSelectWindow))
        manager.ShowWindow(WindowID_Menu);
}

void UIMenuWindow::ResetMenuData(bool needEnterAction) {
    MenuGuides::Reset();
    UICenterMasterManager::I().HideAllShownWindow(false);
    lastPanelID = PanelID::None;
    first = true;
    needAction = needEnterAction;
}

void UIMenuWindow::RefreshNameText() {
    topContent->RefreshNameText();
}

float UIMenuWindow::GetTopHeight() const {
    constexpr float extraRoom = 55;
    return m_TopContainer->Size().y + extraRoom;
}

void UIMenuWindow::MoveToTargetItemPos(int levelID) {
    if (BaseMenuRect* panel = FindPanel(PanelID::Decode); panel && currentPanelID == PanelID::Decode)
        panel->MoveToTargetSite(levelID, {});
}

} // namespace vistrel

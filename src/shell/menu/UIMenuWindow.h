#pragma once

#include "core/base/Events.h"
#include "engine/motion/Routine.h"
#include "shell/hub/WindowRoles.h"
#include "shell/menu/MenuPanels.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel {

class BaseMenuRect;
class FestivalLevelList;
class FestivalStyleTool;
class MenuBottomBar;
class MenuLeftItemList;
class MenuTopContent;
class ViceTopMenu;

// The home screen: the bars, and between them the panel of one mode. It is defined in UIMenuWindow.cpp (showing and
// hiding), .Switching.cpp (the panels) and .Prompts.cpp (what it brings up by itself).
class UIMenuWindow : public UIWindowBase,
                     public IAccountMenu,
                     public IAdLockedList,
                     public IFirstItemList,
                     public ISubGameMenu,
                     public ITaskMenu,
                     public MMEventListener<MenuVisEvent> {
public:
    // Shown or hidden; null until it is made.
    static UIMenuWindow* Find();

    // By PanelID. An id that is no panel is ignored.
    void GotoTargetPanel(int index, bool needMove = true, bool forceShow = false) override;
    // Only the decode panel, while it is shown.
    void ForceFreshCurrentRect() override;
    // The panel of the latest entry.
    int GetLastPanelID() const { return lastPanelID; }
    static bool IsFindMode(int index);
    // Null until that panel has been shown.
    BaseMenuRect* FindPanel(int id) const;
    // These three switch to the decode panel. The last two scroll it.
    void MuseumGotoDecode() { GotoTargetPanel(PanelID::Decode); }
    void DecodeRectToFirstLevel() override;
    void DecodeRectToFirstLimitTimeLevel() override;
    void MoveToFirstItemPos() override;
    void UnlockAllADLevel() override;

    // The locks, and the player's own bar.
    void RefreshMenuBottomBtn();
    Node& Level() const override;
    // The button of the bottom bar, for a guide to point at.
    Node& GetModeBtn(ModeFamily family) const;

    void ChangeVisiable(bool show) override;
    void ChangeMask(bool showMask);
    void ActiveAllRect(bool active) override;
    void DestroyModeRes() override;
    void ShowDecodePanel(bool forceShow) override;
    void EnterSubGame(PlAreaID areaID) override;
    void ExitSubGame(PlAreaID areaID) override;
    void ReleaseSubGameList() override;

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;
    void RefreshText() override;
    void Update() override;
    using UIWindowBase::OnMMEvent;
    void OnMMEvent(const MenuVisEvent& event) override;

    // Spares: nothing in the game calls these.
    void RefreshNameText();
    // Back to the state of the first show.
    void RestartMenu();
    void ResetMenuData(bool needEnterAction);
    // Everything around the panel.
    void HideAllOther() { ActiveAllRect(false); }
    void ShowAllOther() { ActiveAllRect(true); }
    float GetTopHeight() const;
    // Scrolls the decode panel to that level, while it is the current one.
    void MoveToTargetItemPos(int levelID);

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = fullPage,
                .sortID = 900,
                .windowData = {.windowSite = UIWindowSite::Bottom,
                               .showMode = UIWindowShowMode::HideOtherWindow,
                               .forceClearNavigation = true}};
    }
    void InitWindowOnAwake() override;
    bool KeepWhenHidden() const override { return true; }
    bool ReturnLogic();

    void OnModeButton(ModeFamily family);
    void OnModeTab(int panelID);
    void EnterAnimation(Action onComplete);
    Routine FinishEntry(Action onComplete);
    void ShowBars(const PanelRow& row);
    void ShowPanel(const PanelRow& row, bool changed);
    void MakeRoomForBars();
    BaseMenuRect& MakePanel(int id);
    void ReleaseList(int id);

    void BeginFirstShow();
    void CompleteFirstShow(int guide);
    void CompleteLaterShow(int guide);
    static void CheckTable();
    void AnnounceDailyBonus();
    bool ShowDailyBonus();
    void CloseDailyBonus();
    void SendLoadOver();

    Node* m_Page = nullptr;
    Node* LevelContainer = nullptr;
    Node* m_TopContainer = nullptr;
    Node* m_LeftContainer = nullptr;
    Node* m_BottomMask = nullptr;
    Node* maskImg = nullptr;
    MenuTopContent* topContent = nullptr;
    ViceTopMenu* viceTopMenu = nullptr;
    MenuBottomBar* bottomBar = nullptr;
    MenuLeftItemList* m_MenuLeftItemList = nullptr;
    FestivalLevelList* m_FestivalLevelList = nullptr;
    FestivalStyleTool* m_FestivalStyleTool = nullptr;

    std::map<int, Ref<BaseMenuRect>> panels; // made on first use
    int currentPanelID = PanelID::Decode;
    int lastPanelID = PanelID::None;
    int lastviceid = PanelID::FindHide;
    Tween bottomMaskTimer;
    bool first = true;
    bool needAction = true;
    bool needMoveThisTime = true;
    bool _SendOnce = false;
    bool shownDailyBonus = false;
    std::optional<Object> dailyBonusTurn; // a later one takes its place
};

} // namespace vistrel

#include "shell/menu/RegisterMenu.h"

#include "engine/scene/Templates.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/menu/bars/MenuBottomBar.h"
#include "shell/menu/bars/MenuLeftItemList.h"
#include "shell/menu/bars/MenuTopContent.h"
#include "shell/menu/bars/ViceTopMenu.h"
#include "shell/menu/moregames/MoreGameRect.h"
#include "shell/menu/panels/LevelGrid.h"
#include "shell/menu/prompts/UICommentViceWindow2.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_Menu, "Menu", ClassOf<class UIMenuWindow>},
    {WindowID_UnlockLevel, "UnlockLevel", ClassOf<class UIUnlockLevelWindow>},
    {WindowID_UnlockLevel_headline, "UnlockLevel_headline", ClassOf<class UIUnlockLevelWindow_headline>},
    {WindowID_MuseumTip, "MuseumTip", ClassOf<class UIMuseumTipWindow>},
    {WindowID_GameTypeSelectWindow, "GameTypeSelectWindow", ClassOf<class UIGameTypeSelectWindow>},
    {WindowID_UnlockLevelByPropWindow, "UnlockLevelByPropWindow", ClassOf<class UIUnlockLevelByPropWindow>},
    {WindowID_UnlockLevelByMuseumWindow, "UnlockLevelByMuseumWindow", ClassOf<class UIUnlockLevelByMuseumWindow>},
    {WindowID_UnlockModeTipWindow, "UnlockModeTipWindow", ClassOf<class UIUnlockModeTipWindow>},
    {WindowID_UnlockModeConditionTipWindow, "UnlockModeConditionTipWindow",
     ClassOf<class UIUnlockModeConditionTipWindow>},
    {WindowID_UnlockModeWindow, "UnlockModeWindow", ClassOf<class UIUnlockModeWindow>},
    {WindowID_Comment, "Comment", ClassOf<class UICommentWindow>},
    {WindowID_Pushmore, "Pushmore", ClassOf<class UIPushmoreWindow>},
    {WindowID_Questionnaire, "Questionnaire", ClassOf<class UIQuestionnaireWindow>},
    {WindowID_IOSTestflightWindow, "IOSTestflightWindow", ClassOf<class UIIOSTestflightWindow>},
    {WindowID_TipsFeedBack2Window, "TipsFeedBack2Window", ClassOf<class UITipsFeedBack2Window>},
    {WindowID_OpenNotify, "OpenNotify", ClassOf<class UIOpenNotifyWindow>},

    // Spares: nothing in the game opens these.
    {WindowID_Feedback, "Feedback", ClassOf<class UIFeedbackWindow>},
    {WindowID_ForceQuitWindow, "ForceQuitWindow", ClassOf<class UIForceQuitWindow>},
    {WindowID_GameTypeConfirmWindow, "GameTypeConfirmWindow", ClassOf<class UIGameTypeConfirmWindow>},
    {WindowID_QuestionnaireInland, "QuestionnaireInland", ClassOf<class UIQuestoinnaireInlandWindow>},
    {WindowID_TipsFeedBackWindow, "TipsFeedBackWindow", ClassOf<class UITipsFeedBackWindow>},
};

void RegisterMenu() {
    WindowTable::I().Add(windows);
    MenuGuides::Register();

    Templates& templates = Templates::I();
    templates.Register<FestivalLevelList>("FestivalLevelList");
    templates.Register<LevelGrid>("LevelGrid");
    templates.Register<MenuBottomBar>("MenuBottomBar");
    templates.Register<MenuLeftItemList>("MenuLeftItemList");
    templates.Register<MenuTopContent>("MenuTopContent");
    templates.Register<ViceTopMenu>("ViceTopMenu");
    templates.Register<MoreGameRect>("MoreGameRect");
    templates.Register<UICommentViceWindow2>("UICommentViceWindow2");
    templates.Register<VideoItem>("VideoItem");
}

} // namespace vistrel

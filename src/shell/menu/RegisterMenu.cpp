#include "shell/menu/RegisterMenu.h"

#include "engine/scene/Templates.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/menu/bars/MenuBottomBar.h"
#include "shell/menu/bars/MenuLeftItemList.h"
#include "shell/menu/bars/MenuTopContent.h"
#include "shell/menu/bars/ViceTopMenu.h"
#include "shell/menu/panels/LevelGrid.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_Menu, "Menu", ClassOf<class UIMenuWindow>},
    {WindowID_UnlockModeTipWindow, "UnlockModeTipWindow", ClassOf<class UIUnlockModeTipWindow>},
    {WindowID_UnlockModeConditionTipWindow, "UnlockModeConditionTipWindow",
     ClassOf<class UIUnlockModeConditionTipWindow>},
    {WindowID_UnlockModeWindow, "UnlockModeWindow", ClassOf<class UIUnlockModeWindow>},
};

void RegisterMenu() {
    WindowTable::I().Add(windows);

    Templates& templates = Templates::I();
    templates.Register<FestivalLevelList>("FestivalLevelList");
    templates.Register<LevelGrid>("LevelGrid");
    templates.Register<MenuBottomBar>("MenuBottomBar");
    templates.Register<MenuLeftItemList>("MenuLeftItemList");
    templates.Register<MenuTopContent>("MenuTopContent");
    templates.Register<ViceTopMenu>("ViceTopMenu");
}

} // namespace vistrel

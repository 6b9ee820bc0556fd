#include "shell/windows/WindowTable.h"

#include <algorithm>

namespace vistrel {

// In the order of the ids. No header of a window belongs in this file: see ClassOf.
constexpr WindowRow windowRows[] = {
    {WindowID_SixthMode, "SixthMode", ClassOf<class FindObjGameWindow>},
    {WindowID_Settting, "Settting", ClassOf<class UISettingWindow>},
    {WindowID_Pause, "Pause", ClassOf<class UIPauseWindow>},
    {WindowID_GameSuccessB, "GameSuccessB", ClassOf<class UIGameSuccessBWindow>},
    {WindowID_Menu, "Menu", ClassOf<class UIMenuWindow>},
    {WindowID_AcquireItem, "AcquireItem", ClassOf<class UIAcquireItemWindow>},
    {WindowID_Tooltip, "Tooltip", ClassOf<class UITooltipWindow>},
    {WindowID_Confirm, "Confirm", ClassOf<class UIConfirmWindow>},
    {WindowID_Load, "Load", ClassOf<class UILoadWindow>},
    {WindowID_SelectLang, "SelectLang", ClassOf<class UISelectLangWindow>},
    {WindowID_SkipLevel, "SkipLevel", ClassOf<class UISkipLevelWindow>},
    {WindowID_UnlockModeTipWindow, "UnlockModeTipWindow", ClassOf<class UIUnlockModeTipWindow>},
    {WindowID_UnlockModeConditionTipWindow, "UnlockModeConditionTipWindow",
     ClassOf<class UIUnlockModeConditionTipWindow>},
    {WindowID_Shop2Window, "Shop2Window", ClassOf<class UIShop2Window>},
    {WindowID_UnlockModeWindow, "UnlockModeWindow", ClassOf<class UIUnlockModeWindow>},
    {WindowID_CommonTip, "CommonTip", ClassOf<class UICommonTipWindow>},
};

std::span<const WindowRow> WindowRows() {
    return windowRows;
}

const WindowRow* FindWindowRow(WindowID id) {
    const WindowRow* row = std::ranges::find(windowRows, id, &WindowRow::id);
    return row == std::end(windowRows) ? nullptr : row;
}

std::string WindowName(WindowID id) {
    const WindowRow* row = FindWindowRow(id);
    return row ? "WindowID_" + std::string(row->name) : std::to_string(static_cast<int>(id));
}

} // namespace vistrel

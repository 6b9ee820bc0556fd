// What UIMenuWindow does and brings up by itself, once it has been shown.

#include "shell/menu/UIMenuWindow.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/FestivalHelper.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "core/time/PersistentDate.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/CheckInUtils.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/MuseumContexts.h"

namespace vistrel {

void UIMenuWindow::BeginFirstShow() {
    ResourcesUtils::DeleteAllTempFile();
    PlReportHelper::ResetLevelDownLoadReport();
    if (!KeyValueUtils::HasKey(FestivalHelper::UpdateTimeKey))
        PersistentDate::SaveDatetime(FestivalHelper::UpdateTimeKey);
    VexelAgent::SendMessage(SystemDefine::Weekcard_Free_Show, 0);
}

void UIMenuWindow::SendLoadOver() {
    if (std::exchange(_SendOnce, true))
        return;
    Debuger::Log("主菜单加载完成");
    VexelAgent::SendMessage(SystemDefine::GameLoadOver, 0);
    if (ConfigurationManager::I().needRestore)
        VexelAgent::SendMessage(SystemDefine::Restore, 0);
}

void UIMenuWindow::CompleteFirstShow(int guide) {
    first = false;
    SystemDefine::WriteTutorial(MenuGuides::menu);
    if (guide != MenuGuides::none)
        MenuGuides::StartTutorial(guide);
    else
        AnnounceDailyBonus();
    CheckTable();
}

void UIMenuWindow::CompleteLaterShow(int guide) {
    if (guide != MenuGuides::none && lastPanelID == PanelID::Decode)
        MenuGuides::StartTutorial(guide);
    else if (guide == MenuGuides::none && !shownDailyBonus)
        AnnounceDailyBonus();
}

// One decode level earns a table for the museum.
void UIMenuWindow::CheckTable() {
    constexpr int levelID = 30;
    constexpr int appearanceID = 130011;
    const auto level = LevelStore::I().GetWebLevelInfo_DecodeByLevelID(levelID);
    if (MuseumStore::I().HasMuseumAppearanceID(appearanceID) || !level || (!level->passLevel && level->starCount < 1))
        return;
    MuseumStore::I().WriteMuseumAppearanceByID(appearanceID, true);
    AdjustHelper::SendMuseumDepthReport("unlockItem", "", Concat(appearanceID));

    const Gift table{.type = appearanceID, .iconName = "tablelevel_8", .nameKey = "Tablename_8"};
    UnaskedQueue::I().Add(Owner::None(), [table] {
        UICenterMasterManager::I().ShowWindow(WindowID_AcquireTable, AcquireAppearanceContextData{.gifts = {table}});
        return true;
    });
}

// None for a show behind the announcement of a new mode.
void UIMenuWindow::AnnounceDailyBonus() {
    if (UICenterMasterManager::I().HasWindowShown(WindowID_UnlockModeWindow))
        return;
    UnaskedQueue::I().Add(dailyBonusTurn.emplace(), [this] { return ShowDailyBonus(); });
}

bool UIMenuWindow::ShowDailyBonus() {
    if (!IsShown() || lastPanelID == PanelID::Museum || UnlockModeUtils::CheckAllGameModeUnlockState() ||
        std::exchange(GameCenterController::I().FobidCheckIn, false))
        return false;
    if (!GameUtility::MayInterrupt() || !CheckInUtils::CanCheckIn() || !VexelAgent::HasIncentiveVideo())
        return false;
    UICenterMasterManager::I().ShowWindow(WindowID_DailyBonus);
    return shownDailyBonus = true;
}

void UIMenuWindow::CloseDailyBonus() {
    UICenterMasterManager& manager = UICenterMasterManager::I();
    if (!manager.HasWindowShown(WindowID_DailyBonus))
        return;
    manager.CloseWindow(WindowID_DailyBonus);
    shownDailyBonus = false;
}

} // namespace vistrel

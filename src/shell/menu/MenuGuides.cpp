#include "shell/menu/MenuGuides.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/FestivalHelper.h"
#include "core/config/LevelStore.h"
#include "shell/guides/EndGuide.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

constexpr int levelsBeforeFindModeHint = 15;

[[maybe_unused]] bool IsSecondChapterPassed() {
    const LevelStore& store = LevelStore::I();
    if (store.decodeConfig.size() < 2 || store.decodeConfig[1].levels.empty())
        return false;
    const auto last = store.GetWebLevelInfo_DecodeForName(store.decodeConfig[1].levels.back().assetName);
    return last && last->passLevel;
}

int DueGuide() {
    if (SystemDefine::HasTutorial(MenuGuides::decodeEnter))
        return MenuGuides::decodeEnter;
    if constexpr (!ABTest_021::ContainNewFestivalUnlock()) {
        if (FestivalHelper::CanEnterChristmas() && SystemDefine::HasTutorial(MenuGuides::christmas))
            return MenuGuides::christmas;
        if (KeyValueUtils::GetInt("FestivalChapterEnteredKey") == 1)
            SystemDefine::WriteTutorial(MenuGuides::festivalChapter);
        if (FestivalHelper::CanEnterFestivalChapter() && SystemDefine::HasTutorial(MenuGuides::festivalChapter) &&
            IsSecondChapterPassed())
            return MenuGuides::festivalChapter;
    }
    return MenuGuides::none;
}

} // namespace

int MenuGuides::CheckTutorial() {
    const int guide = DueGuide();
    Debuger::Log("是否有教程", guide != none, " 教程编号：", guide);
    return guide;
}

void MenuGuides::StartTutorial(int id) {
    UnaskedQueue::I().Add(Owner::None(), [id] {
        // It was due when the menu was shown; a cloud save, a script or the player may have changed that.
        const UIMenuWindow* menu = UIMenuWindow::Find();
        if (!SystemDefine::HasTutorial(id) || !menu || !menu->IsShown() || menu->GetLastPanelID() != PanelID::Decode)
            return false;
        SystemDefine::WriteTutorial(id);
        if (id == decodeEnter && LevelStore::I().IsPassedDecodeLevel(1))
            return false;
        GameCenterController::I().GetTutorialWindow().ShowWindow({.index = id});
        return true;
    });
}

bool MenuGuides::NeedsFindModeHint() {
    return SystemDefine::HasTutorial(firstFindHideLevel) && SystemDefine::HasTutorial(findMode) &&
           LevelStore::I().GetMaxLevel_Decode(false) >= levelsBeforeFindModeHint;
}

void MenuGuides::FinishFindModeHint() {
    SystemDefine::WriteTutorial(findMode);
}

// Spares: nothing in the game calls these.
void MenuGuides::Reset() {
    EndGuide();
    SystemDefine::ResetTutorial(menu);
}

} // namespace vistrel

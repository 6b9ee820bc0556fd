#include "shell/menu/bars/FestivalLevelList.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/FestivalHelper.h"
#include "core/config/LevelStore.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

void FestivalLevelList::Wake() {
    const auto bind = [this](Entrance& entrance, std::string_view path, WindowID window) {
        entrance.Bind(this, Child<Button>(path), window, [window] {
            UICenterMasterManager::I().HideAllShownWindow(false);
            UICenterMasterManager::I().ShowWindow(window);
        });
    };
    bind(m_HalloweenLevelEntrance, "Halloween", WindowID_HalloweenThemeWindow);
    bind(m_ChristmasEntrance, "Christmas", WindowID_ChristmasThemeWindow);
    bind(m_FestivalChapterEntrance, "FestivalChapter", WindowID_FestivalChapter);
}

void FestivalLevelList::Show() {
    SetNodeActive(true);
    const int passed = LevelStore::I().GetMaxLevel_Decode(false);
    if constexpr (!ABTest_018::ContainChristmas()) {
        if (m_HalloweenLevelEntrance.Offer(passed >= OnlineParaManager::I().HalloweenUnlockCondition))
            KeyValueUtils::SetInt(FestivalHelper::HalloweenFreeKey, 1);
    } else if constexpr (!ABTest_021::ContainNewFestivalUnlock()) {
        m_ChristmasEntrance.Offer(FestivalHelper::CanEnterChristmas());
    }
    // Who has seen the entrance needs no announcement.
    if (m_FestivalChapterEntrance.Offer(passed >= ABTest_021::GetUnlockFestivalContidion()))
        KeyValueUtils::SetInt(UnlockModeUtils::ShowedFestivalChapterKey, 1);
}

} // namespace vistrel

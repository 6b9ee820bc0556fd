#include "modes/level/lists/LevelList.h"

#include "core/base/StringExtension.h"
#include "modes/level/lists/LevelCard.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/menu/panels/LevelGrid.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

std::vector<LevelItemData> ReadLevels(std::span<const NormalLevelConfig> table, std::string_view group, int chapterID) {
    std::vector<LevelItemData> levels;
    for (const NormalLevelConfig& row : table) {
        LevelItemData& level = levels.emplace_back();
        level.ResetConfig(chapterID, group, row);
        level.ReadProgress(row);
    }
    return levels;
}

void MoveToNextLevel(LevelGrid& grid, std::span<const LevelItemData> levels, int mostWithoutTopButton) {
    const auto next =
        std::ranges::find_if(levels, [](const LevelItemData& level) { return level.m_Unlock && !level.m_PassLevel; });
    if (next == levels.end())
        return grid.InitMoveBtn();
    grid.MoveTo(LevelCard::NameOf(next->m_LevelID),
                std::ranges::count_if(levels, &LevelItemData::m_Unlock) > mostWithoutTopButton);
}

void EnterLevelOfVideo(const IncentiveVideoMessage& video, std::span<const LevelItemData> levels) {
    constexpr WindowID listsAndOffers[] = {WindowID_Menu, WindowID_Chapter, WindowID_UnlockLevel,
                                           WindowID_UnlockLevel_headline};
    // Behind the unlock window's event. The offer after a result has none, since its own window goes on to the level.
    constexpr size_t assetContext = 2;
    const UIWindowBase* front = UICenterMasterManager::I().FrontWindow();
    const std::string asset = video.Context(assetContext);
    if (!front || std::ranges::count(listsAndOffers, front->ID()) == 0 || asset.empty())
        return;
    const auto level = std::ranges::find_if(levels, [&](const LevelItemData& candidate) {
        return StringExtension::EqualsFirst(candidate.m_AssetName, asset);
    });
    if (level != levels.end())
        level->EnterGame();
}

} // namespace vistrel

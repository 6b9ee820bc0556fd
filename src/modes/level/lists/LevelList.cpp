#include "modes/level/lists/LevelList.h"

#include "core/base/StringExtension.h"
#include "modes/level/StarRule.h"
#include "modes/level/lists/LevelCard.h"
#include "shell/ads/AdDefine.h"
#include "shell/menu/panels/LevelGrid.h"
#include "shell/windows/GameUtility.h"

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

std::optional<LevelItemData> LevelOfVideo(const IncentiveVideoMessage& video, std::span<const LevelItemData> levels) {
    constexpr size_t assetContext = 2;
    const std::string asset = video.Context(assetContext);
    for (const LevelItemData& level : levels)
        if (!asset.empty() && StringExtension::EqualsFirst(level.m_AssetName, asset))
            return level;
    return {};
}

std::string StarsWonText(std::span<const LevelItemData> levels) {
    int stars = 0;
    for (const LevelItemData& level : levels)
        stars += level.m_StarCount;
    return GameUtility::GetFormattedText("Menu_StarsWon", stars, StarRule::maxStars * levels.size());
}

} // namespace vistrel

#include "modes/finding/hidden/FindHideChapters.h"

#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

std::string FindHideChapters::Title(const ChapterConfig& chapter) {
    if (chapter.free || chapter.adUnlock)
        return GameUtility::GetText(chapter.free ? "Dailyupdate" : "SpecialLevel");
    return GameUtility::GetFormattedText("Chapter", NumberOf(chapter.chapterID));
}

bool FindHideChapters::IsShown(const ChapterConfig& chapter) {
    return chapter.chapterID >= firstOrdinary || AcquirePicHelper::AreFindHidePicturesShown();
}

std::vector<LevelItemData> FindHideChapters::LevelsOf(const ChapterConfig& chapter) {
    std::vector<LevelItemData> levels;
    for (const NormalLevelConfig& row : chapter.levels) {
        LevelItemData& level = levels.emplace_back();
        level.ResetConfig(chapter.chapterID, chapter.free, chapter.adUnlock, ResourcesUtils::GroupType_FindHide, row);
        level.ReadProgress(row);
    }
    return levels;
}

std::vector<LevelItemData> FindHideChapters::ShownLevels() {
    std::vector<LevelItemData> levels;
    for (const ChapterConfig& chapter : LevelStore::I().findHideConfig)
        if (IsShown(chapter))
            std::ranges::move(LevelsOf(chapter), std::back_inserter(levels));
    return levels;
}

} // namespace vistrel

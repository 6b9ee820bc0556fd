#include "core/config/LevelTables.h"

#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "engine/base/Strings.h"

namespace vistrel {
namespace {

using Level = LevelTables::Level;

auto HasID(int levelID) {
    return [=](const Level& level) { return level.levelID == levelID; };
}

auto HasHeadOf(std::string_view name) {
    return [=](const Level& level) { return StringExtension::EqualsFirst(level.assetName, name); };
}

auto HasName(std::string_view name) {
    return [=](const Level& level) { return level.assetName == name; };
}

// In the chapters with that id, or in all.
template <class Chapter, class Test>
const Level* FindLevel(const std::vector<Chapter>& chapters, Test test, std::optional<int> chapterID = {}) {
    for (const Chapter& chapter : chapters)
        if (!chapterID || chapter.chapterID == *chapterID)
            if (const Level* level = FindRow(chapter.levels, test))
                return level;
    return nullptr;
}

template <class Chapter> int ChapterOf(const std::vector<Chapter>& chapters, std::string_view assetName) {
    const Chapter* found = FindRow(
        chapters, [&](const Chapter& chapter) { return std::ranges::any_of(chapter.levels, HasHeadOf(assetName)); });
    return found ? found->chapterID : 0;
}

} // namespace

const Level* LevelTables::WithID(const std::vector<Level>& levels, int levelID) {
    return FindRow(levels, HasID(levelID));
}

const Level* LevelTables::GetWebAssetConfig_Decode(int chapterID, int levelID) const {
    return FindLevel(decodeConfig, HasID(levelID), chapterID);
}

const Level* LevelTables::GetWebAssetConfig_Decode(int levelID) const {
    return FindLevel(decodeConfig, HasID(levelID));
}

const Level* LevelTables::GetWebAssetConfig_Decode(std::string_view assetName) const {
    return GetCfgByAssetName(decodeConfig, assetName);
}

const ChapterConfig* LevelTables::GetChapterConfig_FindHide(int chapterID) const {
    return FindRow(findHideConfig, &ChapterConfig::chapterID, chapterID);
}

int LevelTables::GetWebAssetConfig_DecodeChapter(std::string_view assetName) const {
    return ChapterOf(decodeConfig, assetName);
}

int LevelTables::GetFindHidePosition(int chapter, int levelID) const {
    int position = 0;
    for (const ChapterConfig& config : findHideConfig)
        for (const Level& level : config.levels)
            position += config.chapterID < chapter || (config.chapterID == chapter && level.levelID <= levelID);
    return position;
}

const Level* LevelTables::GetCfgByAssetName(const std::vector<Level>& levels, std::string_view name) {
    return FindRow(levels, HasHeadOf(name));
}

const Level* LevelTables::GetCfgByAssetName(const std::vector<DecodeChapterConfig>& chapters, std::string_view name) {
    return FindLevel(chapters, HasHeadOf(name));
}

const Level* LevelTables::GetCfgByAssetName(const std::vector<ChapterConfig>& chapters, std::string_view name) {
    return FindLevel(chapters, HasName(name));
}

std::string LevelTables::GetAdjustStrByID_FindObj(int levelID) const {
    return IsFreeLevel_FinObj(levelID) ? Format("f-{0}", levelID) : Format("v-{0}", levelID - fcount_findobj);
}

// Spares: nothing in the game calls these.
const Level* LevelTables::GetWebAssetConfig_FindHide(int chapterID, int levelID) const {
    return FindLevel(findHideConfig, HasID(levelID), chapterID);
}

int LevelTables::GetWebAssetConfig_FindHideChapter(std::string_view assetName) const {
    return ChapterOf(findHideConfig, assetName);
}

const Level* LevelTables::GetNormorlLevelConfigByAssetName(std::string_view assetName) const {
    return FindLevel(decodeConfig, HasName(assetName));
}

} // namespace vistrel

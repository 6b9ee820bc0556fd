// Reading the level tables, and merging and writing their saves.

#include "core/config/LevelStore.h"

#include "core/base/ABTests.h"
#include "core/base/Lists.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelMode.h"
#include "core/config/ReadTable.h"

namespace vistrel {
namespace {

constexpr MergeRule listMerge{.matchesNumbers = true, .opensByCount = true};
constexpr MergeRule findHideMerge{
    .matchesNumbers = true, .keepsOrphans = true, .opensFirstLevel = false, .isChapterSave = true};
constexpr MergeRule festivalMerge{.keepsOrphans = true, .followsGameType = true, .opensFirstLevel = false};

// The hints of the first decode level that its tutorial shows.
constexpr const char* tutorialTips[] = {"f-1", "f-5"};
constexpr size_t chaptersOpenAtFirst = 2;

} // namespace

void LevelStore::ReadAllModeConfig() {
    ReadFindHideConfig();
    RereadTable(SystemDefine::Path_LocalFindObjConfig, findObjConfig);
    ReadBigMapConfig();
    ReadDecodeConfig();
    RereadTable(SystemDefine::Path_LocalDifferentConfig, differentConfig);
}

void LevelStore::ReadOrCreateAllModeInfo() {
    if (ReadAndMerge(levelInfos_findObj, findObjConfig, listMerge, HasNewLevel_FindObj)) {
        CheckUnlockNextLevel_FindObj(false);
        WriteFindObjInfo();
    }
    ReadBigMapInfo();
    if (ReadAndMerge(levelInfos_different, differentConfig, listMerge, HasNewLevel_Different)) {
        CheckUnlockNextLevel_Different(false);
        WriteDifferentInfo();
    }
    ReadLimitTimeLevelsInfo();
    CheckFindHideChapterUnlock();
}

template <class Info>
bool LevelStore::ReadAndMerge(Progress<Info>& progress, std::span<const Level> levels, const MergeRule& rule,
                              bool& hasNewLevel) {
    const size_t before = NewLevelsInfo.size();
    const bool isMerged = progress.ReadAndMerge(levels, rule, NewLevelsInfo);
    hasNewLevel |= NewLevelsInfo.size() > before;
    return isMerged;
}

void LevelStore::ReadFindHideConfig() {
    RereadTable(SystemDefine::Path_LocalFindHideConfig, findHideConfig);
    ReadOrCreateInfo_ChapterInfo();
    ReadAndWriteFindHideModeInfo();
}

void LevelStore::ReadAndWriteFindHideModeInfo() {
    if (!ReadAndMerge(levelInfos_findHide, AllLevels(findHideConfig), findHideMerge, HasNewLevel_FindHide))
        return;
    CheckUnlockNextLevel_FindHide(false);
    if (levelInfos_findHide.HasUnsavedEntries())
        WriteFindHideinfo();
}

void LevelStore::ReadOrCreateInfo_ChapterInfo() {
    chapters.Read();
    if (findHideConfig.empty())
        return;
    chapterInfos.resize(std::max(chapterInfos.size(), findHideConfig.size()));
    if (chapterInfos.size() >= chaptersOpenAtFirst)
        std::fill_n(chapterInfos.begin(), chaptersOpenAtFirst, ChapterInfo{.unlock = true});
    WriteChapterinfo();
}

void LevelStore::ReadDecodeConfig() {
    RereadTable(SystemDefine::Path_LocalDecodeConfig, decodeConfig);
    decodeLastNormalLevelName.clear();
    if (decodeConfig.size() >= 2)
        if (const std::vector<Level>& levels = decodeConfig[decodeConfig.size() - 2].levels; !levels.empty())
            decodeLastNormalLevelName = levels.back().assetName;
    ReadAndWriteDecodeModeInfo();
}

void LevelStore::ReadAndWriteDecodeModeInfo() {
    if (!ReadAndMerge(levelInfos_decode, AllLevels(decodeConfig), sceneMerge, HasNewLevel_Decode))
        return;
    std::vector<std::string>& tips = levelInfos_decode.infos.front()->unlockTips;
    for (const char* tip : tutorialTips)
        AddOnce(tips, tip);
    CheckUnlockNextLevel_Decode(false);
    WriteDecodeInfo();
}

void LevelStore::ReadBigMapConfig() {
    RereadTable(ABTest_025::GetBigMapLevelConfigPath(), bigMapConfig);
    RereadTable(ABTest_025::GetBigMapPassLevelConfigPath(), bigMapPassLevelConfig);
}

void LevelStore::ReadBigMapInfo() {
    if (ReadAndMerge(levelInfos_BigMap, bigMapConfig, listMerge, HasNewLevel_BigMap)) {
        CheckUnlockNextLevel_BigMap(false);
        WriteBigMapInfo();
    }
}

// Both festivals share one save. It is written after both merges, each of which puts its own levels first.
void LevelStore::ReadAllFesivalConfig() {
    RereadTable("Configs/Festival_HalloweenConfig_Android", halloweenLevelConfig);
    RereadTable("Configs/Festival_ChristmasConfig_Android", christmasLevelConfig);
    ReadFestivalChapterConfig(false);
    festivalInfos.Read();
    festivalInfos.Merge(halloweenLevelConfig, festivalMerge);
    festivalInfos.Merge(christmasLevelConfig, festivalMerge);
    if (!halloweenLevelConfig.empty() && !christmasLevelConfig.empty())
        WriteFestivalInfo();
}

void LevelStore::ReadFestivalChapterConfig(bool force) {
    if (force || festivalChapterConfigs.empty())
        RereadTable("Configs/FestivalChapterConfig_021", festivalChapterConfigs);
}

// This mode has no table: its levels enter the save as they are met.
void LevelStore::ReadLimitTimeLevelsInfo() {
    levelInfos_limitTime.Read();
    if (levelInfos_limitTime.infos.empty())
        levelInfos_limitTime.Merge(std::array{Level{.assetName = "01"}}, {.opensFirstLevel = false});
    WriteLimitTimeInfo();
}

LevelStore::LimitTimeEntry LevelStore::AddWebLevelInfo_LimitTimeForName(std::string name) {
    if (LimitTimeEntry known = GetWebLevelInfo_LimitTimeForName(name))
        return known;
    const auto entry = std::make_shared<LimitTimeLevelInfo>();
    entry->levelName = std::move(name);
    levelInfos_limitTime.infos.push_back(entry);
    WriteLimitTimeInfo();
    return entry;
}

// The reward of a puzzle belongs to its festival.
void LevelStore::WritePacakgeAcquired(std::string_view type, std::string_view name) {
    const LevelMode* mode = LevelModes::Find(&LevelMode::name, type == "ClassicPuzzle" ? "Festival" : type);
    if (!mode || !mode->progress)
        return;
    const LevelSave save = mode->SaveOf(name);
    if (!save.info)
        return;
    save.info->packageAcquired = true;
    save.write();
}

} // namespace vistrel

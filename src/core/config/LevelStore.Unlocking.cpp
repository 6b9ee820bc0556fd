// The rules by which LevelStore opens levels.

#include "core/config/LevelStore.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/config/FestivalHelper.h"
#include "shell/player/TaskHelper.h"

namespace vistrel {
namespace {

using Level = LevelStore::Level;

constexpr int firstChapterByStars = 3;

constexpr UnlockRule findObjRule{.ignoresAdLevels = true, .waitsForStrays = true};
constexpr UnlockRule differentRule{.waitsForStrays = true};
constexpr UnlockRule bigMapRule{.ignoresAdLevels = true};
constexpr UnlockRule chapterRule{.repeats = true};
constexpr UnlockRule festivalRule{.repeats = true};

template <class Info> std::vector<Info*> EntriesOf(const Progress<Info>& progress, std::span<const Level> levels) {
    std::vector<Info*> entries;
    for (const Level& level : levels)
        if (const auto entry = progress.Find(level.assetName))
            entries.push_back(entry.get());
    return entries;
}

} // namespace

void LevelStore::CheckUnlockNextLevel_FindObj(bool autoSave) {
    levelInfos_findObj.UnlockNextLevel(findObjConfig, findObjRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Different(bool autoSave) {
    levelInfos_different.UnlockNextLevel(differentConfig, differentRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_BigMap(bool autoSave) {
    levelInfos_BigMap.UnlockNextLevel(bigMapConfig, bigMapRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Decode(bool autoSave) {
    levelInfos_decode.UnlockNextLevel(AllLevels(decodeConfig), sceneRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Halloween(bool autoSave) {
    if (KeyValueUtils::GetInt(FestivalHelper::HalloweenFreeKey) == 1)
        festivalInfos.UnlockNextLevel(halloweenLevelConfig, festivalRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Christmas(bool autoSave) {
    if (KeyValueUtils::GetInt(FestivalHelper::ChristmasFreeKey) != 1)
        return;
    UnlockRule rule = festivalRule;
    rule.leavesFreeLevelsLocked = !FestivalHelper::IsUpdatedBeforeChristmas(); // they open by the clock
    festivalInfos.UnlockNextLevel(christmasLevelConfig, rule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_FindHide(bool autoSave) {
    int opened = 0;
    for (const ChapterConfig& chapter : findHideConfig)
        if (!chapter.adUnlock && !chapter.free)
            opened += levelInfos_findHide.UnlockNextLevels(chapter.levels, chapterRule).value_or(0);
    for (int i = 0; i < opened; ++i)
        TaskHelper::UpdateTaskProcess(TaskTarget::FindHideOpened);
    if (autoSave)
        WriteFindHideinfo();
}

void LevelStore::CheckFindHideChapterUnlock() {
    for (const ChapterConfig& chapter : findHideConfig) {
        const int id = chapter.chapterID;
        if (id < firstChapterByStars || id > std::ssize(chapterInfos) ||
            GetFindHideChapterStar(id - 1) < chapter.unlockStar)
            continue;
        chapterInfos[id - 1].unlock = true;
        WriteChapterinfo();
    }
}

int LevelStore::UnlockAllLevel_LimitTime() {
    auto& entries = levelInfos_limitTime.infos;
    const auto firstLocked = std::ranges::find(entries, false, &NormalLevelInfo::unlockLevel);
    if (firstLocked == entries.end())
        return -1;
    for (const LimitTimeEntry& entry : entries)
        entry->unlockLevel = true;
    WriteLimitTimeInfo();
    return static_cast<int>(firstLocked - entries.begin());
}

void LevelStore::UnlockAllADLevelInfo() {
    for (const ChapterConfig& chapter : findHideConfig)
        if (chapter.adUnlock)
            for (const Level& level : chapter.levels)
                UnlockLevel_FindHide(level.assetName);
    WriteFindHideinfo();

    const auto unlockAdLevels = [](Progress<NormalLevelInfo>& progress, const std::vector<Level>& levels) {
        for (const Level& level : levels)
            if (level.adUnlock)
                progress.Unlock(level.assetName, false);
        progress.Write();
    };
    unlockAdLevels(levelInfos_findObj, findObjConfig);
    unlockAdLevels(levelInfos_different, differentConfig);
}

// Spares: nothing in the game calls these.
void LevelStore::CheckDecodeLevelUnlock() {
    const std::vector<DecodeLevelInfo*> entries = EntriesOf(levelInfos_decode, AllLevels(decodeConfig));
    bool isBeforeReached = false;
    bool closedGap = false;
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        DecodeLevelInfo& info = **entry;
        if (isBeforeReached && !info.unlockLevel && !info.passLevel)
            closedGap = info.passLevel = true;
        info.unlockLevel |= info.passLevel;
        isBeforeReached |= info.unlockLevel;
    }
    if (closedGap)
        WriteDecodeInfo();
}

} // namespace vistrel

// The rules by which LevelStore opens levels.

#include "core/config/LevelStore.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "shell/player/FestivalHelper.h"
#include "shell/player/TaskHelper.h"

namespace vistrel {
namespace {

using Level = LevelStore::Level;

constexpr int firstChapterByStars = 3;

// Where the modes differ that open their levels as one sequence.
struct UnlockRule {
    bool ignoresAdLevels = false;
    bool ignoresFreeLevels = false;
    bool leavesFreeLevelsLocked = false; // but an open one must be passed
    bool repeats = false;                // goes on when the level that it opens has been passed before
};

constexpr UnlockRule differentRule{};
constexpr UnlockRule normalRule{.ignoresAdLevels = true};
constexpr UnlockRule sceneRule{.ignoresAdLevels = true, .ignoresFreeLevels = true, .repeats = true};
constexpr UnlockRule chapterRule{.repeats = true};
constexpr UnlockRule festivalRule{.repeats = true};

// Opens the first locked level once all before it are passed. Whatever is open beyond was paid for or came by the
// clock: it stays open, and nothing waits for it. Returns how many it has opened, or none when one is still to be
// passed.
template <class Info>
std::optional<int> OpenNextLevels(Progress<Info>& progress, std::span<const Level> levels, const UnlockRule& rule) {
    for (const Level& level : levels) {
        const std::shared_ptr<Info> entry = progress.Find(level.assetName);
        if (!entry || (rule.ignoresAdLevels && level.adUnlock) || (rule.ignoresFreeLevels && level.free))
            continue;
        if (entry->unlockLevel) {
            if (!entry->passLevel)
                return {};
        } else if (!(rule.leavesFreeLevelsLocked && level.free)) {
            entry->unlockLevel = true;
            ++progress.unlockLevelCount;
            return 1 + (rule.repeats ? OpenNextLevels(progress, levels, rule).value_or(0) : 0);
        }
    }
    return 0;
}

template <class Info>
void OpenNextLevel(Progress<Info>& progress, std::span<const Level> levels, const UnlockRule& rule, bool autoSave) {
    if (OpenNextLevels(progress, levels, rule) && autoSave)
        progress.Write();
}

template <class Info> std::vector<Info*> EntriesOf(const Progress<Info>& progress, std::span<const Level> levels) {
    std::vector<Info*> entries;
    for (const Level& level : levels)
        if (const auto entry = progress.Find(level.assetName))
            entries.push_back(entry.get());
    return entries;
}

} // namespace

void LevelStore::CheckUnlockNextLevel_FindObj(bool autoSave) {
    OpenNextLevel(levelInfos_findObj, findObjConfig, normalRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Different(bool autoSave) {
    OpenNextLevel(levelInfos_different, differentConfig, differentRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_BigMap(bool autoSave) {
    OpenNextLevel(levelInfos_BigMap, bigMapConfig, normalRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Decode(bool autoSave) {
    OpenNextLevel(levelInfos_decode, AllLevels(decodeConfig), sceneRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_FixGame(bool autoSave) {
    OpenNextLevel(levelInfos_fixGame, fixGameConfig, sceneRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Halloween(bool autoSave) {
    if (KeyValueUtils::GetInt(FestivalHelper::HalloweenFreeKey) == 1)
        OpenNextLevel(festivalInfos, halloweenLevelConfig, festivalRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Christmas(bool autoSave) {
    if (KeyValueUtils::GetInt(FestivalHelper::ChristmasFreeKey) != 1)
        return;
    UnlockRule rule = festivalRule;
    rule.leavesFreeLevelsLocked = !FestivalHelper::IsUpdatedBeforeChristmas();
    if (rule.leavesFreeLevelsLocked)
        for (const Level& level : christmasLevelConfig)
            if (level.free && FestivalHelper::SecondsUntilChristmasLevel(level.levelID) == 0)
                UnlockLevel_Festival(level.assetName, autoSave);
    OpenNextLevel(festivalInfos, christmasLevelConfig, rule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_FindHide(bool autoSave) {
    int opened = 0;
    for (const ChapterConfig& chapter : findHideConfig)
        if (!chapter.adUnlock && !chapter.free)
            opened += OpenNextLevels(levelInfos_findHide, chapter.levels, chapterRule).value_or(0);
    for (int i = 0; i < opened; ++i)
        TaskHelper::UpdateTaskProcess(TaskTarget::FindHideOpened);
    if (autoSave)
        WriteFindHideinfo();
}

void LevelStore::CheckFindHideChapterUnlock() {
    for (const ChapterConfig& chapter : findHideConfig) {
        const int id = chapter.chapterID;
        if (id >= firstChapterByStars && id <= std::ssize(chapterInfos) &&
            GetFindHideChapterStar(id - 1) >= chapter.unlockStar) {
            chapterInfos[id - 1].unlock = true;
            WriteChapterinfo();
        }
    }
}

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

} // namespace vistrel

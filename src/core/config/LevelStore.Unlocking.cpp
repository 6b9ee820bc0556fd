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
    bool closesStrays = false; // an unpassed level beyond a locked one is closed, where otherwise it holds up the rule
    bool repeats = false;      // goes on when the level that it opens has been passed before
};

constexpr UnlockRule differentRule{};
constexpr UnlockRule findObjRule{.ignoresAdLevels = true};
constexpr UnlockRule bigMapRule{.ignoresAdLevels = true, .closesStrays = true};
constexpr UnlockRule sceneRule{
    .ignoresAdLevels = true, .ignoresFreeLevels = true, .closesStrays = true, .repeats = true};
constexpr UnlockRule festivalRule{.closesStrays = true, .repeats = true};

template <class Info>
void OpenNextLevel(Progress<Info>& progress, std::span<const Level> levels, const UnlockRule& rule, bool autoSave) {
    std::shared_ptr<Info> next;
    for (const Level& level : levels) {
        const std::shared_ptr<Info> entry = progress.Find(level.assetName);
        if (!entry || (rule.ignoresAdLevels && level.adUnlock) || (rule.ignoresFreeLevels && level.free))
            continue;
        if (!entry->unlockLevel) {
            if (!next && !(rule.leavesFreeLevelsLocked && level.free))
                next = entry;
        } else if (!entry->passLevel) {
            if (!next || !rule.closesStrays)
                return;
            entry->unlockLevel = false;
            --progress.unlockLevelCount;
        }
    }
    if (next) {
        next->unlockLevel = true;
        ++progress.unlockLevelCount;
        if (rule.repeats)
            OpenNextLevel(progress, levels, rule, false);
    }
    if (autoSave)
        progress.Write();
}

template <class Info> std::vector<Info*> EntriesOf(const Progress<Info>& progress, std::span<const Level> levels) {
    std::vector<Info*> entries;
    for (const Level& level : levels)
        if (const auto entry = progress.Find(level.assetName))
            entries.push_back(entry.get());
    return entries;
}

// Opens a chapter's next level, and closes all from the first unpassed open level on, unless that is the one to play.
// True when it has opened one.
bool SettleChapter(std::span<NormalLevelInfo* const> entries, int& unlockLevelCount) {
    const auto locked = std::ranges::find(entries, false, &NormalLevelInfo::unlockLevel);
    auto cut = std::ranges::find_if(entries, [](const auto* entry) { return entry->unlockLevel && !entry->passLevel; });
    const bool opensOne = locked < cut;
    if (opensOne) {
        (*locked)->unlockLevel = true;
        ++unlockLevelCount;
        TaskHelper::UpdateTaskProcess(TaskTarget::FindHideOpened);
    } else if (cut != entries.end()) {
        ++cut;
    }
    for (; cut != entries.end(); ++cut) {
        (*cut)->unlockLevel = false;
        --unlockLevelCount;
    }
    return opensOne;
}

} // namespace

void LevelStore::CheckUnlockNextLevel_FindObj(bool autoSave) {
    OpenNextLevel(levelInfos_findObj, findObjConfig, findObjRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_Different(bool autoSave) {
    OpenNextLevel(levelInfos_different, differentConfig, differentRule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_BigMap(bool autoSave) {
    OpenNextLevel(levelInfos_BigMap, bigMapConfig, bigMapRule, autoSave);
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
    rule.leavesFreeLevelsLocked = !FestivalHelper::IsUpdatedBeforeChristmas(); // they open by the clock
    OpenNextLevel(festivalInfos, christmasLevelConfig, rule, autoSave);
}

void LevelStore::CheckUnlockNextLevel_FindHide(bool autoSave) {
    for (const ChapterConfig& chapter : findHideConfig)
        if (!chapter.adUnlock && !chapter.free &&
            SettleChapter(EntriesOf(levelInfos_findHide, chapter.levels), levelInfos_findHide.unlockLevelCount))
            CheckUnlockNextLevel_FindHide(false);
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

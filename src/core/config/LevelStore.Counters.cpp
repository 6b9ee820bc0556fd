// What menus, tasks and reports ask LevelStore about the player's progress.

#include "core/config/LevelStore.h"

namespace vistrel {
namespace {

// Adds up a measure of the entries of the chapters with that id, or of all chapters.
template <class Chapter, class Info, class Measure>
int Sum(const std::vector<Chapter>& chapters, std::optional<int> chapterID, const Progress<Info>& progress,
        Measure measure) {
    int sum = 0;
    for (const Chapter& chapter : chapters)
        if (!chapterID || chapter.chapterID == *chapterID)
            for (const NormalLevelConfig& level : chapter.levels)
                if (const auto entry = progress.Find(level.assetName))
                    sum += std::invoke(measure, *entry);
    return sum;
}

} // namespace

int LevelStore::CountMainLevels(bool onlyUnlock) const {
    return GetMaxLevel_FindHide(onlyUnlock) + GetMaxLevel_FindObj(onlyUnlock) + GetMaxLevel_Different(onlyUnlock) +
           GetMaxLevel_Decode(onlyUnlock);
}

int LevelStore::GetFindHideChapterStar(int chapterID) const {
    return Sum(findHideConfig, chapterID, levelInfos_findHide, &NormalLevelInfo::starCount);
}

int LevelStore::GetDecodePassedLevelQuantity(int chapterId, int starQuantity) const {
    const auto hasEnough = [&](const NormalLevelInfo& entry) { return entry.starCount >= starQuantity; };
    return Sum(decodeConfig, chapterId < 1 ? std::nullopt : std::optional(chapterId), levelInfos_decode, hasEnough);
}

LevelStore::DecodeEntry LevelStore::GetWebLevelInfo_DecodeByLevelID(int levelID) const {
    std::string_view assetName;
    for (const DecodeChapterConfig& chapter : decodeConfig)
        for (const Level& level : chapter.levels)
            if (level.levelID == levelID)
                assetName = level.assetName;
    return assetName.empty() ? nullptr : levelInfos_decode.Find(assetName);
}

LevelStore::DecodeEntry LevelStore::GetFirstUnPassedDecodeLevelInfo() const {
    for (const DecodeChapterConfig& chapter : decodeConfig)
        for (const Level& level : chapter.levels)
            if (DecodeEntry entry = levelInfos_decode.Find(level.assetName);
                entry && entry->unlockLevel && !entry->passLevel)
                return entry;
    return nullptr;
}

// Decode level ids are unique over all chapters; the table check sees to that.
bool LevelStore::IsPassedDecodeLevel(int levelID) const {
    const DecodeEntry entry = GetWebLevelInfo_DecodeByLevelID(levelID);
    return entry && entry->passLevel;
}

bool LevelStore::DecodeLevelUnlockd(int levelID) const {
    const DecodeEntry entry = GetWebLevelInfo_DecodeByLevelID(levelID);
    return entry && entry->unlockLevel;
}

// Spares: nothing in the game calls these.
bool LevelStore::PassedAllFindHideLevel(int chapterID) const {
    const auto lacksStars = [](const NormalLevelInfo& entry) { return entry.starCount < 3; };
    return Sum(findHideConfig, chapterID, levelInfos_findHide, lacksStars) == 0;
}

int LevelStore::GetDecodeLevelStarQuantity(int chapterId) const {
    return Sum(decodeConfig, chapterId, levelInfos_decode, &NormalLevelInfo::starCount);
}

int LevelStore::GetDecodeUnlockedLevelQuantity(int chapterId) const {
    return Sum(decodeConfig, chapterId, levelInfos_decode, &NormalLevelInfo::unlockLevel);
}

} // namespace vistrel

#pragma once

#include "core/base/GameType.h"

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

namespace vistrel {

// How the star thresholds and the store count the modes. These are not the numbers of GameType.
enum class ModeNumber { FindHide = 1, FindObj = 2, Decode = 3, Different = 4, BigMap = 12 };

// A row of a mode's level table.
struct NormalLevelConfig {
    int levelID = 0;
    std::string levelName; // the text key of its title
    std::string assetName;
    std::string showingImgName;
    bool adUnlock = false; // opened by a video or a purchase
    bool free = false;     // needs no unlocking
    GameType gameType = GameType::None;
};
template <class F> void Describe(F& f, NormalLevelConfig& r) {
    f("levelID", r.levelID);
    f("levelName", r.levelName);
    f("assetName", r.assetName);
    f("showingImgName", r.showingImgName);
    f("adUnlock", r.adUnlock);
    f("free", r.free);
    f("gameType", r.gameType);
}

// The tables of decode and of the festivals mark what the puzzle window plays with either of two numbers.
constexpr bool IsPuzzle(GameType type) {
    return type == GameType::ClassicPuzzle || type == GameType::FindHide;
}

// A chapter of the find-hidden mode. Their ids run 1, 2, 3 ...
struct ChapterConfig {
    int chapterID = 0;
    bool adUnlock = false;
    bool free = false;
    std::string showingImgName;
    int unlockStar = 0; // of the chapter before
    std::vector<NormalLevelConfig> levels;
};
template <class F> void Describe(F& f, ChapterConfig& r) {
    f("chapterID", r.chapterID);
    f("adUnlock", r.adUnlock);
    f("free", r.free);
    f("showingImgName", r.showingImgName);
    f("unlockStar", r.unlockStar);
    f("levels", r.levels);
}

struct DecodeChapterConfig {
    int chapterID = 0;
    bool free = false;
    std::vector<NormalLevelConfig> levels;
};
template <class F> void Describe(F& f, DecodeChapterConfig& r) {
    f("chapterID", r.chapterID);
    f("free", r.free);
    f("levels", r.levels);
}

struct FestivalChapterConfig {
    static constexpr int halloween = 11;
    static constexpr int christmas = 12;

    int chapterID = 0;
    int modeType = 0;
};
template <class F> void Describe(F& f, FestivalChapterConfig& r) {
    f("chapterID", r.chapterID);
    f("modeType", r.modeType);
}

// What the player has done in one level.
struct NormalLevelInfo {
    std::string levelName; // the level's asset name
    bool unlockLevel = false;
    bool passLevel = false;
    int starCount = 0;
    bool sendAdjust_enter = false;
    bool packageAcquired = false;
    std::vector<int> foundClipsCache; // ever
    std::vector<int> foundClips;      // in the current play
    GameType gameType = GameType::None;
};
template <class F> void Describe(F& f, NormalLevelInfo& r) {
    f("levelName", r.levelName);
    f("unlockLevel", r.unlockLevel);
    f("passLevel", r.passLevel);
    f("starCount", r.starCount);
    f("sendAdjust_enter", r.sendAdjust_enter);
    f("packageAcquired", r.packageAcquired);
    f("foundClipsCache", r.foundClipsCache);
    f("foundClips", r.foundClips);
    f("gameType", r.gameType);
}

struct DecodeLevelInfo : NormalLevelInfo {
    std::vector<std::string> unlockTips;
    std::vector<int> adjustClip;
    std::vector<int> forbidItem;
};
template <class F> void Describe(F& f, DecodeLevelInfo& r) {
    Describe(f, static_cast<NormalLevelInfo&>(r));
    f("unlockTips", r.unlockTips);
    f("adjustClip", r.adjustClip);
    f("forbidItem", r.forbidItem);
}

using FestivalLevelInfo = DecodeLevelInfo;

struct LimitTimeLevelInfo : NormalLevelInfo {
    int passLevelTime = -1; // in seconds
};
template <class F> void Describe(F& f, LimitTimeLevelInfo& r) {
    Describe(f, static_cast<NormalLevelInfo&>(r));
    f("passLevelTime", r.passLevelTime);
}

// A mode's save. A copy shares the entries.
template <class Info> struct LevelInfosOf {
    int version = 0;
    int unlockLevelCount = 0;
    std::vector<std::shared_ptr<Info>> infos;
};
template <class F, class Info> void Describe(F& f, LevelInfosOf<Info>& r) {
    f("version", r.version);
    f("unlockLevelCount", r.unlockLevelCount);
    f("infos", r.infos);
}

template <class Info> void KeepInRange(LevelInfosOf<Info>& r) {
    constexpr int mostStars = 3;
    constexpr int mostLevels = 1'000'000;
    r.unlockLevelCount = std::clamp(r.unlockLevelCount, -mostLevels, mostLevels); // find hidden counts down
    for (const auto& entry : r.infos)
        entry->starCount = std::clamp(entry->starCount, 0, mostStars);
}

using LevelInfos = LevelInfosOf<NormalLevelInfo>;
using DecodeLevelInfos = LevelInfosOf<DecodeLevelInfo>;
using FestivalLevelInfos = LevelInfosOf<FestivalLevelInfo>;
using LimitTimeLevelInfos = LevelInfosOf<LimitTimeLevelInfo>;

struct ChapterInfo {
    bool unlock = false;
};
template <class F> void Describe(F& f, ChapterInfo& r) {
    f("unlock", r.unlock);
}

} // namespace vistrel

#pragma once

// Spares: the records of earlier versions. Nothing reads or writes them any more; a logout still deletes the file
// "MenuInfo".

#include <string>
#include <vector>

namespace vistrel {

struct StoryLevelConfig {
    int levelID = 0;
    int levelType = 0;
    int puzzleUnlockType = 0;
    int puzzleID = 0;
    int assetID = 0;
};
template <class F> void Describe(F& f, StoryLevelConfig& r) {
    f("levelID", r.levelID);
    f("levelType", r.levelType);
    f("puzzleUnlockType", r.puzzleUnlockType);
    f("puzzleID", r.puzzleID);
    f("assetID", r.assetID);
}

struct StoryMenuConfig {
    int menuID = 0;
    std::string menuName;
    std::vector<StoryLevelConfig> levelConfigs;
};
template <class F> void Describe(F& f, StoryMenuConfig& r) {
    f("menuID", r.menuID);
    f("menuName", r.menuName);
    f("levelConfigs", r.levelConfigs);
}

struct LevelInfo {
    int levelID = 0;
    bool unlockLevel = false;
    bool acquiredBonus = false;
    bool passLevel = false;
    bool unlockPuzzle = false;
    bool fixedPuzzle = false;
    int starCount = 0;
    bool sendAdjust_enter = false;
    std::vector<int> foundClips;
};
template <class F> void Describe(F& f, LevelInfo& r) {
    f("levelID", r.levelID);
    f("unlockLevel", r.unlockLevel);
    f("acquiredBonus", r.acquiredBonus);
    f("passLevel", r.passLevel);
    f("unlockPuzzle", r.unlockPuzzle);
    f("fixedPuzzle", r.fixedPuzzle);
    f("starCount", r.starCount);
    f("sendAdjust_enter", r.sendAdjust_enter);
    f("foundClips", r.foundClips);
}

struct MenuInfo {
    MenuInfo() = default;
    MenuInfo(int menuID, int levelCount) : menuID(menuID) {
        for (int id = 1; id <= levelCount; ++id)
            levelInfos.push_back({id});
    }
    explicit MenuInfo(const StoryMenuConfig& config) : menuID(config.menuID) {
        for (const StoryLevelConfig& level : config.levelConfigs)
            levelInfos.push_back({level.levelID});
    }

    int menuID = 0;
    bool unlockMenu = false;
    std::vector<LevelInfo> levelInfos;
};
template <class F> void Describe(F& f, MenuInfo& r) {
    f("menuID", r.menuID);
    f("unlockMenu", r.unlockMenu);
    f("levelInfos", r.levelInfos);
}

struct OldWebLevelInfo {
    int levelID = 0;
    bool unlockLevel = false;
    bool passLevel = false;
    int starCount = 0;
    std::vector<int> foundClips;
};
template <class F> void Describe(F& f, OldWebLevelInfo& r) {
    f("levelID", r.levelID);
    f("unlockLevel", r.unlockLevel);
    f("passLevel", r.passLevel);
    f("starCount", r.starCount);
    f("foundClips", r.foundClips);
}

struct Setting {
    bool music = true;
    bool soundEffect = true;
    bool shake = true;
};
template <class F> void Describe(F& f, Setting& r) {
    f("music", r.music);
    f("soundEffect", r.soundEffect);
    f("shake", r.shake);
}

// The festivals' tables are read as NormalLevelConfig, which has these keys too.
struct FestivalLevelConfig {
    int levelID = 0;
    std::string levelName;
    std::string assetName;
    std::string showingImgName;
    int gameType = 0;
};
template <class F> void Describe(F& f, FestivalLevelConfig& r) {
    f("levelID", r.levelID);
    f("levelName", r.levelName);
    f("assetName", r.assetName);
    f("showingImgName", r.showingImgName);
    f("gameType", r.gameType);
}

struct ShieldGrounp {
    std::string shieldName;
    std::vector<std::string> tags;
};
template <class F> void Describe(F& f, ShieldGrounp& r) {
    f("shieldName", r.shieldName);
    f("tags", r.tags);
}

struct AudioConfig {
    int id = 0;
    std::string name;
};

struct ShowBlockAdChannel {
    std::vector<std::string> channelList;
};

struct ConfigClass {};
struct ConfigDefine {};

} // namespace vistrel

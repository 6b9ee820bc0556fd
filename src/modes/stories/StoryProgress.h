#pragma once

#include "core/config/SaveFile.h"

namespace vistrel::stories {

struct LevelCfg {
    int levelID = 0;
    std::string levelName;
    std::string assetName;
};

template <class F> void Describe(F& f, LevelCfg& r) {
    f("levelID", r.levelID);
    f("levelName", r.levelName);
    f("assetName", r.assetName);
}

struct ChapterCfg {
    int chapterID = 0;
    std::vector<LevelCfg> levels;
};

template <class F> void Describe(F& f, ChapterCfg& r) {
    f("chapterID", r.chapterID);
    f("levels", r.levels);
}

struct NormalLevelInfo {
    std::string levelName; // the asset's
    bool unlockLevel = false;
    bool passLevel = false;
    bool allPass = false; // the next visit starts over
    bool getReward = false;
    std::vector<int> foundClips;
    std::vector<std::string> unlockTips;
    std::vector<int> completeQuestions;

    void StartOver();
};

template <class F> void Describe(F& f, NormalLevelInfo& r) {
    f("levelName", r.levelName);
    f("unlockLevel", r.unlockLevel);
    f("passLevel", r.passLevel);
    f("allPass", r.allPass);
    f("getReward", r.getReward);
    f("foundClips", r.foundClips);
    f("unlockTips", r.unlockTips);
    f("completeQuestions", r.completeQuestions);
}

struct LevelInfos {
    int version = 1;
    int unlockLevelCount = 1;
    std::vector<NormalLevelInfo> infos;
};

template <class F> void Describe(F& f, LevelInfos& r) {
    f("version", r.version);
    f("unlockLevelCount", r.unlockLevelCount);
    f("infos", r.infos);
}

// A level with its place in the table.
struct Story {
    int chapterID = 0;
    int levelID = 0;
    std::string assetName;
    int index = 0; // in the whole list
    bool endsChapter = false;
};

// A question that has been answered or skipped.
struct Answer {
    int question = 0;
    std::vector<int> clips; // all of its evidence
    bool endsStory = false;
};

// The table of stories and the player's way through it. The saved entries stand in the order of the table.
class StoryProgress {
public:
    static constexpr const char* tablePath = "Detective/Config/DetectiveConfig";

    static std::vector<ChapterCfg> LoadConfig();
    static std::string FilesDir();
    static std::string GetMapSavePath(std::string_view assetName);
    static void ClaimSaves();

    explicit StoryProgress(const std::vector<ChapterCfg>& chapters);

    const std::vector<Story>& Stories() const { return stories; }
    // Null after the last.
    const Story* Next(const Story& story) const;
    // Stories with the same number share one entry.
    NormalLevelInfo& Info(const Story& story);

    // These two change only the record: the caller writes it.
    void Complete(const Story& story, const Answer& answer);
    void Pass(const Story& story);
    // Opens the first locked story once all before it are passed, and locks what is open and unpassed behind it.
    void CheckUnlockNextLevel();
    void WriteInfo() const { save.Write(); }

    // Spares: nothing in the game calls these.

    // Null when all are passed.
    const Story* FirstUnpassed();

private:
    void FollowTable();
    void CheckVersion();

    std::vector<Story> stories;
    Saved<LevelInfos> save;
};

} // namespace vistrel::stories

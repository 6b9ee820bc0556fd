#pragma once

#include "core/config/LevelRecords.h"
#include "core/config/RuleRecords.h"
#include "modes/level/picture/Scanner.h"
#include "shell/ads/LimitTimeAD.h"

namespace vistrel {

class LevelStore;
template <class Info> class Progress;
struct LevelContextData;

// A level's record in its mode's save.
struct LevelSave {
    std::shared_ptr<NormalLevelInfo> info; // null when the save does not know the level
    Action write;
    Action unlockNextLevel;
};

// All that tells one picture mode's rules from another's. Each mode has one constant of this type.
struct PictureTraits {
    GameType gameType;
    std::string_view modeName;
    ModeNumber starTable;
    int loadTip;

    int tutorialFlag; // stored once the guide has had its chance
    int guide;

    int passTask; // TaskTargets; 0 for none
    int threeStarTask;
    std::string_view milestones; // the occasion of attribution events, before the level's id

    LimitTimeAD::Type timedOffer;
    Scanner::Pace scanPace;
    bool showStarAnim; // a find flies to its entry

    // The mode's save and counter.
    Progress<NormalLevelInfo> LevelStore::*progress;
    void (LevelStore::*unlockNextLevel)(bool autoSave);
    void (*countPass)();

    // Reports a first pass beyond the milestones.
    void (*reportPass)(int chapterID, int levelID) = nullptr;
    // At that many finds a new player is told how many pass the level; 0 for never.
    int findsBeforeGoalTip = 0;
    bool guidesAnyLevel = false; // else only level 1, before its first find
    bool magnifierZooms = false; // else it only pans
    bool missSpreads = false;    // while the miss mark runs, a tap beside the picture is a miss too
    // In place of `progress` and `unlockNextLevel`, for a mode whose levels are in the saves of others.
    LevelSave (*saveOf)(const LevelContextData& level) = nullptr;
    bool countsForTasks = true;
};

} // namespace vistrel

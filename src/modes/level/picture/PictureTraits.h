#pragma once

#include "core/config/LevelMode.h"
#include "core/config/RuleRecords.h"
#include "modes/level/picture/Scanner.h"
#include "shell/ads/LimitTimeAD.h"

namespace vistrel {

struct LevelContextData;

// What a mode in which things are found in a picture adds to its description: all that tells its rules from another's.
struct PictureTraits {
    const LevelMode& mode;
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

    void (*countPass)();

    // Reports a first pass beyond the milestones.
    void (*reportPass)(int chapterID, int levelID) = nullptr;
    // At that many finds a new player is told how many pass the level; 0 for never.
    int findsBeforeGoalTip = 0;
    bool guidesAnyLevel = false; // else only level 1, before its first find
    bool magnifierZooms = false; // and brings the target to the middle; else it pans no further than it must
    bool missSpreads = false;    // while the miss mark runs, a tap beside the picture is a miss too
    // In place of the mode's, where its levels are in the saves of others.
    LevelSave (*saveOf)(const LevelContextData& level) = nullptr;
    bool countsForTasks = true; // its finds and its stars
};

} // namespace vistrel

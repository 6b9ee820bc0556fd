#pragma once

#include <string_view>
#include <vector>

namespace vistrel {

// The questions that the game asks of its experiments. Whatever is constexpr has been decided. Where the other answer
// still has code, the caller says `if constexpr`, so that this code is marked and stays out of the program.

inline constexpr int levelsBeforeMuseum = 3;

// Open: what a letter from the host (see ABTestManager), a preference or a setting can still change.

// The order of the modes, and how many passed levels open each.
struct ABTest_007 {
    // Whether the player began with decode, or else with find hidden. The player may choose.
    static bool FromDecodeStart();
    static void SetFromDecodeStart(bool value);
    static constexpr int GetFindHideUnlockCondition() { return 0; }
    static constexpr int GetFindObjUnlockCondition() { return 0; }
    static constexpr int GetDifferentUnlockCondition() { return 0; }
    static constexpr int GetPvPUnlockCondition() { return 0; }

    // Spares: nothing in the game asks these.
    static constexpr int GetDecodeUnlockCondition() { return 0; }
    static constexpr int GetMuseumUnlockCondition() { return 1; } // for a tip; the menu's condition is ABTest_021's
};

// The entrances of the festival chapter, the museum and the fix game.
struct ABTest_021 {
    // Whether repairs are played, by the setting "modes.openDoors".
    static bool ContainFixGame();
    static constexpr bool ContainNewFestivalUnlock() { return true; } // festivals are reached by a list of chapters
    static constexpr int GetUnlockFestivalContidion() { return 7; }   // the passed decode levels that open that list
    static constexpr int GetUnlockMuseumCondition() { return levelsBeforeMuseum; }
};

// The museum's second pet, staff and task systems.
struct ABTest_022 {
    static constexpr std::string_view key = "4_4_gallery_3_20220311";
    static bool ContainNewPet();
    static bool ContainNewAvatar();
    static bool ContainNewMuseumTask();
};

// The second set of product ids.
struct ABTest_028 {
    static constexpr std::string_view key = "VistrelPurchase_20240924";
    static bool UseNewPuchaseID();
};

// The two detective games.
struct ABTest_030 {
    // The passed levels that open them, as the host last said; -1 until then.
    static int GetDelUnlockCondition();
    static void SaveDelUnlockCondition(int condition);
    static constexpr const char* GetDelUnlockParamKey() { return "new_detective_unlock_A"; }
    static constexpr bool IsOldDelFirst() { return true; } // the cases stand before the stories
};

// Tasks and medals.
struct ABTestCell_NewTask1 {
    static constexpr std::string_view key = "NewTask1";
    // The boosters' fragments that tasks give, as prop ids; 0 without fragments.
    static int GetTimerFragmentID();
    static int GetGlassFragmentID();
    static constexpr bool HasTask() { return false; } // there are no main tasks and no medals
    static constexpr const char* BadgeDataConfigPath() { return "Configs/MedalConfig"; }
};

// Decided.

// Boosters.
struct ABTest_005 {
    static constexpr bool HaveScanFunction() { return true; } // there are scanners
    static constexpr int GetGainScanType() { return 2; }      // a free scanner is earned by videos; 1: by magnifiers
    static constexpr int GetADForScannerTime() { return 2; }  // that many videos

    // Spares: nothing in the game asks these.
    static constexpr int GetGlassFunctionType() { return 2; } // a tap on a target's entry offers the magnifier
};

// The turntable, and ad removal.
struct ABTest_009 {
    static constexpr const char* GetTurnTableParamKey() { return "TurnTable_OnlinePara"; }
    static constexpr bool ContainTakeoutAD() { return false; } // ad removal has no window, and is bought at once

    // Spares: nothing in the game asks these.
    static constexpr bool ContainTurnTable() { return true; }
};

// The guides of the decode mode.
struct ABTest_011 {
    static constexpr bool ContainNewTutorial() { return true; } // one for each of the first two levels
};

// Ways to unlock a level.
struct ABTest_012 {
    static constexpr bool ContainOptimizedNoAds2() { return false; }       // without a video no level opens for nothing
    static constexpr bool ContainDecodeThirdChUnlcok_2() { return false; } // free levels are not listed early

    // Spares: nothing in the game asks these.
    static constexpr bool ContainOptimizedNoAds() { return true; }        // a magnifier does it when no video is ready
    static constexpr bool ContainDecodeThirdChUnlcok_3() { return true; } // the result window unlocks the next level
};

// The level package.
struct ABTest_013 {
    static constexpr bool ContainPassLevelPackage() { return false; } // its close button is there from the start
};

// The cover over a puzzle.
struct ABTest_015 {
    static constexpr float GetLightCoverTransparence() { return 0.4f; }
};

// Puzzles.
struct ABTest_016 {
    static constexpr bool ContainClassPuzzleMode2() { return false; } // a finished puzzle is not searched as well
};

// The festivals.
struct ABTest_018 {
    static constexpr bool ContainChristmas() { return true; } // Christmas has followed Halloween

    // Spares: nothing in the game asks these.
    static constexpr bool ContainGotoNextUnpassLevel() { return true; } // their last level leads on to decode's
    static constexpr bool ContainGotoMenu() { return false; }           // and not to the menu
};

// The museum, and the levels that it opens.
struct ABTest_019 {
    static constexpr int GetUnlockMuseumConditoin() { return levelsBeforeMuseum; }

    static constexpr bool ContainDecodeLevelUnlockByMuseumTask() { return false; }
    // The levels that a floor opens; empty for a floor that opens none.
    static std::vector<int> GetUnlockDecodeLevelList(int floorID);
    // The floor or the task that opens a level, or -1.
    static int GetUnlockFloorID(int levelID);
    static int GetMissionIndexByLevelID(int levelID);

    static constexpr bool ContainLimitTimeLevelUnlockByMuseum() { return false; } // timed levels open without it
    static constexpr int GetUnlockLimitTimeLevelCondition() { return 2; }         // the floor that would do it

    // Spares: nothing in the game asks these.
    static constexpr bool ContainMuseumTask() { return true; }
    static constexpr bool ContainMuseumTip() { return true; }
    static constexpr bool ContainMuseumPrompt() { return true; }          // the result window points to the museum
    static constexpr bool ContainPetFunction() { return true; }           // pets have moods
    static constexpr bool ContainUnlockMuseumCondition() { return true; } // its lock says how many levels open it
    static constexpr bool ContainNeedDecodeConfig() { return true; } // cards say what in the museum opens the level
    static constexpr bool ContainDecodeLevelUnlockByMuseumFloor() { return true; }
};

// The layout of the rating prompt.
struct ABTest_023 {
    static constexpr int ContainCommentBtn() { return 3; } // the stars show how they are tapped; 2: a plain button
};

// The classic big maps.
struct ABTest_025 {
    static constexpr bool IsBigMapMode() { return false; }    // they do not take the place of find objects
    static constexpr bool NeedGetAll() { return false; }      // a pass does not earn three stars
    static constexpr int GetStar(int /*found*/) { return 0; } // nor any other number
    static constexpr const char* GetBigMapLevelConfigPath() { return "Configs/BigMapConfig_A"; }
    static constexpr const char* GetBigMapPassLevelConfigPath() { return "Configs/BigMapPassLevelConfig_A"; }
};

// Offers after a level.
struct ABTestCell_DecodeLeave2 {
    // How many passed levels come before the offer of that name.
    static int GetShowLevelID(std::string_view name);
};

// Offers in levels and on their lists.
struct ABTestCell_DecodeLeave3 {
    static constexpr bool NeedUsePersistentThreePackage() { return false; } // no card keeps the package for three stars

    // Spares: nothing in the game asks these.
    static constexpr bool ShowNewIncentiveVideo() { return true; } // a level's timed offer counts down
};

// Spares: nothing in the game asks these.

// Item offers.
struct ABTest_006 {
    static constexpr int GetItemBtnShowType() { return 1; }    // 2: the item count would be drawn after a level
    static constexpr int GetUnClickedCount() { return 0; }     // of item offers, which are not counted
    static constexpr int GetCheckInBtnShowType() { return 1; } // the first look of the check-in's buttons
    // What would be drawn: 2, 3 and 4 first, then any of those.
    static int GetItemNum();
};

// Video offers.
struct ABTest_008 {
    static constexpr bool ContainLimitTimeAD() { return true; }   // levels make timed offers
    static constexpr bool ContainVedioWeekCard() { return true; } // a week card can be had for a video
};

// The detective's button in the menu.
struct ABTest_017 {
    static constexpr bool ContainDetectiveMode() { return true; }
};

// The pet's tasks.
struct ABTestCell_Pet {
    static constexpr bool HasPet() { return false; }
};

} // namespace vistrel

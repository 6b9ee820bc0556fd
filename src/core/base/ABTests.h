#pragma once

// The questions that the game asks of its experiments. Most have been decided and answer with a constant; their
// callers keep both branches. The others answer from the player's letter (see ABTestManager).

#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// Boosters.
struct ABTest_005 {
    static bool HaveScanFunction() { return true; }
    // 1: a magnifier button in the top row; 2: a tip button over the bar's entries.
    static int GetGlassFunctionType() { return 2; }
    // How a free scanner is earned. 0: not at all; 1: for two magnifiers; 2: for videos.
    static int GetGainScanType() { return 2; }
    static int GetADForScannerTime() { return 2; }
};

// Item offers.
struct ABTest_006 {
    // 2: the item count is drawn at the end of a level.
    static int GetItemBtnShowType() { return 1; }
    // Each call is a draw: 2, 3 and 4 first, then any of those.
    static int GetItemNum();
    static int GetUnClickedCount() { return 0; }
    static int GetCheckInBtnShowType() { return 1; }
};

// The order of the modes, and how many passed levels open each.
struct ABTest_007 {
    static bool FromDecodeStart();
    static void SetFromDecodeStart(bool value);
    static int GetDecodeUnlockCondition() { return 0; }
    static int GetFindHideUnlockCondition() { return 0; }
    static int GetFindObjUnlockCondition() { return 0; }
    static int GetDifferentUnlockCondition() { return 0; }
    static int GetPvPUnlockCondition() { return 0; }
    static int GetMuseumUnlockCondition() { return 1; }
};

// Video offers.
struct ABTest_008 {
    static bool ContainLimitTimeAD() { return true; }
    static bool ContainVedioWeekCard() { return true; }
};

// The turntable, and ad removal offered inside other windows.
struct ABTest_009 {
    static bool ContainTurnTable() { return true; }
    static std::string GetTurnTableParamKey() { return "TurnTable_OnlinePara"; }
    static bool ContainTakeoutAD() { return false; }
};

// The guides of the decode mode.
struct ABTest_011 {
    static bool ContainNewTutorial() { return true; }
};

// Ways to unlock a level.
struct ABTest_012 {
    // A booster does it when no video is ready.
    static bool ContainOptimizedNoAds() { return true; }
    static bool ContainOptimizedNoAds2() { return false; }
    static bool ContainDecodeThirdChUnlcok_2() { return false; }
    static bool ContainDecodeThirdChUnlcok_3() { return true; }
};

// The level package.
struct ABTest_013 {
    static bool ContainPassLevelPackage() { return false; }
};

// The cover over a puzzle.
struct ABTest_015 {
    static float GetLightCoverTransparence() { return 0.4f; }
};

// A find phase after a puzzle.
struct ABTest_016 {
    static bool ContainClassPuzzleMode2() { return false; }
};

// The detective's button in the menu.
struct ABTest_017 {
    static bool ContainDetectiveMode() { return true; }
};

// The Christmas festival.
struct ABTest_018 {
    static bool ContainChristmas() { return true; }
    static bool ContainGotoNextUnpassLevel() { return true; }
    static bool ContainGotoMenu() { return false; }
    // In passed decode levels.
    static int GetUnlockChristmasCondition() { return 4; }
};

inline constexpr int levelsBeforeMuseum = 3;

// The museum, and the levels that it opens.
struct ABTest_019 {
    static bool ContainNeedDecodeConfig() { return true; }
    static bool ContainDecodeLevelUnlockByMuseumFloor() { return true; }
    static bool ContainDecodeLevelUnlockByMuseumTask() { return false; }
    // Empty for a floor that opens none.
    static std::vector<int> GetUnlockDecodeLevelList(int floorID);
    // Both -1 for a level that is not opened that way.
    static int GetUnlockFloorID(int levelID);
    static int GetMissionIndexByLevelID(int levelID);
    static bool ContainMuseumTask() { return true; }
    static bool ContainMuseumTip() { return true; }
    static bool ContainMuseumPrompt() { return true; }
    static bool ContainUnlockMuseumCondition() { return true; }
    static bool ContainPetFunction() { return true; }
    static int GetUnlockMuseumConditoin() { return levelsBeforeMuseum; }
    static bool ContainLimitTimeLevelUnlockByMuseum() { return false; }
    static int GetUnlockLimitTimeLevelCondition() { return 2; }
};

// The entrances of the festival chapter, the museum and the fix game.
struct ABTest_021 {
    static bool ContainNewFestivalUnlock() { return true; }
    static int GetUnlockFestivalContidion() { return 7; }
    static int GetUnlockMuseumCondition() { return levelsBeforeMuseum; }
    // By the setting "modes.openDoors".
    static bool ContainFixGame();
};

// The museum's second pet, staff and task systems.
struct ABTest_022 {
    static constexpr std::string_view key = "4_4_gallery_3_20220311";
    static bool ContainNewPet();
    static bool ContainNewAvatar();
    static bool ContainNewMuseumTask();
};

// The layout of the rating prompt, 1 to 3.
struct ABTest_023 {
    static int ContainCommentBtn() { return 3; }
};

// The classic big map in place of the find-objects list.
struct ABTest_025 {
    static bool IsBigMapMode() { return false; }
    static bool NeedGetAll() { return false; }
    static int GetStar(int /*found*/) { return 0; }
    static std::string GetBigMapLevelConfigPath() { return "Configs/BigMapConfig_A"; }
    static std::string GetBigMapPassLevelConfigPath() { return "Configs/BigMapPassLevelConfig_A"; }
};

// The second set of product ids.
struct ABTest_028 {
    static constexpr std::string_view key = "VistrelPurchase_20240924";
    static bool UseNewPuchaseID();
};

// The two detective games.
struct ABTest_030 {
    static bool IsOldDelFirst() { return true; }
    // -1 until one is saved.
    static int GetDelUnlockCondition();
    static void SaveDelUnlockCondition(int condition);
    static std::string GetDelUnlockParamKey() { return "new_detective_unlock_A"; }
};

// How many passed levels come before the offer of that name.
struct ABTestCell_DecodeLeave2 {
    static int GetShowLevelID(std::string_view name);
};

// Offers in levels and on their lists.
struct ABTestCell_DecodeLeave3 {
    static bool ShowNewIncentiveVideo() { return true; }
    static bool NeedUsePersistentThreePackage() { return false; }
};

// Tasks and medals.
struct ABTestCell_NewTask1 {
    static constexpr std::string_view key = "NewTask1";
    static bool HasTask() { return false; }
    // Prop ids; 0 without fragments.
    static int GetTimerFragmentID();
    static int GetGlassFragmentID();
    static std::string BadgeDataConfigPath() { return "Configs/MedalConfig"; }
};

// The pet's button and tasks.
struct ABTestCell_Pet {
    static bool HasPet() { return false; }
};

} // namespace vistrel

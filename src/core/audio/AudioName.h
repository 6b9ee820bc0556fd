#pragma once

namespace vistrel {

// The shipped clips that code plays by name.
struct AudioName {
    static constexpr const char* BGM = "bgm";
    static constexpr const char* BGM_Detective = "bgm_detective";
    static constexpr const char* BGM_Christmas = "bgm_christmas";
    static constexpr const char* Click = "click";
    static constexpr const char* Countdown = "countdown";
    static constexpr const char* CountdownLast = "countdownlast";
    static constexpr const char* FindItem = "finditem";
    static constexpr const char* EndLevel = "endlevel";
    static constexpr const char* Stars[] = {"star1", "star2", "star3"};
    static constexpr const char* GlassTool = "glassTool";
    static constexpr const char* TimerTool = "timertool";
    static constexpr const char* RedTime = "redtime";
    static constexpr const char* Scan = "scan";
    static constexpr const char* ScanResult = "scan_result";
    static constexpr const char* Reward = "reward";
    static constexpr const char* Collect = "collect";
    static constexpr const char* WheelTick = "wheel_tick";
    static constexpr const char* SecondError = "seconderror";
    static constexpr const char* SecondFail = "secondfail";
    static constexpr const char* DragPuzzleStart = "dragpuzzlestart";
    static constexpr const char* DragPuzzleEnd = "dragpuzzleend";
    static constexpr const char* ClassicPuzzle_RightPlace = "classicpuzzle_rightplace";
    static constexpr const char* ClassicPuzzle_Drag = "classicpuzzle_dragdrop";
    static constexpr const char* museum_bgm2 = "museum_bgm2";
    static constexpr const char* museum_enlist = "museum_enlist";
    static constexpr const char* museum_levelup = "museum_levelup";
    static constexpr const char* museum_unlock = "museum_unlock";
    static constexpr const char* museum_coin = "museum_coin";
    static constexpr const char* museum_lvUp = "museum_lvup";
    static constexpr const char* museum_coin_sel = "museum_coin_sel";
    static constexpr const char* museum_event_rich = "museum_event_rich";
    static constexpr const char* museum_event_star = "museum_event_star";
    static constexpr const char* museum_event_thief = "museum_event_thief";
    static constexpr const char* museum_event_dog = "museum_event_dog";
};

} // namespace vistrel

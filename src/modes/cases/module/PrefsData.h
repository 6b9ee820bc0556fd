#pragma once

#include <cstdint>
#include <string>

namespace vistrel::cases {

// All that the module saves, in the preferences. A level is a position in the list, from 0.
struct PrefsData {
    // The furthest level that is unlocked.
    static int GetCurLevel();
    static void UpCurLevel(int level);
    static bool IsLevelPass(int level);
    static void UpLevelPass(int level, bool isPass);
    // True while the gift has not been taken.
    static bool IsLevelGift(int level);
    static void UpLevelGift(int level, bool isGet);
    // Whether the hint has been bought; by the case's resource number, and its doubt from 0.
    static bool IsTipLevel(int resLevel, int childIndex);
    static void UpTipLevelState(int resLevel, int childIndex, bool isTip);
    static bool IsShowClickGuide();
    static void UpShowClickGuideState(bool isShow);

    static int GetGlobalHeart();
    // Gives the new count.
    static int AddGlobalHeart(int addCount);
    // From when the next heart is counted; `now` when what is saved is no time.
    static int64_t GetGlobalHeartLastTime(int64_t now);
    static void UpGlobalHeartLastTime(int64_t time);
};

// The rules by which hearts go and come back. `now` is the trusted time in milliseconds, or -1 when it is unknown.
struct Hearts {
    // Grants a heart for each whole interval that has passed, and gives the milliseconds until the next one.
    static int64_t CheckHeartTimeDown(int64_t now);
    static void Spend(int64_t now);
    // What a video buys.
    static void Fill(int64_t now);
    // "01:05".
    static std::string Countdown(int64_t millis);
};

} // namespace vistrel::cases

#pragma once

#include "modes/level/lists/LevelItemData.h"

namespace vistrel {

enum class WindowID : int;

// What tells Halloween and Christmas apart, and the rules by which their levels open. It keeps no state of its own:
// all is read from the saves, and written there at once.
struct Festival {
    int modeType;
    const char* name; // for scripts, and of its art
    WindowID window;
    int videoId;
    const char* titleKey;
    const char* freeKey;
    const char* countdownCompleteKey;
    const char* watchedKey;

    static const Festival halloween;
    static const Festival christmas;
    // Null for any other list.
    static const Festival* OfModeType(int modeType);

    bool IsChristmas() const { return this == &christmas; }
    const std::vector<NormalLevelConfig>& Table() const;
    // With their progress. Rows that are neither a scene nor a puzzle are left out.
    std::vector<LevelItemData> ReadLevels() const;

    // For a visit of its list.
    void Visit() const;
    // Opens what the passed levels have earned, and the levels whose hour has come.
    void CheckUnlockNextLevel() const;
    // Until the festival as a whole is free; 0 once it is.
    int64_t SecondsUntilFree() const;
    // At that moment: opens the first level, or all of them for a player who has watched a video.
    void CompleteCountdown() const;
    // Until a free level of Christmas opens by itself, 0 when it is due. None for a level that does not wait.
    std::optional<int64_t> SecondsUntilOpen(const LevelItemData& level) const;
    void PayVideo(int levelID) const;
};

} // namespace vistrel

#pragma once

#include "modes/level/lists/LevelItemData.h"

#include <string>
#include <vector>

namespace vistrel {

// The chapters of find hidden. Players count them from the first ordinary one.
struct FindHideChapters {
    static constexpr int daily = 1;   // pictures that come free with time
    static constexpr int special = 2; // pictures that a video opens
    static constexpr int firstOrdinary = 3;

    static int NumberOf(int chapterID) { return chapterID - special; }
    static std::string Title(const ChapterConfig& chapter);
    // Whether the panel shows it. A new player sees the daily and the special one from the second day.
    static bool IsShown(const ChapterConfig& chapter);
    // With their saved progress. They all have the chapter's flags.
    static std::vector<LevelItemData> LevelsOf(const ChapterConfig& chapter);
    static std::vector<LevelItemData> ShownLevels();
};

} // namespace vistrel

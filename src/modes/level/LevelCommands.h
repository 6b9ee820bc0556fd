#pragma once

#include "core/config/LevelMode.h"
#include "engine/script/Script.h"

#include <span>

namespace vistrel {

enum class WindowID : int;

// A mode whose levels come from a table and are played in a BaseGameWindow, as scripts see it.
struct ScriptedMode {
    struct Level {
        int chapterID = 0;
        int levelID = 0;
        std::string assetName;
        int modeType = 0;               // as in LevelContextData
        std::optional<WindowID> window; // where it is not the mode's
    };

    std::string name; // as its folder in content/levels
    WindowID window;
    // In the order of play.
    std::function<std::vector<Level>()> levels;
    std::function<std::shared_ptr<NormalLevelInfo>(const std::string& assetName)> entry;
    // After entries have changed: opens what they open, and writes the save.
    Action save;
    // None for a list whose levels are played in the windows of other modes.
    std::function<void(Pilot& pilot)> solve;

    static ScriptedMode Of(const LevelMode& mode, std::function<void(Pilot& pilot)> solve);
    static std::vector<Level> LevelsOf(std::span<const NormalLevelConfig> table, int chapterID = 0);
};

// Teaches scripts `level NAME ASSET` (the whole asset name, or its number), `solve`, and these values:
//
//     NAME.passed         how many levels are passed; setting it passes the first so many, with three stars each
//     NAME.stars:ASSET    the stars of a level
void RegisterScriptedMode(const ScriptedMode& mode);

} // namespace vistrel

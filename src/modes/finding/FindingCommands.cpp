#include "modes/finding/FindingCommands.h"

#include "core/config/ConfigurationManager.h"
#include "modes/finding/hidden/FindHideChapters.h"
#include "modes/level/LevelCommands.h"
#include "modes/level/picture/FindCommands.h"

namespace vistrel {
namespace {

ConfigurationManager& Config() {
    return ConfigurationManager::I();
}

// The ordinary chapters come first, as they do for a player.
std::vector<ScriptedMode::Level> FindHideLevels() {
    std::vector<ScriptedMode::Level> levels;
    for (const ChapterConfig& chapter : Config().findHideConfig)
        std::ranges::move(ScriptedMode::LevelsOf(chapter.levels, chapter.chapterID), std::back_inserter(levels));
    std::ranges::stable_partition(
        levels, [](const ScriptedMode::Level& level) { return level.chapterID >= FindHideChapters::firstOrdinary; });
    return levels;
}

} // namespace

void RegisterFindingCommands() {
    RegisterScriptedMode({
        .name = "findhide",
        .window = WindowID_FourthMode,
        .levels = FindHideLevels,
        .entry = [](const std::string& asset) { return Config().GetWebLevelInfo_FindHideForName(asset); },
        .save = [] { Config().CheckUnlockNextLevel_FindHide(true); },
        .solve = FindAllTargets,
    });
    RegisterScriptedMode({
        .name = "different",
        .window = WindowID_EighthMode,
        .levels = [] { return ScriptedMode::LevelsOf(Config().differentConfig); },
        .entry = [](const std::string& asset) { return Config().GetWebLevelInfo_DifferentForName(asset); },
        .save =
            [] {
                Config().CheckUnlockNextLevel_Different(false);
                Config().WriteDifferentInfo();
            },
        .solve = FindAllTargets,
    });
    RegisterScriptedMode({
        .name = "findobj",
        .window = WindowID_SixthMode,
        .levels = [] { return ScriptedMode::LevelsOf(Config().findObjConfig); },
        .entry = [](const std::string& asset) { return Config().GetWebLevelInfo_FindObjForName(asset); },
        .save =
            [] {
                Config().CheckUnlockNextLevel_FindObj(false);
                Config().WriteFindObjInfo();
            },
        .solve = FindAllTargets,
    });
}

} // namespace vistrel

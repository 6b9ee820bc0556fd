#include "modes/finding/FindingCommands.h"

#include "core/config/LevelStore.h"
#include "modes/finding/hidden/FindHideChapters.h"
#include "modes/level/LevelCommands.h"
#include "modes/level/picture/FindCommands.h"

namespace vistrel {
namespace {

// The ordinary chapters come first, as they do for a player.
std::vector<ScriptedMode::Level> FindHideLevels() {
    std::vector<ScriptedMode::Level> levels;
    for (const ChapterConfig& chapter : LevelStore::I().findHideConfig)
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
        .entry = [](const std::string& asset) { return LevelStore::I().GetWebLevelInfo_FindHideForName(asset); },
        .save = [] { LevelStore::I().CheckUnlockNextLevel_FindHide(true); },
        .solve = FindAllTargets,
    });
    RegisterScriptedMode({
        .name = "different",
        .window = WindowID_EighthMode,
        .levels = [] { return ScriptedMode::LevelsOf(LevelStore::I().differentConfig); },
        .entry = [](const std::string& asset) { return LevelStore::I().GetWebLevelInfo_DifferentForName(asset); },
        .save =
            [] {
                LevelStore::I().CheckUnlockNextLevel_Different(false);
                LevelStore::I().WriteDifferentInfo();
            },
        .solve = FindAllTargets,
    });
    RegisterScriptedMode({
        .name = "findobj",
        .window = WindowID_SixthMode,
        .levels = [] { return ScriptedMode::LevelsOf(LevelStore::I().findObjConfig); },
        .entry = [](const std::string& asset) { return LevelStore::I().GetWebLevelInfo_FindObjForName(asset); },
        .save =
            [] {
                LevelStore::I().CheckUnlockNextLevel_FindObj(false);
                LevelStore::I().WriteFindObjInfo();
            },
        .solve = FindAllTargets,
    });
}

} // namespace vistrel

#include "modes/finding/FindingCommands.h"

#include "modes/finding/FindingModes.h"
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
    ScriptedMode findHide = ScriptedMode::Of(findHideMode, FindAllTargets);
    findHide.levels = FindHideLevels;
    RegisterScriptedMode(findHide);
    RegisterScriptedMode(ScriptedMode::Of(differentMode, FindAllTargets));
    RegisterScriptedMode(ScriptedMode::Of(findObjMode, FindAllTargets));
}

} // namespace vistrel

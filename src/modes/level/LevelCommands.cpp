#include "modes/level/LevelCommands.h"

#include "core/base/StringExtension.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/level/BaseGameWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

using Level = ScriptedMode::Level;
using Text = const std::string&;

Level LevelNamed(const ScriptedMode& mode, Text asset) {
    for (const Level& level : mode.levels())
        if (level.assetName == asset || StringExtension::Head(level.assetName) == asset)
            return level;
    throw std::runtime_error(Concat("the table of ", mode.name, " has no level \"", asset, "\""));
}

void Open(const ScriptedMode& mode, Text asset) {
    const Level level = LevelNamed(mode, asset);
    // Leaving a level by hand would wait for its animations and its ads.
    if (GameCenterController::I().InGameWindow)
        GameCenterController::I().ReturnToMenuWindow();
    UICenterMasterManager::I().ShowWindow(level.window.value_or(mode.window),
                                          LevelContextData{.chapterID = level.chapterID,
                                                           .levelID = level.levelID,
                                                           .assetName = level.assetName,
                                                           .modeType = level.modeType});
}

bool IsInPlay(WindowID id) {
    const auto* level = UICenterMasterManager::I().GetGameWindowScript<BaseGameWindow>(id);
    return level && level->IsShown() && level->IsInGame();
}

int PassedCount(const ScriptedMode& mode) {
    return std::ranges::count_if(mode.levels(),
                                 [&](const Level& level) { return mode.entry(level.assetName)->passLevel; });
}

void PassFirst(const ScriptedMode& mode, int count) {
    const std::vector<Level> levels = mode.levels();
    if (count < 0 || count > std::ssize(levels))
        throw std::runtime_error(Concat(mode.name, " has ", levels.size(), " levels"));
    for (const Level& level : std::span(levels).first(count)) {
        NormalLevelInfo& entry = *mode.entry(level.assetName);
        entry.unlockLevel = entry.passLevel = true;
        entry.starCount = StarRule::maxStars;
        mode.save();
    }
}

} // namespace

ScriptedMode ScriptedMode::Of(const LevelMode& mode, std::function<void(Pilot& pilot)> solve) {
    return {.name = ToLower(mode.name),
            .window = mode.window,
            .levels = [&mode] { return LevelsOf(mode.levels()); },
            .entry = [&mode](Text asset) { return mode.SaveOf(asset).info; },
            .save =
                [&mode] {
                    mode.unlockNextLevel();
                    mode.progress().Write();
                },
            .solve = std::move(solve)};
}

std::vector<Level> ScriptedMode::LevelsOf(std::span<const NormalLevelConfig> table, int chapterID) {
    std::vector<Level> levels;
    for (const NormalLevelConfig& row : table)
        levels.push_back({chapterID, row.levelID, row.assetName});
    return levels;
}

void RegisterScriptedMode(const ScriptedMode& mode) {
    ScriptVocabulary& words = ScriptVocabulary::I();
    words.modes[mode.name] = {[mode](Text asset) { Open(mode, asset); },
                              [mode] { return mode.solve && IsInPlay(mode.window); }, mode.solve};
    words.values[mode.name + ".passed"] = {[mode](Text) { return Concat(PassedCount(mode)); },
                                           [mode](Text, Text count) { PassFirst(mode, Script::Integer(count)); }};
    words.values[mode.name + ".stars"] = {
        [mode](Text asset) { return Concat(mode.entry(LevelNamed(mode, asset).assetName)->starCount); }};
}

} // namespace vistrel

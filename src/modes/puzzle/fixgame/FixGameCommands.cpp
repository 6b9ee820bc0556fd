#include "modes/puzzle/fixgame/FixGameCommands.h"

#include "core/config/LevelStore.h"
#include "modes/level/LevelCommands.h"
#include "modes/puzzle/fixgame/UIFixGameWindow.h"
#include "modes/scenes/solver/SceneSolver.h"
#include "shell/guides/EndGuide.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

void Save() {
    LevelStore::I().CheckUnlockNextLevel_FixGame(false);
    LevelStore::I().WriteFixGameInfo();
}

void Solve(Pilot& pilot) {
    const Ref level = UICenterMasterManager::I().GetGameWindowScript<UIFixGameWindow>(WindowID_FixGameMode);
    // A guide would take the solution's taps.
    EndGuide();
    scenes::SceneSolver(pilot, level->Scene(), scenes::SceneSolution::Load("fixgame", level->AssetName())).PlayAll();
}

} // namespace

void RegisterFixGameCommands() {
    RegisterScriptedMode({
        .name = "fixgame",
        .window = WindowID_FixGameMode,
        .levels = [] { return ScriptedMode::LevelsOf(LevelStore::I().fixGameConfig); },
        .entry = [](const std::string& asset) { return LevelStore::I().GetWebLevelInfo_FixGameForName(asset); },
        .save = Save,
        .solve = Solve,
    });
}

} // namespace vistrel

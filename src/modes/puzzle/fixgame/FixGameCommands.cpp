#include "modes/puzzle/fixgame/FixGameCommands.h"

#include "modes/level/LevelCommands.h"
#include "modes/puzzle/fixgame/FixGameMode.h"
#include "modes/puzzle/fixgame/UIFixGameWindow.h"
#include "modes/scenes/authoring/CenterManager_Trigger_pages.h"
#include "modes/scenes/authoring/RegisterAuthoring.h"
#include "modes/scenes/solver/SceneSolver.h"
#include "shell/guides/EndGuide.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

void Solve(Pilot& pilot) {
    const Ref level = UICenterMasterManager::I().GetGameWindowScript<UIFixGameWindow>(WindowID_FixGameMode);
    // A guide would take the solution's taps.
    EndGuide();
    scenes::SceneSolver(pilot, level->Scene(), scenes::SceneSolution::Load("fixgame", level->AssetName())).PlayAll();
}

} // namespace

void RegisterFixGameCommands() {
    RegisterScriptedMode(ScriptedMode::Of(fixGameMode, Solve));
    scenes::AddAuthoringTool("fixgame", []() -> scenes::AuthoringTool& {
        return scenes::AuthoringTool::Open<scenes::CenterManager_Trigger_pages>(
            scenes::PagedMode{GameType::FixGame, "FixGameLevel/fixgame_", "fixgamelevel_"});
    });
}

} // namespace vistrel

#include "modes/puzzle/fixgame/RegisterFixGame.h"

#include "core/base/ABTests.h"
#include "engine/scene/Templates.h"
#include "modes/level/LevelCommands.h"
#include "modes/puzzle/fixgame/FixGameGuides.h"
#include "modes/puzzle/fixgame/FixGameMode.h"
#include "modes/puzzle/fixgame/FixGameRect.h"
#include "modes/puzzle/fixgame/UIFixGameWindow.h"
#include "modes/scenes/authoring/CenterManager_Trigger_pages.h"
#include "modes/scenes/authoring/RegisterAuthoring.h"
#include "modes/scenes/solver/SceneSolver.h"
#include "shell/guides/EndGuide.h"
#include "shell/menu/MenuPanels.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {
namespace {

constexpr WindowRow windows[] = {{WindowID_FixGameMode, "FixGameMode", ClassOf<UIFixGameWindow>}};

void Solve(Pilot& pilot) {
    const Ref level = UICenterMasterManager::I().GetGameWindowScript<UIFixGameWindow>(WindowID_FixGameMode);
    // A guide would take the solution's taps.
    EndGuide();
    scenes::SceneSolver(pilot, level->Scene(), scenes::SceneSolution::Load("fixgame", level->AssetName())).PlayAll();
}

} // namespace

void RegisterFixGame() {
    LevelModes::I().Add(fixGameMode);
    WindowTable::I().Add(windows);
    MenuPanels::I().Add({.id = PanelID::FixGame,
                         .family = ModeFamily::Decode,
                         .name = "FixGameRect",
                         .titleKey = fixGameMode.titleKey,
                         .pageEvent = "Menu_FixGame",
                         .isOffered = ABTest_021::ContainFixGame});
    Templates::I().Register<FixGameItem>("FixGameItem");
    Templates::I().Register<FixGameRect>("FixGameRect");
    RegisterFixGameGuides();
    RegisterScriptedMode(ScriptedMode::Of(fixGameMode, Solve));
    scenes::AddAuthoringTool("fixgame", []() -> scenes::AuthoringTool& {
        return scenes::AuthoringTool::Open<scenes::CenterManager_Trigger_pages>(
            scenes::PagedMode{GameType::FixGame, "FixGameLevel/fixgame_", fixGameMode.bundleHead});
    });
}

} // namespace vistrel

#include "modes/puzzle/RegisterPuzzle.h"

#include "engine/scene/Templates.h"
#include "modes/puzzle/bigmap/BigMapCommands.h"
#include "modes/puzzle/bigmap/BigMapEntrance.h"
#include "modes/puzzle/bigmap/BigMapFindObjToolScripts.h"
#include "modes/puzzle/bigmap/BigMapMode.h"
#include "modes/puzzle/bigmap/FindObjScrollRect.h"
#include "modes/puzzle/classic/PuzzleCommands.h"
#include "modes/puzzle/classic/PuzzleMode.h"
#include "modes/puzzle/fixgame/RegisterFixGame.h"
#include "modes/scenes/authoring/RegisterAuthoring.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_ClassicPuzzleGameMode, "ClassicPuzzleGameMode", ClassOf<class UIClassicPuzzleGameWindow>},
    {WindowID_ClassicPuzzleCompleteWindow, "ClassicPuzzleCompleteWindow", ClassOf<class UIClassicPuzzleCompleteWindow>},
    {WindowID_BigMapMode, "BigMapMode", ClassOf<class UIBigMapModeWindow>},
};

void RegisterPuzzle() {
    WindowTable::I().Add(windows);
    LevelModes::I().Add(classicPuzzleMode);
    LevelModes::I().Add(bigMapMode);
    RegisterPuzzleCommands();
    RegisterFixGame();
    RegisterBigMapCommands();
    scenes::AddAuthoringTool(
        "bigmap", []() -> scenes::AuthoringTool& { return scenes::AuthoringTool::Open<BigMapFindObjToolScripts>(); });

    Templates& templates = Templates::I();
    templates.Register<BigMapEntrance>("BigMapEntrance");
    templates.Register<FindObjScrollRect>("FindObjScrollRect");
}

} // namespace vistrel

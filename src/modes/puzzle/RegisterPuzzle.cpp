#include "modes/puzzle/RegisterPuzzle.h"

#include "engine/scene/Templates.h"
#include "modes/puzzle/classic/PuzzleCommands.h"
#include "modes/puzzle/fixgame/FixGameCommands.h"
#include "modes/puzzle/fixgame/FixGameGuides.h"
#include "modes/puzzle/fixgame/FixGameRect.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

constexpr WindowRow windows[] = {
    {WindowID_ClassicPuzzleGameMode, "ClassicPuzzleGameMode", ClassOf<class UIClassicPuzzleGameWindow>},
    {WindowID_ClassicPuzzleCompleteWindow, "ClassicPuzzleCompleteWindow", ClassOf<class UIClassicPuzzleCompleteWindow>},
    {WindowID_FixGameMode, "FixGameMode", ClassOf<class UIFixGameWindow>},
};

void RegisterPuzzle() {
    WindowTable::I().Add(windows);
    RegisterPuzzleCommands();
    RegisterFixGameCommands();
    RegisterFixGameGuides();

    Templates& templates = Templates::I();
    templates.Register<FixGameItem>("FixGameItem");
    templates.Register<FixGameRect>("FixGameRect");
}

} // namespace vistrel

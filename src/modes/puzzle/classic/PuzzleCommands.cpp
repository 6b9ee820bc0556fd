#include "modes/puzzle/classic/PuzzleCommands.h"

#include "engine/draw/Screen.h"
#include "engine/script/Pilot.h"
#include "modes/level/DecodeSequence.h"
#include "modes/level/LevelCommands.h"
#include "modes/level/picture/FindCommands.h"
#include "modes/puzzle/classic/PuzzleBoard.h"
#include "modes/puzzle/classic/PuzzleMode.h"
#include "modes/puzzle/classic/UIClassicPuzzleGameWindow.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

std::vector<ScriptedMode::Level> Levels() {
    std::vector<ScriptedMode::Level> levels;
    for (const DecodeChapterConfig& chapter : LevelStore::I().decodeConfig)
        for (const NormalLevelConfig& row : chapter.levels)
            if (IsPuzzle(row.gameType))
                levels.push_back({chapter.chapterID, row.levelID, row.assetName});
    return levels;
}

// The tray closes up behind each piece, so the next one is always in view.
void Solve(Pilot& pilot) {
    const Ref level =
        UICenterMasterManager::I().GetGameWindowScript<UIClassicPuzzleGameWindow>(WindowID_ClassicPuzzleGameMode);
    if (level->IsFindPhase())
        return FindAllTargets(pilot);
    std::vector<ClassicPuzzleDragItem*> pieces = level->Board().Pieces();
    std::erase_if(pieces, [](const ClassicPuzzleDragItem* piece) { return piece->IsPlaced(); });
    std::ranges::sort(pieces, {}, [](const ClassicPuzzleDragItem* piece) { return piece->Slot().Position().x; });
    for (const ClassicPuzzleDragItem* piece : pieces) {
        DragPiece(pilot, *piece, level->Board().WorldPositionOf(piece->piece.cells.front()));
        if (!piece->IsPlaced())
            throw std::runtime_error("the piece " + piece->Slot().name + " did not reach its place");
    }
}

} // namespace

void DragPiece(Pilot& pilot, const ClassicPuzzleDragItem& piece, Vec2 world) {
    constexpr double secondsToLand = 0.35;
    pilot.Drag(piece.FirstCell(), (world - piece.FirstCell().WorldPosition()) / Screen::worldPerUnit);
    pilot.Wait(secondsToLand);
}

void RegisterPuzzleCommands() {
    ScriptedMode puzzle = ScriptedMode::Of(classicPuzzleMode, Solve);
    puzzle.levels = Levels;
    RegisterScriptedMode(puzzle);
}

} // namespace vistrel

#include "modes/finding/decode/DecodeCommands.h"

#include "modes/finding/FindingModes.h"
#include "modes/finding/decode/AcquireGalleryItem.h"
#include "modes/finding/decode/UISeventhModeWindow.h"
#include "modes/level/LevelCommands.h"
#include "shell/guides/EndGuide.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

std::vector<ScriptedMode::Level> Levels() {
    std::vector<ScriptedMode::Level> levels;
    for (const DecodeChapterConfig& chapter : LevelStore::I().decodeConfig)
        std::ranges::move(ScriptedMode::LevelsOf(chapter.levels, chapter.chapterID), std::back_inserter(levels));
    return levels;
}

Ref<UISeventhModeWindow> OpenLevel() {
    return UICenterMasterManager::I().GetGameWindowScript<UISeventhModeWindow>(WindowID_SeventhMode);
}

Ref<AcquireGalleryItem> GalleryOf(UISeventhModeWindow& level) {
    return level.GetNode().GetAll<AcquireGalleryItem>().at(0);
}

void CollectExhibits(Pilot& pilot, const Ref<AcquireGalleryItem>& gallery) {
    while (gallery && gallery->HasExhibit()) {
        pilot.Tap("AcquireGalleryItem/Collect");
        pilot.Wait(1);
    }
}

void Solve(Pilot& pilot) {
    constexpr double secondsToPainting = 4;
    const Ref gallery = GalleryOf(*OpenLevel());
    DecodeSolver(pilot).PlayAll();
    if (pilot.RunUntil([&] { return !gallery || gallery->HasExhibit() || Pilot::Find("UIGameSuccessBWindow"); },
                       secondsToPainting))
        CollectExhibits(pilot, gallery);
}

} // namespace

scenes::SceneSolver DecodeSolver(Pilot& pilot) {
    const Ref level = OpenLevel();
    // A guide that still waits for the hint to be opened would take the solution's taps.
    if (!level->HasTipShowing())
        EndGuide();
    scenes::SceneSolver solver(pilot, level->Scene(), scenes::SceneSolution::Load("decode", level->AssetName()));
    solver.afterStep = [&pilot, gallery = GalleryOf(*level)] { CollectExhibits(pilot, gallery); };
    return solver;
}

void RegisterDecodeCommands() {
    ScriptedMode decode = ScriptedMode::Of(decodeMode, Solve);
    decode.levels = Levels;
    RegisterScriptedMode(decode);
}

} // namespace vistrel

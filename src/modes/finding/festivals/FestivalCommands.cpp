#include "modes/finding/festivals/FestivalCommands.h"

#include "core/config/LevelStore.h"
#include "modes/finding/festivals/Festival.h"
#include "modes/level/DecodeSequence.h"
#include "modes/level/LevelCommands.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

std::vector<ScriptedMode::Level> Levels(const Festival& festival) {
    std::vector<ScriptedMode::Level> levels;
    for (const NormalLevelConfig& row : festival.Table())
        levels.push_back({.levelID = row.levelID,
                          .assetName = row.assetName,
                          .modeType = festival.modeType,
                          .window = IsPuzzle(row.gameType) ? WindowID_ClassicPuzzleGameMode : WindowID_SeventhMode});
    return levels;
}

} // namespace

void RegisterFestivalCommands() {
    for (const Festival* festival : {&Festival::halloween, &Festival::christmas})
        RegisterScriptedMode({
            .name = festival->name,
            .window = WindowID_SeventhMode,
            .levels = [festival] { return Levels(*festival); },
            .entry = [](const std::string& asset) { return LevelStore::I().GetWebLevelInfo_FestivalForName(asset); },
            .save =
                [festival] {
                    festival->CheckUnlockNextLevel();
                    LevelStore::I().WriteFestivalInfo();
                },
        });
}

} // namespace vistrel

#include "modes/finding/decode/DecodeCommands.h"

#include "core/config/ConfigurationManager.h"
#include "modes/finding/decode/UISeventhModeWindow.h"
#include "modes/level/LevelCommands.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

std::vector<ScriptedMode::Level> Levels() {
    std::vector<ScriptedMode::Level> levels;
    for (const DecodeChapterConfig& chapter : ConfigurationManager::I().decodeConfig)
        std::ranges::move(ScriptedMode::LevelsOf(chapter.levels, chapter.chapterID), std::back_inserter(levels));
    return levels;
}

void Save() {
    ConfigurationManager::I().CheckUnlockNextLevel_Decode(false);
    ConfigurationManager::I().WriteDecodeInfo();
}

} // namespace

scenes::SceneSolver DecodeSolver(Pilot& pilot) {
    const Ref level = UICenterMasterManager::I().GetGameWindowScript<UISeventhModeWindow>(WindowID_SeventhMode);
    return scenes::SceneSolver(pilot, level->Scene(), scenes::SceneSolution::Load("decode", level->AssetName()));
}

void RegisterDecodeCommands() {
    RegisterScriptedMode({
        .name = "decode",
        .window = WindowID_SeventhMode,
        .levels = Levels,
        .entry =
            [](const std::string& asset) { return ConfigurationManager::I().GetWebLevelInfo_DecodeForName(asset); },
        .save = Save,
        .solve = [](Pilot& pilot) { DecodeSolver(pilot).PlayAll(); },
    });
}

} // namespace vistrel

#include "modes/finding/FindingCommands.h"

#include "core/config/ConfigurationManager.h"
#include "modes/level/LevelCommands.h"
#include "modes/level/picture/FindCommands.h"

namespace vistrel {
namespace {

ConfigurationManager& Config() {
    return ConfigurationManager::I();
}

} // namespace

void RegisterFindingCommands() {
    RegisterScriptedMode({
        .name = "findobj",
        .window = WindowID_SixthMode,
        .levels = [] { return ScriptedMode::LevelsOf(Config().findObjConfig); },
        .entry = [](const std::string& asset) { return Config().GetWebLevelInfo_FindObjForName(asset); },
        .save =
            [] {
                Config().CheckUnlockNextLevel_FindObj(false);
                Config().WriteFindObjInfo();
            },
        .solve = FindAllTargets,
    });
}

} // namespace vistrel

// Starts the game on the given data folder. It stops itself when the menu has been drawn, and again when the music and
// the previews have had time to load. Given the number of a find-objects level too, it opens that in between.
#include "Stages.h"
#include "app/App.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Settings.h"
#include "engine/script/Pilot.h"
#include "modes/level/picture/FindCommands.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

int main(int argc, char** argv) {
    using namespace vistrel;
    constexpr int settlingFrames = 120;
    if (argc < 2)
        return 1;
    App app({.engine = {.dataFolder = argv[1], .pixelSize = Vec2{540, 960}}});
    Settings::I().Override("host.ntpServer", "");
    app.Start();
    if (!UICenterMasterManager::I().HasWindowShown(WindowID_Menu))
        return 1;
    const auto frame = [&] { app.engine.Frame(); };
    RunStage(1, frame);
    if (argc > 2) {
        const int levelID = std::stoi(argv[2]);
        const std::string& asset = ConfigurationManager::I().GetWebAssetConfig_FindObj(levelID)->assetName;
        UICenterMasterManager::I().ShowWindow(WindowID_SixthMode,
                                              LevelContextData{.levelID = levelID, .assetName = asset});
        Pilot pilot;
        RunFrames(settlingFrames, frame);
        FindTargets(pilot, 0);
    }
    RunStage(settlingFrames, frame);
}

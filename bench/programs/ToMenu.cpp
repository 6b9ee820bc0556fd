// Starts the game on the given data folder. It stops itself when the menu has been drawn, and again when the music and
// the previews have had time to load.
#include "Stages.h"
#include "app/App.h"
#include "engine/data/Settings.h"
#include "shell/windows/UICenterMasterManager.h"

int main(int argc, char** argv) {
    using namespace vistrel;
    constexpr int settlingFrames = 120;
    if (argc != 2)
        return 1;
    App app({.engine = {.dataFolder = argv[1], .pixelSize = Vec2{540, 960}}});
    Settings::I().Override("host.ntpServer", "");
    app.Start();
    if (!UICenterMasterManager::I().HasWindowShown(WindowID_Menu))
        return 1;
    for (const int frames : {1, settlingFrames})
        RunStage(frames, [&] { app.engine.Frame(); });
}

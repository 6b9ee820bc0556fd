// Starts the game on the given data folder. It stops itself when the menu has been drawn, and again when the music and
// the previews have had time to load.
#include "App.h"
#include "engine/data/Settings.h"
#include "windows/UICenterMasterManager.h"

#include <csignal>

int main(int argc, char** argv) {
    using namespace vistrel;
    constexpr int settlingFrames = 120;
    if (argc != 2)
        return 1;
    App app({.engine = {.dataFolder = argv[1], .pixelSize = Vec2{540, 960}}});
    Settings::I().Override("host.ntpServer", "");
    app.Start();
    app.engine.Frame();
    if (!UICenterMasterManager::I().HasWindowShown(WindowID_Menu))
        return 1;
    std::raise(SIGSTOP);

    for (int frame = 0; frame < settlingFrames; ++frame)
        app.engine.Frame();
    std::raise(SIGSTOP);
}

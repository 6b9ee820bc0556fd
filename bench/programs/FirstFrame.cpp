// Starts the game on the given data folder, shows one frame and leaves without tidying up.
#include "App.h"

int main(int argc, char** argv) {
    if (argc != 2)
        return 1;
    vistrel::App app({.engine = {.dataFolder = argv[1], .pixelSize = vistrel::Vec2{540, 960}}});
    app.Start();
    app.engine.Frame();
    std::_Exit(0);
}

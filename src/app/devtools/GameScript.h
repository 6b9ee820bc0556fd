#pragma once

#include "engine/script/Script.h"

namespace vistrel {

// A script that also knows the game's commands:
//
//     language CODE       window ID      restart (ends the game and starts it again on the same data)
//
// tests/plays/README.md lists those that the rooms add.
class GameScript : public Script {
public:
    GameScript(std::string shotFolder, Action restart);

    // Runs frames until the saves have been read and the menu is up.
    void WaitForStart();

private:
    std::string language; // the last that the script asked for, which outlasts a restart
};

} // namespace vistrel

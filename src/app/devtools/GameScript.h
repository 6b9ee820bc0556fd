#pragma once

#include "engine/script/Script.h"

namespace vistrel {

// A script that also knows the game's commands:
//
//     language CODE       window ID      restart (ends the game and starts it again on the same data)
//     home                leaves whatever is open for the menu
//     host FILE           a script for the desk host, named from this one's folder; it holds from the next restart
//     prompts             lets the prompts open by themselves from here on, under a PromptWatch
//     dismiss             declines those that come up
//
// tests/plays/README.md lists those that the rooms add.
class GameScript : public Script {
public:
    // The file is empty until the script names one.
    using Restart = std::function<void(const std::string& hostScript)>;

    GameScript(std::string shotFolder, Restart restart);

    // Runs frames until the saves have been read and the menu is up.
    void WaitForStart();

private:
    std::string hostScript;
    std::string language; // the last that the script asked for, which outlasts a restart
    bool hasPrompts = false;
};

} // namespace vistrel

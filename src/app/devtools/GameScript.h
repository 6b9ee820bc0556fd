#pragma once

#include "engine/script/Script.h"

namespace vistrel {

// A script that also knows the game's commands:
//
//     language CODE       window ID      find N      find all
class GameScript : public Script {
public:
    explicit GameScript(std::string shotFolder);
};

} // namespace vistrel

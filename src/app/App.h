#pragma once

#include "engine/Engine.h"

namespace vistrel {

struct AppOptions {
    EngineOptions engine;
    std::string hostScript; // a file that tells the desk host how to behave
};

// Lets each room add its windows, components, guides, content checks, script commands and start-up steps to the
// game's registries. It needs no engine and creates no node. App calls it.
void RegisterRooms();

// The whole game. It can be built, dropped and built again in one process; there is one at a time.
class App {
public:
    // Readies everything but starts nothing, so that tests can put in their own clock, network or host.
    explicit App(const AppOptions& options);

    // Wakes the managers and lets the host start the game.
    void Start();

    Engine engine;
};

} // namespace vistrel

#pragma once

#include "support/GameTest.h"

namespace vistrel {

// A game that the host has started, up to the main menu. The host's first answers are in, and its record of traffic is
// empty. A test that must arrange something before the start derives from GameTest and calls StartGame(*this).
class StartedGameTest : public GameTest {
public:
    // Drops the game and starts a new one on the same saves.
    void StartAgain();

protected:
    void SetUp() override;
};

void StartGame(GameTest& test);

} // namespace vistrel

#include "support/StartedGameTest.h"

#include "shell/hub/GameCenterController.h"

namespace vistrel {

void StartGame(GameTest& test) {
    constexpr int framesForTheFirstAnswers = 8; // they are delivered three a frame

    test.app->Start();
    ASSERT_TRUE(test.RunUntil([] { return GameCenterController::I().StartGameOver; }));
    test.Frames(framesForTheFirstAnswers);
    test.host.ClearTraffic();
}

void StartedGameTest::SetUp() {
    StartGame(*this);
}

void StartedGameTest::StartAgain() {
    Restart();
    StartGame(*this);
}

} // namespace vistrel

#include "support/StartedGameTest.h"

#include "core/base/SystemDefine.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuGuides.h"

namespace vistrel {

void StartGame(GameTest& test) {
    constexpr int framesForTheFirstAnswers = 8; // they are delivered three a frame

    test.app->Start();
    ASSERT_TRUE(test.RunUntil([] { return GameCenterController::I().StartGameOver; }));
    test.Frames(framesForTheFirstAnswers);
    test.host.ClearTraffic();
}

void StartedGameTest::SetUp() {
    // The guide into the first decode level would cover the menu.
    SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
    StartGame(*this);
}

void StartedGameTest::StartAgain() {
    Restart();
    StartGame(*this);
}

} // namespace vistrel

#include "app/devtools/GameScript.h"
#include "cloud/CloudServer.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/finding/decode/DecodeCommands.h"
#include "support/ProgramTest.h"
#include "support/StartedGameTest.h"

#include <cstdlib>

namespace vistrel {
namespace {

class ResumedScene : public StartedGameTest, public testing::WithParamInterface<std::string> {
protected:
    static void Run(const Script::Words& words) { GameScript("", {}).Run(words); }

    // In a wide window, since the scripted plays solve each level in an upright one.
    void OpenLevel() {
        Screen::I().pixelSize = {800, 450};
        Settings::I().Override("cloud.storage", cloud.Address());
        Run({"level", list, GetParam()});
        ASSERT_TRUE(RunUntil(ScriptVocabulary::I().modes.at("decode").isInPlay, 60));
    }

    const std::string list = ProgramTest::ListOf("decode", GetParam());
    CloudServer cloud{Folders::I().content + "/cloud"}; // for the level that is not shipped
};

// The game ends as the finger lifts, with all that the gesture set off still under way. A start takes as long as a
// whole solution, so by default it ends only twice in each level.
TEST_P(ResumedScene, IsStillSolvedWithThreeStars) {
    const bool endsAfterEveryStep = std::getenv("VISTREL_RESTART_EVERY_STEP");
    OpenLevel();
    const size_t steps = DecodeSolver(*this).StepCount();
    for (size_t step = 0; step < steps; ++step) {
        DecodeSolver(*this).Play(step);
        if (step + 1 < steps && (endsAfterEveryStep || step == steps / 3 || step + 2 == steps)) {
            StartAgain();
            OpenLevel();
        }
        DecodeSolver(*this).Settle();
    }
    Run({"check", Concat(list, ".stars:", GetParam()), "3"});
}

// It was let go over the bar of goals, where nobody could pick it up again.
TEST_F(StartedGameTest, WhatIsInHandWhenTheGameEndsIsBackInItsPlace) {
    const auto openLevel = [this] {
        GameScript("", {}).Run({"level", "decode", "27"});
        ASSERT_TRUE(RunUntil(ScriptVocabulary::I().modes.at("decode").isInPlay, 60));
    };
    const auto ladlePixel = [this] { return MiddlePixel(WaitFor("layers/ladle")); };
    openLevel();
    const Vec2 place = ladlePixel();
    Input::I().FeedPress(0, place);
    for (const float height : {place.y / 2, 0.f}) {
        Frames();
        Input::I().FeedMove(0, {place.x, height});
    }
    Frames();
    EXPECT_GT((ladlePixel() - place).Length(), 100);
    StartAgain();
    openLevel();
    EXPECT_LT((ladlePixel() - place).Length(), 2);
}

INSTANTIATE_TEST_SUITE_P(, ResumedScene, testing::ValuesIn(ProgramTest::LevelsOf("decode")),
                         [](const auto& info) { return info.param; });

} // namespace
} // namespace vistrel

// The real program, in a process of its own, plays the scripts of this folder.

#include "engine/draw/Sprite.h"
#include "modes/finding/objects/FindObjRect.h"
#include "support/ProgramTest.h"

#include <thread>

namespace vistrel {
namespace {

using PlaysTest = ProgramTest;

TEST_F(PlaysTest, TheFirstLevelsStarsAreThereAfterARestart) {
    ASSERT_EQ(Start(Shipped("first_level")).Wait(), 0);
    EXPECT_EQ(Start(Written(R"(check findobj.stars:01 3
                               tap findmode
                               tap Tab_3
                               tap FindObjRect/Level_2
                               solve
                               wait StarsFull/Star3/Lit)"))
                  .Wait(),
              0);
}

TEST_F(PlaysTest, ANewPlayerFindsHiddenThingsAndDifferences) {
    EXPECT_EQ(Start(Shipped("finding")).Wait(), 0);
}

TEST_F(PlaysTest, ANewPlayerIsGuidedThroughDecode) {
    EXPECT_EQ(Start(Shipped("decode")).Wait(), 0);
}

TEST_F(PlaysTest, ASpoiltGoalIsWonAfterAReset) {
    EXPECT_EQ(Start(Shipped("spoilt")).Wait(), 0);
}

TEST_F(PlaysTest, AWindowForTwoFingersAlsoOpensForOne) {
    EXPECT_EQ(Start(Written(R"(level decode 40_nighttrain
                               gone UILoadWindow
                               wait 1
                               tap left-catch
                               tap right-catch
                               wait DecodePage/owl)"))
                  .Wait(),
              0);
}

TEST_F(PlaysTest, HandsMaySlipClickTwiceAndBeginAtTheOtherEnd) {
    EXPECT_EQ(Start(Shipped("hands")).Wait(), 0);
}

TEST_F(PlaysTest, ThePuzzleModesAreReachedFromTheMenuAndFinished) {
    EXPECT_EQ(Start(Shipped("puzzles")).Wait(), 0);
}

TEST_F(PlaysTest, AnAIMapAndAHundredCatsArePlayedFromTheMenu) {
    EXPECT_EQ(Start(Shipped("ai_and_cats")).Wait(), 0);
}

TEST_F(PlaysTest, ANewPlayerLearnsTheBigMapsAndBuysTheSecond) {
    EXPECT_EQ(Start(Shipped("maps")).Wait(), 0);
}

TEST_F(PlaysTest, TheMuseumsLastFloorOpensTheLastLevels) {
    EXPECT_EQ(Start(Shipped("top_floor")).Wait(), 0);
}

TEST_F(PlaysTest, AScriptReachesTheLateGame) {
    EXPECT_EQ(Start(Shipped("ground")).Wait(), 0);
}

TEST_F(PlaysTest, NineDaysOfPresentsEndWithTheCountsOfTheTables) {
    EXPECT_EQ(Start(Shipped("rewards")).Wait(), 0);
}

TEST_F(PlaysTest, TheAccountIsUsedAgainstTheLocalServer) {
    EXPECT_EQ(Start(Shipped("account")).Wait(), 0);
}

class JourneyTest : public PlaysTest, public testing::WithParamInterface<const char*> {};

TEST_P(JourneyTest, LeadsANewPlayerThroughEveryMode) {
    EXPECT_EQ(Start(Shipped("journey"), GetParam()).Wait(), 0);
}

INSTANTIATE_TEST_SUITE_P(, JourneyTest, testing::Values("270x480", "800x450"),
                         [](const auto& info) { return info.param; });

TEST_F(PlaysTest, PromptsThatPileUpOrCoverAGuideFailAPlay) {
    const std::pair<const char*, int> cases[] = {
        {"wait UITutorialWindow\nwindow DailyBonus\nwait 1", 1}, // the guide comes at the first start only
        {"dismiss\nwindow Package\ndismiss\ngone UIPackageWindow", 0},
        {"dismiss\nwindow Package\nwindow SalePackage\ndismiss", 1},
        {"dismiss\nwindow Package\nwindow SalePackage\nwait 1", 1}};
    for (const auto& [script, status] : cases)
        EXPECT_EQ(Start(Written(Concat("prompts\n", script))).Wait(), status) << script;
}

// The parameter is "MODE ASSET".
class EveryLevelTest : public ProgramTest, public testing::WithParamInterface<std::string> {};

TEST_P(EveryLevelTest, IsSolvedWithThreeStars) {
    const std::string stars = ReplaceAll(GetParam(), " ", ".stars:");
    EXPECT_EQ(Start(Written(Concat("level ", GetParam(), "\nsolve\ncheck ", stars, " 3"))).Wait(), 0);
}

std::vector<std::string> EveryLevel() {
    std::vector<std::string> levels;
    for (const char* mode : {"decode", "fixgame", "classicpuzzle", "findobj", "findhide", "different"})
        for (const std::string& asset : ProgramTest::LevelsOf(mode))
            levels.push_back(Concat(ProgramTest::ListOf(mode, asset), " ", asset));
    return levels;
}

INSTANTIATE_TEST_SUITE_P(, EveryLevelTest, testing::ValuesIn(EveryLevel()),
                         [](const auto& info) { return ReplaceAll(info.param, " ", "_"); });

// These give no stars.
class EveryBigMapTest : public EveryLevelTest {};

TEST_P(EveryBigMapTest, IsSolved) {
    EXPECT_EQ(Start(Written(Concat("level bigmap ", GetParam(), "\nsolve\ncheck bigmap.passed 1"))).Wait(), 0);
}

INSTANTIATE_TEST_SUITE_P(, EveryBigMapTest, testing::ValuesIn(ProgramTest::LevelsOf("bigmap")),
                         [](const auto& info) { return info.param; });

TEST_F(PlaysTest, ThreeFindsSurviveAKill) {
    Process killed = Start(Written("level findobj 01\nfind 3\nshot ready\nwait 1000000"));
    for (int tries = 0; tries < 20'000 && !files::Exists(shots + "/ready.png"); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    killed.Kill();

    const char* goOn = R"(level findobj 01
                          find 1
                          check findobj.passed 1)";
    EXPECT_EQ(Start(Written(goOn)).Wait(), 0);
}

TEST_F(PlaysTest, AScriptThatCannotBePlayedFails) {
    for (const char* script : {"tap NoSuchButton", "check magnifiers 99", "level findobj 999", "call written.play"})
        EXPECT_EQ(Start(Written(script)).Wait(), 1) << script;
}

struct Screens {
    const char* size;
    const char* language;
    std::vector<const char*> kept;
};

class GoldenTest : public PlaysTest, public testing::WithParamInterface<Screens> {};

// The share of pixels that a viewer would call different.
double Difference(const Pixels& a, const Pixels& b) {
    constexpr int noticeable = 40; // Debian 13 draws slanted edges a little differently
    if (a.width != b.width || a.height != b.height)
        return 1;
    int different = 0;
    for (size_t at = 0; at < a.rgba.size(); at += 4) {
        const auto differs = [&](size_t channel) {
            return std::abs(a.rgba[at + channel] - b.rgba[at + channel]) > noticeable;
        };
        different += differs(0) || differs(1) || differs(2);
    }
    return static_cast<double>(different) / (a.width * a.height);
}

TEST_P(GoldenTest, TheKeyScreensLookAsTheyDid) {
    constexpr double tolerance = 0.003;
    const auto& [size, language, kept] = GetParam();
    ASSERT_EQ(Start(Shipped("screens"), size, language).Wait(), 0);

    for (const char* name : kept) {
        const std::string file = Concat(name, "_", language, ".png");
        const std::string golden = Concat(SourceRoot(), "/tests/golden/", file);
        const std::string taken = files::Read(Concat(shots, "/", name, ".png")).value();
        if (std::getenv("VISTREL_GOLDEN"))
            files::Replace(golden, taken);

        const Pixels expected = Pixels::Decode(files::Read(golden).value_or("")).value_or(Pixels());
        if (const double difference = Difference(Pixels::Decode(taken).value(), expected); difference > tolerance) {
            const std::string evidence = Concat(Folders::I().program, "/", file);
            files::Replace(evidence, taken);
            ADD_FAILURE() << difference * 100 << "% of " << evidence << " differ from " << golden;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, GoldenTest,
                         testing::Values(Screens{"270x480", "en", {"list", "play", "magnifier", "scanner", "success"}},
                                         Screens{"270x600", "zh", {"play", "pause"}},
                                         Screens{"384x512", "ar", {"list", "success"}}),
                         [](const auto& info) { return info.param.language; });

} // namespace
} // namespace vistrel

// The real program, in a process of its own, plays the scripts of this folder.

#include "cloud/CloudServer.h"
#include "engine/data/Files.h"
#include "engine/draw/Sprite.h"
#include "support/GameTest.h"
#include "support/Process.h"

#include <thread>

namespace vistrel {
namespace {

class PlaysTest : public GameTest {
protected:
    PlaysTest() { files::Replace(saves + "/settings.json", R"({"host": {"ntpServer": ""}})"); }

    static std::string Shipped(std::string_view name) { return Concat(SOURCE_ROOT, "/tests/plays/", name, ".play"); }

    std::string Written(std::string_view script) const {
        const std::string path = dataFolder + "/written.play";
        files::Replace(path, script);
        return path;
    }

    Process Start(const std::string& script, std::string size = "270x480", std::string language = "en") const {
        return Process({Folders::I().program + "/vistrel", "--headless", "--seed", "1", "--size", size, "--lang",
                        language, "--data", saves, "--cloud", cloud.Address(), "--shots", shots, "--script", script});
    }

    const std::string saves = dataFolder + "/player";
    const std::string shots = dataFolder + "/shots";
    CloudServer cloud{Folders::I().content + "/cloud"};
};

TEST_F(PlaysTest, TheFirstLevelsStarsAreThereAfterARestart) {
    ASSERT_EQ(Start(Shipped("first_level")).Wait(), 0);
    EXPECT_EQ(Start(Written(R"(expect FindObjRect "3 of 27 stars"
                               tap FindObjRect/Level_2
                               find 9
                               wait StarsFull/Star3/Lit)"))
                  .Wait(),
              0);
}

TEST_F(PlaysTest, AllLevelsArePlayedInOneGo) {
    EXPECT_EQ(Start(Shipped("all_levels")).Wait(), 0);
    EXPECT_EQ(cloud.RequestCount("levels_bytes/findobjlevel_09_camp.vexel3d"), 1);
}

TEST_F(PlaysTest, ThreeFindsSurviveAKill) {
    Process killed = Start(Written("tap FindObjRect/Level_1\nfind 3\nshot ready\nwait 1000000"));
    for (int tries = 0; tries < 20'000 && !files::Exists(shots + "/ready.png"); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    killed.Kill();

    const char* goOn = R"(tap FindObjRect/Level_1
                          find 1
                          tap nextButton
                          expect UIGameSuccessBWindow "4 of 8 found")";
    EXPECT_EQ(Start(Written(goOn)).Wait(), 0);
}

TEST_F(PlaysTest, AScriptThatCannotBePlayedFails) {
    EXPECT_EQ(Start(Written("tap NoSuchButton")).Wait(), 1);
}

struct Screens {
    const char* size;
    const char* language;
    std::vector<const char*> kept;
};

class GoldenTest : public PlaysTest, public testing::WithParamInterface<Screens> {};

// The share of pixels that a viewer would call different.
double Difference(const Pixels& a, const Pixels& b) {
    constexpr int noticeable = 24;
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
        const std::string golden = Concat(SOURCE_ROOT, "/tests/golden/", file);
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

#include "app/CommandLine.h"
#include "app/devtools/ContentCheck.h"
#include "engine/io/Resources.h"
#include "support/ProgramTest.h"

namespace vistrel {
namespace {

TEST(CommandLine, ReadsOptionsAndRefusesNonsense) {
    const CommandLine line = CommandLine::Parse(Split("--size 540x960 --headless --shot a.png --speed 2", ' '));
    EXPECT_EQ(line.app.engine.pixelSize, (Vec2{540, 960}));
    EXPECT_EQ(line.app.engine.speed, 2);
    EXPECT_EQ(line.shot, "a.png");
    for (const char* wrong : {"--size 540", "--size 0x0", "--speed -1", "--seed x", "--lang", "--what", "--headless",
                              "--level findobj --verbose"})
        EXPECT_THROW(CommandLine::Parse(Split(wrong, ' ')), std::invalid_argument) << wrong;
}

using VerboseTest = ProgramTest;

TEST_F(VerboseTest, PrintsWhatTheGameLogs) {
    const std::string log = dataFolder + "/log";
    Process game({"/bin/sh", "-c",
                  Concat(Folders::I().program, "/vistrel --headless --verbose --data ", saves, " --shot ", dataFolder,
                         "/menu.png >", log, " 2>&1")});
    EXPECT_EQ(game.Wait(), 0);
    EXPECT_NE(files::Read(log).value().find("App channel: desk"), std::string::npos);
}

using ContentCheckTest = GameTest;

TEST_F(ContentCheckTest, PassesWhatIsShippedAndFindsAMissingSpriteOrText) {
    EXPECT_EQ(Join(CheckContent(), "\n"), "");
    Resources::I().Override("UIPrefab/Faulty", R"({"Image": {"sprite": "ui/nothing"},
        "children": [{"Label": {}, "TextKeySet": {"key": "NoSuchText"}}]})");
    ExpectError("UIPrefab/Faulty");
    EXPECT_EQ(CheckContent().size(), 2);
}

} // namespace
} // namespace vistrel

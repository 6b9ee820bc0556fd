/*
 * Checks how a case, an SVG room whose description holds the story and its doubts, is built or
 * refused. Case puts a given last doubt into an otherwise sound source, so a test varies that
 * passage alone. One test reads positions and translations back from the built files, the other
 * expects a complaint for each faulty doubt.
 */
#include "support/BuilderTest.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"

namespace vistrel {
namespace {

using CaseBuilderTest = BuilderTest;

// The English text equals the heading, which is why "truth" turns up as a text in the built file.
std::string Passage(const std::string& heading) {
    return heading + "\nen: " + heading + "\n";
}

// A sound case but for its last doubt, which is given.
std::string Case(const std::string& lastDoubt) {
    std::string text = Passage("title") + Passage("time") + Passage("place") + Passage("story");
    for (const std::string& doubt : {Passage("doubt hat cup"), Passage("doubt spoon"), lastDoubt})
        text += doubt + Passage("hint") + Passage("truth");
    return R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 1060" data-picture="room"><desc>)" + text +
           R"svg(</desc><rect id="wall" width="900" height="1060" fill="#456"/><circle id="crumb" cx="50" cy="50" r="15"/>
              <g transform="translate(100 200)"><rect id="cup" width="60" height="40"/></g>
              <rect id="hat" x="300" width="60" height="60"/><rect id="spoon" x="500" width="60" height="60"/></svg>)svg";
}

TEST_F(CaseBuilderTest, WritesWhereTheCluesLieAndTheTexts) {
    Write("levels/cases/7_tea.svg", Case(Passage("doubt cup")));
    Write("texts/zh_Hant/levels/cases.csv", "key,zh_Hant\ncases/7_tea/title,茶\ncases/7_tea/cup/truth,杯");
    ASSERT_TRUE(Build()) << report;
    const std::string built = "Resources/Assets/Del/Textures/level/level_7/";
    const Json config = Json::Parse(Read(built + "config.json")).value();
    const Json& cup = config["part"].At(0);
    // The cup, 60 by 40 at 100, 200, comes out at a scale of 1.5 with 45 to spare around it: 100 *
    // 1.5 - 45 = 105 and 60 * 1.5 + 90 = 180.
    EXPECT_EQ(Concat(cup["dx"].AsInt(), " ", cup["dy"].AsInt(), " ", cup["width"].AsInt(), " ", cup["height"].AsInt()),
              "105 255 180 150")
        << "with room for a slip on every side";
    EXPECT_EQ(config["decrypt"]["3"].At(0).AsString(), "cup");
    const Json texts = Json::Parse(Read(built + "dsc.json")).value();
    EXPECT_EQ(texts["title"]["zh-Hant"].AsString(), "茶") << "in the spelling of the game's cases";
    // One entry for each doubt, in order. The translation's key names the cup, so it goes to the
    // third doubt and not to the first, whose first clue is the hat.
    EXPECT_EQ(texts["turly"]["zh-Hant"].Dump(), R"(["truth","truth","杯"])") << "in English where it has no other";
    EXPECT_EQ(Decode(Read(built + "room.jpg")).width, config["width"].AsInt());
}

TEST_F(CaseBuilderTest, RefusesAnUnfairOrIncompleteCase) {
    // "doubt hat" clashes with the "doubt hat cup" in Case, and the empty text leaves a hint where
    // a doubt must begin.
    const std::pair<std::string, const char*> faults[] = {
        {Passage("doubt"), "has no answer"},
        {Passage("doubt saucer"), "is not in the picture"},
        {Passage("doubt crumb"), "is too small"},
        {Passage("doubt wall"), "is too large"},
        {"doubt cup\n", "needs a line \"en: ...\""},
        {"doubt cup\nen: text\nde: Text", "have their text in texts/de/levels/cases.csv, as cases/7_tea/cup/doubt"},
        {Passage("doubt hat"), "another doubt begins with the same clue"},
        {"", "expected \"doubt\""},
    };
    for (const auto& [doubt, complaint] : faults) {
        Write("levels/cases/7_tea.svg", Case(doubt));
        EXPECT_FALSE(Build()) << complaint;
        EXPECT_TRUE(Reported(complaint));
    }
}

} // namespace
} // namespace vistrel

#include "support/BuilderTest.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"

namespace vistrel {
namespace {

using CaseBuilderTest = BuilderTest;

std::string Passage(const std::string& heading) {
    return heading + "\nen: text\nzh: 字\nar: نص\nth: คำ\n";
}

// A sound case but for its last doubt, which is given.
std::string Case(const std::string& lastDoubt) {
    std::string text = Passage("title") + Passage("time") + Passage("place") + Passage("story");
    for (const std::string& doubt : {Passage("doubt cup"), Passage("doubt cup"), lastDoubt})
        text += doubt + Passage("hint") + Passage("truth");
    return R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 1060" data-picture="room"><desc>)" + text +
           R"svg(</desc><rect id="wall" width="900" height="1060" fill="#456"/><circle id="crumb" cx="50" cy="50" r="15"/>
              <g transform="translate(100 200)"><rect id="cup" width="60" height="40"/></g></svg>)svg";
}

TEST_F(CaseBuilderTest, WritesWhereTheCluesLieAndTheTexts) {
    Write("levels/cases/7_tea.svg", Case(Passage("doubt cup")));
    ASSERT_TRUE(Build()) << report;
    const std::string built = "Resources/Assets/Del/Textures/level/level_7/";
    const Json config = Json::Parse(Read(built + "config.json")).value();
    const Json& cup = config["part"].At(0);
    EXPECT_EQ(Concat(cup["dx"].AsInt(), " ", cup["dy"].AsInt(), " ", cup["width"].AsInt(), " ", cup["height"].AsInt()),
              "150 300 90 60");
    EXPECT_EQ(config["decrypt"]["3"].At(0).AsString(), "cup");
    EXPECT_EQ(Json::Parse(Read(built + "dsc.json")).value()["turly"]["zh"].At(2).AsString(), "字");
    EXPECT_EQ(Decode(Read(built + "room.jpg")).width, config["width"].AsInt());
}

TEST_F(CaseBuilderTest, RefusesAnUnfairOrIncompleteCase) {
    const std::pair<std::string, const char*> faults[] = {
        {Passage("doubt"), "has no answer"},
        {Passage("doubt saucer"), "is not in the picture"},
        {Passage("doubt crumb"), "is too small"},
        {Passage("doubt wall"), "is too large"},
        {"doubt cup\nen: text\n", "has no text in zh"},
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

#include "engine/data/Json.h"
#include "support/BuilderTest.h"
#include "support/ProgramTest.h"

namespace vistrel {
namespace {

using ChallengePlayTest = ProgramTest;

TEST_F(ChallengePlayTest, AllThreeModesAndTheRankingArePlayed) {
    EXPECT_EQ(Start(Shipped("challenge")).Wait(), 0);
}

class BoardsTest : public BuilderTest {
public:
    // Six discs, 200 apart from the left, and whatever follows them.
    void WriteBoard(const std::string& moreClips, const std::string& more = "") const {
        std::string clips;
        for (int i = 0; i < 6; ++i)
            clips += Format(R"(<circle id="disc{0}" cx="{1}" cy="320" r="20"/>)", i, i * 200 - 260);
        Write("boards/test.svg", Format(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-180 -240 1440 1920">
            <g id="back"><rect x="-180" y="-240" width="1440" height="1920" fill="tan"/></g>
            <g id="clips">{0}{1}</g>{2}</svg>)",
                                        clips, moreClips, more));
    }
};

TEST_F(BoardsTest, AThingOnTheBeltHeadsForTheEndOfItsStretch) {
    WriteBoard("", R"(<polyline id="belt" fill="none" points="-260,320 240,320 1340,320"/>)");
    ASSERT_TRUE(Build()) << report;
    const Json board = Json::Parse(Read("Resources/UIPrefab/Boards/test.json")).value();
    std::string things;
    for (const Json& clip : board["children"].At(2)["children"].At(0)["children"].Items())
        things += Concat(std::lround(clip["pos"].At(0).AsDouble()), ">",
                         clip["PipeliningClip"]["startWayIndex"].AsDouble(), " ");
    EXPECT_EQ(things, "-800>0 -600>1 -400>1 -200>2 0>2 200>2 ");
    EXPECT_TRUE(Has("Resources/Boards/test/card.jpg"));
}

TEST_F(BoardsTest, FaultsAreNamed) {
    const std::pair<const char*, const char*> cases[] = {
        {R"(<circle r="9"/>)", "needs an id"},
        {R"(<circle id="../up" r="9"/>)", "needs an id"},
        {R"(<g id="shell" data-group="1"><circle data-state="open" r="9"/></g>)", R"(data-state="closed")"},
    };
    for (const auto& [clip, fault] : cases) {
        WriteBoard(clip);
        EXPECT_FALSE(Build()) << clip;
        EXPECT_TRUE(Reported(fault));
    }
}

} // namespace
} // namespace vistrel

/*
 * Builds a map of 4320 by 7680 with one goal in several copies. WriteMap fixes four copies and two
 * bushes, and each test adds the rest. The first test checks areas, positions and drawing order in
 * the result, the second the complaints about unfair copies.
 */
#include "support/BuilderTest.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"

namespace vistrel {
namespace {

class ClassicMapTest : public BuilderTest {
public:
    // One goal with a copy in each area and a fifth that the test gives, between two bushes.
    void WriteMap(const std::string& fifth) const {
        Write("levels/bigmap/01_plain.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4320 7680">
            <defs><circle id="dot" r="30" fill="currentColor"/></defs>
            <rect data-layer="ground" width="4320" height="7680" fill="#8c6"/>
            <use href="#dot" x="1000" y="6950" color="#080"/><use href="#dot" x="1000" y="7050" color="#080"/>
            <g data-goal="ball" color="#f00">
              <use href="#dot" x="1000" y="5000"/><use href="#dot" x="3000" y="5100"/>
              <use href="#dot" x="1000" y="1000"/><use href="#dot" x="3000" y="1100"/>)" +
                                                fifth + "</g></svg>");
    }
};

TEST_F(ClassicMapTest, AGoalBelongsToTheAreaWhereItLiesAndStandsAmongTheScenery) {
    WriteMap(R"(<use href="#dot" x="1000" y="7000"/>)");
    ASSERT_TRUE(Build()) << report;
    const Json map = Json::Parse(ReadBundle("cloud/levels_bytes/bigmap_01_plain.vexel3d").at("_Config")).value();
    std::string clips;
    for (const Json& clip : map["clipInfos"].Items())
        clips += clip.Find("triggerInfo") ? Concat(clip["triggerInfo"]["goalItemLevel"].AsInt()) : "-";
    // Goals, sorted by y, alternate with scenery, shown as a dash. The upper areas are 2 and 3,
    // the lower ones 0 and 1, so the copy at y 7000 shares area 0 with the one at 5000.
    EXPECT_EQ(clips, "-2-3-0-1-0-");
    // Positions count from the map's centre with y upwards: 1000 - 2160 = -1160 and 3840 - 7000 =
    // -3160.
    EXPECT_NEAR(map["clipInfos"].At(9)["dx"].AsDouble(), -1160, 1);
    EXPECT_NEAR(map["clipInfos"].At(9)["dy"].AsDouble(), -3160, 1);

    const auto& stamps = map["scenery"]["stamps"].Items();
    EXPECT_EQ(stamps.front().At(0).AsInt(), 0) << "the ground";
    // A stamp's first number tells how many goals lie behind it: four for the bush at y 6950, five
    // for the one at 7050.
    EXPECT_EQ(stamps.at(stamps.size() - 2).At(0).AsInt(), 4) << "behind the last goal";
    EXPECT_EQ(stamps.back().At(0).AsInt(), 5) << "in front of it";
}

TEST_F(ClassicMapTest, RefusesGoalsThatWouldBeUnfair) {
    // The first dot ends 30 short of the middle line at x 2160, the two together make six copies,
    // and the second differs in colour.
    WriteMap(R"(<use href="#dot" x="2100" y="7000"/><use href="#dot" x="500" y="7000" color="#00f"/>)");
    EXPECT_FALSE(Build());
    for (const char* fault : {"edge of its area", "6 copies", "in their transform only"})
        EXPECT_TRUE(Reported(fault));
}

} // namespace
} // namespace vistrel

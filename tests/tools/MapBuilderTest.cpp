/*
 * Runs the map builder on small drawings and checks both what it writes and what it refuses. Test
 * inputs go into a content tree with Write, Build turns that tree into output, and the checks then
 * read configs, bundles and the report, so the order is always write, build, read. One test reads
 * a good map back in detail, while the others put many faults into one tree and expect a complaint
 * about each. The fixtures come from the source tree, so a change to them can break the numbers
 * expected here.
 */
#include "support/BuilderTest.h"

#include "engine/data/Files.h"
#include "modes/maps/data/MapConfig.h"
#include "support/ProgramTest.h"

#include <set>

namespace vistrel::maps {
namespace {

class MapBuilderTest : public BuilderTest {
public:
    // The skeleton is the real one from the game's content, so an animation that a test expects,
    // such as "walk", must stay in that file.
    MapBuilderTest() { Write("motions/map.skeleton", Source("content/motions/map.skeleton")); }

    static std::string Source(const std::string& path) { return files::Read(Concat(SourceRoot(), "/", path)).value(); }

    // With one change, in whichever file has the text.
    void WritePlainMap(const std::string& name, const std::string& from = "", const std::string& to = "") const {
        // The same replacement is tried in the drawing and in the script, and only the first match
        // in a file changes. With the default empty strings, find returns 0 and an empty text
        // replaces an empty text, so both files are copied as they are. A text found in neither
        // file also changes nothing, and it is then the caller's missing complaint that shows it.
        for (const char* extension : {".svg", ".map"}) {
            std::string text = Source(Concat("tests/tools/fixtures/1_plain", extension));
            if (const size_t at = text.find(from); at != text.npos)
                text.replace(at, from.size(), to);
            Write("levels/maps/" + name + extension, text);
        }
    }

    template <class Config> Config ReadConfig(const std::string& file) const {
        Config config;
        ReadProblems problems;
        FromJson(Json::Parse(Read("Resources/" + file)).value(), config, &problems);
        // A field that cannot be read fails the test here, but the config is still returned, so
        // later checks may fail as well.
        EXPECT_EQ(problems.lines, std::vector<std::string>{});
        return config;
    }

    // The size is the last two numbers of the viewBox, as in "4000 4000". The dot is filled with
    // currentColor, so each use of it chooses its own colour while the black stroke stays.
    static std::string Drawing(const std::string& size, const std::string& body) {
        return R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 )" + size +
               R"("><defs><circle id="dot" r="30" fill="currentColor" stroke="#000"/></defs>)" + body + "</svg>";
    }
};

void ExpectNear(Vec2 point, Vec2 expected) {
    EXPECT_LT((point - expected).Length(), 0.02f) << point.x << " " << point.y;
}

TEST_F(MapBuilderTest, WritesTheLevelsInWorldUnitsAndSharesWhatLooksAlike) {
    // The attribute lands in the root element just before viewBox. It sends the bundle to the
    // cloud folder, which the last three checks confirm.
    WritePlainMap("1_plain", "viewBox", R"(data-cloud="true" viewBox)");
    ASSERT_TRUE(Build()) << report;
    const auto map = ReadConfig<MapConfig>("BigMap2/MapConfig/1.json");
    const MapConfig::MapLevel& level = map.MapLevels.at(0);
    const auto& targets = level.TargetObjList;
    ExpectNear(targets.at(0)->Pos, {0, 10.3f});
    EXPECT_EQ(targets[0]->LocalID, targets[4]->LocalID) << "the colour of the group, and the same of its own";
    EXPECT_NE(targets[0]->LocalID, targets[5]->LocalID);
    ExpectNear(targets[2]->Scale, {-1, 1});
    EXPECT_NEAR(targets[2]->Rotation.z, -30, 0.01);
    EXPECT_GT(targets[0]->Layer, targets[1]->Layer) << "what is lower is in front";
    EXPECT_EQ(level.WaveRefresh.at(1).MaxTime, 5);

    ExpectNear(level.SpineObjList.at(0).MovePoints.at(2), {-6, 27.5f});
    EXPECT_EQ(level.SpineObjList[0].AnimationConfigs.at(0).WalkName(), "walk");
    EXPECT_EQ(level.SpineObjList.at(1).ResName, "niu");
    EXPECT_EQ(level.SpineObjList[1].SpLevel, SpineData::SpineLevel::None);
    const TargetData& hidden = *level.SpineObjList.at(2).TargetData;
    ExpectNear(hidden.Pos, {0.3f, 0.9f});
    EXPECT_EQ(hidden.LocalID, targets[2]->LocalID) << "a colour that the flag does not use makes no other kind";

    const MiniMapData& mini = *level.MiniMapData();
    EXPECT_EQ(mini.EnterChildName, map.PSD_Config.NormalItems.at(0)->Name);
    std::string chains;
    std::set<TriggerEvent::TriggerOperateType> kinds;
    for (const MiniData& chain : mini.MiniDatas) {
        // A chain without a target leaves nothing after the ">", so "flour> " is a chain that only
        // other steps can need.
        chains += Concat(chain.ChildName, ">", chain.TargetName, " ");
        for (const TriggerEvent& step : chain.TriggerEvents)
            kinds.insert(step.OpTyps);
    }
    EXPECT_EQ(chains, "oven>loaf door>ring egg>cake jam>jam key>ring flour> bell> lamp> ");
    EXPECT_EQ(kinds.size(), 16u);
    // Counting from 0 in the string above, 1 is the door and 4 is the key: the door waits for the
    // tag that the key's chain sets.
    EXPECT_EQ(mini.MiniDatas[1].EventTagCheck, mini.MiniDatas[4].EventTag);
    ExpectNear(mini.MiniDatas[4].TriggerEvents[0].DragPoint_End, {1.75f, 4});

    EXPECT_FALSE(Has("DefaultRes/AssetBundles/Maps/map_1.vexel3d"));
    EXPECT_TRUE(ReadBundle("cloud/addressables/Android/map_1.vexel3d").contains("index"));
    EXPECT_EQ(Read("Resources/Configs/OnlineMaps.json"), R"({"1":"map_1.vexel3d"})");
}

TEST_F(MapBuilderTest, RefusesUnfairLevels) {
    // The inserted text closes two groups that are open at the marker and opens two others at its
    // end, so the closing tags that follow in the fixture still match.
    WritePlainMap("1_plain", "<!-- more targets -->", R"svg(
        <use href="#ball" x="1000" y="2950"/><use href="#ball" x="950" y="4000"/><use href="#ball" x="60" y="5000"/>
        <use href="#flag" transform="translate(3000 5000) scale(.3)"/></g>
        <use href="#pawn" x="2940" y="1510"/><use href="#pawn" x="3000" y="1540"/><use href="#pawn" x="3060" y="1510"/>
        <g data-wave="4"><use href="#ball" x="500" y="500"/><use href="#ball" x="1000" y="500"/>
        <use href="#ball" x="1500" y="500"/><use href="#ball" x="2000" y="500"/><use href="#ball" x="3650" y="5700"/></g>
        </g><use href="#house" x="1700" y="4100"/><g color="#000"><use href="#flag" x="3300" y="2000"/></g>
        <g data-level="3"><g>)svg");
    EXPECT_FALSE(Build());
    // A single build must give all of these, so the builder has to go on after its first
    // complaint.
    for (const char* complaint : {"0% of the target is visible", "within 120", "too near the edge", "not 40 to 220",
                                  "needs waves 1 and 2", "targets, not 12 to 20", "first lesson", "without a gap",
                                  "under a button", "joins a heap late", "looks like what is in line"})
        EXPECT_TRUE(Reported(complaint));
}

TEST_F(MapBuilderTest, RefusesAMiniMapThatCouldNotBeFinished) {
    // Each row holds the text to find, what replaces it and the complaint expected.
    const std::array<const char*, 3> faults[] = {
        {"oven: tap;", "oven:", "a chain begins with"},
        {"reveal loaf", "reveal bread", "in place of \"bread\""},
        {"reveal loaf", "reveal cake", "target of another chain"},
        {"layer 3", "display", "nothing can follow"},
        {"after key", "after oven", "a chain without a target"},
        {"turn door -80 in 0.5", "call Ring", "cannot call or display"},
        {"flour: gather batter", "flour: gather dough", "exactly one goes on"},
        {"jam: tap;", "jam: tap; wait 1;", "a target can only own"},
        {"id=\"bell\"", "id=\"bell\" data-hidden=\"\"", "nothing shows it"},
        {"cook special", "cook dance", "no animation \"dance\""},
        {"mini 1", "mini 2", "has no \"mini 1\""},
        {R"(<rect y="1100" width="1000" height="100" fill="#852"/>)", R"(<use href="#ball" x="500" y="1150"/>)",
         "looks like what is in line"},
    };
    for (size_t index = 0; index < std::size(faults); ++index)
        WritePlainMap(Concat(index + 2, "_plain"), faults[index][0], faults[index][1]);
    EXPECT_FALSE(Build());
    for (const auto& fault : faults)
        EXPECT_TRUE(Reported(fault[2]));
}

TEST_F(MapBuilderTest, ACatIsAnOutlineAndAColouredPictureAndEachModeHasItsRefusals) {
    // Both the number and the x are parameters, since two cats with the same number in one drawing
    // are a fault.
    const auto cat = [](int number, int x) {
        return Concat("<use href='#dot' color='#f80' y='500' x='", x, "' data-cat='", number, "'/>");
    };
    Write("levels/maps/bw9_yard.svg", Drawing("4000 4000", cat(7, 500)));
    Write("levels/maps/bw3_yard.svg", Drawing("4000 4000", cat(7, 500) + cat(7, 900)));
    Write("levels/maps/ai1_shelf.svg", Drawing("2160 1365", R"(<g data-targets=""><use href="#dot" x="90" y="90"/></g>
        <g data-decoys=""><use href="#dot" x="300" y="90"/></g>)"));
    EXPECT_FALSE(Build());
    for (const char* complaint : {"no other cat has", "must have a cat 49", "1 targets and 1 decoys", "looks the same"})
        EXPECT_TRUE(Reported(complaint));

    // The build failed because of other drawings, yet bw9 was written and can be read.
    const auto items = ReadConfig<MapConfig>("BWConfig/Common/BWAllMapConfig/bw9.json").PSD_Config.NormalItems;
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0]->Name + " " + items[0]->ResName + " " + items[1]->Name, "target_7 target_7 target_color_7");
    // The numbers fit 100 drawing units to a world unit, x from the middle and y up from the lower
    // edge: (500 - 2000) / 100 is -15 and (4000 - 500) / 100 is 35.
    ExpectNear(items[1]->Pos, {-15, 35});
    auto bundle = ReadBundle("DefaultRes/AssetBundles/Maps/map_bw9.vexel3d");
    const Json index = Json::Parse(bundle["index"]).value();
    Picture page = Decode(bundle["page0"]);
    for (const auto& [name, blue] : {std::pair{"target_7", 255}, {"target_color_7", 0}}) {
        // A sprite's entry is the number of its picture, whose elements 1 and 2 are its corner on
        // the page. Blue tells the two apart: #f80 has none, while its red of 255 would be the
        // same in white.
        const Json& area = index["pictures"].At(index["sprites"][name].AsInt());
        EXPECT_EQ(page.At(area.At(1).AsInt() + 40, area.At(2).AsInt() + 40)[2], blue) << name;
    }
}

} // namespace
} // namespace vistrel::maps

// The kit, drawn targets, and the checker's floors.

#include "support/BuilderTest.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"

#include <algorithm>
#include <array>

namespace vistrel {
namespace {

namespace fs = std::filesystem;

using PictureBuild = BuilderTest;
using Colour = std::array<int, 3>;

// Ends in a slash, so a test appends the mode's folder and file directly.
const std::string bundleFolder = "DefaultRes/AssetBundles/";

// Alpha is dropped, so transparency has to be checked through At itself. Taking the picture by
// value lets a const picture or a temporary be passed, at the cost of a copy.
Colour ColourAt(BuilderTest::Picture picture, int x, int y) {
    const uint8_t* pixel = picture.At(x, y);
    return {pixel[0], pixel[1], pixel[2]};
}

// A heap of 144 squares, every 17th a target that is a sixth covered. `extra` comes last, on line 2.
struct Heap {
    std::string difficulty = "middle";
    int things = 144;
    int spacing = 70;
    int targetSize = 56;
    bool covered = true;
    std::string extra;

    std::string Svg() const {
        std::string svg = Concat("<svg viewBox='0 0 1080 1440' data-difficulty='", difficulty, "'>");
        for (int index = 0; index < things; ++index) {
            // With 144 things the targets are 13, 30, 47 and so on up to 132, which makes the
            // eight that one of the complaints below counts.
            const bool isTarget = index % 17 == 13;
            // Twelve things fill a row, so number 13 is in column 1 of row 1, at 110, 110 with the
            // usual spacing. Things are 56 wide: a spacing of 70 leaves gaps of 14, and one of 82
            // leaves gaps of 26, enough for a target to stand alone.
            const int x = 40 + index % 12 * spacing, y = 40 + index / 12 * spacing;
            svg += Format("<g {0}><rect x='{1}' y='{2}' width='{3}' height='{3}' fill='{4}'/></g>",
                          isTarget ? Format("id='t{0}' data-emoji='🎲'", index) : "", x, y, isTarget ? targetSize : 56,
                          isTarget ? "#c00" : "#cda");
            // The strip follows its target in the drawing and so lies over it, in the colour of
            // the ordinary things. Its 9 of 56 units are the sixth that is covered.
            if (isTarget && covered)
                svg += Format("<rect x='{0}' y='{1}' width='{2}' height='9' fill='#cda'/>", x, y, targetSize);
        }
        return svg + "\n" + extra + "</svg>";
    }
};

TEST_F(PictureBuild, ALevelIsHeldToTheDifficultyThatItStates) {
    // Each heap departs from the passing default in one property, so the complaint can come only
    // from that. The default has 144 things, which is enough for "middle" but short of the 160 for
    // "hard".
    const std::pair<Heap, std::string> cases[] = {
        {{.difficulty = "hard"}, "144 things in the play area, at least 160"},
        {{.difficulty = "fiendish"}, "data-difficulty must be"},
        {{.covered = false}, "0 targets are partly covered, at least 3"},
        {{.spacing = 82}, "8 targets stand alone, at most 1"},
        {{.targetSize = 68}, "most targets are larger than their neighbours"},
        {{.extra = "<rect style='mix-blend-mode: multiply'/>"}, ":2: mix-blend-mode"},
        {{.extra = "<rect data-other-fill='red'/>"}, ":2: data-copy and data-other belong"},
        {{.extra = "<rect id='gizmo' x='300' y='1000' width='56' height='56'/>"}, "add the row Obj_gizmo"},
    };
    for (const auto& [heap, message] : cases) {
        Write("levels/findobj/01.svg", heap.Svg());
        EXPECT_FALSE(Preview("levels/findobj/01.svg", "p.png")) << message;
        EXPECT_TRUE(Reported(message));
    }
    // The gentle heap has three of the faults from above at once and still passes, so those floors
    // depend on the stated difficulty.
    for (const Heap& heap : {Heap{}, Heap{.difficulty = "gentle", .spacing = 82, .targetSize = 68, .covered = false}}) {
        Write("levels/findobj/01.svg", heap.Svg());
        EXPECT_TRUE(Preview("levels/findobj/01.svg", "p.png")) << report;
    }
    // A preview writes further pictures beside the one asked for, named after it.
    EXPECT_TRUE(Has("p.blind.png") && Has("p.closeups.png") && Has("p.targets.png"));
}

TEST_F(PictureBuild, ADrawnTargetKeepsItsGroupsPaintAndItsIconStandsUpright) {
    // The paint and the rotation are on the outer group and the id is on the inner one, so cutting
    // out the target alone would lose both.
    Write("levels/findobj/01.svg", Level(R"svg(
        <g transform="translate(500 1000) rotate(90)" fill="#0000c8">
          <g id="pencil"><rect x="-8" y="-50" width="16" height="100"/></g>
        </g>)svg"));
    ASSERT_TRUE(Build()) << report;
    auto bundle = ReadBundle(bundleFolder + "FindObj/findobjlevel_01.vexel3d");

    // The plain name is the target as it lies in the scene, and "-d" is its icon. Turned by 90
    // degrees, the pencil is wide and flat in the clip, so a point near the left end is blue. In
    // the icon it stands, so the top middle is blue and the left middle is empty.
    Picture clip = Decode(bundle.at("pencil")), icon = Decode(bundle.at("pencil-d"));
    EXPECT_EQ(ColourAt(clip, 20, clip.height / 2), (Colour{0, 0, 200}));
    EXPECT_GE(clip.height, 160) << "thin as it is, a finger can hit it";
    EXPECT_EQ(ColourAt(icon, icon.width / 2, 20), (Colour{0, 0, 200}));
    EXPECT_EQ(icon.At(20, icon.height / 2)[3], 0);
    // Key and text lie side by side in the file, so one search proves that the key exists and that
    // its German text is this one.
    EXPECT_NE(Read("Resources/VexelI18n/German.bytes").find("Obj_pencilBleistift"), std::string::npos);
}

TEST_F(PictureBuild, ATargetThatIsCalledAsItsKitPieceIsNamed) {
    Write("kit/tools.svg", "<svg><defs><rect id='pencil' width='16' height='100' fill='#0000c8'/></defs></svg>");
    // The use has the same id as the piece it borrows. The name must be found for it just as for a
    // target drawn in place.
    Write("levels/findobj/01.svg", Level("<use id='pencil' href='../../kit/tools.svg#pencil' x='500' y='950'/>"));
    ASSERT_TRUE(Build()) << report;
    EXPECT_NE(Read("Resources/VexelI18n/German.bytes").find("Obj_pencilBleistift"), std::string::npos);
}

TEST_F(PictureBuild, TargetsKeepTheirNumbersWhenTheLevelIsRedrawn) {
    // Rebuilds the level with other contents and returns its first ten clip names in the order of
    // the config, which is the order the game's numbers follow.
    const auto order = [&](const std::string& extra, const std::string& root = "") {
        Write("levels/findobj/01.svg", Level(extra, 8, 50, "viewBox='0 0 1080 1440' " + root));
        EXPECT_TRUE(Build()) << report;
        const Json config = Json::Parse(ReadBundle(bundleFolder + "FindObj/findobjlevel_01.vexel3d")["config"]).value();
        std::vector<std::string> names;
        for (const Json& clip : config["clipInfos"].Items())
            names.push_back(clip["clipName"].AsString());
        // A list shorter than ten would be filled up with empty names and so fail the comparison.
        names.resize(10);
        return names;
    };
    const std::string ring = "<text id='ring' x='500' y='1000'>💍</text>",
                      key = "<text id='key' x='300' y='900'>🔑</text>";
    const std::string cover = "<rect x='50' y='110' width='80' height='30'/>";
    const std::vector<std::string> first = order(ring + key);
    // The redrawn level puts a cover over part of the scene, swaps the key and the ring and adds a
    // moving circle, none of which may move a target to another number.
    EXPECT_EQ(order(cover + key + "<circle r='9' data-animate='move by 5 5 in 1'/>" + ring), first);
    std::vector<std::string> row = first;
    // Only the level's own targets remain, since their names begin with "t" and those of the ring
    // and the key do not.
    std::erase_if(row, [](const std::string& name) { return name[0] != 't'; });
    EXPECT_FALSE(std::ranges::is_sorted(row)) << "the bar does not run from left to right";
    // The names in data-order come first and in that order, so the ring is second, after t5.
    EXPECT_EQ(order(ring + key, "data-order='t5 ring'")[1], "ring");
}

TEST_F(PictureBuild, KitPiecesKeepTheirOwnPaintsAndOnlyTheirUsersAreRebuilt) {
    // A gradient with a single stop paints one flat colour, which makes the pixel checks exact.
    // The second parameter is an element that no drawing uses.
    const auto writeKit = [&](const std::string& colour, const std::string& unused) {
        Write("kit/light.svg", "<svg><linearGradient id='paint'><stop stop-color='" + colour + "'/></linearGradient>" +
                                   unused + "</svg>");
    };
    writeKit("#c80000", "");
    Write("kit/things.svg", R"svg(<svg><style>.lid { fill: #00c800 }</style><defs>
        <rect id="side" width="10" height="10"/>
        <g id="box"><use href="#side" fill="url(light.svg#paint)"/><use href="#side" x="10" class="lid"/></g>
        </defs></svg>)svg");
    // The sprite has its own "side", a circle, and its own use of the class "lid". The kit's
    // references must still find the kit's square. A style rule beats a fill attribute, so if the
    // kit's style leaked out, the last square would be green and not blue.
    Write("art/a/01_box.svg", R"svg(<svg width="30" height="10"><defs><circle id="side"/></defs>
        <use href="../../kit/things.svg#box"/><rect class="lid" x="20" width="10" height="10" fill="#0000c8"/></svg>)svg");
    Write("art/b/copy.svg", R"(<svg width="30" height="10"><use href="../a/01_box.svg#"/></svg>)");
    ASSERT_TRUE(Build()) << report;
    // The squares are 10 wide and side by side, so 7, 17 and 27 fall into one each.
    const auto colourAt = [&](int x) { return ColourAt(Decode(Read("Resources/a.0.png")), x, 7); };
    EXPECT_EQ(colourAt(7), (Colour{200, 0, 0}));
    EXPECT_EQ(colourAt(17), (Colour{0, 200, 0}));
    EXPECT_EQ(colourAt(27), (Colour{0, 0, 200})) << "the kit's classes stay in the kit";
    EXPECT_EQ(Read("Resources/b.0.png"), Read("Resources/a.0.png")) << "a drawing can hold another as a whole";

    // The kit file has changed but nothing in use has, so there is nothing to build. The
    // dependency is on the pieces, not on the file.
    writeKit("#c80000", "<circle id='new'/>");
    ASSERT_TRUE(Build());
    EXPECT_TRUE(Reported(" 0 built"));
    // The new colour has to travel through two files, from light.svg to things.svg and on to the
    // sprite.
    writeKit("#c8c800", "");
    ASSERT_TRUE(Build());
    EXPECT_EQ(colourAt(7), (Colour{200, 200, 0}));

    // The complaint names the line in the kit where the lost paint is used, not the sprite that
    // was being drawn.
    Write("kit/light.svg", "<svg/>");
    EXPECT_FALSE(Build());
    EXPECT_TRUE(Reported("things.svg:3: nothing in light.svg has the id \"paint\""));
}

TEST_F(PictureBuild, ABorrowedSceneIsSeenAsItBeginsOrAsItEnds) {
    // The cellar is a black rectangle over the whole drawing. It would hide everything if it were
    // drawn, so the colours below also prove that only the first room is seen.
    Write("levels/decode/01_door.svg", R"svg(<svg width="30" height="10">
        <g id="hall"><rect width="30" height="10" fill="#fff"/><rect id="open" width="10" height="10" fill="#00c800"/>
          <rect id="shut" x="10" width="10" height="10" fill="#c80000"/></g>
        <rect id="cellar" width="30" height="10"/></svg>)svg");
    Write("levels/decode/01_door.scene", "rooms hall, cellar\nhidden open\nwhen tap shut: swap shut for open\n");
    // Its folder does not make the sprite a scene.
    Write("art/decode/a.svg", R"svg(<svg width="30" height="20"><use href="../../levels/decode/01_door.svg#"/>
        <use href="../../levels/decode/01_door.svg#ending" y="10"/></svg>)svg");
    // A plain "#" borrows the scene before any tap, when "open" is hidden. "#ending" borrows it
    // after the swap, and is placed 10 lower, so y 5 looks at the beginning and y 15 at the
    // ending.
    ASSERT_TRUE(Preview("art/decode/a.svg", "a.png")) << report;
    const Picture picture = Decode(Read("a.png"));
    const Colour white{255, 255, 255}, open{0, 200, 0}, shut{200, 0, 0};
    EXPECT_EQ(ColourAt(picture, 5, 5), white);
    EXPECT_EQ(ColourAt(picture, 15, 5), shut);
    EXPECT_EQ(ColourAt(picture, 5, 15), open);
    EXPECT_EQ(ColourAt(picture, 15, 15), white);
}

TEST_F(PictureBuild, LightsAndTranslucentGroupsAreDrawnInPlace) {
    // The matrix sets red and green to 0 and blue to 1 and leaves alpha alone, so whatever is lit
    // by it turns blue in its own shape.
    Write("art/a.svg", R"svg(<svg viewBox="-500 -100 900 300" font-size="80">
        <filter id="blue" color-interpolation-filters="sRGB">
          <feColorMatrix values="0 0 0 0 0  0 0 0 0 0  0 0 0 0 1  0 0 0 1 0"/></filter>
        <rect x="-500" y="-100" width="900" height="300" fill="#fff"/>
        <g data-light="blue"><text x="-400" y="40">🔴</text></g>
        <g transform="translate(300)"><g opacity="0.2"><rect width="40" height="40"/><circle r="30"/></g>
          <rect x="20" width="20" height="40" fill="#c80000"/></g></svg>)svg");
    ASSERT_TRUE(Preview("art/a.svg", "a.png")) << report;
    const Picture picture = Decode(Read("a.png"));
    // A pixel is the drawing's coordinate plus 500 and 100, so this one is -400, 0, on the red
    // emoji.
    EXPECT_EQ(ColourAt(picture, 100, 100), (Colour{0, 0, 255}));
    // Here the square and the circle overlap. The group is faded as a whole, so black at 0.2 over
    // white gives 255 * 0.8 = 204. Fading each shape separately would give about 163.
    EXPECT_EQ(ColourAt(picture, 805, 105), (Colour{204, 204, 204}));
    // The red square comes after the faded group and is outside it, so it covers it at full
    // strength.
    EXPECT_EQ(ColourAt(picture, 830, 105), (Colour{200, 0, 0}));
}

TEST_F(PictureBuild, SceneryDiffersWhereItSaysSoAndNeverByAFewPixels) {
    const auto house = [](const std::string& window) {
        return Level("<g id='house'><rect x='300' y='420' width='600' height='300' fill='#fff'/>" + window + "</g>", 5,
                     25, "viewBox='0 0 1080 760'");
    };
    const std::string window = "<rect x='500' y='500' width='100' height='100' fill='#0000c8' ";
    // The first two levels are good and differ in one way each: a recoloured window, and a window
    // that only the second copy has. The others differ by 2 units of width and by nothing.
    Write("levels/different/01.svg", house(window + "data-other-fill='#c80000'/>"));
    Write("levels/different/02.svg", house(window + "data-copy='second'/>"));
    Write("levels/different/03.svg", house(window + "data-other-width='102'/>"));
    Write("levels/different/04.svg", house(window + "data-other-fill='#0000c8'/>"));
    EXPECT_FALSE(Build());
    EXPECT_TRUE(Reported("03.svg:2: the target \"house\" changes too little"));
    EXPECT_TRUE(Reported("04.svg:2: the target \"house\" is the same in both copies"));

    // The two good levels are written although the build failed. The patch "house" shows the first
    // copy and "maintexture" the second.
    auto recoloured = ReadBundle(bundleFolder + "Different/differentlevel_01.vexel3d");
    const Picture patch = Decode(recoloured.at("house"));
    // The numbers fit two pixels to a unit: the window is 200 wide and the whole house would be
    // 1200. Its middle, at 550, is pixel 1100 of the main texture.
    EXPECT_LT(patch.width, 220) << "only the window takes the tap";
    EXPECT_EQ(ColourAt(patch, 100, 100), (Colour{0, 0, 200}));
    EXPECT_GT(ColourAt(Decode(recoloured.at("maintexture")), 1100, 1100)[0], 190);
    auto added = ReadBundle(bundleFolder + "Different/differentlevel_02.vexel3d");
    EXPECT_EQ(ColourAt(Decode(added.at("house")), 100, 100), (Colour{255, 255, 255}));
    EXPECT_LT(ColourAt(Decode(added.at("maintexture")), 1100, 1100)[0], 10);
}

TEST_F(PictureBuild, NothingMayCoverATargetOfAFindPicture) {
    const std::string icon = "<defs><rect id='icon' width='9' height='9'/></defs>";
    const std::string target =
        "<rect id='gem' data-emoji='💎' data-icon='icon' x='500' y='950' width='60' height='60'/>";
    // The twig covers 3 of 60 units, a twentieth of the gem, and that is already too much for the
    // classic puzzle.
    const std::string twig = "<rect x='500' y='950' width='60' height='3' fill='#0c0'/>";
    for (const std::string& folder : {"findhide", "classicpuzzle"}) {
        Write("levels/" + folder + "/91.svg", Level(icon + target + twig));
        // The result is not checked, as one folder is meant to fail and the other is not; the
        // report decides.
        Preview("levels/" + folder + "/91.svg", "p.png");
        EXPECT_EQ(Reported("the target \"gem\" 💎 is covered, which this mode cannot show"), folder == "classicpuzzle")
            << report;
    }

    // A translucent shape over half the gem is no cover in either mode, but the two store it
    // differently.
    const std::string shadow = "<rect x='500' y='950' width='60' height='30' fill-opacity='0.2'/>";
    Write("levels/findhide/91.svg", Level(icon + target + shadow));
    Write("levels/classicpuzzle/91.svg", Level(icon + target + shadow));
    ASSERT_TRUE(Build()) << report;
    const auto parts = [&](const std::string& bundle) {
        return Json::Parse(ReadBundle(bundleFolder + bundle)["config"]).value()["part"].Items().size();
    };
    EXPECT_EQ(parts("FindHide/findhidelevel_91.vexel3d"), 10) << "nine targets and the shadow";
    EXPECT_EQ(parts("ClassicPuzzle/classicpuzzle_91.vexel3d"), 9) << "a part would be one more thing to find";
}

TEST_F(PictureBuild, AnEmojiMustNotLeaveItsSprite) {
    Write("art/a/glass.svg", "<svg width='100' height='100'>\n<text x='50' y='70' font-size='80'>🔍</text></svg>");
    EXPECT_FALSE(Build());
    EXPECT_TRUE(Reported("glass.svg:2: 🔍 leaves the sprite"));
    Write("art/a/glass.svg", "<svg width='100' height='100'>\n<text x='50' y='95' font-size='80'>🔍</text></svg>");
    EXPECT_TRUE(Build()) << report;
}

TEST_F(PictureBuild, TheCacheServesAnotherOutputFolderButNotAnotherSource) {
    const auto build = [&](const std::string& colour) {
        Write("art/a/dot.svg", "<svg width='9' height='9'><rect width='9' height='9' fill='" + colour + "'/></svg>");
        // With the output gone, whatever is not built again can come only from the cache.
        fs::remove_all(output);
        EXPECT_TRUE(Run({content, output, "--cache", folder / "cache"})) << report;
        return ColourAt(Decode(Read("Resources/a.0.png")), 5, 5)[0];
    };
    EXPECT_EQ(build("#c80000"), 200);
    EXPECT_EQ(build("#640000"), 100);
    // The first colour returns after another has been built, so the cache must still hold the
    // older result and find it by the source's content.
    EXPECT_EQ(build("#c80000"), 200);
    EXPECT_TRUE(Reported(" 0 built"));
}

TEST_F(PictureBuild, ReportsWhatRecursAcrossLevels) {
    // Only level 01 has the ring. Found in a single level, it does not count as recurring, while
    // the targets common to all three do.
    for (const char* level : {"01", "02", "03"})
        Write(Concat("levels/findobj/", level, ".svg"), Level(level[1] == '1' ? "<text id='ring'>💍</text>" : ""));
    ASSERT_TRUE(Run({"--recurring", content}));
    EXPECT_TRUE(Reported("3 t0: findobj/01 findobj/02 findobj/03"));
    EXPECT_TRUE(Reported("3 📚:"));
    EXPECT_FALSE(Reported("ring"));
}

} // namespace
} // namespace vistrel

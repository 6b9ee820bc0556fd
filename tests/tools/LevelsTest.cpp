/*
 * Builds small levels for three kinds of game and checks the results by their pixels, their JSON
 * and the builder's complaints. Where cut-out parts must add up to the drawing, a test puts the
 * built pieces together again with DrawOver and compares the picture with that of a plainer level
 * through WorstDifference. Other tests look for single values in the config, for files that must
 * or must not exist, and for equal bytes after a second build.
 */
#include "support/BuilderTest.h"

#include "engine/base/Strings.h"
#include "engine/data/Json.h"

#include <algorithm>
#include <cmath>

namespace vistrel {
namespace {

using LevelBuild = BuilderTest;
using Picture = BuilderTest::Picture;

// Blends by the front's alpha: 0 leaves the pixel below, 255 replaces it, and 128 turns 100 under
// 200 into 150. The front must lie wholly within the back, as nothing is clipped here.
void DrawOver(Picture& back, Picture front, int left, int top) {
    for (int y = 0; y < front.height; ++y)
        for (int x = 0; x < front.width; ++x)
            for (int channel = 0; channel < 3; ++channel) {
                uint8_t& under = back.At(left + x, top + y)[channel];
                under = std::lround(std::lerp(under, front.At(x, y)[channel], front.At(x, y)[3] / 255.0));
            }
}

// The largest mean difference of a channel in any tile of 8 x 8 pixels; compression alone stays far below 10.
int WorstDifference(Picture a, Picture b) {
    EXPECT_EQ(std::pair(a.width, a.height), std::pair(b.width, b.height));
    int worst = 0;
    for (int top = 0; top + 8 <= a.height; top += 8)
        for (int left = 0; left + 8 <= a.width; left += 8) {
            // Channel 1, green, stands for the whole pixel, so things that a test must tell apart
            // need different greens, as #003 and #0f0 have. In a mean over 64 pixels, a single one
            // that is off by 255 adds no more than 3.
            int sum = 0;
            for (int i = 0; i < 64; ++i)
                sum += std::abs(a.At(left + i % 8, top + i / 8)[1] - b.At(left + i % 8, top + i / 8)[1]);
            worst = std::max(worst, sum / 64);
        }
    return worst;
}

Json FindClip(const Json& clips, const std::string& key, const std::string& name) {
    for (const Json& clip : clips.Items())
        if (clip[key].AsString() == name)
            return clip;
    ADD_FAILURE() << name << " is not among " << clips.Dump();
    return {};
}

TEST_F(LevelBuild, RefusesWhatIsUnfairOrBroken) {
    const std::string ring = "<text id='ring' x='500' y='1000'>💍</text>";
    // Each level comes with the part of its complaint that follows the file name, beginning with
    // the line: 1 for the svg element, 2 for the markup given to Level. The book at y 1500 does
    // not count, so that level has 39 things and not 40.
    const std::pair<std::string, std::string> cases[] = {
        {Level("<text id='ring' x='500' y='1000' font-size='36'>💍</text>"), ":2: the target \"ring\" 💍 is too small"},
        {Level(ring + "<rect x='400' y='965' width='200' height='99'/>"), ":2: the target \"ring\" 💍 is too covered"},
        {Level("<rect x='400' y='850' width='200' height='200' fill='#F44336'/><text id='dot' x='500' "
               "y='1000'>🔴</text>"),
         ":2: the target \"dot\" 🔴 has too little contrast"},
        {Level("<g transform='translate(-470)'>" + ring + "</g>"), ":2: the target \"ring\" 💍 is outside"},
        {Level("<text id='ring' x='900' y='1300'>💍</text>"), ":2: the target \"ring\" 💍 is in a lower corner"},
        {Level("<text x='500' y='1000'>🦉</text>"), ":1: the target \"t0\" 🦉 appears twice, also on line 2"},
        {Level("<text id='config' x='500' y='1000'>💍</text>"), ":2: the target \"config\" 💍 needs another id"},
        {Level("", 7), ":1: 7 targets"},
        {Level("", 15), ":1: 15 targets"},
        {Level("<text x='500' y='1500'>📚</text>", 8, 39), ":1: 39 things"},
        {Level("<text data-animate='move by 5 in 1'>📚</text>"), ":2: data-animate: expected a number, not \"in\""},
        {Level("<g data-animate='move by 5 5 in 1'>" + ring + "</g>"), ":2: an animated group cannot hold a target"},
        {Level("", 8, 50, "viewBox='0 0 1440 1920'"), ":1: the viewBox must"},
    };
    for (size_t index = 0; index < std::size(cases); ++index)
        Write("levels/findobj/" + std::to_string(index) + ".svg", cases[index].first);
    Write("levels/findobj/fair.svg", Level(ring));

    EXPECT_FALSE(Build());
    for (size_t index = 0; index < std::size(cases); ++index) {
        EXPECT_TRUE(Reported("/" + std::to_string(index) + ".svg" + cases[index].second)) << cases[index].second;
        EXPECT_FALSE(Has("cloud/levels_bytes/findobjlevel_" + std::to_string(index) + ".vexel3d"));
    }
    // A fair level among the broken ones is still built, although the run as a whole fails.
    EXPECT_TRUE(Has("cloud/levels_bytes/findobjlevel_fair.vexel3d")) << report;
}

TEST_F(LevelBuild, TargetsThatAreListedFirstStillLieWhereTheyWereDrawn) {
    // The dice lies over the key and over the key's cover, and the door over something that moves.
    const std::string scene = R"(
        <rect id="key" x="300" y="900" width="90" height="90" fill="#003"/>
        <rect x="250" y="980" width="300" height="30" fill="#0f0"/>
        <rect id="dice" data-emoji="🎲" x="380" y="950" width="90" height="90" fill="#060"/>
        <circle cx="400" cy="960" r="70" opacity="0.3"/>
        <rect x="700" y="900" width="40" height="40" fill="#0f0" data-animate="move by 10 0 in 1"/>
        <rect id="door" x="720" y="920" width="90" height="90" fill="#003"/>)";
    // This data-order is the reverse of the drawing order, so stacking the pieces as listed would
    // put the key over the dice.
    Write("levels/findobj/cut.svg", Level(scene, 8, 50, "viewBox='0 0 1080 1440' data-order='door dice key'"));
    // Without ids the scene has no targets of its own, so this level shows how the drawing should
    // look.
    Write("levels/findobj/flat.svg", Level(ReplaceAll(scene, " id=", " class="), 8, 50, "viewBox='0 0 1080 1440'"));
    ASSERT_TRUE(Build()) << report;

    const auto assemble = [&](const std::string& asset) {
        auto bundle = ReadBundle("DefaultRes/AssetBundles/FindObj/findobjlevel_" + asset + ".vexel3d");
        Json::Array clips = Json::Parse(bundle["config"]).value()["clipInfos"].Items();
        // Pieces are laid from the lowest layer up; the stable sort keeps the listed order within
        // a layer.
        std::ranges::stable_sort(clips, {}, [](const Json& clip) { return clip["layer"].AsInt(); });
        Picture picture = Decode(bundle.at("main"));
        // Here dx and dy lead from the picture's centre to the piece's centre, with dy upwards: a
        // piece 180 wide with dx 200 in a picture 2160 wide begins at 990 + 200 = 1190.
        for (const Json& clip : clips)
            DrawOver(picture, Decode(bundle.at(clip["clipName"].AsString())),
                     std::lround((picture.width - clip["width"].AsDouble()) / 2 + clip["dx"].AsDouble()),
                     std::lround((picture.height - clip["height"].AsDouble()) / 2 - clip["dy"].AsDouble()));
        return picture;
    };
    EXPECT_LT(WorstDifference(assemble("cut"), assemble("flat")), 10);
}

TEST_F(LevelBuild, SurroundingsGoOnFromBothEdgesOfThePicture) {
    Write("levels/findobj/shore.svg", Level(""));
    ASSERT_TRUE(Build()) << report;
    auto bundle = ReadBundle("DefaultRes/AssetBundles/FindObj/findobjlevel_shore.vexel3d");
    Picture around = Decode(bundle.at("main-around"));
    EXPECT_EQ(std::pair(around.width, around.height), std::pair(600, 200));
    int seam = 0, brightest = 0;
    for (int y = 0; y < 200; ++y)
        for (int away = 0; away < 100; ++away) {
            // The middle third, x 200 to 399, is compared with its mirror image on both sides:
            // column 200 with 199 and 399 with 400, and so on to 299 with 100 and 300 with 499.
            const int left = around.At(200 + away, y)[1], right = around.At(399 - away, y)[1];
            seam = std::max(
                {seam, std::abs(left - around.At(199 - away, y)[1]), std::abs(right - around.At(400 + away, y)[1])});
            brightest = std::max({brightest, left, right});
        }
    EXPECT_LT(seam, 6);
    // The level's background #F4E4C0 has a green of 228, so the surroundings must come out clearly
    // darker than the picture.
    EXPECT_LT(brightest, 150);
}

TEST_F(LevelBuild, FindObjectsAnimationsAreInTheGamesTerms) {
    Write("levels/findobj/01_room.svg", Level(R"(
        <rect x="620" y="900" width="40" height="40"
              data-animate="move by 10 -20 in 2 ease InOutSine yoyo; rotate from 0 to 360 in 3"/>
        <text id="chick" x="300" y="900" data-animate="frames 🐤 🐥 in 1">🐤</text>)"));
    ASSERT_TRUE(Build()) << report;

    auto bundle = ReadBundle("DefaultRes/AssetBundles/FindObj/findobjlevel_01_room.vexel3d");
    const Json config = Json::Parse(bundle["config"]).value();
    EXPECT_EQ(config["layerWidth"].AsDouble(), 2160);
    EXPECT_EQ(config["mainHeight"].AsDouble(), Decode(bundle.at("main")).height);

    const Json square = FindClip(config["clipInfos"], "clipName", "scenery-1");
    EXPECT_FALSE(square["canClick"].AsBool(true));
    // The square's centre, 640, 920, lies 100 right of and 200 below the middle of the view. The
    // config counts two for each unit of the drawing, and upwards, which gives 200 and -400.
    EXPECT_EQ(std::pair(square["dx"].AsDouble(), square["dy"].AsDouble()), std::pair(200.0, -400.0));
    const Json& move = square["clipAnimations"].At(0);
    // The end is a position, not a distance: 200 + 2 * 10 = 220 and -400 + 2 * 20 = -360, as
    // moving by -20 goes up.
    EXPECT_EQ(move["endValue"].Dump(), "[220.0,-360.0,0.0]");
    EXPECT_EQ(std::pair(move["curve"].AsInt(), move["loopType"].AsInt()), std::pair(4, 1));
    const Json& spin = square["clipAnimations"].At(1);
    // 360 degrees in 3 seconds make 120 a second, with the sign turned because y points upwards in
    // the config.
    EXPECT_EQ(spin["endValue"].At(2).AsDouble() / spin["duration"].AsDouble(), -120);

    const Json chick = FindClip(config["clipInfos"], "clipName", "chick");
    const Json& frames = chick["clipAnimations"].At(0)["framClipsName"];
    EXPECT_TRUE(chick["canClick"].AsBool());
    EXPECT_NE(bundle.at(frames.At(0).AsString()), bundle.at(frames.At(1).AsString()));
    EXPECT_EQ(Decode(bundle.at(frames.At(1).AsString())).width, chick["width"].AsInt());
}

TEST_F(LevelBuild, TheFirstCopyOfADifferenceHidesWhatTheSecondHas) {
    const std::string root = "viewBox='0 0 1080 760'";
    Write("levels/different/pair.svg",
          Level("<text id='fruit' x='500' y='600' data-other='🍌'>🍒</text>", 5, 25, root));
    Write("levels/different/plain.svg", Level("<text x='500' y='600'>🍒</text>", 5, 25, root));
    Write("levels/different/other.svg", Level("<text x='500' y='600'>🍌</text>", 5, 25, root));
    ASSERT_TRUE(Build()) << report;

    // The stored picture shows the second copy, and laying the parts over it gives the first.
    // Unlike in the find-object levels, dx and dy count from the upper left corner.
    const auto copy = [&](const std::string& asset, bool first) {
        auto bundle = ReadBundle("DefaultRes/AssetBundles/Different/differentlevel_" + asset + ".vexel3d");
        const Json config = Json::Parse(bundle["config"]).value();
        Picture picture = Decode(bundle.at("maintexture"));
        for (const Json& part : first ? config["part"].Items() : Json::Array())
            DrawOver(picture, Decode(bundle.at(part["name"].AsString())), part["dx"].AsInt(), part["dy"].AsInt());
        return picture;
    };
    EXPECT_LT(WorstDifference(copy("pair", true), copy("plain", true)), 10);
    EXPECT_LT(WorstDifference(copy("pair", false), copy("other", false)), 10);
    // Guards the two checks above: if cherry and banana looked alike to WorstDifference, those
    // would prove nothing.
    EXPECT_GT(WorstDifference(copy("pair", true), copy("other", true)), 50);
    EXPECT_TRUE(Has("DefaultRes/AssetBundles/PvpDifferent/pvpdifferentlevel_pair.vexel3d")) << "races use it too";
}

TEST_F(LevelBuild, ACloudLevelShipsOnlyItsPreviewAndAlwaysGivesTheSameBytes) {
    const std::string bundle = "cloud/levels_bytes/findhidelevel_01.vexel3d";
    const std::string fence = "<rect x='50' y='110' width='80' height='30'/>";
    Write("levels/findhide/01.svg", Level(fence, 8, 50, "viewBox='0 0 1080 1440' data-cloud='true'"));
    ASSERT_TRUE(Build()) << report;
    EXPECT_FALSE(Has("DefaultRes/AssetBundles"));
    EXPECT_EQ(Decode(Read("DefaultRes/Images/FindHide/findhideshowing_01.png")).width, 512);
    EXPECT_TRUE(Has("cloud/images/findhideshowing_01.png"));
    const Json parts = Json::Parse(ReadBundle(bundle)["config"]).value()["part"];
    ASSERT_EQ(parts.Items().size(), 9u);
    EXPECT_TRUE(parts.At(8)["name"].AsString().starts_with("2-")) << "the fence is a decoration";

    const std::string first = Read(bundle);
    // The first output is removed, so the second build cannot pass by leaving the old bundle in
    // place.
    std::filesystem::remove_all(output);
    ASSERT_TRUE(Build());
    // Compared as a truth value, so that a failure does not print the binary bytes.
    EXPECT_TRUE(Read(bundle) == first);
}

} // namespace
} // namespace vistrel

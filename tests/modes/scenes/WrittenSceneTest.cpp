// Scenes from the script, through the content builder, into the engine, played by their own solutions.

#include "engine/io/Bundle.h"
#include "engine/skeleton/Skeleton.h"
#include "modes/scenes/SceneTest.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/solver/SceneSolver.h"
#include "support/BuilderTest.h"
#include "support/GameTest.h"

#include <set>

namespace vistrel::scenes {
namespace {

// A test class is abstract until it has a TestBody. The empty one lets the fixture below hold a
// builder as a plain member while it is itself a GameTest.
struct Builder : BuilderTest {
    void TestBody() override {}
};

// Squares of 100 in rows of five, named by the letters, and the goal "prize" below them.
std::string Squares(std::string_view letters, int left = 0) {
    std::string svg;
    for (int index = 0; const char letter : letters) {
        // The seventh letter, at index 6, lands in column 1 of row 1, so its corner is at 250,
        // 450. "left" shifts the whole group sideways, for wide drawings and second groups.
        svg += Format("<rect id='{0}' x='{1}' y='{2}' width='100' height='100' fill='red'/>", letter,
                      left + 50 + index % 5 * 200, 200 + index / 5 * 250);
        ++index;
    }
    return svg;
}

const std::string prize = "<circle id='prize' cx='540' cy='1100' r='50'/>";
// Write puts this after each script, so the scripts in the tests leave it out. The hint in English
// is part of what a goal needs.
const std::string goal = "goal prize\n  en: e\n";

// Takes a scene all the way from its source: Write stores a drawing and a script, the builder
// makes a bundle and a solution of them, and Open loads both into a running scene. Open needs a
// successful Build before it, since it reads what that one wrote.
class WrittenScene : public GameTest, public SceneHost {
protected:
    // At the default width the drawing runs from -180 to 1260, with 540 in the middle, where the
    // prize is. A greater width adds room on the right only.
    void Write(const std::string& name, const std::string& drawing, const std::string& script, int width = 1440) {
        builder.Write("levels/decode/" + name + ".svg",
                      Concat("<svg viewBox='-180 -324 ", width, " 2160'>", drawing, "</svg>"));
        // The goal goes last so that the lines of the script keep their numbers, which the
        // builder's messages quote.
        builder.Write("levels/decode/" + name + ".scene", script + "\n" + goal);
    }

    void Open(const std::string& name, const DecodePagesData& saved = {}) {
        const BundlePtr bundle = Bundle::FromZip(builder.Read("cloud/levels_bytes/decodelevel_" + name + ".vexel3d"));
        std::vector<SpritePtr> sprites;
        // Pictures whose names start with "main" are not passed on as sprites, but the scene's art
        // gets the bundle as well. Each other picture becomes a texture of its own.
        for (const Bundle::Entry& entry : bundle->Entries())
            if (entry.kind == Bundle::Kind::Sprite && !entry.name.starts_with("main"))
                sprites.push_back(Sprite::Whole(std::make_shared<Texture>(*Pixels::Decode(entry.bytes), entry.name)));
        ReplaceScene(scene, dialects::decode, *this);
        // Kept for the tests that look at the numbers in the level itself, not at the scene made
        // from it.
        config = Json::Parse(bundle->Find("config")->bytes).value();
        scene->Build(ReadLevel(config, dialects::decode), SceneArt(sprites, bundle), saved);
        solution = ParseRecord<SceneSolution>(builder.Read("Resources/Solutions/decode/" + name + ".json")).value();
        Frames();
    }

    // Finds a clip by the id it has in the drawing, or by a name that the builder made up, such as
    // "front-1". There must be such a node, and it must have a trigger.
    ZuTrigger& Clip(std::string_view name) const { return *scene->GetNode().FindBelow(name)->Get<ZuTrigger>(); }

    Builder builder;
    Ref<ClipScene> scene;
    Json config;
    SceneSolution solution;
};

// Each script shows the prize at its last gesture, and at none before.
TEST_F(WrittenScene, SentencesDoWhatTheySay) {
    struct Case {
        std::string rules;
        std::string gestures;
        std::string drawing = Squares("abcdefg") + prize;
        int width = 1440;
    };
    // Many gestures here are meant to fail first. Two holds of 0.6 must not add up to the 1 second
    // asked for, and a wrong order of letters must not count as the drawing. In the sideways drag,
    // the first 200 leave "a" short of 499, and the next 400 run into the bound of 500. The two
    // circles of -60 and 170 make 110, which is past 100 only at the second.
    const Case cases[] = {
        {"when tap a if b is 1: show prize\nwhen tap a: hop a\nwhen tap b: add 1 to b", "tap a; tap b; tap a"},
        {"first tap a: hide b\nthen drag a onto c: wiggle c\nthen tap a: show prize\nwhen hold a for 0.2: bounce a",
         "drag a onto c; hold a for 1.1; tap a; tap a; drag a onto d; drag a onto c; tap a"},
        {"first tap a: add 1 to b\nthen tap a: rewind a\nwhen b is 2: show prize", "tap a; tap a; tap a"},
        {"when drag a onto b: add 1 to b\nwhen drag a onto c if b is 1 and a y is above 0: pop prize",
         "drag a onto c; drag a onto b; drag a onto c"},
        // The finger is on c and the thing on h, which counts first once its rule holds.
        {"when drag a onto c: add 1 to c\nwhen drag a onto h if c is 1: show prize",
         "drag a by 400 -20; drag a by 400 -20",
         Squares("abc") + "<rect id='h' x='450' y='50' width='100' height='100'/>" + prize},
        {"when rub a clean with b: add 1 to c\nwhen rub d clean if c is 1: fade in prize",
         "rub d; rub a with b; rub d"},
        {"when tap a 3 times: do reveal\nto reveal: wait 0.5; wait 0.2; show prize", "tap a 2 times; tap a"},
        {"when tap a 2 times quickly: show prize", "tap a; wait 0.5; tap a 2 times quickly"},
        {"when hold a for 1: show prize", "hold a for 0.6; hold a for 0.6; hold a for 1"},
        {"when tap b: fade out c\nwhen tap a\n  if a touches b: hide b\n  else if c is shown: hop a\n  else: show "
         "prize",
         "tap a; tap b; tap a"},
        {"draggable a sideways between 100 and 500\nwhen drop a if a x is at least 499: show prize",
         "drag a by 200 0; drag a by 400 100"},
        {"when circling a\n  meanwhile turn a by -1 both ways\nwhen a angle is above 100: show prize",
         "circle a by -60; circle a by 170"},
        {"when swipe a down: show prize", "swipe a up; swipe a down"},
        {"when push a right by 100 with 2 fingers: show prize", "drag a by 200 0; push a by 200 0 with 2 fingers"},
        {"when draw on board through a, b, g: show prize", "draw through a, g, b; draw through a, b, g",
         "<rect id='board' width='1080' height='900' fill='#0000'/>" + Squares("abcdefg") + prize},
        {"motion slide: move b to c in 0.2\nwhen tap a: start slide then show prize", "tap a"},
        {"rooms hall, yard\nwhen tap a: go to yard sliding right\nwhen tap b: go to hall\n"
         "when drag c onto d: add 1 to d\nwhen entering hall if d is 1: show prize",
         "tap a; tap b; tap a; drag c onto d; tap b",
         "<g id='hall'>" + Squares("a") + prize + "</g><g id='yard'>" + Squares("bd") + "</g>" + Squares("c", 700)},
        {"scroll from 0 0.5\nwhen drag a onto b: add 1 to c\nwhen tap c if c is 1: show prize",
         "tap c; drag a onto b; tap c", Squares("ac") + Squares("b", 2200) + prize, 3000},
    };
    // All the levels are written first, named by their index, so that a single build serves them
    // all.
    for (size_t index = 0; index < std::size(cases); ++index) {
        const Case& one = cases[index];
        Write(Concat(index), one.drawing, "hidden prize\n" + one.rules + "\nsolution: " + one.gestures, one.width);
    }
    ASSERT_TRUE(builder.Build()) << builder.report;

    for (size_t index = 0; index < std::size(cases); ++index) {
        SCOPED_TRACE(cases[index].rules);
        Open(Concat(index));
        SceneSolver solver(*this, *scene, solution);
        for (size_t step = 0; step < solution.steps.size(); ++step) {
            // Checked before each gesture, so a rule that fires too early fails at the step after
            // it and is named by its number.
            ASSERT_FALSE(Clip("prize").IsShown()) << "before step " << step;
            // The solver throws when it cannot carry out a gesture. The assertion ends the test
            // there, as the later steps would mean nothing.
            ASSERT_NO_THROW(solver.Play(step));
            solver.Settle();
            // Gives a prize that comes late from this step time to appear, so that the next check
            // catches it.
            Wait(0.3);
        }
        EXPECT_TRUE(Clip("prize").IsShown());
    }
}

TEST_F(WrittenScene, AWaitGoesOnAfterTheSceneIsSavedAndBuiltAgain) {
    Write("1", Squares("a") + prize, "hidden prize\nfirst tap a: wait 1; show prize\nsolution: tap a");
    ASSERT_TRUE(builder.Build()) << builder.report;
    Open("1");
    // Without Settle, so that the wait of a second is still running when the scene is captured.
    SceneSolver(*this, *scene, solution).Play(0);
    // The capture is taken from the old scene before Open replaces it.
    Open("1", scene->Capture());
    EXPECT_FALSE(Clip("prize").IsShown());
    // Longer than the whole second, so it is enough even when counted from the start of the wait.
    Wait(1.1);
    EXPECT_TRUE(Clip("prize").IsShown());
}

TEST_F(WrittenScene, ASolutionOnlyTapsWhereAFingerHasRoom) {
    // "a" spans 50 to 150 and the solid "b" lies over it from 80 or from 110. That leaves a strip
    // of 30 or of 60 for the finger, and only the wider one will do.
    for (const int free : {30, 60})
        Write(Concat(free),
              Concat(Squares("a"), "<rect id='b' x='", 50 + free, "' y='200' width='100' height='100'/>", prize),
              "solid b\nhidden prize\nwhen tap a: show prize\nsolution: tap a");
    ASSERT_TRUE(builder.Build()) << builder.report;
    Open("30");
    EXPECT_THROW(SceneSolver(*this, *scene, solution).PlayAll(), std::runtime_error);
    Open("60");
    EXPECT_NO_THROW(SceneSolver(*this, *scene, solution).PlayAll());
}

TEST_F(WrittenScene, SceneryStaysInFrontWhereverAClipGetsToAndFramesTakeItsPlace) {
    // The first post stands where "a" is going, around 480, 250. The second is out of reach of any
    // clip.
    const std::string posts =
        "<rect x='470' y='100' width='20' height='300'/><rect x='900' y='700' width='20' height='90'/>";
    Write("1", Squares("abc") + posts + prize,
          "when tap a: move a to 480 250; flip a through b and stay in 0.2\nsolution: tap a");
    ASSERT_TRUE(builder.Build()) << builder.report;
    Open("1");
    SceneSolver(*this, *scene, solution).PlayAll();

    const Node& moved = Clip("a").GetNode();
    const Node& post = Clip("front-1").GetNode();
    EXPECT_TRUE(post.WorldBounds().Overlaps(moved.WorldBounds()));
    // A later sibling is drawn over an earlier one, so the post covers the clip that moved behind
    // it.
    EXPECT_GT(post.SiblingIndex(), moved.SiblingIndex());
    EXPECT_FALSE(scene->GetNode().FindBelow("front-2")) << "the far post belongs to the main picture";
    // "b" serves only as a frame of the flip, so it is no clip of its own. Its picture has become
    // the sprite "a-b", on which "a" stays.
    EXPECT_FALSE(scene->GetNode().FindBelow("b"));
    EXPECT_EQ(Clip("a").GetSpriteName(), "a-b");
}

TEST_F(WrittenScene, AFlowingPictureHasNoClearRimThatWouldShowAsASeam) {
    Write("1", Squares("a") + prize, "when a flows by 1 0\nsolution: tap prize");
    ASSERT_TRUE(builder.Build()) << builder.report;
    Open("1");
    // Exactly the size of the square. A clear border around the picture would make both sizes
    // larger than 100.
    EXPECT_EQ(Clip("a").Img().sprite->Size(), Vec2(100, 100));
    EXPECT_EQ(Clip("a").GetNode().LocalRect().Size(), Vec2(100, 100));
}

// Gathers under each key the different numbers that it has anywhere in the tree, through objects
// and lists alike. Every value is read as a number, so a set means something only for keys that
// hold numbers, like the ones the caller asks for.
void CollectKinds(const Json& json, std::map<std::string, std::set<int>>& kinds) {
    for (const auto& [key, value] : json.Entries()) {
        kinds[key].insert(value.AsInt());
        CollectKinds(value, kinds);
    }
    for (const Json& item : json.Items())
        CollectKinds(item, kinds);
}

// Saves know the helpers by their numbers.
TEST_F(WrittenScene, WhatIsAddedToAPublishedSceneLeavesTheHelpersTheirNumbers) {
    // The three versions grow by whole "added" parts, each behind the one before, while the text
    // already there stays the same. That is how a published scene may be extended.
    const std::string rules = "hidden prize\nwhen tap a 2 times: wait 0.5; show prize\n"
                              "when tap b if c is shown: hide c\nwhen tap b: hide a\n";
    const std::string added = "added\nwhen the level opens if a is shown: wiggle a\n"
                              "when tap b if c is hidden and a is shown: add 1 to b\n";
    const std::string addedLater = "added\nwhen tap c if b is shown: wait 0.5; wiggle b\n";
    const std::string end = "solution: tap a 2 times\n";
    Write("first", Squares("abc") + prize, rules + end);
    Write("later", Squares("abc") + prize, rules + added + end);
    Write("last", Squares("abc") + prize, rules + added + addedLater + end);
    ASSERT_TRUE(builder.Build()) << builder.report;
    std::map<int, std::string> known;
    for (const char* name : {"first", "later", "last"}) {
        Open(name);
        std::map<int, std::string> triggers;
        // A clip without a name is a helper that the builder made. The whole trigger is kept as
        // text, so a change of its contents is noticed as well as a change of its number.
        for (const Json& clip : config["clipInfos"].Items())
            if (clip["clipName"].AsString().empty())
                triggers[clip["triggerInfo"]["id"].AsInt()] = clip["triggerInfo"].Dump();
        // Every version must bring at least one new helper, or the comparison with the next would
        // prove nothing about additions.
        EXPECT_GT(triggers.size(), known.size());
        // A number that has gone missing gives an empty text here, which differs from the known
        // one and so fails too.
        for (const auto& [id, trigger] : known)
            EXPECT_EQ(triggers[id], trigger) << name;
        known = triggers;
    }

    // The clip's added rule goes first, and hears of what the old ones do.
    for (int tap = 0; tap < 2; ++tap)
        TapAt(MiddlePixel(Clip("b").GetNode()));
    // This is the last version. At the first tap "c" is still shown, so the added rule does not
    // hold and the old one hides "c". At the second the added rule holds, counts 1 and comes
    // before the rule that would hide "a".
    EXPECT_EQ(Clip("b").stateValue, 1);
    EXPECT_TRUE(Clip("a").IsShown());
}

// Saves know the clips by their numbers too.
TEST_F(WrittenScene, ClipsThatAreAddedToAPublishedSceneKeepTheirOwnNumbersAndLeaveTheOthersTheirs) {
    // Only "b", "e" and the prize are used at first. The second version gives "c" and "d" a rule,
    // the third gives one to "a", which comes before them all in the drawing.
    const std::string rules = "hidden prize\nwhen tap b, e: show prize\n", end = "solution: tap e\n";
    const std::string drawing = Squares("abcde") + prize;
    Write("1", drawing, rules + end);
    Write("2", drawing, rules + "added\nwhen tap c, d: hide it\n" + end);
    Write("3", drawing, rules + "added\nwhen tap c, d: hide it\nwhen tap a: bounce a\n" + end);
    ASSERT_TRUE(builder.Build()) << builder.report;
    std::map<std::string, int> ids;
    for (const char* name : {"1", "2", "3"}) {
        Open(name);
        for (const Json& clip : config["clipInfos"].Items())
            if (const std::string clipName = clip["clipName"].AsString();
                !clipName.empty() && clip.Find("triggerInfo")) {
                // A clip met for the first time is entered with its number. For a known one,
                // emplace leaves the old entry in place, and its number is compared with the
                // present one.
                const int id = clip["triggerInfo"]["id"].AsInt();
                EXPECT_EQ(ids.emplace(clipName, id).first->second, id) << clipName << " in " << name;
            }
    }
    // The five letters and the prize, so each of them has had a number by the third version.
    EXPECT_EQ(ids.size(), 6u);

    // Both clips share one rule, in which "it" stands for the one that was tapped, so "c" must
    // stay.
    TapAt(MiddlePixel(Clip("d").GetNode()));
    EXPECT_FALSE(Clip("d").IsShown());
    EXPECT_TRUE(Clip("c").IsShown());
}

TEST_F(WrittenScene, WhatOnlyMovedByItselfAnswersItsAddedRuleInAHalfPlayedSave) {
    const std::string rules = "hidden prize\nwhen tap b: show prize\n", end = "solution: tap b\n";
    // In the first version "a" has nothing but its animation and answers no gesture. The square
    // inside is moved by 400 to keep it clear of "b".
    const std::string drawing =
        Squares("b") + "<g data-animate='fade from 1 to 0.5 in 1' id='a'>" + Squares("x", 400) + "</g>" + prize;
    Write("1", drawing, rules + end);
    Write("2", drawing, rules + "added\nwhen tap a: hide it\n" + end);
    ASSERT_TRUE(builder.Build()) << builder.report;
    Open("1");
    // The state comes from the first version and goes into the second, in which "a" has a rule
    // that the save knows nothing of.
    Open("2", DecodePagesData(scene->Capture()));
    TapAt(MiddlePixel(Clip("a").GetNode()));
    EXPECT_FALSE(Clip("a").IsShown());
}

TEST_F(WrittenScene, EveryKindOfTheFormatCanBeWritten) {
    // The notes for "sound ping" in the script below, stored in a folder named after the level.
    builder.Write("levels/decode/1/ping.json", R"({"tracks": [{"instrument": "wood", "notes": "C5"}]})");
    Write("1",
          "<g id='hall'>" + Squares("abcdefg") + prize +
              "<g id='man'><rect width='40' height='90' data-part='leg' data-joint='20 0'/></g></g><g id='yard'/>",
          R"(rooms hall, yard
skeleton man plays walk
  animation walk 1 looped
    leg turn -20, 20
when press a: carry a upright between 0 and 500 with b
when hold a still for 1 if fingers is 1 and there is no gyroscope and the hint of prize is known: let go of a
when release a if its clock is past 2 and corners is 4: restart the clock of a
when dragging a: nudge b by 1 1; scale b by 0.1; turn b by 3; tint b #FF0000
when drag b onto c if c size is 1: disable c; raise c; point at c with hand; vibrate; spoil prize; mend the goals
when prize is taken: go to yard zooming; play man walk 2 times; forbid scrolling; look at c in 1
when a vanishes: offer a video for a; allow only a, b; allow everything; blink; hook a reals -999, b
when a appears: crop a; exchange a and b; give 1 of 2 for free; attach c to a; complete prize; sound ping
when hold c for 1: flip c through g in 1; move c through 0 0, d and home in 1; fade c to 0.5 in 1; wiggle c
first shake d: set d between 1 and 3
then overturn d: rewind d to step 2
when tilt d on x: hop d
when tilt d on y between -0.2 and 0.2: hop d
when tilting d on z
  meanwhile sway move e from 0 0 to 100 0
when charge d: hop d
when swipe e left: hop e
when press e with 2 fingers: hop e
when hold e with 3 fingers: hop e
when push e up by 50
  meanwhile move e by 0 -1 from 0 -100 to 0 0 speed 60
  meanwhile scale e by 0.1
when pinching e: hop e
when pinch e
  meanwhile zoom e from 1 to 2 both ways
when circling f reversed
  meanwhile turn f by 1
when rub f upright carrying b
  meanwhile show a or b
when rub f with b: hop f
when draw on f through a, b in #00FF00: hop f
when f flows by 1 0
when the video of a is over: hop a
when the level opens: hop a
when the level begins: hop a
when reset is pressed: hop a
when volume up is pressed: hop a
when the game calls: hop a
when entering yard: hop a
when leaving yard: hop a
every 2 seconds: hop a
solution: tap prize)");
    ASSERT_TRUE(builder.Build()) << builder.report;
    Open("1");

    std::map<std::string, std::set<int>> kinds;
    CollectKinds(config, kinds);
    // These count different numbers, so the many sentences that end in "hop a" add one kind of
    // result between them. A sentence that is the only one to yield its kind cannot be dropped
    // from the script without a count falling short.
    EXPECT_EQ(kinds["triggerType"].size(), 37u);
    EXPECT_EQ(kinds["cdtType"].size(), 9u);
    EXPECT_EQ(kinds["addActionType"].size(), 6u);
    EXPECT_EQ(kinds["resultType"].size(), 32u);
    EXPECT_EQ(kinds["animType"].size(), 7u);
    // The notes have been turned into a sound that travels in the level's own bundle.
    EXPECT_TRUE(scene->Art().bundle->Find("ping", Bundle::Kind::Sound));
    EXPECT_EQ(Clip("man").GetNode().Child<Skeleton>("Armature")->Current(), "walk");
}

TEST_F(WrittenScene, AHintInEnglishAloneIsReportedAndServesEveryLanguage) {
    // Written directly, since Write would add its own goal, with another hint, to the script.
    builder.Write("levels/decode/1.svg", Concat("<svg viewBox='-180 -324 1440 2160'>", prize, "</svg>"));
    builder.Write("levels/decode/1.scene", "goal prize\n  en: Look below.\nsolution: tap prize");
    ASSERT_TRUE(builder.Build()) << builder.report;
    EXPECT_TRUE(builder.Reported("texts/zh_Hant: 1 missing"));
    // The tips are a JSON text within the bundle, so they have to be parsed on their own.
    const std::string tips = builder.ReadBundle("cloud/levels_bytes/decodelevel_1.vexel3d")["tips"];
    const Json clauses = Json::Parse(tips).value();
    ASSERT_EQ(clauses.Items().size(), 4u) << "one for each language of the list";
    for (const Json& clause : clauses.Items())
        EXPECT_EQ(clause["contexts"].At(0)["context"], Json("Look below.")) << tips;

    // As the game's own key spells the folder.
    ASSERT_TRUE(builder.Run({builder.output / "../content", builder.output}));
    // The same folder, reached by a detour through the output, must be recognized as the one
    // already built, so nothing is left to do.
    EXPECT_TRUE(builder.Reported("0 built"));
}

TEST_F(WrittenScene, TheBuilderRefusesWhatPointsNowhere) {
    // The number after the colon is the line of the script at fault. The drawing has only "a", "b"
    // and the prize, so "z" can stand for anything unknown.
    const std::pair<std::string, std::string> cases[] = {
        {"when tap z: hide a", ":1: \"z\" is neither a counter nor the id"},
        {"when tap a\n  show z", ":2: \"z\" is neither"},
        {"when tap a: sound thunder", ":1: there is no sound \"thunder\""},
        {"when tap a: go to cellar", ":1: \"cellar\" is not one of the rooms"},
        {"when tap a: do it", ":1: there is no such routine"},
        {"to it: do it\nwhen tap a: do it", ":1: there is no such routine, or it does itself"},
        {"when tap a: play a walk", ":1: \"a\" has no skeleton"},
        {"when tap a: explode a", ":1: \"explode a\" is nothing that a scene can do"},
        {"when tap a: hide a b", ":1: expected the end of the sentence in place of \"b\""},
        {"then tap a: hide a", ":1: the steps of \"a\" are"},
        {"when tap a: hop a\nwhen tap a 2 times quickly: hop a", ":2: \"a\" answers another form"},
        {"number a 3, b 3", ":1: the number 3"},
        {"goal a", ":1: \"a\" needs a line \"en: ...\""},
        {"goal a\n  en: English\n  de: Deutsch", ":3: only the line \"en: ...\" stands here"},
        {"when tap a\n    hop a\n  hop b", ":3: the line is not indented"},
        {"solution: tap z", ":1: \"z\" is neither"},
    };
    // The solution follows the script under test, so that the lines above it are counted from 1 as
    // they stand in the table.
    for (size_t index = 0; index < std::size(cases); ++index)
        Write(Concat(index), Squares("ab") + prize, cases[index].first + "\nsolution: tap prize");
    // At -100 the goal is inside the drawing, which starts at -180, but in the margin at its side.
    Write("far", "<circle id='prize' cx='-100' cy='0' r='50'/>", "solution: tap prize");

    // One build for all the mistakes: it fails as a whole, yet has to go on past each bad level to
    // report the others.
    EXPECT_FALSE(builder.Build());
    for (size_t index = 0; index < std::size(cases); ++index)
        EXPECT_TRUE(builder.Reported(Concat("/", index, ".scene", cases[index].second))) << cases[index].first;
    EXPECT_TRUE(builder.Reported("the goal \"prize\" lies where a small screen does not show it"));
}

} // namespace
} // namespace vistrel::scenes

#include "base/Zip.h"
#include "cloud/CloudServer.h"
#include "core/audio/AudioManager.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/SaveFile.h"
#include "core/content/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/io/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "modes/stories/DetectiveGameWindow.h"
#include "modes/stories/DetectiveManager.h"
#include "modes/stories/OperateHandle.h"
#include "modes/stories/RegisterStories.h"
#include "modes/stories/StoryCommands.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/panels/BaseMenuRect.h"
#include "support/FakeHttp.h"
#include "support/ProgramTest.h"
#include "support/Reports.h"
#include "support/StartedGameTest.h"

namespace vistrel::stories {
namespace {

using Phase = DetectiveGameWindow::Phase;
using Facade = BigMapMiddlewareUtil;

class StoriesTest : public StartedGameTest {
protected:
    void SetUp() override {
        KeyValueUtils::SetInt("decodeEnterTutorial", 1);
        for (int step = 0; step <= static_cast<int>(DelTutorialStep::Step5); ++step)
            KeyValueUtils::SetInt(Concat("DetectiveTutorial_Step", step + 1), 1);
        StartedGameTest::SetUp();
    }

    static DetectiveManager& Manager() { return DetectiveManager::I(); }
    static DetectiveGameWindow& Window() { return *Manager().GameWindow(); }
    static const Story& StoryAt(int index) { return Manager().progress.Stories().at(index); }
    static NormalLevelInfo& Info(int index) { return Manager().progress.Info(StoryAt(index)); }

    void Await(Phase phase) {
        ASSERT_TRUE(RunUntil([=] { return Manager().GameWindow() && Window().GetPhase() == phase; }, 30));
    }

    void Open(int index) {
        Manager().EnterLevel(StoryAt(index));
        Await(Phase::Asking);
    }

    // The shared gate has opened again when this returns.
    void Press(std::string_view path) {
        Tap(path);
        Wait(0.4);
    }

    std::vector<Json> Reports(std::string_view event) const { return ReportsNamed(host, event); }
};

TEST_F(StoriesTest, EveryStoryIsSolvedWhenItIsLeftAfterEachStep) {
    CloudServer cloud{Folders::I().content + "/cloud"}; // for the story that is not shipped
    Settings::I().Override("cloud.storage", cloud.Address());
    for (const Story& story : Manager().progress.Stories()) {
        SCOPED_TRACE(story.assetName);
        EXPECT_TRUE(Info(story.index).unlockLevel);
        const size_t stepCount = scenes::SceneSolution::Load("stories", story.assetName).steps.size();
        for (size_t step = 0; step < stepCount; ++step) {
            EXPECT_FALSE(Info(story.index).passLevel);
            Open(story.index);
            StorySolver(*this).Play(step);
            Frames(2);
            Window().Hide();
        }
        EXPECT_TRUE(Info(story.index).passLevel);
    }
}

TEST_F(StoriesTest, ASolvedStoryStartsOverAndGivesItsGiftOnce) {
    const int magnifiers = Facade::GetGlassNum();
    Open(0);
    StorySolver(*this).PlayAll();
    Press("GiftWindow/Double");
    Press("GiftWindow/Close");
    EXPECT_EQ(Facade::GetGlassNum(), magnifiers + 2);

    Open(0);
    EXPECT_TRUE(Info(0).foundClips.empty());
    EXPECT_TRUE(Find("layers/drape"));
    EXPECT_TRUE(files::Exists(StoryProgress::GetMapSavePath("01")));
    Window().SkipCurLevel(1);
    Wait(3);
    EXPECT_TRUE(Find("GameOverWindow"));
    EXPECT_FALSE(Find("GiftWindow"));
}

TEST_F(StoriesTest, TheVideoForADoubleGiftAlsoPaysAfterThePlainOne) {
    const int magnifiers = Facade::GetGlassNum();
    Open(0);
    Window().SkipCurLevel(1);
    host.Silence(SystemDefine::IncentiveVideo);
    Press("GiftWindow/Double");
    Press("GiftWindow/Free");
    EXPECT_EQ(Facade::GetGlassNum(), magnifiers + 1);
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10052})");
    Frames(3);
    EXPECT_EQ(Facade::GetGlassNum(), magnifiers + 2);
}

TEST_F(StoriesTest, TheAnswerToALaterQuestionIsNotTaken) {
    Open(0);
    Press("layers/nephew");
    EXPECT_TRUE(Find("WrongItemTip"));
    EXPECT_TRUE(Info(0).foundClips.empty());
    Wait(2);
    EXPECT_FALSE(Find("WrongItemTip"));
}

// The parrot's beak lies in the area of the culprit, who is asked for later.
TEST_F(StoriesTest, WhereAreasOverlapATapMeansWhatIsAskedFor) {
    Open(6);
    Press("layers/clock");
    ASSERT_TRUE(RunUntil([] { return Window().GetCurTarget().clipName == "parrot"; }, 30));
    Await(Phase::Asking);
    Drag(WaitFor("layers/cloth"), {0, -150});
    const Rect parrot = WaitFor("layers/parrot").WorldBounds();
    Wait(1);
    TapAt(Screen::I().ToPixel({parrot.max.x - parrot.Size().x * 0.05f, parrot.Center().y}));
    EXPECT_FALSE(Find("WrongItemTip"));
    EXPECT_EQ(Info(6).foundClips.size(), 2u);
}

TEST_F(StoriesTest, AnAnswerTakesALongAndUnsteadyTap) {
    Open(0);
    const Vec2 key = MiddlePixel(WaitFor("layers/key"));
    Input::I().FeedPress(0, key);
    Wait(1.5);
    const float slip = 10.5f * Screen::I().PixelsPerUnit();
    Input::I().FeedMove(0, key + Vec2{slip, 0});
    Input::I().FeedRelease(0, key + Vec2{slip, 0});
    Frames(2);
    EXPECT_EQ(Info(0).foundClips.size(), 1u);
}

TEST_F(StoriesTest, OnlyADropThatMissesSoundsLikeAMistake) {
    Open(1);
    const SilentSoundDevice& device = SilentSoundDevice::Current();
    Node& scissors = WaitFor("layers/scissors");
    ScrollTo(scissors);
    Drag(scissors, {0, 250});
    Wait(1);
    EXPECT_EQ(device.StartCount("seconderror"), 1);
    EXPECT_EQ(scissors.Scale(), Vec2(1, 1));

    ScrollTo(scissors);
    // The finger is on the sack, and the scissors hang above it.
    Drag(scissors, (MiddlePixel(WaitFor("layers/sack")) - MiddlePixel(scissors)) / Screen::I().PixelsPerUnit());
    EXPECT_TRUE(Find("layers/sack-open"));
    EXPECT_EQ(device.StartCount("seconderror"), 1);
}

TEST_F(StoriesTest, ASwipeThatBeginsOnAPersonMovesThePicture) {
    Open(1);
    const float before = Window().Scene().GetNode().Position().x;
    Drag(WaitFor("layers/cook"), {-150, 0});
    EXPECT_LT(Window().Scene().GetNode().Position().x, before - 100);
}

TEST_F(StoriesTest, TheLessonOnSwipingShowsHowAndEndsByItself) {
    KeyValueUtils::DeleteKey("DetectiveTutorial_Step3");
    Open(0);
    const float before = Window().Scene().GetNode().Position().x;
    Drag(WaitFor("DetectiveTutorial/Mask"), {-150, 0});
    EXPECT_TRUE(RunUntil([] { return !Find("DetectiveTutorial"); }, 2.5));
    EXPECT_NEAR(Window().Scene().GetNode().Position().x, before, 1);
}

TEST_F(StoriesTest, ASkippedQuestionEndsTheLessonOnAnswering) {
    KeyValueUtils::DeleteKey("DetectiveTutorial_Step2");
    Open(0);
    ASSERT_TRUE(RunUntil([] { return Find("DetectiveTutorial/Hand"); }, 10));
    Window().SkipCurQuestion();
    Frames(2);
    EXPECT_FALSE(Find("DetectiveTutorial"));
    EXPECT_FALSE(DetectiveManager::HasTutorial(DelTutorialStep::Step2));
}

TEST_F(StoriesTest, TheHandAtTheMagnifierIsNotCutOff) {
    KeyValueUtils::DeleteKey("DetectiveTutorial_Step5");
    Open(1);
    const Node& hand = WaitFor("DetectiveTutorial/Finger/Hand");
    EXPECT_LT(hand.WorldBounds().max.x, Find("DetectiveTutorial")->WorldBounds().max.x);
}

TEST_F(StoriesTest, ASkippedCulpritIsCaughtAllTheSame) {
    Open(0);
    for (int question = 0; question < 4; ++question) {
        Await(Phase::Asking);
        Window().SkipCurQuestion();
    }
    Await(Phase::Asking);
    EXPECT_TRUE(Find("layers/nephew"));
    Window().Hide();
    Open(0);
    EXPECT_FALSE(Find("layers/nephew"));
    EXPECT_TRUE(Find("layers/nephew-caught"));
}

TEST_F(StoriesTest, LeavingDuringTheLoadLeavesTheSceneFileAlone) {
    Open(0);
    Press("layers/key");
    Window().Hide();
    Frames(2);
    const std::string path = StoryProgress::GetMapSavePath("01");
    const std::optional<std::string> before = files::Read(path);
    ASSERT_TRUE(before);

    Manager().EnterLevel(StoryAt(0));
    Window().Hide();
    Wait(1);
    EXPECT_EQ(files::Read(path), before);
    EXPECT_EQ(CountMentions(host, "subpackage"), 0);
}

TEST_F(StoriesTest, SkippingEveryQuestionOpensTheNextStory) {
    Open(0);
    Manager().CanClick(); // a tap on something else, just before
    Press("Bottom/SkipQuestion");
    Await(Phase::Answered);
    Window().SkipCurQuestion(); // a second video must not jump over a question
    Await(Phase::Asking);
    EXPECT_EQ(Info(0).completeQuestions.size(), 1u);
    while (!Info(0).passLevel && !HasFailure()) {
        Await(Phase::Asking);
        Window().SkipCurQuestion();
    }
    Await(Phase::Over);
    EXPECT_TRUE(Info(1).unlockLevel);
    EXPECT_EQ(Reports("progre_skip").size(), Info(0).completeQuestions.size());
}

TEST_F(StoriesTest, ALateVideoSkipsItsQuestionInTheSave) {
    Open(0);
    host.Silence(SystemDefine::IncentiveVideo);
    Press("Bottom/SkipQuestion");
    Window().Hide();
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10052})");
    Frames(3);
    EXPECT_EQ(Info(0).completeQuestions.size(), 1u);
    Open(0);
    EXPECT_FALSE(Info(0).foundClips.empty());
}

TEST_F(StoriesTest, SkippingTheStoryOpensTheNextAndIsReportedForItAlone) {
    Facade::ChangeGlassNum(1);
    Open(0);
    Press("Top/SkipStory");
    Tap("glassUnlock");
    Await(Phase::Over);
    EXPECT_TRUE(Info(1).unlockLevel);

    Press("GiftWindow/Free");
    Press("GiftWindow/Close");
    Press("GameOverWindow/Next");
    Await(Phase::Asking);
    StorySolver(*this).PlayAll();
    const std::vector<Json> completed = Reports("progre_completed");
    ASSERT_EQ(completed.size(), 2u);
    EXPECT_EQ(completed[0]["flags"].AsString(), "skip_tools");
    EXPECT_EQ(completed[1]["flags"].AsString(), "normal");
    EXPECT_EQ(completed[1]["step_id"].AsString(), "detective_Level_1_2_4");
}

TEST_F(StoriesTest, AHintIsOnTheDiskAtOnceAndIsPaidForOnce) {
    const int magnifiers = Facade::ChangeGlassNum(2);
    Open(0);
    Press("Bottom/Glass");
    EXPECT_TRUE(Find("Bottom/Tip"));
    Screen::I().pixelSize = {1600, 900};
    Frames(2);
    EXPECT_LT(Find("Tip/Bulb")->WorldBounds().max.y, WaitFor("Bottom/Answers").WorldBounds().min.y);
    EXPECT_NE(files::Read(StoryProgress::FilesDir() + "/vtDetectiveSaveInfo").value_or("").find("\"key\""),
              std::string::npos);

    Facade::ChangeGlassNum(1 - magnifiers);
    StartAgain();
    Open(0);
    Press("Bottom/Glass");
    EXPECT_TRUE(Find("Bottom/Tip"));
    EXPECT_EQ(Facade::GetGlassNum(), 0);
}

TEST_F(StoriesTest, ThePauseWindowStartsTheStoryOver) {
    Open(1);
    StorySolver(*this).Play(0);
    EXPECT_FALSE(Find("layers/shutter"));
    Press("Top/Pause");
    Tap("UIPauseWindow/Restart");
    Await(Phase::Loading);
    Await(Phase::Asking);
    EXPECT_TRUE(Find("layers/shutter"));
}

TEST_F(StoriesTest, AStoryOfTheServerIsDownloadedOnce) {
    Settings::I().Override("cloud.storage", "https://cloud.test");
    const Story& last = Manager().progress.Stories().back(); // the only one that is not shipped
    const std::string file = Concat("detective_", last.assetName, ".vexel3d");
    int downloads = 0;
    FakeHttp::Install().serve = [&](const HttpRequest& request) {
        if (request.url.find(Concat("levels_bytes%2F", file, "?alt=media")) == std::string::npos)
            return HttpReply{.status = 404};
        ++downloads;
        const std::string served = Folders::I().content + "/cloud/levels_bytes/" + file;
        return HttpReply{.status = 200, .body = files::Read(served).value()};
    };
    for (int visit = 0; visit < 2; ++visit) {
        Open(last.index);
        EXPECT_FALSE(Window().Scene().Triggers().empty());
        Manager().BackToMain();
        EXPECT_EQ(downloads, 1);
    }
    EXPECT_TRUE(files::Exists(StoryProgress::FilesDir() + "/leveldata/" + file));
}

TEST_F(StoriesTest, OnlyTheLastPageAnswersQuestions) {
    const Story& last = Manager().progress.Stories().back(); // the only one that is not shipped
    const auto page = [](int goal, Vec2 size) {
        const scenes::ClipInfo clip{.objName = Concat("goal-", goal),
                                    .size = {200, 200},
                                    .position = {goal * 300.f - 450, 0},
                                    .triggerInfo = scenes::TriggerInfo{.id = goal, .goalItem = true, .belongTo = 1}};
        return scenes::ScenePage{.mainSize = size, .clipInfos = {clip}, .pageInfo = {.id = goal}};
    };
    scenes::SceneLevel level{.layout = scenes::SceneLevel::Layout::PageList,
                             .pages = {page(1, {1840, 1512}), page(2, {100, 100})}};
    // It stays an answer where a script lifts it out of its page at once.
    const scenes::ZuEvent lift{.actionType = scenes::ActionType::Create,
                               .results = {{scenes::result::Immovable{.immovableItemId = 2}}}};
    level.pages.back().clipInfos.push_back(
        {.objName = "lifter", .triggerInfo = scenes::TriggerInfo{.id = 3, .clauses = {{.events = {lift}}}}});
    const std::string config = scenes::WriteLevel(level, scenes::dialects::detective).Dump();
    files::Replace(Concat(StoryProgress::FilesDir(), "/leveldata/detective_", last.assetName, ".vexel3d"),
                   tools::PackZip({{"config.json", config}, {"Sort.json", "[1]"}}));
    Open(last.index);
    Press("layers/goal-1");
    EXPECT_TRUE(Find("WrongItemTip"));
    EXPECT_TRUE(Info(last.index).foundClips.empty());
    Press("Immovable/goal-2");
    Await(Phase::Over);
}

TEST_F(StoriesTest, ACorruptDownloadGivesUp) {
    Settings::I().Override("cloud.storage", "https://cloud.test");
    FakeHttp& web = FakeHttp::Install();
    int downloads = 0;
    web.serve = [&](const HttpRequest& request) {
        downloads += request.url.find("detective_77") != std::string::npos;
        return HttpReply{.status = 200, .body = "not a bundle"};
    };
    const std::string saved = StoryProgress::FilesDir() + "/leveldata/detective_77.vexel3d";
    files::Replace(saved, "not a bundle either");
    Manager().EnterLevel({.chapterID = 1, .levelID = 9, .assetName = "77"});
    ASSERT_TRUE(RunUntil([] { return !Manager().GameWindow(); }, 30));
    EXPECT_NE(TextOf(vistrel::Scene::Root()).find("didn't load"), std::string::npos);
    EXPECT_EQ(downloads, 1);
    EXPECT_FALSE(files::Exists(StoryProgress::GetMapSavePath("77")));
}

TEST_F(StoriesTest, EnteringAndLeavingLeavesNothingBehind) {
    const auto visit = [this] {
        Manager().EnterLevel(StoryAt(0));
        ASSERT_TRUE(RunUntil([] { return !Window().Scene().Triggers().empty(); }));
        Window().Hide();
        Frames(2);
    };
    const auto componentCount = [] { return vistrel::Scene::Root().GetAll<Component>().size(); };
    visit();
    const size_t count = componentCount();
    for (int round = 0; round < 20; ++round)
        visit();
    EXPECT_EQ(componentCount(), count);
    EXPECT_FALSE(Manager().GetAbAsset("01")->IsValid());
}

TEST_F(StoriesTest, WhatWasSwitchedOffStaysSilentUntilItIsAskedForAgain) {
    Open(0);
    Wait(2);
    const SilentSoundDevice& device = SilentSoundDevice::Current();
    const auto musicPlays = [] {
        const Node& source = *Find("AudioManager/Music");
        return source.Get<AudioSource>()->IsPlaying();
    };
    EXPECT_TRUE(musicPlays());
    for (int press = 0; press < 2; ++press)
        AudioManager::I().SwitchMusicState();
    EXPECT_FALSE(musicPlays());
    AudioManager::I().SwitchSoundState();
    const int before = device.StartCount("scene_thud");
    Window().SkipCurQuestion();
    Wait(2);
    EXPECT_EQ(device.StartCount("scene_thud"), before);

    Window().Show(StoryAt(1));
    Await(Phase::Asking);
    EXPECT_TRUE(musicPlays());
}

TEST_F(StoriesTest, ALogoutErasesTheSaves) {
    Open(0);
    Window().Hide();
    Frames(2);
    ASSERT_FALSE(files::List(StoryProgress::FilesDir(), true).empty());
    SaveFile::EraseAll();
    EXPECT_TRUE(files::List(StoryProgress::FilesDir(), true).empty());
}

TEST_F(StoriesTest, ACoverAlsoSlidesSideways) {
    Open(2);
    Node& sheet = WaitFor("layers/sheet");
    ScrollTo(sheet);
    Drag(sheet, {200, 0});
    EXPECT_TRUE(Find("layers/barrow"));
}

TEST_F(StoriesTest, TheTipOfAFolderThatIsCutOffScrollsIntoView) {
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Detective2);
    Wait(1);
    const Node& list = WaitFor("Detective2Rect/List");
    const Node& folder = WaitFor("List/Cells/Story_4_2");
    const float edge = list.WorldBounds().min.y;
    ASSERT_LT(folder.WorldBounds().min.y, edge);
    TapAt(Screen::I().ToPixel({folder.WorldBounds().Center().x, (folder.WorldBounds().max.y + edge) / 2}));
    Wait(0.5);
    EXPECT_GE(WaitFor("Story_4_2/Tip").WorldBounds().min.y, edge);
}

TEST_F(StoriesTest, TheLessonOfTheListGoesOnWhenTheListIsShownAgain) {
    KeyValueUtils::DeleteKey("DetectiveTutorial_Step1");
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Detective2);
    const Node* lesson = &WaitFor("DetectiveTutorial");
    Find("Detective2Rect")->Get<BaseMenuRect>()->Show({});
    EXPECT_EQ(Find("DetectiveTutorial"), lesson);
}

TEST_F(StoriesTest, AWideScreenShowsTheWholePictureBesideTheQuestion) {
    Open(0);
    for (const Vec2 screen : {Vec2{960, 540}, {720, 540}}) {
        Screen::I().pixelSize = screen;
        Frames(2);
        const Rect view = WaitFor("DetectiveGameWindow/View").WorldBounds();
        const Rect picture = Window().Scene().GetNode().WorldBounds();
        const Vec2 spare = view.Size() - picture.Size();
        EXPECT_NEAR(std::min(spare.x, spare.y), 0, 0.01);
        EXPECT_GE(WaitFor("Bottom/Asking").WorldBounds().min.x, picture.max.x - 0.01f);
    }
}

TEST_F(StoriesTest, AfterTheLastStoryThereIsNoNext) {
    const int last = Manager().progress.Stories().back().index;
    for (int index = 0; index < last - 1; ++index)
        Info(index).passLevel = true;
    Manager().EnterNextMap({});
    Await(Phase::Asking);
    EXPECT_EQ(Window().GetStory().index, last - 1);
    Manager().SkipCurLevel(true);
    Info(last).passLevel = true;
    std::optional<bool> answer;
    Manager().EnterNextMap([&](bool entered) { answer = entered; });
    EXPECT_EQ(answer, false);
}

TEST_F(StoriesTest, OnlyDevelopersSeeTheTapAreas) {
    Open(0);
    EXPECT_FALSE(Find("TestButtons"));
    Settings::I().Override("developer.tools", true);
    Open(0);
    Press("TestButtons/Areas");
    EXPECT_GE(WaitFor("key_OperateArea").Size().y, 149.f);
    Press("TestButtons/Areas");
    EXPECT_FALSE(Find("key_OperateArea"));
}

TEST_F(StoriesTest, TheContentCheckRefusesEachMistakeInTheTable) {
    const struct {
        std::string from, to, complaint;
    } mistakes[] = {
        {"\"chapterID\": 2", "\"chapterID\": 1", "chapter 1 must be from 2 to 99"},
        {"\"levelID\": 3", "\"levelID\": 100", "level 100 must be from 3 to 99"},
        {"\"03\"", "\"2_again\"", "number 2 is not unique"},
        {"\"03\"", "\"pumpkin\"", "does not begin with a number"},
        {"\"03\"", "\"33\"", "there is no bundle detective_33.vexel3d"},
    };
    const auto report = [] {
        std::vector<std::string> problems;
        CheckStories(problems);
        return Join(problems, "\n");
    };
    EXPECT_EQ(report(), "");
    const std::string shipped = Resources::I().Read(StoryProgress::tablePath).value();
    for (const auto& [from, to, complaint] : mistakes) {
        Resources::I().Override(StoryProgress::tablePath, ReplaceAll(shipped, from, to));
        EXPECT_NE(report().find(complaint), std::string::npos) << complaint;
    }
}

class StoryZoomTest : public GameTest {
protected:
    OperateHandle& MakeHandle(int mode) {
        Node& canvas = Canvas::Create().GetNode();
        Node& node = Make(R"({"size": 1000, "StoryOperateHandle": {}, "children": [
            {"field": "scaler", "size": 0}, {"name": "Picture", "field": "targetRect", "size": 800}, {"name": "Frame"}]})",
                          canvas);
        OperateHandle& handle = *node.Get<OperateHandle>();
        handle.Mode = mode;
        Frames();
        return handle;
    }

    // Two fingers on a level line.
    static Vec2 Middle() { return Screen::I().pixelSize / 2 + Vec2{100, 50}; }
    void ForBoth(void (*feed)(Vec2, int)) {
        for (const int finger : {0, 1})
            feed(Middle() + Vec2{finger == 0 ? -reach : reach, 0}, finger);
        Frames();
    }

    void Spread(float pixels) {
        reach += pixels / 2;
        ForBoth(FingerTo);
    }

    void Lift() {
        ForBoth(FingerUp);
        Frames();
    }

    float reach = 50;
};

TEST_F(StoryZoomTest, ThePlainModeGrowsWithTheFingers) {
    const OperateHandle& handle = MakeHandle(0);
    Node& picture = WaitFor("Picture");
    ForBoth(FingerDown);
    Spread(-20);
    EXPECT_NEAR(picture.World().xAxis.x / handle.GetNode().World().xAxis.x, 1, 0.001f);
    Spread(60);
    const float scale = 1 + 60 * Time::Delta() * 0.2f;
    EXPECT_NEAR(picture.World().xAxis.x / handle.GetNode().World().xAxis.x, scale, 0.001f);
    for (int frame = 0; frame < 10; ++frame)
        Spread(60);
    Lift();
    EXPECT_NEAR(picture.Scale().x, 2, 0.001f);
    EXPECT_EQ(picture.Parent(), &handle.GetNode());
    EXPECT_EQ(picture.SiblingIndex(), 1);
}

TEST_F(StoryZoomTest, TheSlowModeGrowsAtItsOwnSpeedAboutTheFingers) {
    OperateHandle& handle = MakeHandle(1);
    std::string calls;
    handle.SetAction([&] { calls += "("; }, [&] { calls += ")"; });
    Node& picture = WaitFor("Picture");
    ForBoth(FingerDown);
    const Vec2 middle = Screen::I().ToWorld(Middle());
    const Vec2 held = picture.ToLocal(middle) - picture.LocalRect().min;
    for (const float pixels : {2.f, 30.f}) {
        const float before = picture.Scale().x;
        Spread(pixels);
        EXPECT_NEAR(picture.Scale().x - before, Time::Delta(), 0.0001f);
    }
    for (int frame = 0; frame < 70; ++frame)
        Spread(0.5f);
    EXPECT_EQ(picture.Scale(), Vec2(2, 2));
    Lift();
    EXPECT_LT((picture.ToLocal(middle) - picture.LocalRect().min - held).Length(), 0.1f);
    EXPECT_EQ(picture.Pivot(), Vec2(0.5f, 0.5f));
    EXPECT_EQ(calls, "()");
}

using StoryProgressTest = GameTest;

std::vector<ChapterCfg> TableOf(std::initializer_list<const char*> assets) {
    ChapterCfg chapter{1};
    for (const char* asset : assets)
        chapter.levels.push_back({static_cast<int>(chapter.levels.size()) + 1, "", asset});
    return {chapter};
}

// A letter for each story: passed, open or locked.
std::string StatesOf(StoryProgress& progress) {
    std::string states;
    for (const Story& story : progress.Stories())
        states += progress.Info(story).passLevel ? 'p' : progress.Info(story).unlockLevel ? 'o' : 'l';
    return states;
}

TEST_F(StoryProgressTest, TheFirstLockedStoryOpensWhenAllBeforeItArePassed) {
    const std::pair<std::string, std::string> cases[] = {
        {"oll", "oll"}, {"ppl", "ppo"}, {"pol", "pol"}, {"plo", "pol"}, {"ppp", "ppp"}};
    StoryProgress progress(TableOf({"01", "02", "03"}));
    for (const auto& [before, after] : cases) {
        for (const Story& story : progress.Stories())
            progress.Info(story) = {.levelName = story.assetName,
                                    .unlockLevel = before[story.index] != 'l',
                                    .passLevel = before[story.index] == 'p'};
        progress.CheckUnlockNextLevel();
        EXPECT_EQ(StatesOf(progress), after) << before;
    }
}

TEST_F(StoryProgressTest, StoriesWithTheSameNumberShareTheirProgress) {
    StoryProgress progress(TableOf({"01_a", "1_b", "02"}));
    progress.Pass(progress.Stories()[1]);
    EXPECT_EQ(StatesOf(progress), "ppo");
}

TEST_F(StoryProgressTest, ProgressFollowsAStoryThatIsMovedAndRenamed) {
    StoryProgress old(TableOf({"01_a", "02_b"}));
    old.Info(old.Stories()[0]).passLevel = true;
    old.WriteInfo();
    StoryProgress changed(TableOf({"02_b", "01_new", "03_c"}));
    EXPECT_EQ(StatesOf(changed), "opl");
}

using StoriesPlayTest = ProgramTest;

TEST_F(StoriesPlayTest, TheTutorialLeadsThroughTheFirstTwoStories) {
    EXPECT_EQ(Start(Shipped("stories")).Wait(), 0);
}

} // namespace
} // namespace vistrel::stories

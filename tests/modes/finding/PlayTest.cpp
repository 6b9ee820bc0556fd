#include "modes/finding/LevelTest.h"

#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "host/text/I18n.h"
#include "modes/level/picture/TargetBar.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr int shippedLevels = 8;

class PlayTest : public LevelTest {
protected:
    static bool IsMissShown() { return Find("ErrorItem") != nullptr; }

    static Vec2 PixelOfScenery() {
        for (Vec2 pixel = MiddlePixel(Level().View().GetNode());; pixel.y += 20)
            if (Input::I().RayCast(pixel).at(0)->tag == PictureGameWindow::missAreaTag)
                return pixel;
    }

    std::vector<int> GameStates() const {
        std::vector<int> states;
        for (const HostTraffic& message : host.Received(SystemDefine::SendGameState))
            states.push_back(message.state);
        return states;
    }
};

TEST(StarRuleTest, CountsStarsByWhatRemains) {
    const std::tuple<StarRule, int, int> cases[] = {
        {{10, 9, 4, 0}, 0, 0}, {{10, 9, 4, 0}, 1, 1},  {{10, 9, 4, 0}, 5, 1}, {{10, 9, 4, 0}, 6, 2},
        {{10, 9, 4, 0}, 9, 2}, {{10, 9, 4, 0}, 10, 3}, {{5, 5, 2, 0}, 0, 0},  {{5, 7, 7, 6}, 0, 3}};
    for (const auto& [rule, found, stars] : cases)
        EXPECT_EQ(rule.StarsFor(found), stars) << found << " of " << rule.maxClipCount;
}

TEST_F(PlayTest, EveryShippedLevelIsFinishedByTapsAndLeadsToTheNext) {
    Open(1);
    for (int level = 1; level <= shippedLevels; ++level) {
        SCOPED_TRACE(level);
        WaitForPlay();
        ASSERT_EQ(Level().AdjustLevelContext(), Concat("findObj-", level));
        for (Label* name : Find("itemShowing")->GetAll<Label>(false))
            EXPECT_TRUE(!name->Text().empty() && !name->IsTruncated()) << name->GetNode().Path();

        FindAllTargets(*this);
        ASSERT_TRUE(WaitForOutcome());
        EXPECT_EQ(Saved(level).starCount, 3);
        EXPECT_EQ(host.Count(SystemDefine::SendPassedLevel), level);
        EXPECT_TRUE(Saved(level + 1).unlockLevel);
        Level().SkipIncentiveADOnce();
        Tap(level < shippedLevels ? "UIGameSuccessBWindow/Next" : "UIGameSuccessBWindow/Menu");
        WaitUntilGone("UIGameSuccessBWindow");
    }
    WaitFor("UIMenuWindow");
    for (const char* milestone : {"k7qd3v", "t4zr8e", "w9hx2c"})
        EXPECT_EQ(std::ranges::count(host.Received(SystemDefine::AdjustCode), milestone, &HostTraffic::text), 1);
}

TEST_F(PlayTest, AScriptedPlayGetsThroughTheFirstGuide) {
    SystemDefine::ResetTutorial(1);
    Open(1);
    EXPECT_NE(Find("UITutorialWindow"), nullptr);
    FindAllTargets(*this);
    EXPECT_TRUE(WaitForOutcome());
}

TEST_F(PlayTest, TheHostMayPauseAtAnyMomentOfTheFirstGuide) {
    for (const double seconds : {0.1, 1.5, 4.2}) {
        SCOPED_TRACE(seconds);
        SystemDefine::ResetTutorial(1);
        Open(1);
        Wait(seconds);
        host.Send(SystemDefine::ReceivePause);
        Level().SkipIncentiveADOnce();
        Tap("UIPauseWindow/Restart");
        WaitUntilGone("UIPauseWindow");
        WaitForPlay();
        EXPECT_EQ(Find("UITutorialWindow"), nullptr);
        Pinch(Level().View().GetNode(), 2);
        EXPECT_GT(Level().View().Zoom(), 1.5);
        GameCenterController::I().ReturnToMenuWindow();
    }
}

TEST_F(PlayTest, ThePlayAreaLiesBetweenTheBarsAndThePictureFillsTheRoom) {
    for (const Vec2 size : {Vec2{1080, 1920}, Vec2{1080, 2400}, Vec2{1080, 2640}, Vec2{1536, 2048}}) {
        SCOPED_TRACE(Concat(size.x, "x", size.y));
        UseScreen(size);
        Open(2);
        Pinch(Level().View().GetNode(), 0.3f);
        Drag(Level().View().GetNode(), {300, 300});

        const Rect play = Level().View().Content().WorldBounds();
        const Rect room{Find("Tray")->WorldBounds().max * Vec2{-1, 1},
                        Find("TopContainer")->WorldBounds().min * Vec2{-1, 1}};
        constexpr float hair = 1e-3f;
        EXPECT_TRUE(room.Shrunk({-hair, -hair, -hair, -hair}).Contains(play.min));
        EXPECT_TRUE(room.Shrunk({-hair, -hair, -hair, -hair}).Contains(play.max));
        EXPECT_LE(Find("mainImage")->WorldBounds().min.x, room.min.x + hair);
        EXPECT_LE(Find("mirrorBelow")->WorldBounds().min.y, room.min.y);
    }
}

TEST_F(PlayTest, TheSceneryGoesOnBesideThePictureWhileTheWindowIsWide) {
    Open(1);
    const Vec2 upright = Screen::I().pixelSize;
    EXPECT_FALSE(Find("Surroundings/Around"));
    Screen::I().pixelSize = {1600, 900};
    Frames(3);
    const Rect around = WaitFor("Surroundings/Around").WorldBounds();
    const Rect picture = WaitFor("picture/mainImage").WorldBounds();
    EXPECT_NEAR(around.Center().x, picture.Center().x, 0.01);
    EXPECT_NEAR(around.Size().y, picture.Size().y, 0.01);
    EXPECT_LT(around.min.x, Screen::I().ToWorld({0, 0}).x);
    Screen::I().pixelSize = upright;
    Frames(3);
    EXPECT_FALSE(Find("Surroundings/Around"));
}

// Whoever taps the bubble away also taps what lies behind it.
TEST_F(PlayTest, InAWideWindowWhatNextStillWaitsForIsNotSaidOverTheScanner) {
    Open(1);
    Screen::I().pixelSize = {1600, 900};
    Tap("nextButton");
    Wait(1);
    const Vec2 common =
        WaitFor("UITooltipWindow/Bubble").WorldBounds().Intersection(WaitFor("scanBtn").WorldBounds()).Size();
    EXPECT_TRUE(common.x <= 0 || common.y <= 0);
}

TEST_F(PlayTest, InAnUprightWindowWhatNextStillWaitsForIsSaidBetweenTheButtons) {
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::German);
    Open(1);
    Tap("nextButton");
    Wait(1);
    const Rect bubble = WaitFor("UITooltipWindow/Bubble").WorldBounds();
    for (const char* button : {"pauseButton", "nextButton"})
        EXPECT_FALSE(bubble.Overlaps(WaitFor(button).WorldBounds())) << button;
}

TEST_F(PlayTest, FindsAreOnDiskTheMomentTheyAreMade) {
    Open(1);
    FindTargets(*this, 3);
    const std::vector<int> found = Saved(1).foundClips;
    const std::string path = ConfigurationManager::I().LevelInfoPath_FindObj();
    const std::optional<std::string> whenKilled = files::Read(path);
    Restart();
    ASSERT_TRUE(files::Replace(path, whenKilled.value()));
    StartGame(*this);

    Open(1);
    EXPECT_EQ(Level().FoundCount(), 3);
    EXPECT_EQ(Find("Tray")->Get<TargetBar>()->CompletedCount(), 3);
    for (const int id : found)
        EXPECT_EQ(Level().FindTargetItem(id), nullptr);
}

TEST_F(PlayTest, TheNewsOfThePassOutlastsAPauseAndComesOnce) {
    const auto isShown = [] {
        const Node* tip = Find("UITooltipWindow");
        return tip && TextOf(*tip) == GameUtility::GetText("M_31");
    };
    Open(1);
    FindTargets(*this, Level().starRule.GetClipCountByStar(1));
    Level().Pause();
    Wait(5);
    EXPECT_FALSE(isShown());
    Tap("UIPauseWindow/Close");
    EXPECT_TRUE(RunUntil(isShown, 3));
    Level().Pause();
    Wait(0.5);
    EXPECT_FALSE(isShown()) << "it stays in front of the pause window";
    Tap("UIPauseWindow/Close");
    WaitForPlay();

    FindAllTargets(*this);
    ASSERT_TRUE(WaitForOutcome());
    StartAgain();
    Open(1);
    EXPECT_FALSE(RunUntil(isShown, 3));
}

TEST_F(PlayTest, TheThirdFindSaysHowManyPassALevelAlsoInOneThatIsPassed) {
    ConfigurationManager::I().passLevelConfig->findObj.at(0).levels.at(0) = {"01", 6, 0, 0};
    Open(1);
    FindTargets(*this, 3);
    const auto says = [] {
        const Node* tip = Find("UITooltipWindow");
        return tip && TextOf(*tip) == GameUtility::GetFormattedText("M_29", 2);
    };
    EXPECT_TRUE(RunUntil(says, 3));
}

TEST_F(PlayTest, LeavingDuringTheLastFlightKeepsThePassAndOpensNoOutcome) {
    ConfigurationManager::I().passLevelConfig->findObj.at(0).levels.at(0) = {"01", 0, 0, 0};
    Open(1);
    FindAllTargets(*this);
    ASSERT_LT(Find("Tray")->Get<TargetBar>()->CompletedCount(), Level().FoundCount());
    Level().SkipIncentiveADOnce();
    Level().LeaveOn();
    EXPECT_FALSE(WaitForOutcome());

    StartAgain();
    EXPECT_TRUE(Saved(1).passLevel);
    EXPECT_EQ(Saved(1).starCount, 3);
    EXPECT_TRUE(Saved(2).unlockLevel);
    Open(1);
    EXPECT_FALSE(WaitForOutcome()) << "a finished level opens as a picture";
    Tap("nextButton");
    WaitFor("UIGameSuccessBWindow");
}

TEST_F(PlayTest, TheOutcomeComesOnceAndWaitsForAPauseToEnd) {
    Open(1);
    FindTargets(*this, static_cast<int>(Level().Targets().size()) - 2);
    FindTargets(*this, 1);
    FindTargets(*this, 1);
    Back();
    EXPECT_FALSE(WaitForOutcome());
    Back();
    ASSERT_TRUE(WaitForOutcome());

    Wait(3);
    Tap("UIGameSuccessBWindow/Close");
    WaitUntilGone("UIGameSuccessBWindow");
    EXPECT_TRUE(IsInPlay());
    EXPECT_FALSE(WaitForOutcome());
}

TEST_F(PlayTest, NextHoldsBackUntilTheFirstStar) {
    Open(1);
    const int needed = Level().starRule.GetClipCountByStar(1);
    FindTargets(*this, needed - 1);
    Tap("nextButton");
    EXPECT_NE(TextOf(WaitFor("UITooltipWindow")).find(Concat(needed)), std::string::npos);
    EXPECT_FALSE(Saved(1).passLevel);

    FindTargets(*this, 1);
    Tap("nextButton");
    EXPECT_TRUE(WaitForOutcome());
    EXPECT_EQ(Saved(1).starCount, 1);
    EXPECT_EQ(host.Received(SystemDefine::AdjustCode).at(0).text, "k7qd3v");
    Wait(3);
    EXPECT_FALSE(Find("FindItem")) << "a ring still lies behind the result";
}

TEST_F(PlayTest, ARestartClearsTheFindsButKeepsWhatWasEarned) {
    Open(1);
    FindTargets(*this, Level().starRule.GetClipCountByStar(2));
    const std::vector<int> everFound = Saved(1).foundClipsCache;
    ASSERT_GT(Level().duration, 0);
    Level().SkipIncentiveADOnce();
    Level().RestartLevel();
    WaitForPlay();

    EXPECT_EQ(Level().FoundCount(), 0);
    EXPECT_EQ(Level().duration, 0);
    EXPECT_EQ(Find("FindItem"), nullptr);
    FindTargets(*this, Level().starRule.GetClipCountByStar(1));
    EXPECT_EQ(Saved(1).foundClipsCache, everFound);
    EXPECT_EQ(Saved(1).starCount, 2);
    EXPECT_EQ(host.Count(SystemDefine::SendPassedLevel), 1);
}

TEST_F(PlayTest, APauseStopsTheClockAndIsReported) {
    Open(1);
    Wait(2.5);
    Tap("pauseButton");
    Wait(3);
    Back();
    WaitForPlay();
    EXPECT_EQ(Level().duration, 2);
    Back();
    Level().SkipIncentiveADOnce();
    Level().LeaveOn();

    EXPECT_EQ(GameStates(), (std::vector{0, 2, 3, 2, 4}));
    EXPECT_EQ(FindLevel(), nullptr);
    EXPECT_EQ(BaseGameWindow::GetGameDuration(GameType::FindObj, 0, 1), 2);
    EXPECT_TRUE(TaskHelper::CanEnterNextTaskGroup());
}

TEST_F(PlayTest, NextPassesTheInterstitialAndStopsAtALockedLevel) {
    Open(1);
    FindTargets(*this, Level().starRule.GetClipCountByStar(1));
    Level().EnterNextLevel();
    ASSERT_TRUE(RunUntil([] { return IsInPlay() && Level().AdjustLevelContext() == "findObj-2"; }));
    Level().SkipIncentiveADOnce();
    Level().EnterNextLevel();
    EXPECT_EQ(FindLevel(), nullptr);
}

TEST_F(PlayTest, AMissBlocksFindsForASecond) {
    Open(1);
    const Node& target = Level().FindOneItem()->GetNode();
    TapAt(PixelOfScenery());
    EXPECT_TRUE(IsMissShown());
    TapAt(MiddlePixel(target));
    EXPECT_EQ(Level().FoundCount(), 0);
    Wait(1);
    TapAt(MiddlePixel(target));
    EXPECT_EQ(Level().FoundCount(), 1);
    Wait(Input::doubleClickSeconds);
    TapAt(MiddlePixel(target));
    EXPECT_TRUE(IsMissShown()) << "a found thing is no target any more";
}

TEST_F(PlayTest, AClickJustBesideATapAreaFindsNothing) {
    Open(1);
    const Node& tapArea = Level().FindOneItem()->GetRaycastRect();
    const Rect area = tapArea.WorldBounds();
    TapAt(Screen::I().ToPixel({area.max.x, area.Center().y}) + Vec2{3, 0});
    EXPECT_EQ(Level().FoundCount(), 0);
}

TEST_F(PlayTest, DragPinchAndWheelMoveThePictureAndAreNeitherMissNorFind) {
    Open(1);
    PictureView& view = Level().View();
    const auto expectNothing = [&] { EXPECT_TRUE(!IsMissShown() && Level().FoundCount() == 0); };
    Drag(Level().FindOneItem()->GetNode(), {40, 0});
    expectNothing();
    Pinch(view.GetNode(), 1); // two fingers that only rest
    expectNothing();
    Pinch(view.GetNode(), 2);
    expectNothing();
    EXPECT_NEAR(view.Zoom(), 2, 0.15);
    Drag(view.GetNode(), {200, -100});
    expectNothing();
    EXPECT_NEAR(view.Content().Position().x, 200, 20);

    Input::I().FeedWheel(MiddlePixel(view.GetNode()), 20);
    Wait(1);
    EXPECT_FLOAT_EQ(view.Zoom(), PictureView::findTargetScale);
}

TEST_F(PlayTest, ATapOnABarOverATargetDoesNothing) {
    Open(1);
    SpriteClip& target = **std::ranges::min_element(
        Level().Targets(), {}, [](const SpriteClip* clip) { return clip->GetCenterAnchorPosition().Length(); });
    PictureView& view = Level().View();
    for (const char* bar : {"TopContainer/stars", "Tray"}) {
        SCOPED_TRACE(bar);
        const float barY = view.GetNode().ToLocal(Find(bar)->WorldBounds().Center()).y;
        view.SetZoom(3, target.GetCenterAnchorPosition() - Vec2{0, barY / (3 * view.RestScale())});
        const Vec2 pixel = MiddlePixel(target.GetNode());
        const std::vector<Node*> hits = Input::I().RayCast(pixel);
        ASSERT_GT(std::ranges::find(hits, &target.GetRaycastRect()), hits.begin());
        ASSERT_EQ(std::ranges::count(hits, &target.GetRaycastRect()), 1);

        TapAt(pixel);
        EXPECT_EQ(Level().FoundCount(), 0);
        EXPECT_FALSE(IsMissShown());
    }
}

TEST_F(PlayTest, TheBarMovesOnToWhatIsStillOpen) {
    Open(8);
    const auto isInView = [](int id) {
        const float x = MiddlePixel(Level().GetShowingItemForID(id)->GetNode()).x;
        return x > 0 && x < Screen::I().pixelSize.x;
    };
    const int last = Level().Targets().back()->id;
    ASSERT_FALSE(isInView(last));
    Tap(Level().FindTargetItem(last)->GetRaycastRect());
    Wait(0.5);
    EXPECT_TRUE(isInView(last));

    const Vec2 upright = Screen::I().pixelSize;
    for (const Vec2 size : {Vec2{1600, 900}, upright}) {
        Screen::I().pixelSize = size;
        Wait(0.5);
        EXPECT_TRUE(isInView(last)) << "in a window " << size.x << " wide";
    }

    FindTargets(*this, 5);
    Wait(2);
    EXPECT_TRUE(isInView(Level().FindOneItem()->id));
}

} // namespace
} // namespace vistrel

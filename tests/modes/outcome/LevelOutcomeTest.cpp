#include "modes/finding/LevelTest.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "support/Reports.h"

namespace vistrel {
namespace {

// The windows and the guide around a real level, from a fresh save.
class LevelOutcomeTest : public LevelTest {
protected:
    void SetUp() override { StartedGameTest::SetUp(); }

    void ExpectNoGuide() {
        Frames(2);
        EXPECT_FALSE(GameCenterController::I().TutorialWindow());
        EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
        EXPECT_TRUE(UnaskedQueue::I().gate.IsOpen());
    }

    void ExpectFreePicture() {
        Wait(2);
        PictureView& view = Level().View();
        const float zoom = view.Zoom();
        Pinch(view.GetNode(), zoom > 2 ? 0.7f : 1.8f);
        EXPECT_NE(view.Zoom(), zoom);
        Wait(1);
        const Vec2 position = view.Content().Position();
        Drag(view.GetNode(), position.x > 0 ? Vec2{-100, 0} : Vec2{100, 0});
        EXPECT_NE(view.Content().Position(), position);
    }

    void WaitUntilGuideSays(std::string_view key) {
        ASSERT_TRUE(RunUntil([&] {
            const Node* bubble = Find("UITutorialWindow/dialogImg");
            return bubble && TextOf(*bubble) == GameUtility::GetText(key);
        }));
    }

    void TapAnywhere() { TapAt({400, 500}); }
};

TEST_F(LevelOutcomeTest, APassLeadsBackIntoThePictureAndThenToTheNextLevel) {
    Open(1);
    const StarRule rule = Level().starRule;
    FindTargets(*this, rule.GetClipCountByStar(1));
    Wait(2);
    Tap("nextButton");
    WaitFor("UIGameSuccessBWindow");
    WaitUntilGone("UIGameSuccessBWindow/maskImg");
    EXPECT_TRUE(Find("StarsFull/Star1/Lit"));
    EXPECT_FALSE(Find("StarsFull/Star2/Lit"));
    Wait(1);
    EXPECT_FALSE(Find("UIGameSuccessBWindow/process")) << "these stars raise no level";
    Tap("UIGameSuccessBWindow/Close");
    WaitUntilGone("UIGameSuccessBWindow");

    FindAllTargets(*this);
    WaitFor("StarsFull/Star3/Lit");
    const Node& next = WaitFor("UIGameSuccessBWindow/Next");
    Tap("UIGameSuccessBWindow/Next");
    TapAt(MiddlePixel(next));
    WaitUntilGone("UIGameSuccessBWindow");
    WaitForPlay();
    EXPECT_EQ(SystemDefine::I().CurrentLevelID, 2);
    EXPECT_EQ(Level().FoundCount(), 0);
}

TEST_F(LevelOutcomeTest, TheLastLevelAndTheMenuButtonLeadToTheList) {
    constexpr int last = 2;
    ConfigurationManager::I().findObjConfig.resize(last);
    for (const auto& [levelID, button] : {std::pair{1, "Menu"}, {last, "Next"}}) {
        Open(levelID);
        FindAllTargets(*this);
        EXPECT_EQ(TextOf(WaitFor("UIGameSuccessBWindow/Next")), "Next level");
        Tap(Concat("UIGameSuccessBWindow/", button));
        WaitFor("UIMenuWindow");
        EXPECT_FALSE(Windows().HasWindowShown(WindowID_SixthMode));
        EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
    }
}

TEST_F(LevelOutcomeTest, ATaskLeadsFromTheResultToItsPanelOfTheMenu) {
    Open(1);
    FindAllTargets(*this);
    WaitFor("UIGameSuccessBWindow");
    Tap("UIGameSuccessBWindow/Task");
    Wait(1);
    ScrollTo(WaitFor("Task_1011"));
    Tap("Task_1011/Button");
    WaitFor("UIMenuWindow/DecodeRect");
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_SixthMode) || Windows().HasWindowShown(WindowID_Task));
    EXPECT_EQ(ReportsNamed(host, "progre_completed").size(), 1) << "the end of the level is reported";
}

TEST_F(LevelOutcomeTest, ThePauseGoesOnRestartsAndLeaves) {
    Open(2);
    FindTargets(*this, 1);
    Tap("pauseButton");
    Wait(1);
    EXPECT_FALSE(Level().IsInGame());
    Back();
    WaitUntilGone("UIPauseWindow");
    EXPECT_TRUE(Level().IsInGame()) << "the back key must not leave the level frozen";

    Back();
    Tap("UIPauseWindow/Continue");
    WaitUntilGone("UIPauseWindow");
    FindTargets(*this, 1);
    EXPECT_EQ(Level().FoundCount(), 2);

    Tap("pauseButton");
    Tap("UIPauseWindow/Restart");
    WaitUntilGone("UIPauseWindow");
    WaitForPlay();
    EXPECT_EQ(Level().FoundCount(), 0);

    Tap("pauseButton");
    Tap("UIPauseWindow/Back");
    WaitFor("UIMenuWindow");
}

TEST_F(LevelOutcomeTest, TheFirstLevelsGuideLeadsToOneFindAndNeverComesAgain) {
    Open(1);
    WaitUntilGuideSays("TwoTouch");
    EXPECT_FALSE(UnaskedQueue::I().gate.IsOpen());
    SpriteClip& target = *Level().FindOneItem();
    TapAt(MiddlePixel(target.GetRaycastRect()));
    Back();
    EXPECT_TRUE(RunUntil([] { return Level().View().Zoom() > 1.4f; }));

    WaitUntilGuideSays("FindItem");
    Wait(1.1);
    TapAnywhere();
    WaitFor("UITutorialWindow/handImg");
    TapAnywhere();
    EXPECT_FALSE(Find("ErrorItem")) << "a tap beside the hole is no miss";
    TapAt(MiddlePixel(WaitFor("pauseButton")));
    EXPECT_EQ(Level().FoundCount(), 0);
    EXPECT_FALSE(Find("UIPauseWindow"));

    TapAt(MiddlePixel(WaitFor("UITutorialWindow/handImg")));
    EXPECT_TRUE(target.completed);
    ExpectNoGuide();
    ExpectFreePicture();

    Tap("pauseButton");
    Tap("UIPauseWindow/Restart");
    WaitUntilGone("UIPauseWindow");
    WaitForPlay();
    ExpectNoGuide();
}

TEST_F(LevelOutcomeTest, AGuideThatIsCutShortLetsGoOfEverything) {
    const auto byPause = [this](const char* button) -> Action {
        return [=, this] {
            Windows().PauseGame();
            Tap(Concat("UIPauseWindow/", button));
            WaitUntilGone("UIPauseWindow");
        };
    };
    const std::pair<const char*, Action> cuts[] = {
        {"restart", byPause("Restart")},
        {"leave", byPause("Back")},
        {"new start", [this] { StartAgain(); }},
    };
    for (const auto& [name, cut] : cuts) {
        SCOPED_TRACE(name);
        SystemDefine::ResetTutorial(1);
        Open(1);
        WaitUntilGuideSays("FindItem");
        cut();
        Frames();
        EXPECT_FALSE(GameCenterController::I().TutorialWindow());
        if (!Windows().HasWindowShown(WindowID_SixthMode))
            Open(1);
        WaitForPlay();
        ExpectNoGuide();
        ExpectFreePicture();
    }
}

TEST_F(LevelOutcomeTest, AGuideHiddenDuringItsGlideLeavesThePictureFree) {
    Open(1);
    WaitUntilGuideSays("FindItem");
    Wait(1.1);
    TapAnywhere();
    ASSERT_TRUE(RunUntil([] { return Level().View().IsGliding(); }));
    GameCenterController::I().TutorialWindow()->HideWindow();
    ExpectFreePicture();
}

TEST_F(LevelOutcomeTest, AGuideWithNothingToShowEndsAtOnce) {
    Wait(1.1); // for the menu to settle
    for (const int id : {4, 5, 6, 8, 9, 10, 12, 13, 21, 99}) {
        int completions = 0;
        GameCenterController::I().GetTutorialWindow().ShowWindow({.index = id, .onComplete = [&] { ++completions; }});
        EXPECT_EQ(completions, 1);
        ExpectNoGuide();
    }
}

} // namespace
} // namespace vistrel

#include "modes/challenge/ChallengeTest.h"

#include "engine/audio/SilentSoundDevice.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "modes/challenge/timed/AdditionLevelItem.h"
#include "modes/challenge/timed/LimitTimeWindow.h"
#include "modes/challenge/timed/TimedViews.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel::challenge {
namespace {

class TimedTest : public ChallengeTest {
public:
    LimitTimeWindow& Open(int index) { return Play<LimitTimeWindow>(timedLevels[index].window); }
    static LimitTimeLevelInfo& Record(const char* name) { return *Config().GetWebLevelInfo_LimitTimeForName(name); }

    // The corner of the turntable's picture is far from every thing.
    void Miss() {
        const Node& view = WaitFor("mainImageView");
        TapAt(Screen::I().ToPixel(view.ToWorld(view.LocalRect().min + Vec2{30, 30})));
    }

    static std::vector<Vec2> Places(const LimitTimeWindow& level) {
        std::vector<Vec2> places;
        for (const SpriteClip* clip : level.Clips())
            places.push_back(clip->GetCenterAnchorPosition());
        return places;
    }
};

TEST_F(TimedTest, EachBoardIsWonAndTheWinIsSavedWithTheSixthFind) {
    for (int index = 0; index < std::ssize(timedLevels); ++index) {
        const std::string name(timedLevels[index].assetName);
        const float start = Open(index).SecondsLeft();
        EXPECT_NEAR(start, 60, 0.1) << name;
        FindTimedTargets(*this, 6);
        StartAgain();
        EXPECT_TRUE(Record(name.c_str()).passLevel) << name;
        EXPECT_EQ(Record(name.c_str()).starCount, 3) << name;
        EXPECT_GE(Record(name.c_str()).passLevelTime, 1) << name;
    }
}

TEST_F(TimedTest, ALostPlayKeepsItsStarsAndCanBeTriedAgain) {
    LimitTimeWindow& level = Open(0);
    FindTimedTargets(*this, 5);
    const float before = level.SecondsLeft();
    Miss();
    EXPECT_NEAR(level.SecondsLeft(), before - 5, 0.2);
    for (int i = 0; i < 11; ++i)
        Miss();
    ASSERT_TRUE(Shows(WindowID_LimitTimeFailWindow, 1));
    constexpr int sixStarsInAll = 1013;
    EXPECT_EQ(Record("01").starCount, 2);
    EXPECT_EQ(TaskHelper::GetProcessValue(sixStarsInAll), BigNum(2));
    EXPECT_FALSE(Record("01").passLevel);

    Tap("restartBtn");
    EXPECT_NEAR(InPlay<LimitTimeWindow>(WindowID_LimitTimeMode).SecondsLeft(), 60, 0.1);
    EXPECT_TRUE(Record("01").foundClips.empty());
    EXPECT_EQ(std::ranges::count(level.Clips(), false, &SpriteClip::completed), 6);
}

TEST_F(TimedTest, ThePackageIsMarkedAlsoWhenItsVideoIsGrantedAfterARestart) {
    host.Silence(SystemDefine::IncentiveVideo);
    Windows().ShowWindow(WindowID_Package, PackageContextData{.AdjustStr = timedLevels[0].Label()});
    Tap("UIPackageWindow/watchBtn");
    StartAgain();
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10004})");
    Frames(3);
    EXPECT_TRUE(Record("01").packageAcquired);
}

TEST_F(TimedTest, NothingTakesAWinAwayInTheLastMoment) {
    LimitTimeWindow& level = Open(0);
    FindTimedTargets(*this, 5);
    while (level.SecondsLeft() > 6)
        Miss();
    ASSERT_TRUE(RunUntil([&] { return level.SecondsLeft() < 0.3f; }));
    FindTimedTargets(*this, 1);
    Miss();
    Back();
    TapAt(MiddlePixel(WaitFor("pauseButton")));
    ASSERT_TRUE(Shows(WindowID_GameSuccessB));
    Wait(1);
    EXPECT_FALSE(IsShown(WindowID_LimitTimeFailWindow));
    EXPECT_FALSE(IsShown(WindowID_Pause));
    EXPECT_EQ(host.Count(SystemDefine::SendPassedLevel), 1);
    EXPECT_EQ(Record("01").passLevelTime, 59);

    Tap("UIGameSuccessBWindow/Next");
    InPlay<LimitTimeWindow>(WindowID_LimitTimeMode);
    FindTimedTargets(*this, 6);
    EXPECT_LT(Record("01").passLevelTime, 10);
    EXPECT_EQ(host.Count(SystemDefine::SendPassedLevel), 1);
}

TEST_F(TimedTest, TheClockStandsInThePauseAndTheTimerFillsItNoFurtherThanAMinute) {
    PropsHelper::SetProp(PropID::Timer, 1);
    LimitTimeWindow& level = Open(0);
    Miss();
    Screen::I().onFocus.Emit(false);
    ASSERT_TRUE(Shows(WindowID_Pause)) << "the player has turned to another program";
    const float paused = level.SecondsLeft();
    Wait(2);
    EXPECT_EQ(level.SecondsLeft(), paused);
    Tap("UIPauseWindow/Continue");
    EXPECT_EQ(TextOf(*Find("timerTool")), "x1");
    Tap("timerTool");
    EXPECT_NEAR(level.SecondsLeft(), 60, 0.2);
    EXPECT_EQ(TextOf(*Find("addtimeText")), "+30s");
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 0);
    Wait(1);
    Tap("timerTool");
    WaitFor("UIShop2Window");
}

TEST_F(TimedTest, TheClockStandsBehindAWindowThatNobodyOpened) {
    LimitTimeWindow& level = Open(0);
    ASSERT_TRUE(OpenSampleWindow(WindowID_AcquireItem));
    const float covered = level.SecondsLeft();
    Wait(3);
    EXPECT_EQ(level.SecondsLeft(), covered);
    Tap("UIAcquireItemWindow/Collect");
    Wait(1);
    EXPECT_LT(level.SecondsLeft(), covered);
}

TEST_F(TimedTest, TheWarningIsSilentInThePauseAndComesBackAfterIt) {
    const auto warns = [] { return std::ranges::count(SilentSoundDevice::Current().Audible(), "redtime") > 0; };
    LimitTimeWindow& level = Open(0);
    while (level.SecondsLeft() > 10)
        Miss();
    EXPECT_TRUE(RunUntil(warns, 0.5));
    Tap("pauseButton");
    Wait(0.5);
    EXPECT_FALSE(warns());
    Tap("UIPauseWindow/Continue");
    EXPECT_TRUE(RunUntil(warns, 1));
}

TEST_F(TimedTest, AShutShellCostsTimeAndGivesItsThingOnceItOpens) {
    LimitTimeWindow& level = Open(1);
    SpriteClip& target = **std::ranges::find(level.Clips(), false, &SpriteClip::completed);
    ASSERT_TRUE(RunUntil([&] { return level.CanBeTaken(target); }));
    ASSERT_TRUE(RunUntil([&] { return !level.CanBeTaken(target); }, 15));
    const float shutAt = level.SecondsLeft();
    TapAt(MiddlePixel(target.GetNode()));
    EXPECT_FALSE(target.completed);

    ASSERT_TRUE(RunUntil([&] { return level.CanBeTaken(target); }));
    EXPECT_NEAR(level.SecondsLeft(), shutAt - 5 - 2, 0.1);
    TapAt(MiddlePixel(target.GetNode()));
    EXPECT_TRUE(target.completed);
}

TEST_F(TimedTest, TheBeltReleasesItsThingsInTurn) {
    Windows().ShowWindow(WindowID_LimitTimePipelining);
    const auto riders = WaitFor("clips").GetAll<PipeliningClip>();
    Wait(0.1);
    for (int next = 3; next >= 1; --next) {
        EXPECT_TRUE(riders[next]->IsOnBelt()) << next;
        EXPECT_FALSE(riders[next - 1]->IsOnBelt()) << next;
        Wait(2.6);
    }
    const float apart = (riders[1]->GetNode().Position() - riders[0]->GetNode().Position()).Length();
    EXPECT_NEAR(apart, 156, 6);
}

TEST_F(TimedTest, TheMagnifierStopsTheBeltUntilAFindOrARestart) {
    PropsHelper::SetProp(PropID::Glass, 2);
    LimitTimeWindow& level = Open(2);
    const auto moves = [&] {
        const std::vector<Vec2> before = Places(level);
        Wait(0.5);
        return (Places(level)[20] - before[20]).Length() > 1;
    };
    Tap("glassTool");
    WaitFor("GlassToolShowingItem");
    EXPECT_FALSE(moves());
    FindTimedTargets(*this, 1);
    EXPECT_TRUE(moves());

    Tap("glassTool");
    WaitFor("GlassToolShowingItem");
    Back();
    Tap("UIPauseWindow/Restart");
    InPlay<LimitTimeWindow>(WindowID_LimitTimePipelining);
    EXPECT_TRUE(moves());
    EXPECT_FALSE(Find("GlassToolShowingItem"));
}

TEST_F(TimedTest, ACardIsUnlockedByAVideoOrElseByAMagnifier) {
    Node& node = Templates::I().Instantiate("UIPrefab/AdditionLevelItem", Windows().UINormalWindowRoot());
    AdditionLevelItem& card = *node.Get<AdditionLevelItem>();
    Wait(1.2);
    card.Show(1);
    EXPECT_TRUE(node.Field<Image>("showingImg")->grey);
    EXPECT_FALSE(node.Get<Button>()->interactable);
    Tap("openButton");
    EXPECT_TRUE(RunUntil([&] { return Record("02").unlockLevel; }));
    EXPECT_FALSE(node.Field<Image>("showingImg")->grey);

    constexpr int hasVideo = 0x0F000004;
    host.On(hasVideo, R"({"return": false})");
    PropsHelper::SetProp(PropID::Glass, 1);
    card.Show(2);
    Tap("openButton");
    Tap("PropUnlock");
    EXPECT_TRUE(Record("03").unlockLevel);

    Record("03").passLevelTime = 42;
    card.Show(2);
    EXPECT_NE(TextOf(node).find("Best time：42s"), std::string::npos);
    Tap(node);
    EXPECT_TRUE(IsShown(WindowID_LimitTimePipelining));
}

} // namespace
} // namespace vistrel::challenge

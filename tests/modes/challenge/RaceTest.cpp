#include "modes/challenge/ChallengeTest.h"

#include "engine/input/Input.h"
#include "modes/challenge/race/PVPAIHelper.h"
#include "modes/challenge/race/PVPFailHelper.h"
#include "modes/challenge/race/UIPVPDifferentModeWindow.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

using Race = UIPVPDifferentModeWindow;

class RaceTest : public ChallengeTest {
public:
    static PVPAIHelper& Field() { return PVPAIHelper::I(); }
    static std::vector<DifferentAIClip>& Schedule(int id) { return Field().GetAIPerson(id)->aiCore.clips.at(0); }

    Race& Open(int level) {
        PVPAIHelper::SetLevelID(level);
        return Play<Race>(WindowID_PVPDifferentMode);
    }

    // Gives the number of its differences.
    int FinishPicture() {
        const int count = static_cast<int>(InPlay<Race>(WindowID_PVPDifferentMode).Targets().size());
        FindRaceDifferences(*this, count);
        Wait(1.5);
        return count;
    }

    // While the mark of the first one shows, a tap anywhere is a miss.
    void MissThreeTimes() {
        const Node& view = WaitFor("mainImage_1/View");
        for (const float x : {3, 103, 203})
            TapAt(Screen::I().ToPixel(view.ToWorld(view.LocalRect().min + Vec2{x, 3})));
    }
};

TEST_F(RaceTest, APerfectPlayerWinsThreeRoundsAndAllIsSavedBeforeItIsShown) {
    Open(3);
    int score = 0;
    for (const int perFind : {66, 100}) {
        score += 500 + perFind * FinishPicture();
        EXPECT_TRUE(IsShown(WindowID_Promotion));
    }
    const int count = static_cast<int>(InPlay<Race>(WindowID_PVPDifferentMode).Targets().size());
    score += 500 + 135 * count;
    FindRaceDifferences(*this, count);
    EXPECT_FALSE(IsShown(WindowID_PVPSuccess));

    StartAgain();
    EXPECT_EQ(PVPAIHelper::GetLevelID(), 4);
    EXPECT_EQ(Config().props.pvpStarCount, 3);
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), score);
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(false), 1);
    EXPECT_EQ(PVPFailHelper::GetRemainTime(), 0);
}

TEST_F(RaceTest, TheNextRaceStartsFromTheSuccessWindowWhichSavesNothingAgain) {
    Open(0);
    const int score = 500 + 66 * FinishPicture();
    TapAt(MiddlePixel(WaitFor("UIPVPSuccessWindow/Close"))); // in vain, while the result is still being shown
    Tap("againBtn");
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), score);
    WaitFor("UIPVPLoadWindow");
    const int first = FinishPicture();
    EXPECT_FALSE(IsShown(WindowID_PVPSuccess)) << "level 1 has two pictures in its round";
    const int total = first + FinishPicture();
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), score + 500 + 66 * total);
}

TEST_F(RaceTest, AnIdlePlayerIsEliminatedAndLockedOutForTenMinutes) {
    Open(3);
    Tap("pauseButton");
    ASSERT_TRUE(Shows(WindowID_PVPFail, 240));
    EXPECT_FALSE(IsShown(WindowID_Pause));
    EXPECT_EQ(PVPFailHelper::GetRemainTime(), 600);
    EXPECT_EQ(PVPAIHelper::GetContinuousFailuresAmount(), 1);
    Tap("UIPVPFailWindow/Close");
    ASSERT_TRUE(Shows(WindowID_Menu));

    Config().props.unlockPvP = true;
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Challenge);
    Tap("ChallengeRect/LeftBtn");
    Tap("ChallengeRect/PlayBtn");
    ASSERT_TRUE(IsShown(WindowID_PVPWait));
    SkipSeconds(PVPFailHelper::GetRemainTime() - 10);
    EXPECT_TRUE(RunUntil([&] { return TextOf(WaitFor("UIPVPWaitWindow/countdown")).starts_with("00:0"); }, 3));
    WaitUntilGone("UIPVPWaitWindow");
    WaitUntilGone("PlayBtn/Countdown");
    Tap("ChallengeRect/PlayBtn");
    EXPECT_TRUE(IsShown(WindowID_PVPDifferentMode));
}

TEST_F(RaceTest, TheShopDoesNotHideThatARoundIsOver) {
    PropsHelper::SetProp(PropID::Glass, 0);
    Race& race = Open(2);
    for (const WindowID outcome : {WindowID_Promotion, WindowID_PVPFail}) {
        InPlay<Race>(WindowID_PVPDifferentMode);
        Tap("glassTool");
        ASSERT_TRUE(IsShown(WindowID_Shop2Window));
        Field().SetFoundItemCount(outcome == WindowID_Promotion ? 0 : 1, 99);
        race.CheckStepResult();
        EXPECT_TRUE(IsShown(outcome));
        EXPECT_TRUE(RunUntil([] { return !IsShown(WindowID_Shop2Window); }, 1));
    }
}

TEST_F(RaceTest, TenRacesShowNoPictureTwice) {
    std::set<int> seen;
    for (int level = 0; level < 10; ++level)
        for (const LevelSetInfo& round : Config().GetPVPLevelNames(level))
            for (const int id : round.ids)
                EXPECT_TRUE(seen.insert(id).second) << "race " << level << " repeats picture " << id;
}

TEST_F(RaceTest, AFindThatLandsAfterTheDecisionCountsForNothing) {
    Race& race = Open(2);
    FindRaceDifferences(*this, static_cast<int>(race.Targets().size()) - 2);
    Wait(1.5);
    FindRaceDifferences(*this, 1);
    Field().GetAIPerson(1)->foundItemCount = 99;
    race.CheckStepResult();
    race.CheckStepResult();
    Wait(2);
    EXPECT_EQ(Field().activedAIPersons.size(), 2u);
    EXPECT_EQ(Field().GetAIPerson(0)->star, 2);
    EXPECT_FALSE(IsShown(WindowID_PVPSuccess) || IsShown(WindowID_PVPFail));
    InPlay<Race>(WindowID_PVPDifferentMode);
    EXPECT_EQ(Field().GetFoundItemCount(0), 0);
}

TEST_F(RaceTest, AFindWhoseStarStillFliesKeepsThePlayerInTheRace) {
    Race& race = Open(2);
    FindRaceDifferences(*this, 1);
    Field().SetFoundItemCount(1, 99);
    Field().SetFoundItemCount(2, 1);
    race.CheckStepResult();
    EXPECT_TRUE(IsShown(WindowID_Promotion));
}

TEST_F(RaceTest, NobodyWinsWhileThePlayersLastStarFlies) {
    Race& race = Open(0);
    const int count = static_cast<int>(race.Targets().size());
    FindRaceDifferences(*this, count - 1);
    for (DifferentAIClip& step : Schedule(1))
        step = {.time = 0, .count = count};
    FindRaceDifferences(*this, 1);
    EXPECT_TRUE(Shows(WindowID_PVPSuccess, 3));
}

TEST_F(RaceTest, RowsOfMissesCostTheChancesWhichATimerRestores) {
    PropsHelper::SetProp(PropID::Timer, 0);
    Open(0);
    for (const char* left : {":1", ":0"}) {
        MissThreeTimes();
        EXPECT_NE(TextOf(WaitFor("UIPVPErrorWindow/RemainText")).find(left), std::string::npos);
        WaitUntilGone("UIPVPErrorWindow");
    }
    MissThreeTimes();
    EXPECT_GT(PVPFailHelper::GetRemainTime(), 0);
    Tap("UIPVPErrorFailWindow/timerSkipBtn");
    WaitFor("UIShop2Window");
    Back();
    WaitUntilGone("UIShop2Window");
    PropsHelper::SetProp(PropID::Timer, 1);
    Tap("UIPVPErrorFailWindow/timerSkipBtn");
    WaitUntilGone("UIPVPErrorFailWindow");
    EXPECT_EQ(PVPFailHelper::GetRemainTime(), 0);
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 0);
    MissThreeTimes();
    EXPECT_NE(TextOf(WaitFor("UIPVPErrorWindow/RemainText")).find(":1"), std::string::npos);
}

TEST_F(RaceTest, MissesAfterTheWinningFindDoNotLockTheNextRace) {
    const Race& race = Open(0);
    for (int warning = 0; warning < 2; ++warning) {
        MissThreeTimes();
        WaitFor("UIPVPErrorWindow");
        WaitUntilGone("UIPVPErrorWindow");
    }
    FindRaceDifferences(*this, static_cast<int>(race.Targets().size()));
    MissThreeTimes();
    EXPECT_TRUE(Shows(WindowID_PVPSuccess, 3));
    EXPECT_LE(PVPFailHelper::GetRemainTime(), 0);
}

TEST_F(RaceTest, MissesAreARowUpToTwoSecondsApart) {
    Open(0);
    const Node& view = WaitFor("mainImage_1/View");
    const Vec2 corner = Screen::I().ToPixel(view.ToWorld(view.LocalRect().min + Vec2{3, 3}));
    constexpr int tapFrames = 3;
    const auto missEvery = [&](int frames) {
        for (int i = 0; i < 3; ++i) {
            TapAt(corner);
            Frames(frames - tapFrames);
        }
        return Find("UIPVPErrorWindow") != nullptr;
    };
    EXPECT_FALSE(missEvery(126));
    Wait(1);
    EXPECT_TRUE(missEvery(120));
}

TEST_F(RaceTest, ADifferenceTappedTooSoonAfterAMissIsAFurtherMiss) {
    Race& race = Open(0);
    const Node& view = WaitFor("mainImage_1/View");
    TapAt(Screen::I().ToPixel(view.ToWorld(view.LocalRect().min + Vec2{3, 3})));
    for (int i = 0; i < 2; ++i)
        TapAt(MiddlePixel(race.Targets()[i]->GetRaycastRect()));
    EXPECT_FALSE(race.Targets()[0]->completed);
    WaitFor("UIPVPErrorWindow");
}

TEST_F(RaceTest, LeavingLocksTheRaceAndAVideoOpensIt) {
    PropsHelper::SetProp(PropID::Glass, 1);
    Open(0);
    Tap("glassTool");
    WaitFor("GlassToolShowingItem");
    FindRaceDifferences(*this, 1);
    Tap("pauseButton");
    Tap("UIPauseWindow/Back");
    ASSERT_TRUE(Shows(WindowID_Menu));
    EXPECT_GT(PVPFailHelper::GetRemainTime(), 590);
    EXPECT_EQ(PVPAIHelper::GetContinuousFailuresAmount(), 0);

    Windows().ShowWindow(WindowID_PVPWait);
    Tap("adSkipBtn");
    InPlay<Race>(WindowID_PVPDifferentMode);
    EXPECT_FALSE(IsShown(WindowID_PVPWait));
    EXPECT_EQ(PVPFailHelper::GetRemainTime(), 0);
}

TEST_F(RaceTest, NoTimerIsSpentOnALockThatIsOver) {
    PropsHelper::SetProp(PropID::Timer, 1);
    PVPFailHelper::SaveFailTime();
    Windows().ShowWindow(WindowID_PVPWait);
    Wait(1.1);
    SkipSeconds(600);
    Tap("UIPVPWaitWindow/timerSkipBtn");
    WaitUntilGone("UIPVPWaitWindow");
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 1);
}

TEST_F(RaceTest, TheOpponentsSearchFromTheirArrivalOnButNotInAMinimizedWindow) {
    PVPAIHelper::SetLevelID(3);
    Windows().ShowWindow(WindowID_PVPDifferentMode);
    ASSERT_TRUE(RunUntil([] { return !Field().GetAIPerson(1)->aiCore.clips.empty(); }));
    Schedule(1).front().time = 0;
    Screen::I().isMinimized = true;
    Wait(1.5);
    EXPECT_EQ(Field().GetFoundItemCount(1), 0);
    Screen::I().isMinimized = false;
    Back();
    Wait(1.5);
    EXPECT_EQ(Field().GetFoundItemCount(1), 1);
    EXPECT_TRUE(IsShown(WindowID_PVPLoad)) << "the back key does not lead out of it";
}

TEST_F(RaceTest, AnOpponentWhoLeadsRests) {
    Open(3);
    ASSERT_TRUE(RunUntil([] { return Field().GetFoundItemCount(1) > 0; }, 30));
    Wait(40);
    const int lead = Field().GetFoundItemCount(1);
    EXPECT_LE(lead, 3);
    EXPECT_GE(Schedule(1).at(lead).time, 100);
}

TEST_F(RaceTest, AnOpponentWhoTrailsHurries) {
    Open(0);
    for (DifferentAIClip& step : Schedule(1))
        step.time = 500;
    const int before = Field().GetFoundItemCount(1);
    FindRaceDifferences(*this, before + 2);
    Wait(10);
    EXPECT_GE(Field().GetFoundItemCount(1), before + 1);
    EXPECT_LE(Field().GetFoundItemCount(1), before + 2);
}

TEST_F(RaceTest, SchedulesFollowTheLevelAndShowMercyAfterTwoLosses) {
    const SublevelSet picture{.TargetNum = 3, .Group = {{1, 2, 2}, {2, 4, 4}}};
    // The second picture has fewer differences than its row says.
    const PVPAIHelper::Stage stages[] = {{0, &picture, 3}, {0, &picture, 2}, {1, &picture, 3}};
    const struct {
        int level;
        int losses;
        const char* steps;
    } cases[] = {
        {2, 0, "1@8 2@6 3@6 4@3 5@60 | 1@3 2@6 3@60 | "},
        {3, 1, "1@8 2@6 3@6 4@3 5@6 | 1@3 2@6 3@6 | "},
        {3, 2, "1@11 2@12 3@12 4@6 5@12 | 1@6 2@12 3@12 | "},
    };
    for (const auto& [level, losses, steps] : cases) {
        PVPAIHelper::SetLevelID(level);
        KeyValueUtils::SetInt("ContinuousFailuresAmount", losses);
        Field().CreateNewAIPersons(2);
        Field().SetClipToAIPersons(stages, 1.5f);
        std::string drawn;
        for (const auto& round : Field().GetAIPerson(2)->aiCore.clips) {
            for (const DifferentAIClip& step : round)
                drawn += Concat(step.count, "@", std::lround(step.time), " ");
            drawn += "| ";
        }
        EXPECT_EQ(drawn, steps);
        EXPECT_EQ(PVPAIHelper::GetContinuousFailuresAmount(), losses % 2);
    }
}

TEST_F(RaceTest, APictureThatCannotBeHadEndsOnTheMenuWithoutALock) {
    for (SublevelSet& picture : Config().pvpSublevelSet)
        picture.SublevelName = "missing";
    Windows().ShowWindow(WindowID_PVPDifferentMode);
    ASSERT_TRUE(Shows(WindowID_Tooltip));
    EXPECT_TRUE(IsShown(WindowID_Menu));
    EXPECT_FALSE(IsShown(WindowID_PVPLoad));
    EXPECT_TRUE(TextOf(WaitFor("UITooltipWindow")).starts_with(GameUtility::GetText("LoadFail")));
    EXPECT_EQ(PVPFailHelper::GetRemainTime(), 0);
}

TEST_F(RaceTest, TheSliderFollowsALongDragOrAFlick) {
    Config().props.unlockPvP = true;
    Wait(1.2);
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Challenge);
    Wait(1);
    const auto isRaceInFront = [&] { return WaitFor("ChallengeRect/Mode1").Position().x == 0; };
    Node& slider = WaitFor("ChallengeRect/Halo");
    Drag(slider, {200, 0});
    EXPECT_FALSE(isRaceInFront());
    Drag(slider, {450, 0});
    EXPECT_TRUE(isRaceInFront());
    Tap("ChallengeRect/LeftBtn");
    EXPECT_TRUE(isRaceInFront());

    Vec2 finger = MiddlePixel(slider);
    Input::I().FeedPress(0, finger);
    for (int frame = 0; frame < 3; ++frame) {
        Frames();
        finger.x -= 50 * Screen::I().PixelsPerUnit();
        Input::I().FeedMove(0, finger);
    }
    Frames();
    Input::I().FeedRelease(0, finger);
    Frames();
    EXPECT_FALSE(isRaceInFront());
}

TEST_F(RaceTest, ThePlayButtonStaysInALowPage) {
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Challenge);
    Node& page = WaitFor("ChallengeRect");
    page.Stretch({.top = page.Size().y - 900});
    Frames(2);
    EXPECT_GE(WaitFor("ChallengeRect/PlayBtn").WorldBounds().min.y, page.WorldBounds().min.y);
}

} // namespace
} // namespace vistrel::challenge

#include "modes/challenge/ChallengeTest.h"

#include "core/base/KeyValueUtils.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Workers.h"
#include "engine/ui/ScrollView.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

// The 18th and the 25th are Wednesdays.
DateTime March(int day, int hour = 0, int minute = 0) {
    return DateTime(2026, 3, day, hour, minute);
}

class RankingTest : public ChallengeTest {
public:
    static RankHelper& Ranking() { return RankHelper::I(); }
    static int RobotScore() { return Config().rankInfos.different->at(0).score; }

    // One robot with 1000 points, who gains a point a day.
    static void KeepOneSteadyRobot() {
        Config().rankAIRule1_different = {{1, 1, 1, 2, 0, 1, 2}};
        Config().SetRankInfos_Different({{.groupID = 1, .score = 1000}});
    }

    static void SetDate(const char* key, std::optional<DateTime> date) {
        if (date)
            PersistentDate::SaveDatetime(key, *date);
        else
            KeyValueUtils::DeleteKey(key);
    }
};

TEST_F(RankingTest, SeasonsFollowTheCalendar) {
    const struct {
        const char* story;
        std::optional<DateTime> seasonEnd, lastGrowth;
        DateTime now;
        int robot; // from 1000; below that it is a new one
        bool isClearing;
        DateTime newEnd;
    } cases[] = {
        {"two noons", March(25), March(23, 11), March(24, 13), 1002, false, March(25)},
        {"no noon yet", March(25), March(23, 12), March(24, 11, 59), 1000, false, March(25)},
        {"a noon, but no whole day", March(25), March(23, 11), March(24, 10), 1000, false, March(25)},
        {"a missing last date", March(25), {}, March(24, 13), 1007, false, March(25)},
        {"the clock set back a little", March(25), March(23, 11), March(22, 13), 1000, false, March(25)},
        {"the clock set back a month", March(25), March(23, 11), March(-10), 1000, false, March(-3)},
        {"a Wednesday, seen from where it is still Tuesday", March(25), March(17, 13), March(17, 14), 1000, false,
         March(25)},
        {"a first start", {}, {}, March(20, 9), 2, false, March(25)},
        {"Wednesday noon", March(25), March(23, 13), March(25, 12), 1, false, March(32)},
        {"Wednesday morning after a long absence", March(25), March(9, 13), March(25, 9), 1007, true, March(32)},
        {"Wednesday morning, looked at a week later", March(25), March(18, 9), March(25, 9), 1000, true, March(32)},
        {"Wednesday morning after a look the day before", March(25), March(24, 13), March(25, 8), 1000, true,
         March(32)},
        {"an end that passed with the month", March(32), March(30, 13), March(34, 13), 3, false, March(39)},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.story);
        KeepOneSteadyRobot();
        PVPDataHelper::SetDifferentScore(true, 77);
        RankHelper::SetSeasonClearing(false);
        SetDate("Flag_RefreshRankTime", c.seasonEnd);
        SetDate("Flag_LastFreshDate", c.lastGrowth);
        SetNow(c.now);
        for (int opening = 0; opening < 2; ++opening) {
            Ranking().Check_OpenRankingList();
            EXPECT_EQ(RobotScore(), c.robot);
            EXPECT_EQ(RankHelper::IsSeasonClearing(), c.isClearing);
        }
        EXPECT_EQ(PersistentDate::LoadDatetime("Flag_RefreshRankTime"), c.newEnd);
        EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), c.seasonEnd >= c.newEnd ? 77 : 0);
    }
}

TEST_F(RankingTest, TheStartEndsASeasonButKeepsTheBestEndlessScore) {
    EXPECT_TRUE(RankHelper::IsSeasonClearing()) << "a first start has no season yet";
    Ranking().Check_OpenRankingList();
    PVPDataHelper::AddDifferentScore(PVPDataHelper::maxScore, true);
    PVPDataHelper::AddDifferentScore(PVPDataHelper::maxScore, false);
    PVPDataHelper::SetChallengeScore(300, false);
    PVPDataHelper::SetChallengeScore(200, false);
    StartAgain();
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), PVPDataHelper::maxScore);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(true), 300);

    SkipSeconds(2 * DateTime::secondsPerDay);
    StartAgain();
    EXPECT_TRUE(RankHelper::IsSeasonClearing());
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true) + PVPDataHelper::GetDifferentScore(false), 0);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(true), 0);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(false), 300);
}

TEST_F(RankingTest, ASeasonBeginsWithALookAtTheRankingAndNotWithARace) {
    ASSERT_TRUE(RankHelper::IsSeasonClearing());
    SetNow(March(20, 13));
    RankHelper::SaveNextWednesdayDate();
    Windows().ShowWindow(WindowID_PVPDifferentMode);
    FindRaceDifferences(*this, 5);
    ASSERT_TRUE(Shows(WindowID_PVPSuccess));
    const int score = PVPDataHelper::GetDifferentScore(true);
    EXPECT_GT(score, 0);
    EXPECT_EQ(PVPDataHelper::GetDifferentWeekRankScore(), 0);
    Ranking().Check_OpenRankingList();
    EXPECT_EQ(PVPDataHelper::GetDifferentWeekRankScore(), score);
}

TEST_F(RankingTest, APageThatStaysOpenShowsTheNewWeek) {
    PVPDataHelper::SetChallengeScore(300, false);
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Challenge);
    EXPECT_TRUE(TextOf(WaitFor("WeekScoreText")).ends_with(":300"));
    SkipSeconds(RankHelper::GetWeekRemainTime() + 1);
    Wait(2);
    EXPECT_TRUE(TextOf(*Find("WeekScoreText")).ends_with(":0"));
}

TEST_F(RankingTest, AWrongDateThatTheNetworkCorrectsEndsNoSeason) {
    Ranking().Check_OpenRankingList();
    PVPDataHelper::SetDifferentScore(true, 77);
    StartAgain();
    TrustedClock::I().FollowNetwork([truth = TimeUtility::TickCountms()] { return truth; });
    SkipSeconds(30 * DateTime::secondsPerDay);
    KeepOneSteadyRobot();
    Ranking().Check_OpenRankingList();
    Workers::I().WaitUntilIdle();
    Frames(3);
    TimeUtility::UpdateTime();
    Ranking().Check_OpenRankingList();
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), 77);
    EXPECT_EQ(RobotScore(), 1000);

    SkipSeconds(RankHelper::GetWeekRemainTime() + 1);
    Ranking().Check_OpenRankingList();
    EXPECT_EQ(PVPDataHelper::GetDifferentScore(true), 0);
}

TEST_F(RankingTest, FollowersCloseInOnALeadingPlayer) {
    KeepOneSteadyRobot();
    Config().rankAIRule1_different[0].followMin = 0.2;
    Config().rankAIRule1_different[0].followMax = 0.4;
    RankHelper::SetSeasonClearing(false);
    PVPDataHelper::SetDifferentWeekRankScore(1100);
    Ranking().RefreshCompletelyRankInfos_Different();
    Ranking().RefreshRankingList(3);
    EXPECT_GE(RobotScore(), 1000 + 3 * 6);
    EXPECT_LE(RobotScore(), 1000 + 3 * 13);

    Config().props.currentName = "Ada";
    ProfileChangedEvent::Trigger();
    EXPECT_EQ(Ranking().GetCompletelyRankInfos_Different(false).at(0).name, "Ada");
}

TEST_F(RankingTest, SevenRowsFollowTheScrollingOfAtMostFifty) {
    Config().rankAIRule1_different = {{1, 63, 1, 900, 9000}};
    Windows().ShowWindow(WindowID_Rank);
    EXPECT_TRUE(TextOf(WaitFor("SelfRankItem")).starts_with("50+"));
    Node& rows = WaitFor("UIRankWindow/Rows");
    EXPECT_EQ(rows.Size().y, 50 * 195);
    rows.SetY(5 * 195 + 10);
    Frames(3);
    EXPECT_EQ(rows.ChildCount(), 7);
    EXPECT_TRUE(TextOf(rows.ChildAt(0)).starts_with("6"));
    EXPECT_EQ(rows.ChildAt(6).Position().y, -11 * 195);

    SkipSeconds(DateTime::secondsPerDay);
    Wait(5.1);
    EXPECT_TRUE(TextOf(WaitFor("RefreshTimeText")).starts_with(GameUtility::GetText("Rank_Clearing")));
}

TEST_F(RankingTest, AGiftIsSavedWithItsClaimAndWonOnce) {
    const auto claim = [&] {
        Windows().ShowWindow(WindowID_Rank);
        Tap("GiftBtn");
        Wait(1);
        TapAt(MiddlePixel(WaitFor("Gift_1")));
    };
    const int magnifiers = PropsHelper::GetProp_Glass();
    const Gift stand = Config().RankGiftConfigs.at(0).gifts.at(0);
    const int prize = Config().RankGiftConfigs.at(0).gifts.at(1).count;
    claim();
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers) << "the player is last";
    Tap("UIRankGiftWindow/Close");
    Tap("UIRankWindow/Close");
    WaitUntilGone("UIRankWindow");

    PVPDataHelper::SetDifferentWeekRankScore(1'000'000);
    claim();
    EXPECT_TRUE(IsShown(WindowID_AcquireTable));
    for (int start = 0; start < 2; ++start) {
        StartAgain();
        EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers + prize);
        EXPECT_TRUE(Config().IsAcquiredRankBonusItem(stand.type));
        claim();
        EXPECT_EQ(WaitFor("Gift_1/Gifts").ChildCount(), 2) << "the stand is owned";
    }

    SkipSeconds(RankHelper::GetWeekRemainTime() + DateTime::secondsPerDay);
    StartAgain();
    Ranking().Check_OpenRankingList();
    PVPDataHelper::SetDifferentWeekRankScore(1'000'000);
    claim();
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers + prize) << "another week, the same gift";
}

} // namespace
} // namespace vistrel::challenge

#include "core/base/SystemDefine.h"
#include "core/time/PersistentDate.h"
#include "core/time/TrustedClock.h"
#include "engine/base/Workers.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PlayerTest.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/player/WeekCard.h"

namespace vistrel {
namespace {

class TrustedTime : public PlayerTest {
public:
    TrustedTime() {
        clock->bootID = "first";
        Pass(oneHour);
        start = TimeUtility::TickCount();
    }

    void SetDeviceAhead(int64_t seconds) {
        clock->SetUtcMillis(clock->UtcMillis() + seconds * 1000);
        TimeUtility::UpdateTime();
    }

    // The game is closed for an hour, in which the player moves the date and may restart the device.
    void ComeBack(int64_t dateShift, bool reboot) {
        const double steady = clock->SteadySeconds();
        const int64_t date = clock->UtcMillis();
        const std::string bootID = clock->bootID;
        Restart();
        clock->bootID = reboot ? bootID + "+" : bootID;
        clock->Skip(steady + oneHour);
        clock->SetUtcMillis(date + (oneHour + dateShift) * 1000);
        TimeUtility::Init(false);
    }

    void Settle() {
        Workers::I().WaitUntilIdle();
        Frames();
        TimeUtility::UpdateTime();
    }

    int64_t Elapsed() const { return TimeUtility::TickCount() - start; }

    int64_t start = 0;
};

TEST_F(TrustedTime, StandsStillBetweenUpdates) {
    clock->Skip(5);
    EXPECT_EQ(Elapsed(), 0);
    TimeUtility::UpdateTime();
    EXPECT_EQ(Elapsed(), 5);
}

TEST_F(TrustedTime, AClockSetBackAndForthGivesNothingAndTakesNothing) {
    CheckInUtils::CheckIn();
    CheckInUtils::SetOverDue("card", 7);
    TurnTableHelper::TryStartEvent({.vaild = true, .eventTime = 3});

    int64_t expected = 0;
    for (const int days : {30, -400, 369, 2, -1}) {
        SetDeviceAhead(days * oneDay);
        EXPECT_EQ(Elapsed(), expected);
        ComeBack(days * oneDay, false);
        expected += oneHour;
        EXPECT_EQ(Elapsed(), expected);
        EXPECT_FALSE(CheckInUtils::CanCheckIn());
        EXPECT_FALSE(CheckInUtils::IsOverDue("card"));
        EXPECT_EQ(TurnTableHelper::GetRemainTime(), 3);
    }
    Pass(12 * oneHour);
    EXPECT_TRUE(CheckInUtils::CanCheckIn());
}

TEST_F(TrustedTime, AfterARebootTheDeviceIsBelievedButNeverBackwards) {
    ComeBack(0, true);
    EXPECT_EQ(Elapsed(), oneHour);
    ComeBack(-5 * oneDay, true);
    EXPECT_EQ(Elapsed(), oneHour);
    Pass(60);
    EXPECT_EQ(Elapsed(), oneHour + 60);
}

TEST_F(TrustedTime, TheNetworkFreesAPlayerWhoseClockStoodInTheFuture) {
    WeekCard::bought.Start();
    WeekCard::free.Start();
    ComeBack(365 * oneDay, true);
    CheckInUtils::CheckIn();
    TrustedClock::I().FollowNetwork([truth = (start + oneHour) * 1000] { return truth; });
    WeekCard::CheckWeekCardOverDue();
    EXPECT_EQ(host.Count(SystemDefine::Weekcard_OverDue), 0) << "the host would end the card for good";
    Settle();
    EXPECT_EQ(Elapsed(), oneHour);
    EXPECT_FALSE(CheckInUtils::CanCheckIn());
    EXPECT_TRUE(WeekCard::bought.IsClaimDue());
    EXPECT_TRUE(WeekCard::free.IsClaimDue());

    ComeBack(0, false);
    EXPECT_EQ(Elapsed(), 2 * oneHour);
    Pass(oneDay);
    EXPECT_TRUE(CheckInUtils::CanCheckIn());
}

TEST_F(TrustedTime, TheNetworkIsAskedAgainUntilItAnswers) {
    int asked = 0;
    TrustedClock::I().FollowNetwork([&] { return ++asked < 3 ? 0 : start * 1000; });
    Settle();
    for (const auto& [seconds, times] : {std::pair(29, 1), {2, 2}, {298, 2}, {3, 3}, {oneDay, 3}}) {
        Pass(seconds);
        Settle();
        EXPECT_EQ(asked, times) << seconds;
    }
}

TEST_F(TrustedTime, WhoeverIsOfflineWaitsForTheNetworkOnlyForAWhile) {
    ComeBack(8 * oneDay, true);
    TrustedClock::I().FollowNetwork([] { return 0; });
    Settle();
    EXPECT_TRUE(TrustedClock::I().IsGuess());
    Pass(31);
    Settle();
    Settle();
    EXPECT_FALSE(TrustedClock::I().IsGuess());
}

TEST_F(TrustedTime, SwitchingTimeZonesPaysNoDayTwice) {
    int claims = 0;
    for (const int hours : {-12, 14, -12, 14, -12, 14}) {
        clock->utcOffsetSeconds = hours * oneHour;
        if (CheckInUtils::CanCheckIn()) {
            CheckInUtils::CheckIn();
            ++claims;
        }
    }
    EXPECT_EQ(claims, 2);
    EXPECT_EQ(Elapsed(), 0);
}

TEST_F(TrustedTime, DevelopersMayLetTheDeviceThrough) {
    TimeSystem::ForbidCheck(true);
    SetDeviceAhead(oneDay);
    EXPECT_EQ(Elapsed(), oneDay);
    TimeSystem::ForbidCheck(false);
    TimeUtility::UpdateTime();
    EXPECT_EQ(Elapsed(), 0);
}

using Dates = PlayerTest;

TEST_F(Dates, AreWrittenWithoutPaddingAndReadWithOrWithout) {
    EXPECT_EQ(PersistentDate::DateTimeToString(TimeUtility::Now()), "2026-3-17-10-0-0");
    const char* earliest = "1-1-1-0-0-0";
    const std::pair<const char*, const char*> cases[] = {
        {"2021-12-5-00-00-00", "2021-12-5-0-0-0"},
        {"2024-02-29-23-59-59", "2024-2-29-23-59-59"},
        {"1969-12-31-1-2-3", "1969-12-31-1-2-3"},
        {"2023-2-29-0-0-0", earliest},
        {"2023-13-1-0-0-0", earliest},
        {"2023-1-1-24-0-0", earliest},
        {"2023-1-1", earliest},
        {"2023-1-x-0-0-0", earliest},
        {"", earliest},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(PersistentDate::DateTimeToString(PersistentDate::StringToDateTime(text)), expected) << text;
}

struct ClockInBerlin : ManualClock {
    int UtcOffsetSeconds(int64_t utcMillis) const override {
        const DateTime utc = DateTime::FromMillis(utcMillis);
        const bool isSummer = utc >= DateTime(2026, 3, 29, 1) && utc < DateTime(2026, 10, 25, 1);
        return isSummer ? 2 * oneHour : oneHour;
    }
};

TEST_F(Dates, AreReadAsTimestampsWhichSummerTimeDoesNotMove) {
    clock = &Clock::Replace(std::make_unique<ClockInBerlin>());
    const std::pair<const char*, DateTime> cases[] = {
        {"1774746000", {2026, 3, 29, 1}},
        {"2026-3-29-3-0-0", {2026, 3, 29, 1}},
        {"2026-3-29-1-30-0", {2026, 3, 29, 0, 30}},
        {"2026-3-1-x-0-0", {1970, 1, 1}},
        {"", {1970, 1, 1}},
    };
    for (const auto& [text, utc] : cases)
        EXPECT_EQ(PersistentDate::StringToTimestamp(text), utc.Millis() / 1000) << text;

    // Here the clocks show half past two twice.
    for (const DateTime utc : {DateTime(2026, 10, 25, 0, 30), DateTime(2026, 10, 25, 1, 30)}) {
        Pass(utc.Millis() / 1000 - TimeUtility::TickCount());
        PersistentDate::SaveDatetime("since");
        EXPECT_EQ(KeyValueUtils::GetString("since"), "2026-10-25-2-30-0");
        EXPECT_EQ(PersistentDate::LoadTimestamp("since"), TimeUtility::TickCount());
    }
}

TEST_F(Dates, DaysAreCalendarDays) {
    struct Case {
        DateTime now;
        const char* saved;
        bool hasBonus;
        bool isOverDue;
    };
    const Case cases[] = {
        {{2026, 3, 31, 23, 59, 59}, "2026-3-31-0-0-0", false, true},
        {{2026, 4, 1}, "2026-3-31-23-59-59", true, true},
        {{2026, 4, 1}, "2026-4-1-18-0-0", false, true},
        {{2026, 12, 31, 23}, "2027-1-1-0-0-0", false, false},
        {{2027, 1, 1}, "2026-12-31-23-0-0", true, true},
        {{2027, 1, 1}, "2030-1-1-0-0-0", false, false},
        {{2027, 1, 1}, "", true, true},
    };
    for (const Case& c : cases) {
        Pass(TimeUtility::ToTimestamp(c.now) - TimeUtility::TickCount());
        KeyValueUtils::SetString("day", c.saved);
        EXPECT_EQ(CheckInUtils::IsOverDue("day"), c.isOverDue) << c.saved;
        EXPECT_EQ(CheckInUtils::HasDailyBonus("day"), c.hasBonus) << c.saved;
    }
}

TEST_F(Dates, TheCheckInCycleHasSevenDaysAndForgivesMissedOnes) {
    for (const int day : {1, 2, 3, 4, 5, 6, 7, 1, 2}) {
        ASSERT_TRUE(CheckInUtils::CanCheckIn());
        CheckInUtils::CheckIn();
        EXPECT_FALSE(CheckInUtils::CanCheckIn());
        EXPECT_EQ(CheckInUtils::GetCheckDayCount(), day);
        Pass(day * oneDay);
    }
}

TEST_F(Dates, TodaysCountsBeginAnewAndADayOfPlayIsReportedOnce) {
    PlayerDataHelper::SetFirstInGameDay();
    for (const int videos : {3, 2}) {
        EXPECT_EQ(PlayerDataHelper::GetVideoTodayCount(), 0);
        for (int i = 0; i < videos; ++i) {
            PlayerDataHelper::AddVideoCount();
            PlayerDataHelper::OnlineDayCheckin();
        }
        EXPECT_EQ(PlayerDataHelper::GetVideoTodayCount(), videos);
        Pass(2 * oneDay);
    }
    EXPECT_EQ(KeyValueUtils::GetInt("recordsk100"), 5);
    const auto days = host.Received(1048);
    ASSERT_EQ(days.size(), 2u);
    EXPECT_EQ(days[0].state, 0);
    EXPECT_EQ(days[1].state, 2);
}

} // namespace
} // namespace vistrel

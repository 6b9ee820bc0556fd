// The player's state, the ads and the reports as the started game drives them: nothing here calls them by hand.

#include "modes/finding/LevelTest.h"

#include "engine/draw/Screen.h"
#include "host/NativeRecords.h"
#include "shell/ads/AdManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PlayerTest.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TaskHelper.h"

namespace vistrel {
namespace {

class InPlayTest : public LevelTest {
protected:
    // In few, long frames.
    void PlayFor(double seconds) {
        for (int i = 0; i < seconds * 10; ++i)
            app->engine.Frame(0.1f);
    }

    void Sleep(double seconds) {
        clock->Skip(seconds);
        PlayFor(1.2);
    }
};

TEST_F(InPlayTest, FindsMoveTheTasksAndOnlyRealTimeEndsTheDailyOnes) {
    constexpr int lifetimeFinds = 1012;
    constexpr int dailyFinds = 3012;
    Open(1);
    FindTargets(*this, 2);
    clock->SetUtcMillis(clock->UtcMillis() + 1000 * oneDay);
    PlayFor(1.2);
    FindTargets(*this, 1);
    EXPECT_EQ(TaskHelper::GetProcessValue(dailyFinds), BigNum(3));

    Sleep(oneDay);
    FindTargets(*this, 1);
    EXPECT_EQ(TaskHelper::GetProcessValue(dailyFinds), BigNum(1));
    EXPECT_EQ(TaskHelper::GetProcessValue(lifetimeFinds), BigNum(4));

    const HeardEvents<RedDotHelper::RedDotEvent> dots;
    for (const int level : {2, 3}) {
        Windows().HideAllShownWindow(true);
        Open(level);
        FindAllTargets(*this);
    }
    EXPECT_TRUE(TaskHelper::IsTaskFinished(dailyFinds));
    EXPECT_GT(std::ranges::count(dots.events, RedDotHelper::Task, &RedDotHelper::RedDotEvent::RedDotType), 0);

    clock->Skip(oneDay);
    StartAgain();
    EXPECT_FALSE(TaskHelper::IsTaskFinished(dailyFinds));
    EXPECT_EQ(PlayerDataHelper::GetRecord(PlayerRecord::OnlineDay), 2);
}

TEST_F(InPlayTest, TheTimeIsUpToDateOnComingBackAndWhileTheGameIsHeld) {
    const int64_t start = TimeUtility::TickCount();
    Screen::I().onFocus.Emit(false);
    clock->Skip(oneHour);
    Screen::I().onFocus.Emit(true);
    EXPECT_NEAR(TimeUtility::TickCount() - start, oneHour, 2);

    Time::SetScale(0);
    Sleep(oneHour);
    EXPECT_NEAR(TimeUtility::TickCount() - start, 2 * oneHour, 3);
}

TEST_F(InPlayTest, LeavingTheGameSetsTomorrowsReminderAndNoneForAModeThatIsNotThere) {
    Screen::I().onFocus.Emit(false);
    const Json reminders = host.Received(SystemDefine::SendNotifyData).at(0).data;
    ASSERT_EQ(reminders.Items().size(), 1u);
    EXPECT_EQ(reminders.At(0)["id"].AsString(), "Notify_1");
    EXPECT_EQ(reminders.At(0)["seconds"].AsInt(), oneDay);
    EXPECT_NE(reminders.At(0)["text"].AsString(), "");
}

TEST_F(InPlayTest, TheHostsTimedOfferComesAfterTwoMinutesOfSearchingAndPays) {
    Open(1);
    const int scanners = PropsHelper::GetProp_Scanner();
    PlayFor(110);
    Level().Pause();
    PlayFor(20);
    Back();
    WaitForPlay();
    EXPECT_FALSE(Find("limitTimeAD/badge"));

    PlayFor(12);
    if (const char* folder = std::getenv("VISTREL_SHOTS"))
        Shot(Concat(folder, "/TimedOffer.png"));
    Tap("limitTimeAD/badge");
    Tap("UIAcquireItemWindow/Collect");
    EXPECT_EQ(PropsHelper::GetProp_Scanner(), scanners + 1);
    EXPECT_EQ(PlayerDataHelper::GetVideoTodayCount(), 1);
    FindTargets(*this, 1);
}

TEST_F(InPlayTest, InterstitialsBetweenLevelsKeepTheirDistance) {
    host.On(ConnectionRetain::HasInterstitial, R"({"return": true})");
    ConfigurationManager::I().UnlockAllADLevelInfo();
    Open(1);
    const struct {
        double secondsBefore;
        const char* adCall;
    } exits[] = {{0, "has_ad"}, {0, "cd"}, {90, "has_ad"}};
    for (int next = 2; const auto& [seconds, adCall] : exits) {
        SCOPED_TRACE(next);
        FindTargets(*this, Level().starRule.GetClipCountByStar(1));
        clock->Skip(seconds);
        host.ClearTraffic();
        Level().EnterNextLevel();
        if (adCall == std::string_view("has_ad"))
            Tap("UIPurchaseWindow/Close"); // an offer follows the first two ads
        const std::string wanted = Concat("findObj-", next++);
        ASSERT_TRUE(RunUntil([&] { return IsInPlay() && Level().AdjustLevelContext() == wanted; }));

        EXPECT_EQ(host.Received(SystemDefine::AdCallReport).at(0).data["flags"].AsString(), adCall);
        EXPECT_FALSE(AdManager::I().IsShowingAd());
    }
}

TEST_F(InPlayTest, ARewardsCallbackRunsOnceWhateverThereIsToShow) {
    int closed = 0;
    PropsHelper::ShowAcquirePropWindow({{.id = 7, .num = 1}}, [&] { ++closed; });
    EXPECT_EQ(closed, 1);

    PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}}, [&] { ++closed; });
    PropsHelper::AcquireProp({{.id = PropID::Timer, .num = 1}}, [&] { ++closed; });
    Tap("UIAcquireItemWindow/Collect");
    EXPECT_EQ(closed, 1);
    Tap("UIAcquireItemWindow/Collect");
    EXPECT_EQ(closed, 3);
}

} // namespace
} // namespace vistrel

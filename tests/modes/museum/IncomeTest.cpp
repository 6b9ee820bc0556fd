#include "MuseumTest.h"

#include "engine/io/Resources.h"
#include "engine/skeleton/SkeletonData.h"
#include "engine/ui/ScrollView.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/floors/Effects.h"
#include "modes/museum/income/SeatIncome.h"
#include "shell/hub/AccountEvents.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"
#include "support/ProgramTest.h"

namespace vistrel::museum {
namespace {

using MuseumIncome = MuseumTest;

TEST_F(MuseumIncome, FollowsSpeedBonusesAndTime) {
    const struct {
        int speed, pool;
        double sets, popularity, staff, events, seconds, expected;
    } cases[] = {
        {10'000, 0, 0.5, 0.2, 0, 1, 10, 180'000}, {10'000, 7'000, 0.5, 0.2, 0, 1, 10, 187'000},
        {100, 0, 0, 0, 0.25, 2, 4, 1'000},        {0, 500, 1, 1, 1, 1, 10, 0},
        {100, 40, 0, 0, 0, 1, -3600, 40},
    };
    for (const auto& c : cases) {
        const FloorProfitData floor{.popularity = c.popularity, .avaProfitBuff = c.staff, .thingBuff = c.sets};
        SeatProfitData seat{.curProfitPool = c.pool, .speed = c.speed};
        MuseumCommon::StampDate(seat.dt, TimeUtility::TickCount() - std::lround(c.seconds));
        EXPECT_DOUBLE_EQ(Number(GetCurProfitPool(seat, floor, true, c.events)), c.expected);
        EXPECT_EQ(GetCurProfitPool(seat, floor, true, c.events), 0) << "it was taken already";
    }
    SeatProfitData damaged{.speed = 5, .dt = "yesterday"};
    EXPECT_EQ(GetCurProfitPool(damaged, {}, false, 1), 0);
}

TEST_F(MuseumIncome, TheTimeAwayIsPaidOnce) {
    Furnish(1);
    Enter();
    const double perSecond = Number(ProfitManager::AllFloorsProfitWithTime(1));
    const struct {
        double away, paidSeconds;
        const char* answer;
    } cases[] = {
        {30, 30, nullptr}, {18'000, 7200, "GetBtn"}, {600, 3 * 600, "adBtn"}, {600, 600, "back"}, {-900, 0, nullptr}};
    for (const auto& c : cases) {
        Leave();
        MuseumCommon::StampDate(Config().museumProfitSaveData.offlineDT,
                                TimeUtility::TickCount() - std::lround(c.away));
        const double before = Balance();
        Enter();
        ASSERT_EQ(Windows().HasWindowShown(WindowID_MuseumOfflineProfitInfo), c.answer != nullptr) << c.away;
        if (c.answer)
            c.answer == std::string("back") ? Back() : Tap(c.answer);
        WaitUntilGone("UIMuseumOfflineProfitWindow");
        Wait(0.7);
        EXPECT_NEAR(Balance() - before, 0.6 * perSecond * c.paidSeconds, 1) << c.away;
        EXPECT_EQ(TextOf(*Find("goldText")), ProfitManager::GetUserProfit().ToString());
        Windows().HideWindowDirectly(WindowID_OpenNotify);
    }
    for (const int stand : {101, 102, 103, 201})
        Page().RemoveMuseumThingsInfo(1, stand);
    Leave();
    Skip(600);
    Enter();
    EXPECT_EQ(TextOf(WaitFor("UIMuseumOfflineProfitWindow/moneyText")), "0");
}

TEST_F(MuseumIncome, AnAbsencePaysItsOwnTimeOnceAndLeavesThePoolsAlone) {
    Furnish(1);
    Enter();
    const double perSecond = Number(ProfitManager::AllFloorsProfitWithTime(1));
    const auto wealth = [] {
        double pools = 0;
        FloorProfitData& floor = Config().museumProfitSaveData.floorProfitDatas[1];
        for (auto& [id, seat] : floor.seatProfitDatas)
            pools += Number(seat.curProfitPool);
        return Balance() + Lying() + pools;
    };
    constexpr double week = 7 * DateTime::secondsPerDay;
    const struct {
        double away, paidSeconds;
        bool isKilled;
    } cases[] = {{30, 30, false}, {30, 30, true}, {week, 7200, false}, {week, 7200, true}, {-3600, 0, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(Concat(c.away, c.isKilled ? " killed" : ""));
        Skip(1000);
        Wait(1.1); // until it is saved
        const double before = wealth();
        if (c.away < 0)
            clock->SetUtcMillis(clock->UtcMillis() + std::lround(c.away * 1000));
        if (c.isKilled)
            StartAgain();
        else
            Leave();
        Skip(std::max(c.away, 0.0));
        Enter();
        EXPECT_NEAR(wealth() - before, 0.6 * perSecond * c.paidSeconds, 5 * perSecond);
        if (Windows().HasWindowShown(WindowID_MuseumOfflineProfitInfo))
            Back();
        WaitUntilGone("UIMuseumOfflineProfitWindow");
        Windows().HideWindowDirectly(WindowID_OpenNotify);
    }
}

TEST_F(MuseumIncome, AnEndBeforeTheOfflineWindowIsAnsweredNeitherLosesNorDoubles) {
    Furnish(1);
    Enter();
    Leave();
    Skip(3600);
    Enter();
    WaitFor("UIMuseumOfflineProfitWindow");
    const double paid = Balance();
    ASSERT_GT(paid, 10'000);
    StartAgain();
    Enter();
    EXPECT_NEAR(Balance(), paid, paid / 100);
}

TEST_F(MuseumIncome, CoinsHoldWhatWasEarnedAndOutliveARestart) {
    Furnish(1);
    Enter();
    const double start = Balance();
    const int64_t began = MuseumCommon::ReadDate(Seat(1101).dt);
    for (int step = 0; step < 24; ++step) {
        Wait(5);
        ASSERT_LE(Profit().FindFloor(1)->VisitorCount(), 4);
    }
    EXPECT_EQ(Coins().size(), 20u) << "five for each stand";
    double pools = 0;
    FloorProfitData& floor = Config().museumProfitSaveData.floorProfitDatas[1];
    for (auto& [id, seat] : floor.seatProfitDatas)
        pools += Number(GetCurProfitPool(seat, floor, false, 1));
    EXPECT_NEAR(Lying() + pools, Number(ProfitManager::AllFloorsProfitWithTime(TimeUtility::TickCount() - began)), 1);

    // One is touched twice, and the game ends while it flies.
    const double all = start + Lying();
    CoinButton& coin = *Coins().front();
    coin.Collect(CollectKind::Finger);
    coin.Collect(CollectKind::Staff);
    Frames();
    StartAgain();
    EXPECT_GT(Balance(), start);
    EXPECT_NEAR(Balance() + Lying(), all, 0.1);
    const double lying = Lying();
    Enter();
    EXPECT_EQ(Coins().size(), 19u);
    EXPECT_NEAR(Lying(), lying, 0.1);
}

TEST_F(MuseumIncome, ASweepTakesCoinsAndADragScrolls) {
    Furnish(1);
    Seat(1102).coinProfitPair = {{0, 100}, {1, 100}, {2, 100}, {3, 100}, {4, 100}};
    Enter();
    const Node& list = WaitFor("FreeLayout");
    const auto stroke = [&](std::vector<Vec2> way) {
        Input::I().FeedPress(0, way.front());
        for (const Vec2 pixel : way) {
            Frames();
            Input::I().FeedMove(0, pixel);
        }
        Frames(10);
        Input::I().FeedRelease(0, way.back());
        Frames(3);
    };
    std::vector<Vec2> coins;
    for (const CoinButton* coin : Coins())
        coins.push_back(MiddlePixel(coin->GetNode()));

    const Vec2 edge = GameUtility::WorldToScreenPoint(Coins().front()->GetNode().WorldBounds().min);
    const float justBeside = coins.front().x - edge.x + 4;
    for (const float distance : {350.f, justBeside}) {
        std::vector<Vec2> drag = coins;
        drag.insert(drag.begin(), coins.front() - Vec2{distance, 0});
        stroke(drag);
        EXPECT_EQ(Balance(), 0) << distance;
        Page().MoveToTargetSite(1);
        Wait(0.4);
    }

    // Late in the game the pool is full, and destroys each coin that is taken.
    std::vector<Visitor_Coin*> idle(101);
    for (Visitor_Coin*& coin : idle)
        coin = &Profit().PopCoin(*Profit().tempParent);
    for (Visitor_Coin* coin : idle)
        Profit().PushCoin(*coin);
    coins.push_back(coins.back() - Vec2{0, 150});
    stroke(coins);
    EXPECT_EQ(Balance(), 500);
    EXPECT_EQ(list.Position().y, 0);
    Drag(WaitFor("Floor_1"), {0, -200});
    EXPECT_LT(list.Position().y, -100);
}

TEST_F(MuseumIncome, AnEmptiedStandKeepsItsPoolAndEarnsNothing) {
    Furnish(1);
    Enter();
    const MuseumThingsInfo thing = *Stand(1101).thingsInfo;
    Skip(100);
    Page().RemoveMuseumThingsInfo(1, 101);
    const BigNum pool = Seat(1101).curProfitPool;
    EXPECT_GT(pool, 200);
    EXPECT_EQ(Seat(1101).speed, 0);
    Wait(15);
    Page().PutMuseumThingsInfo(thing);
    EXPECT_EQ(Seat(1101).curProfitPool, pool);
}

TEST_F(MuseumIncome, CoinsWaitForAnExhibitOnTheirStand) {
    Furnish(1);
    TableInfo& table = Stand(1102);
    const MuseumThingsInfo thing = *std::exchange(table.thingsInfo, {});
    table.isPlace = false;
    Seat(1102).coinProfitPair = {{0, 100}, {1, 100}};
    Enter();
    EXPECT_EQ(Coins().size(), 0u);
    Page().PutMuseumThingsInfo(thing);
    EXPECT_EQ(Coins().size(), 2u);
    EXPECT_EQ(Lying(), 200);
}

TEST_F(MuseumIncome, FewKindsOfVisitorHangNothing) {
    Furnish(1);
    Config().museumVisitorConfigs.resize(3);
    Enter();
    Wait(8);
    EXPECT_EQ(Profit().FindFloor(1)->VisitorCount(), 2);
}

TEST_F(MuseumIncome, TheSupervisorCollectsOnPatrolEvenWhenTheFingerMayNot) {
    Furnish(1);
    Seat(1101).coinProfitPair = {{0, 10}, {1, 20}};
    Seat(1201).coinProfitPair = {{3, 400}};
    Enter();
    Profit().UserCanSelectCoin(false);
    Profit().AvatarTutorial = true;
    const AvatarConfig& member = Config().museumAvatarConfig.front();
    Page().SetMuseumAdmin(1, member.ID, true);
    Wait(1);
    EXPECT_EQ(Balance(), 0);
    Wait(1.5 + member.moveDur);
    EXPECT_GE(Balance(), 430);
    EXPECT_EQ(Config().webMuseumFloorInfos.assignedAdmin, std::vector{member.ID});
}

TEST_F(MuseumIncome, EachShowerOfTheLessonEndsWithItsLastCoin) {
    Furnish(1);
    Profit().TutorialBegin();
    Enter();
    for (const int total : {500, 1000}) {
        Page().BrustTutorialCoin();
        Wait(2);
        for (CoinButton* coin : Coins()) {
            coin->Collect(CollectKind::Finger);
            Profit().TutorialEnd();
            EXPECT_EQ(Profit().showerCoins == 0, Balance() == total);
        }
        EXPECT_EQ(Balance(), total);
    }
}

struct RichGuest : EventAvatarDisplay {
    void SetFloor(StateCall call) override { changed = std::move(call); }
    void SetTarget(float, Node& line, std::vector<float>) override {
        rootRect->GetNode().SetParent(line);
        state = 2;
    }
    void SetRoot(bool) override {}
    void TimeGo() override {}
    MuseumEventData& CurEventData() override { return data; }

    StateCall changed;
    MuseumEventData data;
};

TEST_F(MuseumIncome, ARichGuestsShowersAddUpToTheGiftAndAreSaved) {
    Furnish(1);
    Enter();
    RichGuest guest;
    guest.curConfig.event_type = MuseumEventType::rich;
    guest.clickMax = 3;
    MuseumEvents::I().curEventProfit = 1500;
    Profit().SpawnEventAvatarDisplay(guest);
    ASSERT_EQ(Profit().EventAvatarShow(guest, {}), 1);
    for (guest.data.state = 1; guest.data.state <= 4; ++guest.data.state)
        guest.changed(true);
    EXPECT_TRUE(guest.data.readyHide);
    Wait(0.6);
    StartAgain();
    Enter();
    const double before = Balance();
    ASSERT_EQ(Coins().size(), 15u);
    for (CoinButton* coin : Coins())
        coin->Collect(CollectKind::Finger);
    EXPECT_NEAR(Balance() - before, 1500, 0.01);
    EXPECT_EQ(Lying(), 0);
}

TEST_F(MuseumIncome, WithoutATableNoThiefComesAndNoStrollEnds) {
    Config().GetWebMuseumFloorInfosForID(1)->unlock = true;
    Enter();
    RichGuest thief;
    thief.curConfig.event_type = MuseumEventType::thief;
    bool ended = false;
    EXPECT_EQ(Profit().EventAvatarShow(thief, [&](bool) { ended = true; }), -1);
    EXPECT_TRUE(ended);

    const int pet = Config().MuseumPetDataConfigs.front().id;
    int strolls = 0;
    const auto send = [&] {
        Profit().petRota.RandomShow({1}, {pet}, [&](int floor, int id) {
            ++strolls;
            Profit().FindFloor(floor)->ShowPet(id);
        });
    };
    Page().GetStand(1, 101)->UnlockTable(true);
    for (const bool hasTable : {true, false}) {
        Stand(1101).unlock = hasTable;
        Page().GetFloorByID(1)->SetPeopleLines();
        send();
        Wait(40);
    }
    send();
    EXPECT_EQ(strolls, 2);
}

TEST_F(MuseumIncome, ACloudSaveWithFewerFloorsTakesTheirIncomeAlong) {
    Furnish(3);
    Enter();
    Config().webMuseumFloorInfos.infos.resize(1);
    CloudSaveAppliedEvent::Trigger();
    Wait(1);
    EXPECT_FALSE(Find("Floor_2"));
    EXPECT_EQ(Config().museumProfitSaveData.floorProfitDatas.size(), 1u);
}

// Plays as MuseumEconomyTest reckons, but with visitors, coins and sweeps.
TEST_F(MuseumIncome, TheSecondFloorComesAfterAboutAQuarterOfAnHour) {
    FurnishMuseum(1);
    std::map<int, MuseumThingsInfo> exhibits;
    for (const int key : {1101, 1201, 1102, 1103}) {
        exhibits[key] = *Stand(key).thingsInfo;
        Stand(key) = {.id = StandID::IdOf(key), .floorID = 1, .stage = 1, .level = 1};
    }
    Config().webMuseumThingsGroupConfig.clear();
    Profit().SetProfit(640);
    Enter();
    constexpr int haste = 8;
    Time::SetScale(haste);
    const int64_t began = TimeUtility::TickCount();
    const auto income = [] { return Number(Config().GetALLFloorProduce().profitSp); };
    const auto saveUp = [&](double price) {
        while (Balance() < price) {
            for (const auto& [key, thing] : exhibits) {
                if (!Stand(key).isPlace)
                    continue;
                const double cost =
                    Number(BigNum(Config().GetWebMuseumBasicOutputConfig(key, Stand(key).level)->upConsumption));
                ++Stand(key).level;
                const double higher = income();
                --Stand(key).level;
                if (cost <= Balance() && cost / (higher - income()) < (price - Balance()) / income())
                    Page().GetStand(1, StandID::IdOf(key))->UpLevelTable();
            }
            Wait(2.0 / haste);
            Skip(2 - 2.0 / haste);
            for (CoinButton* coin : Coins())
                coin->Collect(CollectKind::Staff);
        }
    };
    for (const int key : {1101, 1201, 1102, 1103}) {
        saveUp(Number(BigNum(Config().GetWebMuseumTableUnlockConfig(key)->cost)));
        Page().GetStand(1, StandID::IdOf(key))->UnlockTable(false);
        Page().PutMuseumThingsInfo(exhibits[key]);
    }
    saveUp(Number(BigNum(Config().GetWebMuseumConfig(2)->cost)));
    const double minutes = (TimeUtility::TickCount() - began) / 60.0;
    std::printf("floor 2 after %.1f minutes\n", minutes);
    EXPECT_NEAR(minutes, 15, 4);
}

TEST_F(MuseumIncome, EverythingInTheTablesHasItsArt) {
    Enter();
    for (const WebMuseumConfig& floor : Config().webMuseumConfig)
        EXPECT_TRUE(Resources::I().FilePath(Concat("museum/backdrops/floor_", floor.id))) << floor.id;
    for (const MuseumAppearanceConfig& look : Config().museumAppearanceConfig)
        EXPECT_TRUE(MuseumResources::GetSpriteWithName(
            Concat(look.app_type ? "table" : "frame", "level_", look.original_stage)))
            << look.id;
    for (const VisitorConfig& visitor : Config().museumVisitorConfigs) {
        const SkeletonDataPtr figure = SkeletonData::Load("museum/visitors/" + visitor.name);
        for (const char* animation : {"walk", "idle", "idle_2"})
            EXPECT_TRUE(figure && figure->FindAnimation(animation)) << visitor.name << " " << animation;
    }
    for (const std::string& level : ProgramTest::LevelsOf("decode"))
        for (const WebMuseumThingsConfig& thing : Config().webMuseumThingsConfig)
            if (Split(thing.name_id, '_').front() == Split(level, '_').front())
                EXPECT_TRUE(
                    Resources::I().FilePath(Concat("MuseumArts/", thing.type ? "qiwu/" : "paintings/", thing.name)))
                    << thing.name;
}

using MuseumPlay = ProgramTest;

TEST_F(MuseumPlay, LeadsToTheSecondFloor) {
    EXPECT_EQ(Start(Shipped("museum")).Wait(), 0);
}

TEST_F(MuseumPlay, FollowsTheLessonsToStaffEventsAndPets) {
    EXPECT_EQ(Start(Shipped("museum_life")).Wait(), 0);
}

} // namespace
} // namespace vistrel::museum

#include "shell/shop/RewardsTest.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/StoredRecord.h"
#include "core/config/ConfigurationManager.h"
#include "core/time/PersistentDate.h"
#include "engine/data/Settings.h"
#include "engine/io/Resources.h"
#include "engine/ui/Image.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/player/TaskTables.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/RewardContexts.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/shop/daily/TurnTable.h"
#include "shell/shop/offers/Widgets.h"
#include "shell/shop/tasks/FragmentQuantity.h"
#include "shell/shop/tasks/TaskItem.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/MuseumContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

// While its event runs, none takes its place.
void StoreWheel(std::vector<TurnTableConfig> sets) {
    SaveRecord(KeyValueUtils::TURN_TABLE_CONFIG, TurnTableInfo{.eventTime = 7, .configs = std::move(sets)});
    PersistentDate::SaveTimestamp(KeyValueUtils::TURN_TABLE_END_DAY,
                                  PersistentDate::GetCurrentTimestamp() + DateTime::secondsPerDay);
}

const TurnTableConfig timersByPlace{
    .items_Ids = std::vector(6, PropID::Timer), .weights = {1, 1, 1, 1, 1, 1}, .num = {1, 2, 3, 4, 5, 6}};

TEST_F(RewardsTest, AnOldPlayerChecksInOnlyByVideoAndNotDoubled) {
    KeyValueUtils::SetInt(SystemDefine::Player_Type, 2);
    Open(WindowID_DailyBonus);
    EXPECT_FALSE(Find("UIDailyBonusWindow/CheckIn"));
    Tap("UIDailyBonusWindow/Video");
    EXPECT_EQ(Collect(), Names{"Timerx1"});
    EXPECT_TRUE(Find("Day1/okImg") && !Find("Day2/okImg"));
    EXPECT_EQ(host.Received(SystemDefine::Firebase_Checkin).at(0).text, "1");
    EXPECT_EQ(host.Received(SystemDefine::AdjustCode).at(0).text, "g8ney4");
    EXPECT_EQ(host.Received(SystemDefine::AdjustCode).at(1).text, "mtb5wa");
}

TEST_F(RewardsTest, AWeekCardThatTheHostReportsAfterALookAtTheWindowPaysSevenTimes) {
    Open(WindowID_WeekCardWindow);
    EXPECT_TRUE(Shows("Bought/Buy", "$1.99"));
    CloseAll();
    host.Send(SystemDefine::Weekcard_ReBuy);
    Frames();

    const int before = PropsHelper::GetProp_Glass();
    Open(WindowID_WeekCardWindow);
    for (int day = 0; day < 9; ++day) {
        WeekCard::bought.Claim();
        SkipDays(1);
    }
    EXPECT_EQ(PropsHelper::GetProp_Glass(), before + 35);
    CloseAll();
    Open(WindowID_WeekCardWindow);
    EXPECT_TRUE(Find("Bought/Buy"));
}

TEST_F(RewardsTest, TheFreeWeekCardIsOfferedTwice) {
    for (int card = 0; card < 2; ++card) {
        Open(WindowID_WeekCardWindow);
        Tap("Cards/Free/Buy");
        Tap("Cards/Free/Get");
        EXPECT_EQ(Collect(), Names{"Magnifierx1"});
        CloseAll();
        SkipDays(7);
    }
    Open(WindowID_WeekCardWindow);
    EXPECT_FALSE(Find("Cards/Free"));
}

TEST_F(RewardsTest, NoThirdFreeWeekCardIsOfferedWhenTheSecondRunsOutInTheWindow) {
    KeyValueUtils::SetInt(SystemDefine::WEEKCARD_FREE_COUNT, 1);
    Open(WindowID_WeekCardWindow);
    Tap("Cards/Free/Buy");
    WaitFor("Cards/Free/Get");
    SkipDays(7);
    WeekCard::free.Claim(); // in vain, but the button changes
    Tap("Cards/Free/Buy");
    Wait(0.5);
    EXPECT_FALSE(Find("Cards/Free"));
    EXPECT_EQ(KeyValueUtils::GetInt(SystemDefine::WEEKCARD_FREE_COUNT), 2);
}

TEST_F(RewardsTest, TheWheelRestsOnThePrizeThatWasGranted) {
    for (int slot = 0; slot < TurnTable::slotCount; ++slot) {
        TurnTableConfig sure = timersByPlace;
        sure.weights.assign(6, 0);
        sure.weights[slot] = 5;
        TurnTableConfig next = timersByPlace;
        next.operate = TurnTableHelper::GetTurnCount() + 2;
        StoreWheel({sure, next});
        TurnTableHelper::ChangeStarCount(12, true);
        const int before = PropsHelper::GetProp_Timer();
        Open(WindowID_TurnTableWindow);

        // The second spin starts from where the first has ended.
        for (int spin = 1; spin <= (slot == 1 ? 2 : 1); ++spin) {
            Tap("ByStars");
            EXPECT_EQ(PropsHelper::GetProp_Timer(), before + spin * (slot + 1));
            WaitFor("UIAcquireItemWindow");
            EXPECT_EQ(Collect(), Names{Concat("Timerx", slot + 1)});
            const Vec2 fromHub =
                WaitFor(Concat("Slot", slot + 1, "/Icon")).WorldPosition() - WaitFor("Hub").WorldPosition();
            EXPECT_LE(std::abs(std::atan2(fromHub.x, fromHub.y)), Radians(25.1f));
        }
        CloseAll();
    }
}

TEST_F(RewardsTest, TheWheelsPrizesGoBySpinsAndWeightsAndItsFragmentsCompose) {
    StoreWheel({{.ID = 1, .operate = 0}, {.ID = 2, .operate = 10}, {.ID = 3, .operate = 30}});
    for (const auto& [spins, id] : {std::pair{0, 1}, {9, 1}, {10, 2}, {29, 2}, {30, 3}}) {
        KeyValueUtils::SetInt(KeyValueUtils::TURN_TABLE_TURN_COUNT, spins);
        EXPECT_EQ(TurnTable::CurrentSlots()->ID, id);
    }

    TurnTableConfig uneven = timersByPlace;
    uneven.weights = {0, 0, 1, 0, 0, 3};
    std::map<int, int> drawn;
    for (int spin = 0; spin < 400; ++spin)
        ++drawn[TurnTable::GetReward(uneven).slot];
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_NEAR(drawn[5], 300, 35);

    PropsHelper::SetProp(PropID::GlassFragment, 4);
    const int magnifiers = PropsHelper::GetProp_Glass();
    EXPECT_EQ(TurnTable::GetReward({.items_Ids = {PropID::GlassFragment}, .weights = {1}, .num = {7}}).infos.size(),
              2u);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers + 2);
    EXPECT_EQ(PropsHelper::GetProp(PropID::GlassFragment), 1);
}

TEST_F(RewardsTest, AMalformedWheelIsLoggedAndChargesNothing) {
    const std::function<void(TurnTableConfig&)> faults[] = {
        [](TurnTableConfig& slots) { slots.items_Ids.pop_back(); },
        [](TurnTableConfig& slots) { slots.items_Ids[2] = 7; },
        [](TurnTableConfig& slots) { slots.num.clear(); },
        [](TurnTableConfig& slots) { slots.num[0] = -4; },
        [](TurnTableConfig& slots) { slots.weights.assign(6, 0); },
        [](TurnTableConfig& slots) { slots.weights.assign(6, std::numeric_limits<int>::max()); },
    };
    ExpectError("do not fit the wheel");
    TurnTableHelper::ChangeStarCount(6, true);
    for (const auto& spoil : faults) {
        TurnTableConfig slots = timersByPlace;
        spoil(slots);
        StoreWheel({slots});
        Open(WindowID_TurnTableWindow);
        EXPECT_FALSE(Find("UITurnTableWindow"));
        EXPECT_TRUE(Shows("UITooltipWindow", "didn't load"));
        CloseAll();
    }
    EXPECT_EQ(TurnTableHelper::GetStarCount(), 6);
}

TEST_F(RewardsTest, ALongGiftIsShownAndGrantedWhole) {
    const int before = PropsHelper::GetProp_Timer();
    const std::vector<std::string> entries(12, R"({"id": "43001", "num": "2"})");
    host.Send(SystemDefine::SpecialGift, 0, Concat("[", Join(entries, ","), "]"));
    Wait(1);
    EXPECT_TRUE(Shows("Line1/Item9", "×2"));
    TapAt({10, 10});
    WaitUntilGone("UIGiftWindow");
    EXPECT_EQ(PropsHelper::GetProp_Timer(), before + 24);
}

TEST_F(RewardsTest, TheAdGoalLeavesByItselfOrKeepsItsSurplus) {
    KeyValueUtils::SetInt(SystemDefine::AD_SHORTGOAL_INSPIRING, 7);
    Open(WindowID_ADShortTermGoalWindow, ADShortTermGoalWindowContextData{.type = 2});
    Wait(3);
    EXPECT_TRUE(Find("UIADShortTermGoalWindow"));
    EXPECT_EQ(Collect(), Names{"Magnifierx1"});
    WaitUntilGone("UIADShortTermGoalWindow");

    Open(WindowID_ADShortTermGoalWindow, ADShortTermGoalWindowContextData{.type = 2});
    EXPECT_TRUE(Shows("UIADShortTermGoalWindow/Bar", "2/5"));
    WaitUntilGone("UIADShortTermGoalWindow");
}

TEST_F(RewardsTest, ThePackageTellsItsCallerWhetherItWasTaken) {
    std::vector<bool> answers;
    const PackageContextData package{.closeCallback = [&](bool watched) { answers.push_back(watched); }};
    Open(WindowID_Package, package);
    Tap("giveupBtn");
    Open(WindowID_Package, package);
    Tap("watchBtn");
    EXPECT_EQ(Collect(), (Names{"Magnifierx1", "Timerx1"}));
    EXPECT_EQ(answers, (std::vector{false, true}));
}

TEST_F(RewardsTest, TheSaleWindowGoesWhenTheSaleIsBoughtOrOver) {
    int closings = 0;
    const SalePackageContextData sale{.stage = 4, .channel = 2, .closeCallback = [&](bool) { ++closings; }};
    ASSERT_TRUE(SalePackageHelper::OpenSalePackage());
    Open(WindowID_SalePackage, sale);
    Tap("acquireBtn");
    EXPECT_EQ(Collect(), Names{"Magnifierx10"});
    EXPECT_FALSE(Find("UISalePackageWindow"));
    EXPECT_EQ(host.Received(SystemDefine::PurchaseCode).at(0).data["stage"].AsInt(), 4);

    SkipDays(1);
    ASSERT_TRUE(SalePackageHelper::OpenSalePackage());
    Open(WindowID_SalePackage, sale);
    clock->Skip(SalePackageHelper::saleSeconds);
    WaitUntilGone("UISalePackageWindow");
    EXPECT_EQ(closings, 2);
}

TEST_F(RewardsTest, ThePurchaseWindowAsksForItsProductAndCloses) {
    host.Script(R"({"notices": "refuse"})");
    int closings = 0;
    for (const int type : {1, 2, 3, 4}) {
        Open(WindowID_PurchaseWindow, PurchaseWindowContextData{.type = type, .OnCloseCallback = [&] { ++closings; }});
        Tap("UIPurchaseWindow/Buy");
    }
    Names asked;
    for (const HostTraffic& request : host.Received(SystemDefine::PurchaseCode))
        asked.push_back(Concat(request.data["order_id"].AsString(), " ", request.data["product_id"].AsString()));
    EXPECT_EQ(asked,
              (Names{"noads 100001", "inapp_infinite_glass_only 100002", "inapp_infinite_glass 100002,100001", " "}));
    EXPECT_EQ(closings, 4);
}

TEST_F(RewardsTest, TheAdRemovalWindowWaitsForItsOwnProduct) {
    int purchases = 0;
    Open(WindowID_TakeoutADWindow, TakeoutADWContextData{.purchaseAction = [&] { ++purchases; }});
    host.Send(SystemDefine::PurchaseCode, 0, "vip");
    Frames(2);
    EXPECT_TRUE(Find("UITakeoutADWindow"));
    host.Send(SystemDefine::PurchaseCode, 0, "noads_b");
    Frames(2);
    EXPECT_FALSE(Find("UITakeoutADWindow"));
    EXPECT_EQ(purchases, 1);
}

TEST_F(RewardsTest, TheAdRemovalTipIsNotProlongedByASecondShow) {
    Node& bubble = Make(R"({"active": false, "TakeoutADTip": {}})");
    bubble.Get<TakeoutADTip>()->Show();
    Wait(2);
    bubble.Get<TakeoutADTip>()->Show();
    EXPECT_TRUE(bubble.IsActive());
    Wait(1.4);
    EXPECT_FALSE(bubble.IsActive());
}

TEST_F(RewardsTest, ClaimedFragmentsFlyToTheirCounterAndCompose) {
    Settings::I().Override("modes.openDoors", true);
    PropsHelper::SetProp(PropID::TaskGlassFragment, 4);
    const int magnifiers = PropsHelper::GetProp_Glass();
    TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound, "6");
    Open(WindowID_Task);
    Tap("Task_3011/Button"); // the list has scrolled to it
    EXPECT_FALSE(Find("Task_3011"));
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers) << "the bar has yet to run";
    EXPECT_TRUE(Shows("ItemCollectManager/GlassFragments", "4/5"));
    Wait(2.2);
    EXPECT_EQ(Collect(), (Names{"Timerx1", "Magnifierx1"}));
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers + 1);
    EXPECT_TRUE(Shows("UITaskWindow/GlassFragments", "1/5"));

    // A counter that is in the air goes with its window.
    SkipDays(1);
    TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound, "6");
    Node& button = WaitFor("Task_3011/Button");
    ScrollTo(button);
    Tap(button);
    CloseAll();
    Frames(2);
    EXPECT_FALSE(Find("GlassFragments"));
}

TEST_F(RewardsTest, AnAchievementsBadgeFliesToThePlayersPicture) {
    Resources::I().Override("Configs/TaskDetailDataConfig",
                            R"([{"taskId": 4014, "taskTargetType": 22, "logicValue": "7",
        "showValue": "7", "taskReward": [["43015", "1"]], "skipPanel": 10}])");
    Resources::I().Override("Configs/TaskDataConfig", R"([{"TaskGroupID": 4, "TaskGroupType": 4, "lists": [
        {"TaskListID": 1, "tasks": [4014]}]}])");
    TaskTables::Replace(std::make_unique<TaskTables>());
    for (int day = 0; day < 7; ++day) {
        CheckInUtils::CheckIn();
        SkipDays(1);
    }
    Open(WindowID_Task);
    EXPECT_FALSE(Find("Task_4014"));
    EXPECT_TRUE(Find("AchievementsTab/RedDot"));
    Tap("AchievementsTab");
    EXPECT_FALSE(Find("GroupTitle") || Find("Task_1011"));
    ScrollTo(WaitFor("Task_4014"));
    Tap("Task_4014/Reward1");
    EXPECT_TRUE(Shows("RewardTip", " badge"));
    Tap("Task_4014/Button");
    Tap("UIAcquireItemWindow/Collect");
    EXPECT_TRUE(Find("ItemCollectManager/Personal"));
    Wait(2.1);
    EXPECT_TRUE(Find("MenuTopContent/Personal"));
    EXPECT_FALSE(Find("AchievementsTab/RedDot"));
}

TEST_F(RewardsTest, ATaskLeadsToWhereItIsDoneAndIsDescribedByItsType) {
    Open(WindowID_Task);
    Tap("AchievementsTab");
    ScrollTo(WaitFor("Task_4014"));
    Tap("Task_4014/Button");
    WaitUntilGone("UITaskWindow");
    EXPECT_TRUE(Find("UIDailyBonusWindow"));

    EXPECT_EQ(TaskItem::FormatDescribe(1, "2,5,3"), "Chapter 2: finish 5 levels with 3 stars");
    EXPECT_EQ(TaskItem::FormatDescribe(3, "3,8"), "Daily pictures: solve 8 puzzles");
    EXPECT_EQ(TaskItem::FormatDescribe(11, "2,4"), "Open 4 stands on floor 2");
    ExpectError("cannot be described");
    EXPECT_EQ(TaskItem::FormatDescribe(11, "2"), "Open {1} stands on floor {0}");
}

TEST_F(RewardsTest, ALevelPieceSetOpensItsLevelAndStaysOwned) {
    PropConfig piece = *PropsHelper::GetPropConfig(PropID::FirstLevelPiece);
    piece.linkLevelId = ConfigurationManager::I().decodeConfig.at(0).levels.at(1).assetName;
    const auto level = ConfigurationManager::I().GetWebLevelInfo_DecodeForName(piece.linkLevelId);
    for (const int owned : {3, 4}) {
        PropsHelper::SetProp(piece.id, owned);
        EXPECT_FALSE(FragmentQuantity::CheckHasUnlockItem(piece));
        EXPECT_EQ(level->unlockLevel, owned == 4);
        EXPECT_EQ(PropsHelper::GetProp(piece.id), owned);
    }
}

TEST_F(RewardsTest, AMuseumTaskPaysTheIncomeOfItsSecondsAndAVideoTheSameAgain) {
    struct Page : Object, IMuseumTaskPage {
        void CheckTask(bool showTip) override { showsTip = showTip; }
        void MoveToTargetSite(int) override {}
        void ClickTargetTableBtn(int) override {}
        std::optional<bool> showsTip;
    } page;
    MuseumTaskHelper::SetPage(page, page);
    MuseumTaskConfig& task = ConfigurationManager::I().museumTaskConfig.at(0);
    task.taskType = MuseumTaskConfig::strokeCat;
    task.reward = {PropID::MuseumIncomeSeconds, 600};
    MuseumTaskHelper::CompleteNewTask(MuseumTaskConfig::strokeCat);
    MuseumTaskHelper::SetIncome([](int seconds) { return BigNum(2 * seconds); });
    const BigNum before = PropsHelper::GetProp_MuseumCoin();

    Open(WindowID_MuseumTaskWindow);
    Tap("UIMuseumTaskWindow/Complete");
    EXPECT_EQ(page.showsTip, false) << "it would cover the reward";
    MuseumTaskHelper::SetIncome([](int) { return BigNum(1); });
    Tap("UIMuseumTaskRewardWindow/Double");
    WaitUntilGone("UIMuseumTaskRewardWindow/Double");
    EXPECT_TRUE(Shows("UIMuseumTaskRewardWindow/Name", "x2.4K"));
    EXPECT_EQ(PropsHelper::GetProp_MuseumCoin(), before + 2400);
}

TEST_F(RewardsTest, PresentsComeOneATapAndLetThePopupsGoOnAfterwards) {
    int callbacks = 0;
    const Gift stand{.iconName = "ic_gift_stand", .nameKey = "Tablename_8"};
    const TaskFragment fragment{*PropsHelper::GetPropConfig(PropID::GlassFragment), 3, 6};
    const PropConfig piece = *PropsHelper::GetPropConfig(PropID::FirstLevelPiece);
    PropsHelper::SetProp(piece.id, 9);
    const Action count = [&] { ++callbacks; };
    const std::tuple<WindowID, WindowContext, int> presents[] = {
        {WindowID_AcquireTable, AcquireAppearanceContextData{.gifts = {stand, stand, stand}, .closeCallback = count},
         3},
        {WindowID_AcquireTable, AcquireAppearanceContextData{.closeCallback = count}, 0},
        {WindowID_AcquireTaskFragment,
         AcquireTaskFragmentContextData{.TaskFragments = std::vector(5, fragment), .OnCloseCallback = count}, 1},
        {WindowID_AcquireLevelPiece,
         AcquireLevelPieceContextData{.PropConfigs = {piece, piece}, .OnCloseCallback = count}, 2},
    };
    for (const auto& [id, context, taps] : presents) {
        callbacks = 0;
        Open(id, context);
        for (int tap = 0; tap < taps; ++tap) {
            EXPECT_EQ(callbacks, 0);
            Tap("Container/Collect");
        }
        EXPECT_EQ(callbacks, 1);
        EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
    }
}

} // namespace
} // namespace vistrel

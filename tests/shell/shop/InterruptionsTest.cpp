// Every window that pays meets every interruption, and pays exactly once.

#include "shell/shop/InterruptionsTest.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/StoredRecord.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

std::function<int()> Count(int propID) {
    return [propID] { return PropsHelper::GetProp(propID); };
}

int Coins() {
    return ParseInt(PropsHelper::GetProp_MuseumCoin().ToValueStr()).value();
}

std::function<void(RewardsTest&)> Opens(WindowID id, Action prepare = {}, WindowContext context = {}) {
    return [=](RewardsTest& test) {
        Invoke(prepare);
        test.Open(id, context);
    };
}

// Every slot holds three scanners.
Action Wheel(int stars, int magnifiers) {
    return [=] {
        const TurnTableConfig slots{
            .items_Ids = std::vector(6, PropID::Scanner), .weights = std::vector(6, 1), .num = std::vector(6, 3)};
        ASSERT_TRUE(TurnTableHelper::TryStartEvent(
            {.vaild = true, .version = 99, .reStart = true, .eventTime = 7, .configs = {slots}}));
        TurnTableHelper::ChangeStarCount(stars, true);
        PropsHelper::SetProp(PropID::Glass, magnifiers);
    };
}

// Makes the chain's first task one that is done and pays 700 coins.
void FinishMuseumTask() {
    MuseumTaskConfig& task = ConfigurationManager::I().museumTaskConfig.at(0);
    task.taskType = MuseumTaskConfig::strokeCat;
    task.reward = {PropID::MuseumCoin, 700};
    MuseumTaskHelper::CompleteNewTask(MuseumTaskConfig::strokeCat);
}

void OpenMuseumReward(RewardsTest& test) {
    Opens(WindowID_MuseumTaskWindow, FinishMuseumTask)(test);
    test.Tap("UIMuseumTaskWindow/Complete");
    test.Wait(1.5);
}

std::vector<Payer> Payers() {
    const auto freeCards = [] { return KeyValueUtils::GetInt(SystemDefine::WEEKCARD_FREE_COUNT); };
    const auto finishTask = [] { TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound, "20"); };
    const auto reachGoal = [] { KeyValueUtils::SetInt(SystemDefine::AD_SHORTGOAL_INTERSTITIAL, 5); };
    const auto sendGift = [](RewardsTest& test) {
        test.host.Send(SystemDefine::SpecialGift, 0, R"([{"id": "43025", "num": "4"}])");
        test.Frames(2);
    };
    const auto timers = Count(PropID::Timer);
    const auto magnifiers = Count(PropID::Glass);
    const auto scanners = Count(PropID::Scanner);
    return {
        {"CheckIn", Opens(WindowID_DailyBonus), "UIDailyBonusWindow/CheckIn", false, timers, 1, WindowID_DailyBonus},
        {"CheckInByVideo", Opens(WindowID_DailyBonus), "UIDailyBonusWindow/Video", true, timers, 2,
         WindowID_DailyBonus},
        {"BoughtCard", Opens(WindowID_WeekCardWindow, [] { WeekCard::bought.Start(); }), "Cards/Bought/Get", false,
         magnifiers, 5, WindowID_WeekCardWindow},
        {"FreeCard", Opens(WindowID_WeekCardWindow, [] { WeekCard::free.Start(); }), "Cards/Free/Get", false,
         magnifiers, 1, WindowID_WeekCardWindow},
        {"FreeCardByVideo", Opens(WindowID_WeekCardWindow), "Cards/Free/Buy", true, freeCards, 1,
         WindowID_WeekCardWindow},
        {"WheelByStars", Opens(WindowID_TurnTableWindow, Wheel(6, 0)), "ByStars", false, scanners, 3,
         WindowID_TurnTableWindow},
        {"WheelByMagnifier", Opens(WindowID_TurnTableWindow, Wheel(0, 1)), "ByMagnifier", false, scanners, 3,
         WindowID_TurnTableWindow},
        {"WheelByVideo", Opens(WindowID_TurnTableWindow, Wheel(0, 0)), "ByVideo", true, scanners, 3},
        {"Package", Opens(WindowID_Package, {}, PackageContextData{}), "watchBtn", true, timers, 1},
        {"PackageB", Opens(WindowID_PackageB, {}, PackageContextData{}), "watchBtn", true, timers, 1},
        {"CompactShop", Opens(WindowID_Shop_headline), "FreeTimer", true, timers, 1},
        {"Task", Opens(WindowID_Task, finishTask), "Task_1012/Button", false, timers, 1, WindowID_Task},
        {"MuseumTask", Opens(WindowID_MuseumTaskWindow, FinishMuseumTask), "UIMuseumTaskWindow/Complete", false, Coins,
         700, WindowID_MuseumTaskWindow},
        {"MuseumTaskByVideo", OpenMuseumReward, "UIMuseumTaskRewardWindow/Double", true, Coins, 700},
        {"AdGoal", Opens(WindowID_ADShortTermGoalWindow, reachGoal, ADShortTermGoalWindowContextData{}), nullptr, false,
         magnifiers, 1, WindowID_ADShortTermGoalWindow},
        {"Gift", sendGift, nullptr, false, scanners, 4},
    };
}

TEST_P(InterruptionsTest, PaysExactlyOnce) {
    ExpectOnePayment();
}

TEST_F(RewardsTest, AMuseumTaskIsDoubledOnceAlsoAfterARestartDuringItsVideo) {
    OpenMuseumReward(*this);
    const int coins = Coins();
    host.On(SystemDefine::IncentiveVideo, R"({"return": true})");
    Tap("UIMuseumTaskRewardWindow/Double");
    StartAgain();
    for (int answer = 0; answer < 2; ++answer) {
        host.Send(SystemDefine::IncentiveVideo, 1, ToJsonText(IncentiveVideoMessage{AdDefine::AD_MuseumTaskDouble}));
        Frames(2);
        EXPECT_EQ(Coins(), coins + 700);
    }
}

INSTANTIATE_TEST_SUITE_P(, InterruptionsTest, testing::ValuesIn(Cases(Payers())), NameOfCase);

} // namespace
} // namespace vistrel

// Every window that pays meets every interruption, and pays exactly once.

#include "core/base/KeyValueUtils.h"
#include "core/base/StoredRecord.h"
#include "core/config/ConfigurationManager.h"
#include "engine/data/Files.h"
#include "engine/ui/Button.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/player/WeekCard.h"
#include "shell/shop/RewardsTest.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/contexts/OfferContexts.h"

#include <filesystem>

namespace vistrel {
namespace {

struct Payer {
    const char* name;
    // Makes the reward due and opens its window.
    std::function<void(RewardsTest&)> open;
    const char* button; // none: showing the window is what pays
    bool needsVideo;
    // What it pays, as one number.
    std::function<int()> balance;
    int amount;
    // The window in which the same reward could be asked for again, if there is one.
    WindowID again = WindowID_Invaild;
};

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

enum class Interruption { WindowClosed, PressedTwice, VideoRefused, VideoAnsweredTwice, GameKilled, ClockSetBack };
constexpr const char* interruptionNames[] = {"WindowClosed",       "PressedTwice", "VideoRefused",
                                             "VideoAnsweredTwice", "GameKilled",   "ClockSetBack"};

struct Case {
    Payer payer;
    Interruption interruption;
};

std::vector<Case> Cases() {
    using enum Interruption;
    std::vector<Case> cases;
    for (const Payer& payer : Payers()) {
        for (const Interruption each : {WindowClosed, GameKilled, ClockSetBack})
            cases.push_back({payer, each});
        if (payer.button)
            cases.push_back({payer, PressedTwice});
        if (payer.needsVideo)
            cases.insert(cases.end(), {{payer, VideoRefused}, {payer, VideoAnsweredTwice}});
    }
    return cases;
}

class InterruptionsTest : public RewardsTest, public testing::WithParamInterface<Case> {
protected:
    void Press() {
        if (const Node* button = payer.button ? Find(payer.button) : nullptr)
            button->Get<Button>()->Click();
    }

    // Only what is on the disk now is left to the next start.
    void Kill() {
        namespace fs = std::filesystem;
        const std::string copy = dataFolder + ".killed";
        fs::copy(dataFolder, copy, fs::copy_options::recursive);
        app.reset();
        clock = nullptr;
        fs::remove_all(dataFolder);
        fs::rename(copy, dataFolder);
        StartAgain();
        Wait(1.5);
    }

    const Payer& payer = GetParam().payer;
};

TEST_P(InterruptionsTest, PaysExactlyOnce) {
    int before = payer.balance();
    payer.open(*this);
    if (payer.button) {
        before = payer.balance();
        ASSERT_TRUE(Find(payer.button));
    }

    switch (GetParam().interruption) {
    case Interruption::WindowClosed:
        host.On(SystemDefine::IncentiveVideo, R"({"usual": true, "after": 1})");
        Press();
        CloseAll();
        break;
    case Interruption::PressedTwice:
        Press();
        Press();
        break;
    case Interruption::VideoRefused:
        host.Script(R"({"notices": "refuse"})");
        Press();
        Wait(1);
        EXPECT_EQ(payer.balance(), before);
        host.Script(R"({"notices": "accept"})");
        Press();
        break;
    case Interruption::VideoAnsweredTwice:
        host.On(SystemDefine::IncentiveVideo, R"({"usual": true, "times": 2})");
        Press();
        break;
    case Interruption::GameKilled:
        Press();
        Frames(3);
        Kill();
        break;
    case Interruption::ClockSetBack:
        Press();
        Frames(3);
        clock->SetUtcMillis(clock->UtcMillis() - int64_t{3000} * secondsPerDay);
        StartAgain();
        break;
    }
    Wait(1.5);
    EXPECT_EQ(payer.balance(), before + payer.amount);

    if (payer.again != WindowID_Invaild) {
        CloseAll();
        Open(payer.again, ADShortTermGoalWindowContextData{});
        Press();
        Wait(0.5);
        EXPECT_EQ(payer.balance(), before + payer.amount);
    }
}

INSTANTIATE_TEST_SUITE_P(, InterruptionsTest, testing::ValuesIn(Cases()), [](const auto& info) {
    return Concat(info.param.payer.name, "_", interruptionNames[static_cast<int>(info.param.interruption)]);
});

} // namespace
} // namespace vistrel

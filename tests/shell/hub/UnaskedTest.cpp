// All that comes unasked, at every moment at which it could disturb: it waits its turn, is not lost, and comes once.

#include "engine/data/Settings.h"
#include "shell/ads/AdManager.h"
#include "shell/guides/EndGuide.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/menu/MenuTest.h"
#include "shell/player/NotifyHelper.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

struct News {
    const char* name;
    WindowID window;
    void (*arrive)(GameTest& test);
};

void WatchVideos(GameTest& test, int count) {
    for (int i = 0; i < count; ++i) {
        AdManager::I().ShowAdVideo(AdDefine::AD_DecodeTrigger);
        test.Frames(3);
    }
}

constexpr News news[] = {
    {"Gift", WindowID_GiftWindow,
     [](GameTest& test) { test.host.Send(SystemDefine::SpecialGift, 0, R"([{"id": "43025", "num": "2"}])"); }},
    {"CodeOutsideTheGame", WindowID_AcquireItem,
     [](GameTest& test) { test.host.Send(SystemDefine::ConversionCode, 1, R"([{"id": "43001", "num": "3"}])"); }},
    {"PurchaseOfAnEarlierRun", WindowID_AcquireItem,
     [](GameTest& test) { test.host.Send(SystemDefine::PurchaseCode, 0, "inapp_find_1"); }},
    {"OfferAfterTheThirdVideo", WindowID_PurchaseWindow, [](GameTest& test) { WatchVideos(test, 3); }},
    {"GoalOfAds", WindowID_ADShortTermGoalWindow,
     [](GameTest&) {
         AdManager::I().ShowADShortTermGoalWindow(1);
         AdManager::I().ShowADShortTermGoalWindow(1);
     }},
    {"Notifications", WindowID_OpenNotify,
     [](GameTest& test) {
         test.host.On(SystemDefine::CheckNotifyOpen, R"({"return": false})");
         Settings::I().Override("popups.unasked", true);
         NotifyHelper::ShowOpenNotifyWindow(2);
     }},
    {"FinishedTask", WindowID_TaskTip,
     [](GameTest&) {
         TaskTipManager::I().CanPushMainTask = true;
         TaskHelper::UpdateTaskProcess(TaskTarget::CheckIn, "1");
     }},
};

enum class Moment { InTheMenu, DuringAGuide, InATimedLevel, OverAPopup };
constexpr const char* momentNames[] = {"InTheMenu", "DuringAGuide", "InATimedLevel", "OverAPopup"};

class UnaskedTest : public MenuTest, public testing::WithParamInterface<std::tuple<News, Moment>> {
protected:
    void Begin() {
        switch (moment) {
        case Moment::InTheMenu:
            break;
        case Moment::DuringAGuide:
            GameCenterController::I().GetTutorialWindow().ShowWindow({.index = MenuGuides::menu});
            break;
        case Moment::InATimedLevel:
            Windows().ShowWindow(WindowID_LimitTimeMode);
            break;
        case Moment::OverAPopup:
            Windows().ShowWindow(WindowID_Settting);
            break;
        }
        Wait(2);
    }

    void End() {
        if (moment == Moment::DuringAGuide)
            EndGuide();
        else if (moment == Moment::InATimedLevel)
            GameCenterController::I().ReturnToMenuWindow();
        else if (moment == Moment::OverAPopup)
            Windows().CloseWindow(WindowID_Settting);
    }

    const News& thing = std::get<News>(GetParam());
    const Moment moment = std::get<Moment>(GetParam());
};

TEST_P(UnaskedTest, WaitsItsTurnAndComesOnce) {
    Start();
    const auto isShown = [this] { return Windows().HasWindowShown(thing.window); };
    Begin();
    thing.arrive(*this);
    if (moment != Moment::InTheMenu) {
        EXPECT_FALSE(RunUntil(isShown, 3));
        End();
    }
    ASSERT_TRUE(RunUntil(isShown, 4));
    Wait(0.5);
    Windows().CloseWindow(thing.window);
    ASSERT_TRUE(RunUntil([&] { return !isShown(); }));
    EXPECT_FALSE(RunUntil(isShown, 3));
}

INSTANTIATE_TEST_SUITE_P(, UnaskedTest,
                         testing::Combine(testing::ValuesIn(news),
                                          testing::Values(Moment::InTheMenu, Moment::DuringAGuide,
                                                          Moment::InATimedLevel, Moment::OverAPopup)),
                         [](const auto& info) {
                             return Concat(std::get<News>(info.param).name, "_",
                                           momentNames[static_cast<int>(std::get<Moment>(info.param))]);
                         });

class UnaskedQueueTest : public MenuTest {};

TEST_F(UnaskedQueueTest, OneAtATimeInTheirOrderWithoutThoseThatAreNoLongerDue) {
    Start();
    const auto show = [](WindowID id) {
        return [id] {
            Windows().ShowWindow(id, CommonTipWindowContextData{});
            return true;
        };
    };
    std::optional<Object> owner(std::in_place);
    UnaskedQueue& queue = UnaskedQueue::I();
    queue.Add(Owner::None(), [] { return false; });
    queue.Add(*owner, show(WindowID_Settting));
    queue.Add(Owner::None(), []() -> bool { throw std::runtime_error("no such present"); });
    queue.Add(Owner::None(), show(WindowID_CommonTip));
    queue.Add(Owner::None(), show(WindowID_CommunityWindow));
    owner.reset();
    ExpectError("no such present");

    ASSERT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_CommonTip); }, 2));
    Wait(2);
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_CommunityWindow));
    Windows().CloseWindow(WindowID_CommonTip);
    EXPECT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_CommunityWindow); }, 2));
    EXPECT_FALSE(Windows().GetGameWindow(WindowID_Settting));
    EXPECT_FALSE(queue.IsIdle());
}

} // namespace
} // namespace vistrel

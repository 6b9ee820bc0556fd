// All that comes unasked, at every moment at which it could disturb: it waits its turn, is not lost, and comes once.

#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/data/Settings.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/stories/DetectiveManager.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/guides/EndGuide.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/menu/MenuTest.h"
#include "shell/player/NotifyHelper.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {
namespace {

struct News {
    const char* name;
    WindowID window; // none for a guide
    void (*arrive)(GameTest& test);
    bool coversPopups = false;
};

void WatchVideos(GameTest& test, int count) {
    for (int i = 0; i < count; ++i) {
        AdManager::I().ShowAdVideo(AdDefine::AD_DecodeTrigger);
        test.Frames(3);
    }
}

// A folder stands in the place of the file.
void FailToSave(GameTest& test) {
    const std::string path = test.dataFolder + "/BWMapSave.json";
    files::MakeFolder(path + "/with something in it");
    test.ExpectError("Is a directory");
    SaveStore::I().Write(path, Json::Object());
}

constexpr News news[] = {
    {"Gift", WindowID_GiftWindow,
     [](GameTest& test) { test.host.Send(SystemDefine::SpecialGift, 0, R"([{"id": "43025", "num": "2"}])"); }, true},
    {"PurchaseOfAnEarlierRun", WindowID_AcquireItem,
     [](GameTest& test) { test.host.Send(SystemDefine::PurchaseCode, 0, "inapp_find_1"); }, true},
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
    {"TroubleWithASave", WindowID_CommonTip, FailToSave},
    {"CheckIn", WindowID_DailyBonus,
     [](GameTest&) {
         Settings::I().Override("popups.unasked", true);
         if (UIMenuWindow::Find()->IsShown())
             UIMenuWindow::Find()->ShowWindow({});
     }},
    {"GuideOfTheMenu", WindowID_Invaild,
     [](GameTest&) {
         SystemDefine::ResetTutorial(MenuGuides::decodeEnter);
         MenuGuides::StartTutorial(MenuGuides::decodeEnter);
     }},
};

enum class Moment { InTheMenu, DuringAGuide, InATimedLevel, InAStory, OverAPopup };
constexpr const char* momentNames[] = {"InTheMenu", "DuringAGuide", "InATimedLevel", "InAStory", "OverAPopup"};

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
        case Moment::InAStory:
            Story().open("01");
            ASSERT_TRUE(RunUntil(Story().isInPlay, 60));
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
        else if (moment == Moment::InAStory)
            stories::DetectiveManager::I().BackToMain();
        else if (moment == Moment::OverAPopup)
            Windows().CloseWindow(WindowID_Settting);
    }

    bool IsShown() const {
        return thing.window == WindowID_Invaild
                   ? !SystemDefine::HasTutorial(MenuGuides::decodeEnter) && GameCenterController::I().TutorialWindow()
                   : Windows().HasWindowShown(thing.window);
    }

    void Close() {
        if (thing.window == WindowID_Invaild)
            EndGuide();
        else
            Windows().CloseWindow(thing.window);
    }

    static const ScriptVocabulary::Mode& Story() { return ScriptVocabulary::I().modes.at("stories"); }

    const News& thing = std::get<News>(GetParam());
    const Moment moment = std::get<Moment>(GetParam());
};

TEST_P(UnaskedTest, WaitsItsTurnAndComesOnce) {
    Start();
    const auto isShown = [this] { return IsShown(); };
    Begin();
    thing.arrive(*this);
    if (moment != Moment::InTheMenu && !(moment == Moment::OverAPopup && thing.coversPopups)) {
        EXPECT_FALSE(RunUntil(isShown, 3));
        End();
    }
    ASSERT_TRUE(RunUntil(isShown, 4));
    Wait(0.5);
    Close();
    ASSERT_TRUE(RunUntil([&] { return !isShown(); }));
    EXPECT_FALSE(RunUntil(isShown, 3));
}

INSTANTIATE_TEST_SUITE_P(, UnaskedTest,
                         testing::Combine(testing::ValuesIn(news),
                                          testing::Values(Moment::InTheMenu, Moment::DuringAGuide,
                                                          Moment::InATimedLevel, Moment::InAStory, Moment::OverAPopup)),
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

// It does not wait, and a guide's mask would take the tap on its only button.
TEST_F(UnaskedQueueTest, ALatePurchaseThatWasAskedForCanBeCollectedDuringAGuide) {
    Start();
    GameCenterController::I().GetTutorialWindow().ShowWindow({.index = MenuGuides::decodeEnter});
    Wait(2);
    PurchaseManager::I().Request({.order_id = "inapp_find_1"});
    host.Send(SystemDefine::PurchaseCode, 0, "inapp_find_1");
    Tap("UIAcquireItemWindow/Collect");
    EXPECT_TRUE(RunUntil([] { return !Windows().HasWindowShown(WindowID_AcquireItem); }));
    EXPECT_TRUE(GameCenterController::I().TutorialWindow());
}

} // namespace
} // namespace vistrel

#include "core/base/SystemDefine.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "engine/draw/Screen.h"
#include "modes/museum/MuseumUpkeep.h"
#include "shell/hub/HubTest.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TaskContexts.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

using HubServicesTest = StartedHubTest;

TEST_F(HubServicesTest, TheClickGateOpensAgainAfterItsInterval) {
    EXPECT_TRUE(Hub().CanClickBtn());
    Wait(0.25);
    EXPECT_FALSE(Hub().CanClickBtn());
    Wait(0.1);
    EXPECT_TRUE(Hub().CanClickBtn());
}

TEST_F(HubServicesTest, TheBackKeyObeysTheGatesAndGoesToTheFrontWindowBeforeASubGame) {
    Windows().ShowWindow(WindowID_AcquireItem);
    Hub().CanPopWindowTwo.Hold(Window(WindowID_AcquireItem));
    Back();
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_AcquireItem}));

    Hub().ShowShopWindow({});
    for (PopupGate* gate : {&Hub().CanPopWindow, &Hub().CanPopWindowTwo}) {
        const Object tutorial;
        gate->Hold(tutorial);
        Back();
    }
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_AcquireItem, WindowID_Shop2Window}));

    int left = 0;
    Hub().IsInMainGame = false;
    Hub().returnLogicAction.Set(Hub(), [&] { ++left; });
    Back();
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_AcquireItem})) << "a window holds its gate for itself alone";
    EXPECT_EQ(left, 0);
    Windows().HideWindowDirectly(WindowID_AcquireItem);
    Frames();
    Back();
    EXPECT_EQ(left, 1);
    Hub().returnLogicAction.Clear();
    Back();
    EXPECT_EQ(Shown(), WindowIDs{WindowID_Menu});
}

struct LevelStandIn : StandIn, ILevelWindow {
    void Pause() override {}
    void SkipIncentiveADOnce() override {}
    bool PlaysOnBehindWindows() const override { return ID() == WindowID_FourthMode; }
};

TEST_F(HubServicesTest, WhatIsPlayedStandsStillBehindOtherWindows) {
    const Component& played = Scene::Root().AddChild("Played").Add<Component>();
    Replace<LevelStandIn>(WindowID_SixthMode);
    Replace<LevelStandIn>(WindowID_FourthMode);
    const struct {
        WindowID below;
        bool isInMainGame;
        WindowID above;
        bool standsStill;
    } cases[] = {
        {WindowID_SixthMode, true, WindowID_Pause, true},    {WindowID_SixthMode, true, WindowID_GiftWindow, true},
        {WindowID_SixthMode, true, WindowID_Tooltip, false}, {WindowID_FourthMode, true, WindowID_Pause, false},
        {WindowID_Menu, true, WindowID_Shop2Window, false},  {WindowID_Menu, false, WindowID_Shop2Window, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        Hub().IsInMainGame = c.isInMainGame;
        Windows().HideAllShownWindow(true);
        Windows().ShowWindow(c.below);
        EXPECT_FALSE(played.StandsStill());
        Windows().ShowWindow(c.above, TooltipContextData{});
        EXPECT_EQ(played.StandsStill(), c.standsStill);
        EXPECT_FALSE(Windows().GetGameWindow(c.above)->StandsStill());
        Windows().HideWindowDirectly(c.above);
        EXPECT_FALSE(played.StandsStill());
    }
}

TEST_F(HubServicesTest, EachReturnClearsTheScreenForItsList) {
    const struct {
        Action leave;
        WindowIDs shown;
        bool opensGates, resumesTasks;
    } cases[] = {
        {[] { Hub().ReturnToMenuWindow(); }, {WindowID_Menu}, true, true},
        {[] { Hub().ReturnToChapterWindow(); }, {WindowID_Chapter}, true, true},
        {[] { Hub().ReturnToMenuWindow_Delay(0.5); }, {WindowID_Menu}, false, true},
        {[] { Hub().ReturnToFestivalWindow(11); }, {WindowID_HalloweenThemeWindow}, true, false},
        {[] { Hub().ReturnToFestivalWindow(12); }, {WindowID_ChristmasThemeWindow}, true, false},
        {[] { Hub().ReturnToFestivalWindow(5); }, {}, true, false},
    };
    for (const auto& way : cases) {
        SCOPED_TRACE(&way - cases);
        Windows().ShowWindow(WindowID_SixthMode);
        Windows().ShowWindow(WindowID_Pause);
        Hub().CanPopWindow.Hold(listener);
        TaskTipManager::I().CanShowTip = false;
        host.ClearTraffic();

        way.leave();
        Wait(0.6);
        EXPECT_EQ(Shown(), way.shown);
        EXPECT_EQ(Hub().CanPopWindow.IsOpen(), way.opensGates);
        EXPECT_EQ(TaskTipManager::I().CanShowTip, way.resumesTasks);
        EXPECT_EQ(host.Count(1025), way.resumesTasks);
    }
}

TEST_F(HubServicesTest, TheNextLevelFollowsItsLoadingScreenUnlessThePlayerLeaves) {
    Hub().EnterNextLevel(nullptr, 1, {});
    EXPECT_EQ(Shown(), WindowIDs{WindowID_Menu});

    Windows().ShowWindow(WindowID_SixthMode);
    Hub().EnterNextLevel(Window(WindowID_SixthMode), 1, {ChapterContextData{.chapterId = 8}});
    Wait(1);
    EXPECT_EQ(Shown(), (WindowIDs{WindowID_Menu, WindowID_Load}));
    Wait(0.2);
    ASSERT_TRUE(Window(WindowID_SixthMode));
    EXPECT_EQ(Window(WindowID_SixthMode)->context.Get<ChapterContextData>().chapterId, 8);

    Hub().EnterNextLevel(Window(WindowID_SixthMode), 1, {});
    Hub().ReturnToMenuWindow();
    Wait(2);
    EXPECT_EQ(Shown(), WindowIDs{WindowID_Menu});
}

TEST_F(HubServicesTest, ALevelThatFailsToOpenLeadsBackToTheMenu) {
    struct BrokenLevel : StandIn, ILevelWindow {
        void ShowWindow(const WindowContext&) override { throw std::runtime_error("no picture"); }
        void Pause() override {}
        void SkipIncentiveADOnce() override {}
    };
    ExpectError("no picture");
    Replace<BrokenLevel>(WindowID_SixthMode);
    Hub().CanPopWindow.Hold(listener);
    Windows().ShowWindow(WindowID_SixthMode);
    Windows().HideWindowDirectly(WindowID_Menu);
    Frames(2);
    EXPECT_EQ(Shown(), WindowIDs{WindowID_Menu});
    EXPECT_TRUE(Hub().CanPopWindow.IsOpen());
}

TEST_F(HubServicesTest, BoosterListenersHearTheirOwnAndGeneralOnesAll) {
    std::string heard;
    for (const auto& [id, letter] : {std::pair{PropID::Glass, 'g'}, {PropID::Timer, 't'}, {PropID::Scanner, 's'}})
        Hub().AddPropChangeListener(PlAreaID::FindLarge, id, listener, [&, letter = letter] { heard += letter; });
    Hub().AddPropChangeListener(listener, [&] { heard += '.'; });
    for (const int id : {PropID::Glass, PropID::Timer, PropID::Scanner, PropID::PetCoin})
        PropsHelper::ChangeProp(id, 1);
    Hub().RemovePropChangeListener(PlAreaID::FindLarge);
    PropsHelper::ChangeProp_Glass(1);
    EXPECT_EQ(heard, "g.t.gs...");
}

TEST_F(HubServicesTest, NativeAdsKeepTheirCoolDownAndTheirChance) {
    const auto shown = [&](int tries, int secondsApart) {
        host.ClearTraffic();
        for (int i = 0; i < tries; ++i) {
            clock->Skip(secondsApart);
            TimeUtility::UpdateTime();
            Hub().ShowTypeNativeAd(NativeADType::GoalWindow, 300);
        }
        return host.Count(1076);
    };
    EXPECT_EQ(shown(6, 20), 3) << "a refusal does not begin the 30 seconds anew";
    PersistentDate::SaveTimestamp("GoalWindow", PersistentDate::GetCurrentTimestamp() + 1'000'000);
    EXPECT_EQ(shown(2, 31), 1) << "a date that lies ahead counts as now";
    NativeADOnlineParam& param = OnlineParaManager::I().nativeADparams.goalWindow;
    param.probability = 25;
    EXPECT_NEAR(shown(400, 31), 100, 30);
    param.valid = false;
    EXPECT_EQ(shown(50, 31), 0);
}

TEST_F(HubServicesTest, RemindersGoToTheHostWhenTheGameLosesTheFocus) {
    Screen::I().onFocus.Emit(true);
    EXPECT_TRUE(host.ReceivedKeys().empty());
    Screen::I().onFocus.Emit(false);
    EXPECT_EQ(host.ReceivedKeys(), std::vector{1079});
}

TEST_F(HubServicesTest, TaskTipsWaitForTheLevelsEndAndComeOneAtATime) {
    TaskTipManager::I().CanPushMainTask = true;
    TaskTipManager::I().CanShowTip = false;
    using enum TaskHelper::TaskType;
    for (const auto& [type, id, value] : {std::tuple{Main, 1, "a"}, {Main, 2, "b"}, {Pet, 3, "c"}, {Main, 1, "d"}})
        TaskTipEvent::Trigger({TaskTipEvent::PushEvent, type, {.taskId = id}, value});
    TaskTipManager::I().CanPushPetTask = true;
    TaskTipEvent::Trigger({TaskTipEvent::PushEvent, Pet, {.taskId = 4}, "e"});
    Frames(5);
    EXPECT_FALSE(Window(WindowID_TaskTip));

    // None of them reports its end, as happens when a window is swept away.
    TaskTipManager::I().CanShowTip = true;
    std::string tips;
    for (Wait(1); Window(WindowID_TaskTip); Wait(1)) {
        tips += Window(WindowID_TaskTip)->context.Get<TaskTipContextData>().TaskTipEvent.CurrentValue;
        Windows().HideWindowDirectly(WindowID_TaskTip);
    }
    EXPECT_EQ(tips, "bde");
}

TEST_F(HubServicesTest, PetTasksAreToldOfFromTheStartAfterTheirLesson) {
    constexpr int petLesson = 7;
    SystemDefine::WriteMuseumTutorial(petLesson);
    EXPECT_FALSE(TaskTipManager::I().CanPushPetTask);
    Relaunch();
    EXPECT_TRUE(TaskTipManager::I().CanPushPetTask);
}

struct TwoPets : IMuseumResidents {
    bool HasPets() const override { return true; }
    MoodRule GetMoodRule() const override { return rule; }
    int64_t GetLastReduceMoodTime() override { return lastFall; }
    void NaturalReduceMood(int hours) override { Note(Concat("all-", hours)); }
    bool HaveEmptyMoodPet() override { return false; }
    std::optional<int> PickPetToFastReduce(std::optional<int> last) override { return last == 1 ? 2 : 1; }
    void MinusPetMood(int pet, int amount) override { Note(Concat(pet, '-', amount)); }
    void CheckAllAvatarState() override {}

    void Note(std::string_view what) { falls += Format("{0}@{1:F0} ", what, Time::Now()); }

    MoodRule rule{.onlineCD = 25, .onlineReduce = {20, 3}};
    int64_t lastFall = TimeUtility::TickCount() - 2 * DateTime::secondsPerHour + 30;
    std::string falls;
};

TEST_F(HubServicesTest, MoodsFallByTurnsAndAllAfterTwoHours) {
    TwoPets pets;
    MuseumUpkeep::I().SetResidents(listener, pets);
    Wait(63);
    EXPECT_EQ(pets.falls, "1-3@0 2-3@20 1-3@40 2-3@60 all-2@62 ");
}

TEST_F(HubServicesTest, AMoodRuleWithOneNumberIsReportedAndLeftOut) {
    ExpectError("onlineReduce");
    TwoPets pets;
    pets.rule.onlineReduce = {20};
    MuseumUpkeep::I().SetResidents(listener, pets);
    Wait(1);
    EXPECT_EQ(pets.falls, "");
}

} // namespace
} // namespace vistrel

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "engine/Engine.h"
#include "engine/draw/Screen.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/ScrollView.h"
#include "modes/museum/MuseumTest.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/tutorials/LessonCommands.h"
#include "modes/museum/tutorials/UIFloorTutorialFirstWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using enum MuseumTutorials::Lesson;
using Overlay = UIFloorTutorialFirstWindow;

class Lessons : public MuseumTest {
public:
    Lessons() : MuseumTest(true) {}

    static int Current() { return MuseumTutorials::I().Current(); }
    static bool IsDone(int lesson) { return SystemDefine::CompletedMuseumTutorial(lesson); }

    // With all that so many decode levels hold.
    static void BeNew(int levelsWon) {
        for (int lesson = Opening; lesson <= Staff; ++lesson)
            SystemDefine::ResetMuseumTutorial(lesson);
        ScriptVocabulary::I().values.at("museum.won").set("", Concat(levelsWon));
    }

    // A floor is built by the trusted clock.
    void Obey() {
        if (Config().GetWebMuseumFloorInfosForID(1)->showTime)
            Skip(5);
        ObeyLesson(*this);
    }

    void Follow(int lesson) {
        ASSERT_TRUE(RunUntil([&] { return Current() == lesson; })) << lesson;
        for (int step = 0; step < 30 && Current() == lesson; ++step)
            Obey();
        ASSERT_NE(Current(), lesson);
    }

    static void BeAway(int seconds) {
        constexpr int frameSeconds = 5;
        for (int past = 0; past < seconds; past += frameSeconds)
            Engine::I().Frame(frameSeconds);
    }

    // Away from what the next lesson points at.
    void LookAtTheRoof() { WaitFor("FreeLayout").SetY(-100'000); }

    // At every step the time of a visitor runs out, and the player pauses for five minutes.
    void FollowSlowly(int lesson) {
        ASSERT_TRUE(RunUntil([&] { return Current() == lesson; })) << lesson;
        for (int step = 0; step < 30 && Current() == lesson; ++step) {
            const Ref<Overlay> overlay = GameCenterController::I().MuseumTutorialWindow();
            ASSERT_TRUE(RunUntil([&] { return !overlay || overlay->AskedGesture() != Overlay::Gesture::None; }, 60));
            if (!overlay)
                break;
            Skip(60);
            Frames(2);
            BeAway(300);
            ASSERT_EQ(Current(), lesson) << "step " << step;
            Obey();
        }
        ASSERT_NE(Current(), lesson);
    }

    // He gets away during the next lesson, and the museum tells of it afterwards.
    static void SendThief() { ScriptVocabulary::I().values["museum.event"].set("", "thief"); }

    // Once the front window's close button can be pressed.
    void Decline() {
        Wait(0.7);
        Back();
    }

    void MeetThief() {
        WaitForNews(WindowID_MuseumThiefEventWindow);
        Decline();
        WaitUntilGone("UIMuseumThiefEventWindow");
    }

    void ExpectFreedom() {
        EXPECT_EQ(Current(), 0);
        EXPECT_FALSE(Find("UIFloorTutorialFirstWindow"));
        EXPECT_TRUE(GameCenterController::I().CanPopWindowTwo.IsOpen());
        EXPECT_FALSE(Profit().IsTutorial);
        EXPECT_TRUE(Profit().CanSelectCoin);
        const ScrollView& floors = *Page().GetNode().Field<ScrollView>("Floors");
        EXPECT_TRUE(floors.vertical && floors.IsEnabled());
    }
};

TEST_F(Lessons, TheOpeningResumesAfterARestartInEachOfItsStages) {
    BeNew(3);
    const std::pair<std::function<bool()>, const char*> stages[] = {
        {[] { return Config().GetWebMuseumFloorInfosForID(1)->showTime; }, "Stand_101/unlockButton"},
        {[] { return Stand(1101).unlock; }, "Stand_101/levelAndPutBtn"},
        {[] { return Stand(1101).isPlace; }, "Stand_101/levelAndPutBtn"},
        {[] { return Stand(1101).level == 2; }, "Stand_101/levelAndPutBtn"}};
    Enter();
    EXPECT_EQ(Balance(), 20);
    for (const auto& [isReached, next] : stages) {
        for (int step = 0; step < 4 && !isReached(); ++step)
            Obey();
        ASSERT_TRUE(isReached()) << next;
        StartAgain();
        Skip(5);
        Enter();
        ASSERT_EQ(Current(), Opening) << next;
        EXPECT_FALSE(Find("UIMuseumOfflineProfitWindow"));
        const Node& hand = WaitFor("UIFloorTutorialFirstWindow/handImg");
        EXPECT_LT((MiddlePixel(hand) - MiddlePixel(WaitFor(next))).Length(), 2) << next;
    }
    Follow(Opening);
    EXPECT_EQ(Stand(1101).level, 3);
    EXPECT_TRUE(Reported("1-7"));
    EXPECT_EQ(Current(), Funds);

    // The hand that sweeps over the coins follows them into another window size.
    Screen::I().pixelSize = {1920, 1080};
    Obey();
    WaitFor("UIFloorTutorialFirstWindow/handImg");
    Screen::I().pixelSize = {1080, 1920};
    Frames(3);
    const auto isOutside = [] {
        const Node* hand = Find("UIFloorTutorialFirstWindow/handImg"); // until the coins have been collected
        return hand && !Rect{{}, Screen::I().pixelSize}.Contains(MiddlePixel(*hand));
    };
    EXPECT_FALSE(RunUntil(isOutside, 2.5));
}

TEST_F(Lessons, OnlyTheTargetTakesTapsAndATopUpGivesItsWholeAmount) {
    BeNew(3);
    Profit().AddCoin(19);
    Enter();
    EXPECT_EQ(Balance(), 39);
    WaitFor("handImg");
    TapAt(MiddlePixel(WaitFor("BottomContainer/decode")));
    Back();
    Wait(1);
    EXPECT_TRUE(Page().IsRunning());
    EXPECT_EQ(Windows().CurrentWindow(), WindowID_Menu);
    EXPECT_TRUE(Find("startImage"));
    EXPECT_TRUE(Page().CheckTutorials(false));
    EXPECT_EQ(Balance(), 39);
}

TEST_F(Lessons, APlayerWithoutExhibitsGetsThroughTheFirstThree) {
    BeNew(0);
    Enter();
    for (const int lesson : {Opening, Funds, FirstFrame}) {
        Follow(lesson);
        EXPECT_TRUE(IsDone(lesson));
    }
    EXPECT_TRUE(Reported("2-2"));
    EXPECT_TRUE(Stand(1201).unlock);
    ExpectFreedom();
}

TEST_F(Lessons, AMuseumWithASecondFloorNeedsNoneOfTheFirstFour) {
    BeNew(0);
    Furnish(2);
    Enter();
    for (int lesson = Opening; lesson <= Staff; ++lesson)
        EXPECT_TRUE(IsDone(lesson)) << lesson;
    EXPECT_EQ(Balance(), 0);
    ExpectFreedom();
}

TEST_F(Lessons, ADueOneComesBeforeTheTimeAwayAndOneOnPetsBeforeNewSets) {
    MuseumEventManager::I().SkipTutorial();
    const auto comeBack = [&] {
        Leave();
        Frames();
        Skip(18'000);
        Menu().GotoTargetPanel(PanelID::Museum);
    };
    Furnish(1);
    Enter();
    const double before = Balance();
    SystemDefine::ResetMuseumTutorial(Staff);
    comeBack();
    ASSERT_TRUE(RunUntil([] { return Current() == Staff; }));
    Wait(1);
    EXPECT_FALSE(Find("UIMuseumOfflineProfitWindow"));
    EXPECT_EQ(Balance(), before) << "the next visit counts from here";

    SystemDefine::WriteMuseumTutorial(Staff);
    Furnish(2);
    SystemDefine::ResetMuseumTutorial(Pets);
    Config().webGroupInfos.infos.clear();
    for (const int due : {+Pets, 0}) {
        comeBack();
        WaitFor("UIMuseumOfflineProfitWindow");
        Back();
        Wait(3);
        EXPECT_EQ(Current(), due);
        EXPECT_EQ(Windows().HasWindowShown(WindowID_MuseumGroupTipWindow), !due);
    }
}

TEST_F(Lessons, TheSecondGenerationIsTaughtToo) {
    KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), "E");
    StartAgain();
    MuseumEventManager::I().SkipTutorial();
    Furnish(2);
    Enter();
    Follow(Pets2);
    Follow(Staff2);
    ExpectFreedom();

    Tap("SupervisorBtn");
    Follow(FirstHire);
    EXPECT_TRUE(std::ranges::any_of(Config().avatar2Configs, [](const Avatar2Config& member) {
        return Avatar2Helper::GetAvatarState(member.id) == Avatar2Helper::State::Working;
    }));
    Back();
    WaitUntilGone("UIAvatar2WIndow");

    Tap("PetBtn");
    Follow(Feeding);
    int foods = 0;
    for (const Pet2_FoodConfig& food : Config().pet2_FoodConfigs)
        foods += PropsHelper::GetProp_Pet2Food(food.id);
    EXPECT_EQ(foods, 9); // ten drawn, one eaten
    ExpectFreedom();
}

// Upright; nearly square; and with the floors side by side.
class LessonsBySize : public Lessons, public testing::WithParamInterface<Vec2> {
public:
    LessonsBySize() {
        options.engine.pixelSize = GetParam();
        StartAgain();
    }
};
INSTANTIATE_TEST_SUITE_P(, LessonsBySize, testing::Values(Vec2{540, 960}, Vec2{1100, 900}, Vec2{1600, 900}),
                         [](const auto& info) { return Concat(info.param.x, "x", info.param.y); });

TEST_P(LessonsBySize, TheyWaitForThePlayerAndVisitorsForThem) {
    BeNew(3);
    Enter();
    LookAtTheRoof();
    for (const int lesson : {Opening, Funds, FirstFrame})
        FollowSlowly(lesson);
    Decline();
    WaitUntilGone("UIMuseumTaskWindow");

    Stand(1102).unlock = true;
    LookAtTheRoof();
    Page().StartNextLesson();
    FollowSlowly(Staff);
    Tap("UIFloorSupervisorWindow/Close");
    Follow(Event);
    WaitForNews(WindowID_MuseumGroupTipWindow);
    Decline();

    const auto star = [] { return MuseumEventManager::I().CurrentVisitor(); };
    ASSERT_TRUE(RunUntil(star)) << "it has waited";
    star()->BtnClick();
    SystemDefine::WriteMuseumTutorial(Pets);
    Page().SetPetBtns();
    MuseumTutorials::I().Start({.index = Pets});
    FollowSlowly(Pets);
    FollowSlowly(FirstPet);
    WaitForNews(WindowID_MuseumStarEventWindow);
    ExpectFreedom();
    for (const char* lastStep : {"1-7", "2-2", "3-4", "4-3", "5-2", "7-2"})
        EXPECT_TRUE(Reported(lastStep)) << lastStep;
}

TEST_P(LessonsBySize, ThoseOfTheSecondGenerationWaitToo) {
    KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), "E");
    StartAgain();
    MuseumEventManager::I().SkipTutorial();
    Furnish(2);
    Enter();
    SendThief();
    FollowSlowly(Pets2);
    FollowSlowly(Staff2);
    MeetThief();
    for (const auto& [button, lesson] : {std::pair{"SupervisorBtn", FirstHire}, {"PetBtn", Feeding}}) {
        SendThief();
        Tap(button);
        FollowSlowly(lesson);
        MeetThief();
    }
    ExpectFreedom();
}

TEST_F(Lessons, AChainThatHasNoSuccessorEnds) {
    KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), "B");
    StartAgain();
    Furnish(1);
    Enter();
    Follow(Pets2);
    ExpectFreedom();
}

TEST_F(Lessons, TheTipOfADoneTaskWaitsForTheLessonThatTheSameTableBrings) {
    MuseumEventManager::I().SkipTutorial();
    Furnish(2);
    Stand(2101).unlock = false;
    const std::vector<MuseumTaskConfig>& chain = Config().museumTaskConfig;
    MuseumTaskHelper::ChangeCurrentTask(
        static_cast<int>(std::ranges::find(chain, "unlockTable_2101_1", &MuseumTaskConfig::taskName) - chain.begin()));
    Enter();
    SystemDefine::ResetMuseumTutorial(Pets);
    Page().GetStand(2, 101)->UnlockTable(false);
    ASSERT_TRUE(RunUntil([] { return Current() == Pets; }));
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_Tooltip)) << "under the lesson's veil";
    MuseumTutorials::I().Abort(Pets);
    EXPECT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_Tooltip); }));
}

TEST_F(Lessons, OneWhoseTargetIsMissingEndsByItself) {
    MuseumEventManager::I().SkipTutorial();
    Furnish(1);
    Enter();
    for (const int lesson : std::initializer_list<int>{0, Event, Decoration, Pets, FirstPet, Feeding, FirstHire, 14}) {
        SCOPED_TRACE(lesson);
        MuseumTutorials::I().Start({.index = lesson});
        Wait(lesson >= Event && lesson <= Pets ? 7 : 0.1);
        ExpectFreedom();
    }
}

TEST_F(Lessons, OneWhoseTargetIsCoveredEndsAndIsGivenUpTheSecondTime) {
    BeNew(3);
    Enter();
    for (const bool isGivenUp : {false, true}) {
        Obey();
        WaitFor("handImg");
        Windows().ShowWindow(WindowID_MuseumThingGroupWindow);
        ASSERT_TRUE(RunUntil([] { return Current() != Opening; }, 4));
        EXPECT_EQ(IsDone(Opening), isGivenUp);
        if (isGivenUp)
            break;
        ExpectFreedom();
        Back();
        WaitUntilGone("UIMuseumThingGroupWindow");
        EXPECT_TRUE(Page().CheckTutorials(false));
    }
}

TEST_F(Lessons, TheOneOnEventsEndsWithItsStarAndAllEndWithThePage) {
    Furnish(1);
    Enter();
    ASSERT_EQ(Current(), Event);
    WaitFor("handImg");
    Skip(61);
    Frames(3);
    ExpectFreedom();

    MuseumTutorials::I().Start({.index = Staff2});
    Leave();
    Frames(2);
    ExpectFreedom();
}

TEST_P(LessonsBySize, TheTwoThatNothingStartsWorkByTheirNumbers) {
    MuseumEventManager::I().SkipTutorial();
    Furnish(1);
    SystemDefine::WriteMuseumTutorial(Decoration);
    KeyValueUtils::SetFlag("StartFromMuseumTutorial_8-2");
    Config().GetStand(1101)->isPlace = false;
    Enter();
    MuseumTutorials::I().Start({.index = Decoration});
    Follow(Decoration);
    EXPECT_TRUE(Page().GetDecoration());
    Tap("decoratBackBtn");

    MuseumTutorials::I().Start({.index = StartFromMuseum});
    Follow(StartFromMuseum);
    EXPECT_TRUE(IsDone(StartFromMuseum));
    EXPECT_TRUE(KeyValueUtils::HasKey("StartFromMuseumTutorial_8-1"));
    EXPECT_FALSE(Page().IsRunning());
}

} // namespace
} // namespace vistrel::museum

#include "core/base/ABTests.h"
#include "core/config/PetMoodHelper.h"
#include "core/time/PersistentDate.h"
#include "engine/draw/Screen.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "modes/museum/MuseumResidents.h"
#include "modes/museum/MuseumTest.h"
#include "modes/museum/floors/Walkers.h"
#include "modes/museum/pets/Pet2Helper.h"
#include "modes/museum/pets/PetContexts.h"
#include "modes/museum/pets/PetStage.h"
#include "modes/museum/pets/PetTouchArea.h"
#include "modes/museum/pets/UIPet2Window.h"
#include "modes/museum/pets/UIPetGashaponWindow.h"
#include "modes/museum/windows/UIReduceTimeWindow.h"
#include "shell/player/PlayerTest.h"
#include "shell/player/TaskHelper.h"
#include "shell/shop/tasks/TaskItem.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr int jelly = 41001;
constexpr int toffee = 41002;
constexpr int biscuits = 44011; // the first pet's favourites
constexpr int salmon = 44013;
constexpr int egg = 44021;
constexpr int isVideoReadyKey = 1015;

// A museum that earns, whose lessons on pets are over, and in which no mood falls by itself.
class Pets : public MuseumTest {
public:
    explicit Pets(std::string_view option = "A") {
        KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), option);
        for (int lesson = 6; lesson <= 13; ++lesson)
            SystemDefine::WriteMuseumTutorial(lesson);
        if (option != "A")
            StartAgain();
        Config().musuemPetMoodConfigList = {{.number = 9, .onlineCD = 999, .onlineReduce = {999, 0}}};
        Furnish(1);
        Enter();
        EXPECT_GT(Income(1), 0);
    }

    static double Income(double seconds) { return Number(ProfitManager::AllFloorsProfitWithTime(1)) * seconds; }
    static int Stock(int food) { return PropsHelper::GetProp_Pet2Food(food); }
    static std::vector<PetItemModel>& Owned() { return Config().props.petItems; }

    void Do(const std::string& command, Script::Words words = {}) {
        ScriptVocabulary::I().commands.at(command).run(*this, words);
    }

    static PetItemModel Adopt(int petID, int mood) {
        Config().AcquirePet(petID);
        PetMoodHelper::SavePetMood(Owned().back(), mood);
        return Owned().back();
    }
};

class SecondPets : public Pets {
public:
    SecondPets() : Pets("E") {}

    static Pet2_PetSaveData& Ginger() { return *Config().GetPet2_PetSaveDataByID(1); }
    static auto Feed(int food) { return Pet2Helper::Feed(1, *Config().GetPet2_FoodConfigByID(food)); }

    void OpenFoodBag() {
        Tap("PetBtn");
        Tap("PetBag/Feed");
    }
};

// The first system

TEST_F(Pets, TheFirstCapsuleIsFreeAndTheNextTakesAVideo) {
    Tap("PetBtn");
    Tap("GashaponButton");
    Tap("UIPetGashaponWindow/Open");
    ASSERT_EQ(Owned().size(), 1u) << "it is stored before the machine moves";
    Back();
    Tap("UIAcquirePetWindow/Close");

    host.On(isVideoReadyKey, R"({"return": false})");
    Tap("UIPetGashaponWindow/Open");
    Wait(0.5);
    EXPECT_EQ(Owned().size(), 1u);
    Back();
    WaitUntilGone("UIPetGashaponWindow");
    EXPECT_TRUE(Find("UIPetWindow/Pet_1/Selected"));
    EXPECT_EQ(MuseumCommon::AcquirePetCount(), 1);
}

TEST_F(Pets, AVideoGivesItsPetAlsoWhenTheMachineHasGone) {
    KeyValueUtils::SetFlag("flag_firstOpenGashapon");
    Windows().ShowWindow(WindowID_PetGashaponWindow);
    WaitFor("UIPetGashaponWindow/Open").Get<Button>()->Click();
    ASSERT_TRUE(Owned().empty());
    Windows().HideWindowDirectly(WindowID_PetGashaponWindow);
    ASSERT_TRUE(RunUntil([] { return !Owned().empty(); }));
    EXPECT_TRUE(Config().GetPetDataConfigByPetID(Owned().front().petID));
    EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
}

TEST_F(Pets, EveryCopyThatIsOwnedMakesAPetRarer) {
    Config().MuseumPetPoolDataConfigs = {{.ID = 1, .PetIds = {jelly, toffee}, .weights = {10, 10}}};
    Adopt(jelly, 0);
    Adopt(jelly, 0);
    constexpr double draws = 4000;
    int toffees = 0;
    for (int i = 0; i < draws; ++i)
        toffees += UIPetGashaponWindow::LotteryPet() == toffee;
    EXPECT_NEAR(toffees / draws, 10 / 10.9, 0.015);
    Config().MuseumPetPoolDataConfigs = {{.ID = 1}};
    EXPECT_EQ(UIPetGashaponWindow::LotteryPet(), -1);
}

TEST_F(Pets, StrokesRaiseTheMoodAndPayWhenTheFingerLifts) {
    const PetItemModel pet = Adopt(jelly, 0);
    Tap("PetBtn");
    const struct {
        int mood, strokes, moodAfter;
        double seconds;
    } cases[] = {{100, 8, 140, 0.8}, {490, 8, 500, 0.2}, {500, 8, 500, 0}, {100, 3, 100, 0}};
    for (const auto& [mood, strokes, moodAfter, seconds] : cases) {
        SCOPED_TRACE(mood);
        PetMoodHelper::SavePetMood(pet, mood);
        Tap("UIPetWindow/Pet_1");
        const double before = Balance();
        Do("stroke", {Concat(strokes)});
        EXPECT_EQ(PetMoodHelper::GetPetMood(pet), moodAfter);
        EXPECT_FLOAT_EQ(WaitFor("Stage/Mood/Fill").Get<Image>()->fillAmount, moodAfter / 500.f);
        EXPECT_NEAR(Balance() - before, Income(seconds), 0.01);
        ASSERT_EQ(Windows().HasWindowShown(WindowID_PetMoodGetGoldWindow), seconds > 0);
        if (seconds > 0)
            Tap("UIPetMoodGetGoldWindow/Close");
    }
}

TEST_F(Pets, APressThatItsWindowCutsShortIsPaidOnce) {
    Adopt(jelly, 0);
    Tap("PetBtn");
    const double before = Balance();
    WaitFor("PetTouchArea").Get<PetTouchArea>()->onMoodRaised.Add(Owner::None(), [] {
        tween::Delay(Owner::None(), 0, [] { Windows().CloseWindow(WindowID_PetWindow); });
    });
    Do("stroke", {"4"});
    WaitUntilGone("UIPetWindow");
    EXPECT_NEAR(Balance() - before, Income(0.4), 0.01);
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_PetMoodGetGoldWindow));
}

TEST_F(Pets, AReleasePaysOnceAndSelectsTheFirstPetThatIsLeft) {
    const PetItemModel released = Adopt(jelly, 300);
    Adopt(toffee, 300);
    Tap("PetBtn");
    Tap("ReleaseButton");
    const double before = Balance();
    Button& confirm = *WaitFor("UIPetFreeWindow/Confirm").Get<Button>();
    for (int press = 0; press < 3; ++press)
        confirm.Click();
    WaitUntilGone("UIPetFreeWindow");
    EXPECT_NEAR(Balance() - before, Income(120), Income(0.5));
    EXPECT_FALSE(KeyValueUtils::HasKey(PetMoodHelper::KeyOf(released)));
    EXPECT_FALSE(Find("UIPetWindow/Pet_1"));
    EXPECT_TRUE(Find("UIPetWindow/Pet_2/Selected"));
    Tap("UIPetWindow/Close");
}

TEST_F(Pets, ACardCallsWhenItsPetHasNoMoodLeft) {
    Adopt(jelly, 300);
    const PetItemModel second = Adopt(toffee, 3);
    Tap("PetBtn");
    EXPECT_EQ(TextOf(WaitFor("UIPetWindow/Name")), "Jelly");
    EXPECT_FALSE(Find("Pet_2/RedDot"));
    MuseumResidents::I().MinusPetMood(second.index, 5);
    EXPECT_TRUE(Find("Pet_2/RedDot") && !Find("Pet_1/RedDot"));
    Tap("UIPetWindow/Pet_2");
    EXPECT_FALSE(Find("Pet_2/RedDot"));
    EXPECT_EQ(TextOf(WaitFor("UIPetWindow/Name")), "Toffee");
}

TEST(PetSpeech, FollowsTheMood) {
    using enum PetSpeech::State;
    for (const auto& [mood, state] : {std::pair{300, Happy}, {299, Content}, {100, Content}, {99, Sad}})
        EXPECT_EQ(PetSpeech::StateOf(mood, false), state) << mood;
    EXPECT_EQ(PetSpeech::StateOf(0, true), Stroked);
}

TEST_F(GameTest, AWalkerDriftsOnWhileItActs) {
    for (const int side : {-1, 1}) {
        Walker pet;
        pet.restDrift = 10;
        pet.SetTarget(Scene::Root(), side, 0, offstageX + 1, 2);
        ASSERT_TRUE(pet.TimeGo(1));
        EXPECT_FALSE(pet.TimeGo(1));
        EXPECT_NEAR(pet.rootRect->Position().x, -side * 11, 0.01);
    }
}

// The second system

TEST_F(SecondPets, AreUnlockedByFloorsAndByDecodeLevels) {
    Config().pet2_PetConfigs[1].unlockValue = 1;
    Config().pet2_PetConfigs[3].unlockType = 2;
    Config().pet2_PetConfigs[3].unlockValue = 0;
    EXPECT_EQ(Config().GetPet2_UnlockPetNum(), 1);
    FurnishMuseum(3);
    Pet2Helper::CheckPetUnlock();
    EXPECT_EQ(Config().GetPet2_PetSaveDataByID(3)->cLevel, 1);
    EXPECT_FALSE(Config().GetPet2_PetSaveDataByID(2)->unlock);
    Config().levelInfos_decode.infos.front()->passLevel = true;
    Config().WriteDecodeInfo();
    Pet2Helper::CheckPetUnlock();
    EXPECT_EQ(Config().GetPet2_UnlockPetNum(), 3);

    for (const int id : {1, 2, 3})
        PetMoodHelper::SavePet2Mood(id, 50);
    EXPECT_FALSE(MuseumResidents::HaveEmptyMoodPet2()) << "the locked one does not count";
}

TEST_F(SecondPets, GrowOneLevelAMealAndEatSixteenMealsADay) {
    KeyValueUtils::SetInt("Pet2DailyFeedMaxCountKey", 0);
    Ginger().cExp = 400;
    EXPECT_TRUE(Feed(biscuits)->hasLevelledUp);
    EXPECT_EQ(std::pair(Ginger().cLevel, Ginger().cExp), std::pair(2, 320));
    EXPECT_EQ(Feed(egg)->exp, 10);
    EXPECT_EQ(std::pair(Ginger().cLevel, Ginger().cExp), std::pair(3, 30));
    for (int meal = 3; meal <= 16; ++meal)
        ASSERT_TRUE(Feed(egg)) << meal;
    EXPECT_FALSE(Feed(egg));
    EXPECT_EQ(Ginger().cExp, 170);

    Skip(oneDay);
    Ginger().cExp = 890;
    EXPECT_TRUE(Feed(salmon)->hasLevelledUp);
    EXPECT_FALSE(Feed(salmon)) << "it is fully grown";
    EXPECT_FALSE(Pet2Helper::Feed(2, Config().pet2_FoodConfigs.front())) << "it is locked";
    EXPECT_EQ(Pet2Helper::GetPetFeedDailyCount(), 1);
    StartAgain();
    EXPECT_EQ(std::pair(Ginger().cLevel, Ginger().cExp), std::pair(4, 0));
}

TEST_F(SecondPets, DrawsMoveOnFromPoolToPoolAndEndAtABrokenOne) {
    auto& pools = Config().pet2_GashaponConfigs;
    pools = {{.id = 1, .operate = 4, .tarId = 2, .foodId = {7}, .foodWeight = {1}},
             {.id = 2, .operate = 2, .tarId = 2, .foodId = {9, 8}, .foodWeight = {0, 5}}};
    EXPECT_EQ(UIPetGashaponWindow::GetPetFoodList(10), (std::vector{7, 7, 7, 7, 8, 8, 8, 8, 8, 8}));

    ExpectError("leads to 3");
    pools[1].tarId = 3;
    EXPECT_EQ(UIPetGashaponWindow::GetPetFoodList(3), (std::vector{8, 8, 8}));
    ExpectError("nothing to give");
    pools[1].foodId = {};
    EXPECT_TRUE(UIPetGashaponWindow::GetPetFoodList(10).empty());
    pools.pop_back();
    EXPECT_EQ(Pet2Helper::GetCurrentGashaponID(), 1);
}

TEST_F(SecondPets, AFreeDrawComesEveryFiveMinutesAndAVideoGivesTen) {
    const auto allFood = [] {
        int sum = 0;
        for (const Pet2_FoodConfig& food : Config().pet2_FoodConfigs)
            sum += Stock(food.id);
        return sum;
    };
    OpenFoodBag();
    EXPECT_TRUE(Find("FoodBag/NoFood"));
    Tap("FoodBag/Gashapon");
    Node& free = WaitFor("UIPetGashaponWindow/Free");
    EXPECT_EQ(TextOf(free), "Free(5)");
    Wait(0.4); // for the click gate
    Tap(free);
    EXPECT_EQ(allFood(), 1);
    EXPECT_FALSE(free.Get<Button>()->interactable);
    WaitFor("UIPet2AcquireFoodWindow/Slot_3");
    EXPECT_FALSE(Find("UIPet2AcquireFoodWindow/Slot_0"));
    Tap("UIPet2AcquireFoodWindow/Confirm");

    Tap("UIPetGashaponWindow/Video");
    EXPECT_EQ(host.Received(isVideoReadyKey).back().data["Contexts"].Items().size(), 1u) << "no pet is named";
    WaitFor("UIPet2AcquireFoodWindow/Slot_9");
    EXPECT_EQ(allFood(), 11);
    EXPECT_FALSE(Find("FoodBag/NoFood"));

    // A clock that was set back does not lengthen the wait.
    PersistentDate::SaveDatetime("FreeGetInterval", TimeUtility::Now().AddDays(1));
    Wait(0.5);
    Skip(300);
    Wait(0.5);
    EXPECT_EQ(TextOf(free), "Free(4)");
    EXPECT_TRUE(free.Get<Button>()->interactable);
}

TEST_F(SecondPets, TheLessonPaysForOneDrawAndOnlyWhileItRuns) {
    OpenFoodBag();
    Tap("FoodBag/Gashapon");
    const Node& video = WaitFor("UIPetGashaponWindow/Video");
    UIPetGashaponWindow& machine = *Windows().GetGameWindowScript<UIPetGashaponWindow>(WindowID_PetGashaponWindow);
    const auto videosForADraw = [&] {
        Wait(0.4); // for the click gate
        host.ClearTraffic();
        video.Get<Button>()->Click();
        Tap("UIPet2AcquireFoodWindow/Confirm");
        return host.Count(isVideoReadyKey);
    };
    {
        const Object lesson;
        machine.SetTutorial(lesson);
        EXPECT_EQ(videosForADraw(), 0);
        EXPECT_EQ(videosForADraw(), 1);
        machine.SetTutorial(lesson);
    }
    EXPECT_EQ(videosForADraw(), 1);
}

TEST_F(SecondPets, FoodIsDraggedOntoThePetWithFavouritesInFront) {
    UIPetGashaponWindow::AddFoodProp({egg, biscuits, biscuits, salmon});
    OpenFoodBag();
    const auto front = [] {
        return Windows().GetGameWindowScript<UIPet2Window>(WindowID_Pet2Window)->GetFoodItem()->id;
    };
    EXPECT_EQ(front(), salmon);
    Frames();
    Drag(WaitFor("Food_44011"), {300, 0});
    EXPECT_EQ(Stock(biscuits), 2) << "it fell beside the pet";

    Drag(WaitFor("Food_44011"), {100, 500});
    EXPECT_EQ(Ginger().cExp, 20);
    EXPECT_EQ(TextOf(WaitFor("Food_44011")), "x1");
    EXPECT_EQ(TextOf(WaitFor("Stage/Exp")), "+20");
    EXPECT_EQ(TextOf(WaitFor("Meals")), "Meals today 1/16");
    EXPECT_FALSE(Find("PetTouchArea"));
    WaitFor("PetTouchArea");
    UIPetGashaponWindow::AddFoodProp({biscuits});
    EXPECT_EQ(TextOf(WaitFor("Food_44011")), "x2");

    const Vec2 food = MiddlePixel(WaitFor("Food_44011"));
    Input::I().FeedPress(0, food);
    Input::I().FeedMove(0, food + Vec2{100, 500} * Screen::I().PixelsPerUnit());
    Input::I().FeedCancel();
    Frames();
    EXPECT_EQ(Stock(biscuits), 2) << "a call came in";
    Tap("Food_44011");
    EXPECT_EQ(Stock(biscuits), 2) << "it was not brought to the pet";

    Tap("Stage/Right");
    EXPECT_EQ(front(), egg);
    Frames();
    Drag(WaitFor("Food_44021"), {300, 500});
    EXPECT_EQ(Stock(egg), 1) << "the second pet is locked";

    Input::I().FeedPress(0, MiddlePixel(WaitFor("Food_44021")));
    WaitFor("DraggedFood");
    Windows().CloseWindow(WindowID_Pet2Window);
    Frames();
    EXPECT_FALSE(Find("DraggedFood"));
}

TEST_F(SecondPets, ALevelPaysOnceHoweverItsWindowEndsAndTwiceForAVideo) {
    UIPetGashaponWindow::AddFoodProp({salmon, salmon, salmon, salmon});
    OpenFoodBag();
    for (const auto& [button, multiple] : {std::pair<std::string, int>{"", 1}, {"Get", 1}, {"Double", 2}}) {
        SCOPED_TRACE(button);
        Ginger().cExp = Config().GetPet2_PetLevelInfo(1)->expNeed - 1;
        const double coins = Balance();
        const int magnifiers = PropsHelper::GetProp_Glass();
        Do("feed");
        WaitFor("UIPet2LevelUpWindow");
        if (button.empty())
            Back();
        else
            Tap("UIPet2LevelUpWindow/" + button);
        WaitUntilGone("UIPet2LevelUpWindow");
        EXPECT_EQ(PropsHelper::GetProp_Glass() - magnifiers, multiple);
        EXPECT_NEAR(Balance() - coins, Income(60 * multiple), Income(0.5));
    }
    Do("feed");
    EXPECT_EQ(Stock(salmon), 1) << "the last level refuses food";
    EXPECT_EQ(TextOf(WaitFor("Meals/Text")), "Meals today 3/16");

    const double coins = Balance();
    Do("stroke", {"4"});
    EXPECT_NEAR(Balance() - coins, Income(0.4 * Config().GetPet2_PetLevelInfo(1)->coinMultiple), Income(0.05));
}

TEST_F(SecondPets, AStrokeForATaskCountsWhenItRaisesTheMood) {
    Config().museumTaskConfig.at(0).taskType = MuseumTaskConfig::strokeCat;
    Tap("PetBtn");
    for (const int mood : {PetMoodHelper::MaxMood, 100}) {
        PetMoodHelper::SavePet2Mood(1, mood);
        Do("stroke", {"4"});
        EXPECT_EQ(MuseumTaskHelper::GetCurrentTaskState().canComplete, mood == 100);
    }
}

TEST_F(SecondPets, ALockedPetSaysHowToMeetItAndLeadsThere) {
    Tap("PetBtn");
    Tap("Stage/Story");
    Tap("UIPet2DetailWindow/Level_3");
    EXPECT_EQ(TextOf(WaitFor("UIPet2DetailWindow/Tip")), "Opens at level 3");
    EXPECT_FALSE(Find("Level_4/Pointer"));
    Back();
    Tap("Stage/Left");
    EXPECT_EQ(TextOf(WaitFor("Facts/Tip")), "Open floor 5 of the museum.");
    EXPECT_TRUE(Find("Pet_4/Selected") && Find("LockedPet") && !Find("PetBag/Feed") && !Find("PetTouchArea"));
    Tap("PetBag/Pet_2");
    Tap("PetBag/Go");
    EXPECT_FALSE(Find("UIPet2Window"));
    WaitUntilGone("Floor_1");
}

// The small windows

TEST_F(Pets, AFinishedTaskLightsItsButtonUntilItIsClaimed) {
    EXPECT_FALSE(Find("PetTaskBtn/RedDot"));
    Tap("PetBtn");
    Tap("GashaponButton");
    Tap("UIPetGashaponWindow/Open");
    Windows().HideWindowDirectly(WindowID_PetGashaponWindow);
    Windows().HideWindowDirectly(WindowID_PetWindow);
    WaitFor("PetTaskBtn/RedDot");
    Tap("PetTaskBtn");
    Node& rows = WaitFor("UIPetTaskWindow/Content");
    Tap(rows.ChildAt(1).GetAll<RewardItem>().front()->GetNode());
    EXPECT_FALSE(Find("UIPetTaskWindow/RewardTip"));
    Tap(*rows.ChildAt(1).Child("Button"));
    EXPECT_TRUE(RunUntil([] { return TaskHelper::IsTaskAcquired(5011); }));
    EXPECT_EQ(Find("PetTaskBtn/RedDot") != nullptr, TaskHelper::HasFinishAndUnacquireTask(TaskHelper::TaskType::Pet));
}

TEST_F(Pets, ACountdownIsShortenedByATimerOrEndedByAVideo) {
    HeardEvents<ReduceTimeEvent> heard;
    PropsHelper::ChangeProp_Timer(1, true);
    Windows().ShowWindow(WindowID_ReduceTimeWindow, ReduceTimeContextData{.Name = "oven", .RemainTime = 3725});
    Tap("UIReduceTimeWindow/propBtn");
    EXPECT_EQ(TextOf(WaitFor("UIReduceTimeWindow/time")), "01:02:05");
    Tap("UIReduceTimeWindow/adBtn");
    ASSERT_TRUE(RunUntil([&] { return heard.events.size() == 2; }));
    EXPECT_EQ(std::pair(heard.events[0].Name, heard.events[0].ReduceTime), std::pair(std::string("oven"), 1800));
    EXPECT_EQ(heard.events[1].ReduceTime, -1);
    Tap("UIReduceTimeWindow/propBtn");
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_Shop2Window));
}

} // namespace
} // namespace vistrel::museum

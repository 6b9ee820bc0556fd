// Every reward of the events, the staff and the pets is stored first and settled exactly once.

#include "shell/shop/InterruptionsTest.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumTest.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/pets/UIPetGashaponWindow.h"
#include "modes/museum/staff/AvatarResources.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using Events = MuseumEventManager;
using Step = std::function<void(RewardsTest&)>;

constexpr int guide = 90001, painter = 90006, jelly = 41001, salmon = 44013;

ConfigurationManager& Config() {
    return ConfigurationManager::I();
}

void Enter(RewardsTest& test) {
    UIMenuWindow::Find()->GotoTargetPanel(PanelID::Museum);
    test.WaitFor("Floor_1");
    test.Wait(0.4);
}

// In half minutes of income, so that the few seconds that a restart pays for do not count. What the rich man has
// dropped is the player's too.
int Coins() {
    double sum = Number(ProfitManager::GetUserProfit());
    for (const auto& [number, value] : Config().museumProfitSaveData.floorProfitDatas[1].spCoinBigNum)
        sum += Number(value);
    return static_cast<int>(sum / Number(ProfitManager::AllFloorsProfitWithTime(30)) + 0.01);
}

int Foods() {
    int sum = 0;
    for (const Pet2_FoodConfig& food : Config().pet2_FoodConfigs)
        sum += PropsHelper::GetProp_Pet2Food(food.id);
    return sum;
}

void Begin(const std::string& event) {
    ScriptVocabulary::I().values["museum.event"].set("", event);
}

// Prepares, and then presses these buttons, each as soon as it is there.
Step Presses(std::vector<const char*> buttons, Action prepare = {}) {
    return [=](RewardsTest& test) {
        Invoke(prepare);
        for (const char* button : buttons)
            test.WaitFor(button).Get<Button>()->Click();
        test.Frames(2);
    };
}

Step Greets(const char* event, int taps, const char* window) {
    return [=](RewardsTest& test) {
        Begin(event);
        for (int tap = 0; tap < taps; ++tap)
            Events::I().CurrentVisitor()->BtnClick();
        test.WaitFor(window);
    };
}

void LetTheVisitEnd(RewardsTest& test) {
    Enter(test);
    test.clock->Skip(60);
    TimeUtility::UpdateTime();
    test.Frames(5);
}

Action OnlyDraw(int id, int level) {
    return [=] {
        for (AvatarPool& pool : Config().museumAvatarPoolConfigs)
            pool = {pool.ID, {id}, {1}};
        Config().museumAvatarSaveData.avatarPairs[id] = level;
    };
}

void FeedToTheNextLevel(RewardsTest& test) {
    UIPetGashaponWindow::AddFoodProp({salmon});
    Config().GetPet2_PetSaveDataByID(1)->cExp = Config().GetPet2_PetLevelInfo(1)->expNeed - 1;
    Presses({"PetBtn", "PetBag/Feed"})(test);
    ScriptVocabulary::I().commands.at("feed").run(test, {});
    test.WaitFor("UIPet2LevelUpWindow");
}

std::vector<Payer> FirstPayers() {
    const auto event = [](const char* name) { return [name] { Begin(name); }; };
    const auto bonusSeconds = [] {
        const MuseumEventData* record = Events::FindRecord(Events::PermanentID);
        return record ? record->nextTimeCold : 0;
    };
    const auto rate = [] { return static_cast<int>(Events::GetEventRate()); };
    const auto tableLevel = [] { return Config().GetStand(1101)->level; };
    const auto guideLevel = [] { return AvatarResources::LevelOf(guide); };
    const auto pets = [] { return Config().GetPetCount(); };
    const auto adopt = [] { Config().AcquirePet(jelly); };
    const auto visitedMachine = [] { KeyValueUtils::SetFlag("flag_firstOpenGashapon"); };
    const char* help = "adHoboEventItem/avatarBtn";
    const auto isBuilding = [] { return Config().GetWebMuseumFloorInfosForID(2)->showTime ? 1 : 0; };
    const auto openSecondFloor = [](RewardsTest& test) {
        MuseumRect::I()->GetFloorByID(2)->lockClick->Click();
        test.WaitFor("UIUnlockFloorWindow/getFree");
    };
    const auto isBuilt = [] { return FloorUnlockHelper::GetFloorRemainTime() <= 0 ? 1 : 0; };
    const auto hurry = [](RewardsTest& test) {
        ProfitManager::I().SetProfit(100'000);
        MuseumRect::I()->GetFloorByID(2)->lockClick->Click();
        test.WaitFor("UIUnlockFloorWindow/confirm").Get<Button>()->Click();
        FloorUnlockHelper::SetTargetTime(10'000);
        test.WaitFor("Floor_2/AddSpeedBtn").Get<Button>()->Click();
        test.WaitFor("UIMuseumReduceTimeWindow/adBtn");
    };
    const auto comeBack = [](RewardsTest& test) {
        test.Open(WindowID_MuseumOfflineProfitInfo,
                  OfflineProfitContextData{.value = ProfitManager::AllFloorsProfitWithTime(300)});
    };
    return {
        {"RichMan", Greets("rich", 1, "UIMuseumManEventWindow"), "getBtn", true, Coins, 8, WindowID_Invaild,
         LetTheVisitEnd},
        {"Star", Greets("star", 1, "UIMuseumStarEventWindow"), "getBtn", true, rate, 1},
        {"Thief", Greets("thief", 5, "UIMuseumThiefEventWindow"), "getBtn", true, Coins, 6},
        {"Balloon", Presses({"giftBtn"}, event("gift")), "UIMuseumGiftWindow/adBtn", true, Coins, 4},
        {"PoorMan", Presses({help}, event("hobo")), "UIMuseumHoboEventWindow/adBtn", true, Coins, 6},
        {"Dog", Presses({help}, event("dog")), "UIMuseumHoboEventWindow/adBtn", true, tableLevel, 2},
        {"Bonus", Presses({"adwindowBtn"}), "UIMuseumPermanentEventWindow/freeBtn", true, bonusSeconds, 600},
        {"FloorByVideo", openSecondFloor, "UIUnlockFloorWindow/getFree", true, isBuilding, 1},
        {"BuildingTimeByVideo", hurry, "UIMuseumReduceTimeWindow/adBtn", true, isBuilt, 1},
        {"TripledIncome", comeBack, "UIMuseumOfflineProfitWindow/adBtn", true, Coins, 20},
        {"Recruit", Presses({"SupervisorBtn"}, OnlyDraw(guide, 1)), "freeGetBtn", false, guideLevel, 1,
         WindowID_MuseumAvatarBook},
        {"TopRecruitByVideo", Presses({"SupervisorBtn"}, OnlyDraw(guide, 5)), "UIMuseumAvatarBookWindow/adBtn", true,
         Coins, 10},
        {"FreePet", Presses({"PetBtn", "GashaponButton"}), "UIPetGashaponWindow/Open", false, pets, 1},
        {"PetByVideo", Presses({"PetBtn", "GashaponButton"}, visitedMachine), "UIPetGashaponWindow/Open", true, pets,
         1},
        {"Release", Presses({"PetBtn", "ReleaseButton"}, adopt), "UIPetFreeWindow/Confirm", false, Coins, 4},
    };
}

std::vector<Payer> SecondPayers() {
    const auto hires = [] { return Avatar2Helper::GetAvatarADCount(painter); };
    const auto magnifiers = [] { return PropsHelper::GetProp_Glass(); };
    const auto openStaff = [](RewardsTest& test) { test.Open(WindowID_Avatar2Window); };
    const auto openMachine = [](RewardsTest& test) { test.Open(WindowID_PetGashaponWindow); };
    return {
        {"HireByVideo", openStaff, "Staff_90006/m_ADBtn", true, hires, 1},
        {"FreeFood", openMachine, "UIPetGashaponWindow/Free", false, Foods, 1, WindowID_PetGashaponWindow},
        {"FoodByVideo", openMachine, "UIPetGashaponWindow/Video", true, Foods, 10},
        {"PetLevel", FeedToTheNextLevel, nullptr, false, magnifiers, 1},
        {"PetLevelByVideo", FeedToTheNextLevel, "UIPet2LevelUpWindow/Double", true, magnifiers, 1},
    };
}

// On the page of a museum with one floor, past all lessons.
class MuseumInterruptions : public InterruptionsTest {
protected:
    void SetUp() override {
        SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
        for (int lesson = MuseumTutorials::Opening; lesson <= MuseumTutorials::FirstHire; ++lesson)
            SystemDefine::WriteMuseumTutorial(lesson);
        StartedGameTest::SetUp();
        MuseumTest::Furnish(1);
        Events::I().SkipTutorial();
        Enter(*this);
    }
};

struct SecondMuseumInterruptions : MuseumInterruptions {
    SecondMuseumInterruptions() { KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), "E"); }
};

TEST_P(MuseumInterruptions, PaysExactlyOnce) {
    ExpectOnePayment();
}

TEST_P(SecondMuseumInterruptions, PaysExactlyOnce) {
    ExpectOnePayment();
}

// A video that is refused or answered twice never gets past the ads, and the shop's table shows that.
const std::vector interruptions{Interruption::WindowClosed, Interruption::PressedTwice, Interruption::GameKilled};

INSTANTIATE_TEST_SUITE_P(, MuseumInterruptions, testing::ValuesIn(Cases(FirstPayers(), interruptions)), NameOfCase);
INSTANTIATE_TEST_SUITE_P(, SecondMuseumInterruptions, testing::ValuesIn(Cases(SecondPayers(), interruptions)),
                         NameOfCase);

} // namespace
} // namespace vistrel::museum

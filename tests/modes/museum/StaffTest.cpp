#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "engine/base/Random.h"
#include "modes/museum/MuseumTest.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/staff/AvatarResources.h"
#include "modes/museum/staff/Recruitment.h"
#include "modes/museum/staff/UIAvatar2WIndow.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

constexpr int guide = 90001, guard = 90002, cashier = 90003, painter = 90006, detective = 90011;
constexpr int day = DateTime::secondsPerDay;

class MuseumStaff : public MuseumTest {
public:
    MuseumStaff() : MuseumTest(true) { MuseumEventManager::I().SkipTutorial(); }

    static MuseumAvatarSaveData& Saved() { return Config().museumAvatarSaveData; }
    static double Income() { return Number(ProfitManager::AllFloorsProfitWithTime(1)); }

    static void OnlyDraw(int id) {
        for (AvatarPool& pool : Config().museumAvatarPoolConfigs)
            pool = {pool.ID, {id}, {1}};
    }

    void OpenBook() {
        Furnish(1);
        Enter();
        Tap("SupervisorBtn");
    }

    void UseSecondSystem() {
        KeyValueUtils::SetString(Concat("ABTestOption_", ABTest_022::key), "C");
        for (const int lesson : {MuseumTutorials::Staff2, MuseumTutorials::FirstHire})
            SystemDefine::WriteMuseumTutorial(lesson);
        StartAgain();
    }

    bool Shows(std::string_view path, std::string_view text) {
        return TextOf(WaitFor(path)).find(text) != std::string::npos;
    }
};

TEST_F(MuseumStaff, SlotsReadAsTheirLevelHasThem) {
    const std::vector<SkillSlot> slots = AvatarResources::DescribeSlots(guard, 1);
    ASSERT_EQ(slots.size(), 2u);
    EXPECT_EQ(slots[0].effect + "|" + slots[0].outlook, "2% fewer thieves|Level 2: 4% fewer thieves");
    EXPECT_TRUE(slots[1].isLocked && slots[1].effect == "Locked" && slots[1].iconName == "skill_money");
    const SkillSlot beyondTheTop = AvatarResources::DescribeSlots(guard, 9).at(1);
    EXPECT_EQ(beyondTheTop.effect + beyondTheTop.outlook, "Income +15%");
    EXPECT_TRUE(AvatarResources::DescribeSlots(1, 1).empty());
}

TEST_F(MuseumStaff, ThePoolMovesOnWithRecruitsOrFloorsAndABrokenChainEnds) {
    using Limits = std::vector<AvatarPoolLimit>;
    const Limits sound{{70001, 3, 10, 70002}, {70002, 9, 20, 70003}, {70003, 0, 0, -1}};
    const struct {
        Limits limits;
        int recruits, floors, pool;
    } cases[] = {
        {sound, 9, 2, 70001},
        {sound, 10, 2, 70002},
        {sound, 20, 2, 70003},
        {sound, 0, 3, 70002},
        {{{70001, 0, 0, 70002}}, 5, 3, 70001},                       // the next has no limit of its own
        {{{70001, 0, 0, 70002}, {70002, 0, 0, 70001}}, 5, 3, 70002}, // a loop
        {{{70001, 0, 0, 7}, {7, 0, 0, -1}}, 5, 3, 70001},            // no such pool
    };
    ExpectError("70002 leads to 70001");
    ExpectError("70001 leads to 7,");
    for (const auto& c : cases) {
        Config().museumAvatarPoolLimitConfigs = c.limits;
        Saved().allGetCount = c.recruits;
        FurnishMuseum(c.floors);
        EXPECT_EQ(Recruitment::CurrentPool()->ID, c.pool) << c.recruits << " " << c.floors;
    }
}

TEST_F(MuseumStaff, DrawsFollowTheWeightsAndAnEmptyPoolCostsNothing) {
    AvatarPool& pool = Config().museumAvatarPoolConfigs.front();
    pool = {70001, {guide, guard, cashier}, {0, 5, 15}};
    Random::Seed(3);
    std::map<int, int> counts;
    for (int i = 0; i < 4000; ++i)
        ++counts[Recruitment::Extract()->ID];
    EXPECT_EQ(counts[guide], 0);
    EXPECT_NEAR(counts[guard], 1000, 90);

    pool = {70001, {}, {}};
    ExpectError("Extract Avatar ERROR");
    OpenBook();
    Tap("freeGetBtn");
    EXPECT_EQ(Saved().allGetCount, 0);
    EXPECT_EQ(Recruitment::SecondsUntilFree(), 0);
}

TEST_F(MuseumStaff, TheAllowancesRenewByTheirOwnClocks) {
    const struct {
        int away, wait, videos;
    } cases[] = {{3600, day - 3600, 0}, {14 * 3600, 10 * 3600, 5}, {day, 0, 5}, {3 * day, day, 0}};
    for (const auto& c : cases) {
        const DateTime tenOClock = TimeUtility::Now().Date().AddHours(34);
        Skip(TimeUtility::ToTimestamp(tenOClock) - TimeUtility::TickCount());
        Saved() = {};
        Recruitment::CheckAllowances();
        for (int i = 0; i <= Recruitment::ADGET_LIMIT; ++i)
            Recruitment::Enlist(*AvatarResources::FindMember(guide), i > 0);
        Skip(c.away);
        Recruitment::CheckAllowances();
        EXPECT_EQ(Recruitment::SecondsUntilFree(), c.wait) << c.away;
        EXPECT_EQ(Recruitment::VideosLeft(), c.videos) << c.away;
    }
}

TEST_F(MuseumStaff, ARecruitIsSavedBeforeItIsShown) {
    OnlyDraw(guard);
    OpenBook();
    Tap("freeGetBtn");
    EXPECT_EQ(AvatarResources::LevelOf(guard), 1);
    EXPECT_TRUE(Shows("UIMuseumAvatarEnlistWindow/titleText", "Common helper recruited!"));
    Tap("okBtn");
    EXPECT_TRUE(Shows(Concat("Head_", guard), "+1") && Shows("Content", "(1/5)") && Shows("freeGetBtn", "(23:59:"));
    Tap("freeGetBtn");
    EXPECT_EQ(Saved().allGetCount, 1);

    Tap("adBtn");
    WaitFor("UIMuseumAvatarEnlistWindow");
    StartAgain();
    EXPECT_EQ(AvatarResources::LevelOf(guard), 2);
    EXPECT_EQ(Recruitment::VideosLeft(), 4);
}

TEST_F(MuseumStaff, ADrawAtTheTopLevelPaysOnce) {
    OnlyDraw(guide);
    Saved().avatarPairs[guide] = 5;
    OpenBook();
    const double before = Balance();
    Tap("freeGetBtn");
    WaitFor("overFlow");
    EXPECT_TRUE(TextOf(WaitFor("nameText")).ends_with("(+6)"));
    Back();
    Wait(1);
    EXPECT_NEAR(Balance() - before, 300 * Income(), 1);
    EXPECT_EQ(AvatarResources::LevelOf(guide), 5);
    EXPECT_EQ(TextOf(WaitFor("home_magnifier_bg")), ProfitManager::GetUserProfit().ToString());
    EXPECT_TRUE(Find("freeGetBtn")) << "the book is back";
}

TEST_F(MuseumStaff, TheDetailsPageThroughTheBook) {
    OpenBook();
    Tap(Concat("Head_", detective));
    Tap("leftBtn");
    EXPECT_TRUE(Shows("UIMuseumAvatarInfoWindow/nameText", "Hal"));
    Tap("rightBtn");
    EXPECT_TRUE(Shows("UIMuseumAvatarInfoWindow/nameText", "Yuki"));
    EXPECT_FALSE(Find("freeGetBtn"));
    Wait(0.7); // until its close button can be pressed
    Back();
    WaitFor("freeGetBtn");
}

TEST_F(MuseumStaff, AFloorHasOneSupervisorAndEarnsByHim) {
    Saved().avatarPairs = {{guide, 1}, {cashier, 2}, {painter, 1}, {guard, 0}};
    Furnish(2);
    Enter();
    Page().SetMuseumAdmin(2, painter, true);
    const auto floorIncome = [] { return Number(Config().GetFloorProducePeopleByID(1).profitSp); };
    const double plain = floorIncome();

    Tap(Page().GetFirstFloorAdminBtn()->GetNode());
    EXPECT_FALSE(Find(Concat("Free_", painter)) || Find(Concat("Free_", guard)) || Find("gotoBtn"));
    Tap(Concat("Free_", guide, "/assignBtn"));
    Tap(Concat("Free_", cashier, "/assignBtn"));
    WaitFor(Concat("Free_", guide));
    EXPECT_TRUE(Shows("assignedItem", "Lou"));
    EXPECT_EQ(Config().webMuseumFloorInfos.assignedAdmin, (std::vector{painter, cashier}));
    EXPECT_NEAR(floorIncome() / plain, 1.1, 0.001);

    Tap("backBtn");
    WaitUntilGone("assignedItem");
    EXPECT_EQ(floorIncome(), plain);
}

TEST_F(MuseumStaff, WithNobodyFreeTheWindowLeadsToTheBookAndThatToTheLessonOnEvents) {
    Furnish(1);
    Enter();
    Config().museumEventSaveData.eventTutorial = MuseumEventManager::I().IsTutorial = true;
    Tap(Page().GetFirstFloorAdminBtn()->GetNode());
    Tap("gotoBtn");
    WaitFor("UIMuseumAvatarBookWindow");
    EXPECT_TRUE(Config().museumEventSaveData.eventTutorial);
    Wait(0.7);
    Back();
    WaitUntilGone("UIMuseumAvatarBookWindow");
    EXPECT_FALSE(Config().museumEventSaveData.eventTutorial);
}

TEST_F(MuseumStaff, AHireWorksRestsAndAtLastStays) {
    using enum Avatar2Helper::State;
    UseSecondSystem();
    Furnish(2);
    Enter();
    const double plain = Income();
    const std::string card = Concat("Staff_", guide);
    Config().avatar2Configs.front().adMax = 2;
    Tap("SupervisorBtn");
    taps = Taps::Double;
    Tap(card + "/AvatarSkillItem");
    taps = Taps::Quick;
    EXPECT_TRUE(Shows("m_SkillTip", "Popularity +9"));

    Tap(card + "/m_FreeBtn");
    EXPECT_GT(Income(), plain);
    EXPECT_TRUE(Shows(card, "1/2") && !Find(card + "/m_FreeBtn") && !Find("m_SkillTip"));
    EXPECT_EQ(Windows().GetGameWindowScript<UIAvatar2WIndow>(WindowID_Avatar2Window)->GetAvatarItem()->config.id,
              guard);
    Skip(605);
    Frames(2);
    EXPECT_TRUE(Find(card + "/m_Relax") && Shows(card, "05:00"));
    EXPECT_EQ(Income(), plain);
    Skip(300);
    Tap(card + "/m_FreeBtn");
    Skip(day);
    Frames(2);
    EXPECT_EQ(Avatar2Helper::GetAvatarState(guide), Permanent);
    EXPECT_TRUE(Shows("UIAvatar2WIndow/Content", "1/5\n"));

    // The video pays although its window has gone.
    WaitFor(Concat("Staff_", painter, "/m_ADBtn")).Get<Button>()->Click();
    Windows().HideWindowDirectly(WindowID_Avatar2Window);
    EXPECT_EQ(Avatar2Helper::GetAvatarState(painter), Idle);
    EXPECT_TRUE(RunUntil([] { return Avatar2Helper::IsAtWork(painter); }));
}

TEST_F(MuseumStaff, SomeThievesAreLeftWhenAllWorkOnAllFloors) {
    UseSecondSystem();
    for (const Avatar2Config& member : Config().avatar2Configs)
        Avatar2Helper::SetAvatarState(member.id, Avatar2Helper::State::Permanent);
    Furnish(static_cast<int>(Config().webMuseumConfig.size()));
    Enter();
    const float guards = ProfitManager::EventBuff().y;
    EXPECT_GT(guards, 0.5f);
    EXPECT_LT(guards, 1);
}

TEST_F(MuseumStaff, VisitorsAlsoComeUnderTheSecondSystem) {
    Config().museumEventSaveData = {};
    Config().WriteMuseumEventSaveData();
    UseSecondSystem();
    Furnish(1);
    Enter();
    EXPECT_TRUE(MuseumEventManager::I().CurrentVisitor());
}

} // namespace
} // namespace vistrel::museum

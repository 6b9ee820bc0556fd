#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "engine/base/Random.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/museum/Contexts.h"
#include "modes/museum/MuseumTest.h"
#include "modes/museum/events/EventItems.h"
#include "modes/museum/events/EventVisitor.h"
#include "modes/museum/events/MuseumEventManager.h"
#include "modes/museum/floors/Effects.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

using Events = MuseumEventManager;

constexpr int richMan = 120001, star = 120002, thief = 120003, hobo = 120005, dog = 120006;
constexpr int visitorPool = 110001;
constexpr int videoRequest = 1015;

class MuseumEventsTest : public MuseumTest {
public:
    MuseumEventsTest() : MuseumTest(true) {}

    static MuseumEventSaveData& Saved() { return Config().museumEventSaveData; }
    static MuseumEventConfig& Row(int id) { return *FindRow(Config().museumEventConfig, &MuseumEventConfig::id, id); }
    static EventVisitor& Visitor() { return *Events::I().CurrentVisitor(); }
    static double Income(int seconds) { return Number(ProfitManager::AllFloorsProfitWithTime(seconds)); }
    static std::string Running() { return ScriptVocabulary::I().values["museum.event"].get(""); }
    static void Begin(const std::string& name) { ScriptVocabulary::I().values["museum.event"].set("", name); }

    static double RichMansCoins() {
        double sum = 0;
        for (const auto& [number, value] : Config().museumProfitSaveData.floorProfitDatas[1].spCoinBigNum)
            sum += Number(value);
        return sum;
    }

    // Past the lesson, with nobody about.
    void EnterQuietly(int floors = 1) {
        Furnish(floors);
        Events::I().SkipTutorial();
        Enter();
    }

    void Greet() { ScriptVocabulary::I().commands["greet"].run(*this, {}); }

    void Pass(double seconds) {
        Skip(seconds);
        Frames(3);
    }

    void Answer(const std::string& window, const char* button) {
        Tap(window + "/" + button);
        WaitUntilGone(window);
    }
};

TEST_F(MuseumEventsTest, NobodyComesBeforeTheLessonAndItsStarIsFree) {
    Furnish(1);
    Stand(1102).unlock = false;
    Enter();
    EXPECT_EQ(Saved().eventDataPairs.size(), 2u);
    EXPECT_FALSE(Events::I().CheckEventTutorail());
    Pass(1000);
    EXPECT_FALSE(Events::I().CurrentVisitor());

    Stand(1102).unlock = true;
    EXPECT_TRUE(Events::I().CheckEventTutorail());
    EXPECT_FALSE(Events::I().CheckEventTutorail());
    Frames(2);
    EXPECT_NE(TextOf(WaitFor("manEventItem")).find("01:00"), std::string::npos);
    Tap("manEventItem/tipImageBtn");
    Answer("UIMuseumFoundStarWindow", "confirm");

    // Declined, the star can be asked again.
    Greet();
    Answer("UIMuseumStarEventWindow", "Close");
    EXPECT_EQ(Visitor().state, EventVisitor::Leaving);
    Greet();
    Answer("UIMuseumStarEventWindow", "getBtn");
    EXPECT_EQ(host.Count(videoRequest), 0);
    EXPECT_EQ(Events::GetEventRate(), 2);
    EXPECT_FALSE(Events::I().CurrentVisitor());

    WaitFor("UIMuseumStarRequiteWindow");
    EXPECT_TRUE(Find("manEventItem/avatarBtn") && !Find("manEventItem/tipImageBtn"));
    Pass(121);
    WaitUntilGone("UIMuseumStarRequiteWindow");
    EXPECT_EQ(Events::GetEventRate(), 1);
    EXPECT_FALSE(Find("manEventItem"));
}

TEST_F(MuseumEventsTest, TheRichManGivesAllThatHePromised) {
    EnterQuietly();
    for (const int taps : {5, 2}) {
        const double before = RichMansCoins();
        Begin("rich");
        Tap("manEventItem/ic_go");
        EXPECT_FALSE(Find("manEventItem/tipImageBtn")) << "the arrow is part of the bubble";
        Greet();
        WaitFor("UIMuseumManEventWindow");
        Windows().HideWindowDirectly(WindowID_MuseumManEventWindow);
        EXPECT_FALSE(Visitor().pause) << "he walks on";
        Greet();
        Answer("UIMuseumManEventWindow", "getBtn");
        for (int tap = 0; tap < taps; ++tap)
            Visitor().BtnClick();
        EXPECT_NEAR(RichMansCoins() - before, Income(240) * taps / 5, 1);
        Pass(61);
        Answer("UIMuseumManRequiteWindow", "confirmBtn");
        EXPECT_NEAR(RichMansCoins() - before, Income(240), 1);
        EXPECT_TRUE(RunUntil([] { return Running() == "none"; }));
        EXPECT_FALSE(Saved().richTut);
    }
}

TEST_F(MuseumEventsTest, EveryQuickTapOnARichManPays) {
    EnterQuietly();
    Begin("rich");
    Greet();
    Answer("UIMuseumManEventWindow", "getBtn");
    taps = Taps::Double;
    for (int i = 0; i < 3; ++i)
        Greet();
    WaitFor("UIMuseumManRequiteWindow");
}

TEST_F(MuseumEventsTest, ARichManWhoHasGonePaysWhatHeOwed) {
    EnterQuietly();
    Begin("rich");
    Greet();
    Answer("UIMuseumManEventWindow", "getBtn");
    Visitor().BtnClick();
    // As if his time had run out while the game was closed.
    MuseumCommon::StampDate(Events::FindRecord(richMan)->lastDT, TimeUtility::TickCount() - 61);
    Config().WriteMuseumEventSaveData();
    StartAgain();
    const double before = Balance();
    Enter();
    EXPECT_NEAR(Balance() - before, Income(240) * 4 / 5, Income(20));

    const double paid = Balance();
    Events::I().AnswerOffer(Row(richMan), true);
    EXPECT_NEAR(Balance() - paid, Income(240), 1) << "a video that is granted after he has left";
}

TEST_F(MuseumEventsTest, AThiefRecoilsAndIsCaughtByTheLastTap) {
    EnterQuietly();
    Begin("thief");
    ASSERT_TRUE(RunUntil([] { return Visitor().state == EventVisitor::Stealing; }));
    EventVisitor& visitor = Visitor();
    const auto statesAfterATap = [&](double seconds) {
        visitor.BtnClick();
        const int hit = visitor.state;
        Wait(seconds);
        return std::pair(hit, visitor.state);
    };
    using enum EventVisitor::ThiefState;
    EXPECT_EQ(statesAfterATap(3.8), (std::pair<int, int>(HitStanding, Stealing)));
    Wait(0.3);
    EXPECT_EQ(visitor.state, Fleeing);
    EXPECT_EQ(statesAfterATap(0.5), (std::pair<int, int>(HitWalking, Fleeing)));
    for (int tap = 0; tap < 4; ++tap)
        visitor.BtnClick();
    EXPECT_EQ(Events::FindRecord(thief)->state, 5);

    // Killed before its window has closed, he must not keep all other visitors away.
    WaitFor("UIMuseumThiefEventWindow/tipImgCatch");
    StartAgain();
    Enter();
    EXPECT_EQ(Running(), "none");
    Pass(241);
    EXPECT_TRUE(Events::I().CurrentVisitor());
}

TEST_F(MuseumEventsTest, AnEscapedThiefIsSettledOnceHoweverHisWindowEnds) {
    EnterQuietly();
    const double stolen = Income(30), reward = Income(180);
    const struct {
        double balance;
        std::vector<const char*> buttons; // none: hidden at once
        double expected;
    } cases[] = {{3 * stolen, {"noCareBtn"}, 2 * stolen},
                 {3 * stolen, {}, 2 * stolen},
                 {stolen / 2, {"Close"}, 0},
                 {stolen, {"policeBtn", "Close"}, stolen},
                 {stolen, {"policeBtn", "getBtn"}, stolen + reward}};
    for (const auto& c : cases) {
        Profit().SetProfit(static_cast<int>(c.balance));
        Begin("thief");
        Pass(46);
        WaitFor("UIMuseumThiefEventWindow");
        for (const char* button : c.buttons)
            Tap(Concat("UIMuseumThiefEventWindow/", button));
        // Also in the middle of its slide.
        Frames(5);
        Windows().HideWindowDirectly(WindowID_MuseumThiefEventWindow);
        Wait(0.6);
        EXPECT_NEAR(Balance(), c.expected, 1);
        EXPECT_EQ(TextOf(WaitFor("home_magnifier_bg")), ProfitManager::GetUserProfit().ToString());
        EXPECT_EQ(Running(), "none");
    }
}

TEST_F(MuseumEventsTest, AnEscapeIsToldOfAtOnceAlsoOverAWindow) {
    EnterQuietly();
    Begin("thief");
    Tap("groupBtn");
    WaitFor("UIMuseumThingGroupWindow");
    Pass(46);
    EXPECT_TRUE(Find("UIMuseumThiefEventWindow"));
}

TEST_F(MuseumEventsTest, TheBalloonStaysUntilItIsAnsweredAndPaysOnlyForAVideo) {
    EnterQuietly();
    Row(Events::GiftID).trigger_value = {1, 0};
    Events::I().GetGiftTypeEvent();
    EXPECT_EQ(Running(), "none");
    Row(Events::GiftID).trigger_value = {1, 100};
    Events::I().giftEventItem->duration = 0.5f;
    Events::I().GetGiftTypeEvent();
    Wait(0.7);
    EXPECT_EQ(Events::FindRecord(Events::GiftID)->state, 1);
    EXPECT_FALSE(Find("giftEventItem/QBtn"));

    const double before = Balance();
    Tap("giftBtn");
    host.On(videoRequest, R"({"return": false})");
    Tap("UIMuseumGiftWindow/adBtn");
    Wait(0.5);
    EXPECT_TRUE(Reported("noads"));
    Answer("UIMuseumGiftWindow", "Close");
    EXPECT_EQ(Balance(), before);

    StartAgain();
    Enter();
    const double entered = Balance();
    Tap("giftBtn");
    Answer("UIMuseumGiftWindow", "adBtn");
    EXPECT_NEAR(Balance() - entered, Income(120), 1);
    EXPECT_FALSE(Find("giftBtn"));
}

TEST_F(MuseumEventsTest, VideosExtendTheBonusAndBothBonusesAddUp) {
    EnterQuietly();
    for (int video = 0; video < 2; ++video) {
        Tap("adPermanentEventItem/adwindowBtn");
        Answer("UIMuseumPermanentEventWindow", "freeBtn");
    }
    EXPECT_EQ(Events::FindRecord(Events::PermanentID)->nextTimeCold, 1200);
    EXPECT_TRUE(TextOf(WaitFor("adPermanentEventItem")).starts_with("00:19:5"));
    Row(Events::StarBuffID).event_value[0] = 50;
    Events::I().StarPerform(Row(star));
    EXPECT_EQ(Events::GetEventRate(), 2.5);
    Pass(1200);
    EXPECT_EQ(Events::GetEventRate(), 1);
    EXPECT_FALSE(Events::FindRecord(Events::PermanentID) || Find("adPermanentEventItem/timeGo"));
}

TEST_F(MuseumEventsTest, HelpIsRewardedAtOnceAndThenRests) {
    EnterQuietly(3);
    bool& isThirdFloorOpen = Config().GetWebMuseumFloorInfosForID(3)->unlock;
    isThirdFloorOpen = false;
    Row(hobo).trigger_value[1] = 100;
    Config().museumEventPoolConfig.back().weights = {1, 0};
    Pass(2);
    Events::I().GetHoboTypeEvent();
    const double before = Balance();
    Tap("adHoboEventItem/avatarBtn");
    Answer("UIMuseumHoboEventWindow", "adBtn");
    EXPECT_NEAR(Balance() - before, Income(180), 1);
    EXPECT_EQ(Running(), "none") << "he would pay again after a restart";
    Answer("UIMuseumRequiteWindow", "confirmBtn");
    Events::I().GetHoboTypeEvent();
    EXPECT_EQ(Running(), "none");

    Begin("dog");
    Tap("adHoboEventItem/avatarBtn");
    Answer("UIMuseumHoboEventWindow", "adBtn");
    EXPECT_EQ(Stand(1101).level, 3);
    isThirdFloorOpen = true;
    Answer("UIMuseumRequiteWindow", "confirmBtn");
    WaitFor("Floor_1/Dog");
    EXPECT_EQ(Stand(2101).level, 1) << "the dog goes where it has left its gift";
    EXPECT_FALSE(Find("adHoboEventItem/avatarBtn")) << "the dog is at work";
    WaitUntilGone("Floor_1/Dog");
    EXPECT_EQ(Stand(1101).level, 3);
    EXPECT_EQ(Events::FindRecord(dog)->nextTimeCold, 600);
}

TEST_F(MuseumEventsTest, ADogThatCanRaiseNoTableLetsTheTravellerCome) {
    EnterQuietly(2);
    Row(hobo).trigger_value[1] = 100;
    Config().museumEventPoolConfig.back().weights = {0, 1};
    for (auto* stands :
         {&Config().GetWebMuseumFloorInfosForID(1)->tableInfos, &Config().GetWebMuseumFloorInfosForID(1)->frameInfos})
        for (TableInfo& stand : *stands)
            stand.level = 60;
    for (const char* caller : {"hobo", "dog"}) {
        Events::I().GetHoboTypeEvent();
        EXPECT_EQ(Running(), caller);
        Events::I().UpdateDogOrPoorMan(Row(hobo));
        Skip(1000);
        Stand(1101).level = 59;
    }
}

TEST_F(MuseumEventsTest, AVisitThatEndedWhileTheGameWasClosedCountsFromItsEnd) {
    EnterQuietly();
    Begin("thief");
    const int64_t began = TimeUtility::TickCount();
    Pass(0);
    clock->Skip(50);
    StartAgain();
    Enter();
    EXPECT_EQ(Running(), "none");
    EXPECT_FALSE(Events::FindRecord(star));
    EXPECT_EQ(MuseumCommon::ReadDate(Events::FindRecord(thief)->lastDT), began + 45);
}

TEST_F(MuseumEventsTest, AVisitorComesBackWhenThePageIsBuiltAnew) {
    EnterQuietly();
    Begin("rich");
    Page().Reload();
    Frames(3);
    EXPECT_TRUE(Events::I().CurrentVisitor());
}

TEST_F(MuseumEventsTest, DrawsFollowTheWeightsAsTheStaffChangeThem) {
    constexpr int draws = 4000;
    const struct {
        double starSkill, thiefSkill;
        std::array<double, 3> weights;
    } cases[] = {{0, 0, {400, 300, 300}}, {1, 0.5, {400, 600, 150}}, {0, 1.7, {400, 300, 0}}, {0, 0, {400, 300, 300}}};
    Random::Seed(7);
    for (const auto& c : cases) {
        Config().museumProfitSaveData.floorProfitDatas[1].star = c.starSkill;
        Config().museumProfitSaveData.floorProfitDatas[1].thief = c.thiefSkill;
        std::array<int, 3> counts{};
        for (int i = 0; i < draws; ++i)
            ++counts.at(Events::GetType1Event(visitorPool)->id - richMan);
        for (size_t i = 0; i < counts.size(); ++i)
            EXPECT_NEAR(1.0 * counts[i] / draws, c.weights[i] / (c.weights[0] + c.weights[1] + c.weights[2]),
                        c.weights[i] == 0 ? 0 : 0.025);
    }
}

TEST_F(MuseumEventsTest, ABrokenPoolIsLoggedAndStartsNothing) {
    EnterQuietly();
    ExpectError("gives no visitor");
    const MuseumEventPoolConfig broken[] = {
        {visitorPool, {}, {}}, {visitorPool, {7}, {1}}, {visitorPool, {hobo}, {1}}, {5, {star}, {1}}};
    for (const MuseumEventPoolConfig& pool : broken) {
        Config().museumEventPoolConfig.front() = pool;
        Pass(241);
        EXPECT_EQ(Running(), "none");
        EXPECT_GT(Events::SecondsLeft(*Events::FindRecord(star), 10), 0) << "it rests before the next try";
    }
    ExpectError("s升级事件概率出错");
    Row(hobo).trigger_value[1] = 100;
    Config().museumEventPoolConfig.back().event_Ids = {};
    Events::I().GetHoboTypeEvent();
    EXPECT_EQ(Running(), "none");
}

// The engine and its figure are stepped by hand, with a player who now and then taps, levels up and unlocks.
TEST_F(MuseumEventsTest, ADayOfEventsBreaksNoRule) {
    constexpr int step = 20;
    EnterQuietly(2);
    Row(star).anniDurs = {0};
    Events& events = Events::I();
    std::map<int, int> begun;
    std::set<int> wereActive;
    int64_t lastBusy = TimeUtility::TickCount();
    for (int second = 0; second < DateTime::secondsPerDay; second += step) {
        Skip(step);
        if (Random::Range(0, 8) == 0) {
            events.GetHoboTypeEvent();
            events.GetGiftTypeEvent();
        }
        events.Update();
        if (EventVisitor* visitor = events.CurrentVisitor()) {
            if (visitor->curConfig.id == star && Random::Range(0, 6) == 0) {
                visitor->BtnClick();
                WaitForNews(WindowID_MuseumStarEventWindow);
                WaitFor("UIMuseumStarEventWindow/getBtn").Get<Button>()->Click();
                ASSERT_TRUE(RunUntil([] { return Saved().hasStarBuff; }));
            } else {
                Node& figure = visitor->rootRect->GetNode();
                figure.SetX(figure.Scale().x * 2 * offstageX);
                visitor->TimeGo();
            }
        } else if (Events::IsActive(thief) && Events::FindRecord(thief)->readyHide) {
            WaitForNews(WindowID_MuseumThiefEventWindow);
        }
        for (const Ref<UIWindowBase>& window : Windows().ShownWindows())
            if (window->ID() != WindowID_Menu)
                window->HideWindowDirectly();

        const int64_t now = TimeUtility::TickCount();
        int visitors = 0, others = 0;
        for (const MuseumEventConfig& event : Config().museumEventConfig) {
            if (!Events::IsActive(event.id)) {
                wereActive.erase(event.id);
                continue;
            }
            const bool isVisitor = event.trigger_type == MuseumTriggerType::avatar;
            const bool isNew = wereActive.insert(event.id).second;
            begun[event.id] += isNew;
            if (isNew && isVisitor)
                ASSERT_GE(now - lastBusy, 120) << "a visitor came without a pause, at " << second;
            const int span = event.id == Events::StarBuffID ? event.event_value[1] : event.time;
            ASSERT_GE(Events::SecondsLeft(*Events::FindRecord(event.id), span), -3 * step) << event.id << " is stuck";
            visitors += isVisitor;
            others += !isVisitor && event.id != Events::GiftID;
        }
        ASSERT_LE(visitors, 1);
        ASSERT_EQ(Events::GetEventRate(), Events::IsActive(Events::StarBuffID) ? 2 : 1);
        ASSERT_LE(Saved().hasEvent1 + Saved().hasEvent3 + Saved().hasStarBuff, 1) << second;
        if (visitors + others > 0)
            lastBusy = now;
    }
    for (const int id : {richMan, star, thief, hobo, dog, Events::GiftID, Events::StarBuffID})
        EXPECT_GE(begun[id], 3) << id;
}

TEST_F(MuseumEventsTest, ThePromptLeadsToTheDecodeLevelsAndCanBeSilenced) {
    EnterQuietly();
    Windows().ShowWindow(WindowID_MuseumGotoDecodeWindow, PaintingTransferContextData{});
    Answer("UIMuseumGotoDecodeWindow", "neverHint");
    EXPECT_EQ(Menu().GetLastPanelID(), PanelID::Decode);
    EXPECT_TRUE(KeyValueUtils::HasKey("MuseumGotoDecode"));
}

} // namespace
} // namespace vistrel::museum

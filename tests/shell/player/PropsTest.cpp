#include "core/config/ConfigurationManager.h"
#include "engine/draw/Sprite.h"
#include "engine/io/Resources.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PlayerTest.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TaskTables.h"
#include "shell/player/TransitionHelper.h"

namespace vistrel {
namespace {

using PlayerProps = PlayerTest;
using Helper = PropsHelper;

TEST_F(PlayerProps, EveryChangeIsStoredAnnouncedAndToldToTheHost) {
    struct Case {
        int id;
        int quantity;
        bool force;
        int count;
        const char* events;
        const char* message;
    };
    constexpr int most = std::numeric_limits<int>::max();
    const Case cases[] = {
        {PropID::Glass, 3, false, 3, "ChangeGlass Change ", "3,0,0"},
        {PropID::Timer, 5, true, 5, "ChangeTimer Change ", "3,5,0"},
        {PropID::Scanner, -2, false, 0, "ChangeScanner Change ", "3,5,0"},
        {PropID::Scanner, 1, false, 1, "ChangeScanner Change ", "3,5,1"}, // no debt was left
        {PropID::Timer, -4, true, 0, "ChangeTimer Change ", "3,0,1"},
        {PropID::PetCoin, most, false, most, "Change ", ""},
        {PropID::PetCoin, 7, false, most, "Change ", ""},
    };
    for (const Case& c : cases) {
        HeardEvents<PropChangeEvent> heard;
        host.ClearTraffic();
        EXPECT_EQ(Helper::ChangeProp(c.id, c.quantity, c.force), c.count);
        EXPECT_EQ(KeyValueUtils::GetInt(Concat("PropFlagHead", c.id), -1), c.count);
        std::string events;
        for (const PropChangeEvent& event : heard.events)
            events += event.EventType + ' ';
        EXPECT_EQ(events, c.events);
        EXPECT_EQ(host.Count(1047) == 1 ? host.Received(1047)[0].text : "", c.message);
    }
}

TEST_F(PlayerProps, AmountsOfTheOtherKindNeverWipeABalance) {
    Helper::AddProp_MuseumCoin(5000);
    EXPECT_TRUE(Helper::GrantGift(PropID::MuseumCoin, 250));
    Helper::ChangeProp(PropID::MuseumCoin, -50);
    EXPECT_FALSE(Helper::GrantGift(PropID::MuseumCoin, -50));
    EXPECT_FALSE(Helper::GrantGift(12345, 1));
    Helper::ChangeProp_Timer(2);
    Helper::AddProp(PropID::Timer, BigNum(1500));
    Restart();
    EXPECT_EQ(Helper::GetProp_MuseumCoin().ToValueStr(), "5200");
    EXPECT_EQ(Helper::GetProp_Timer(), 1502);
}

TEST_F(PlayerProps, TasksHearWhatWasReallyEarnedAndSpent) {
    constexpr int earnTask = 5011;
    constexpr int spendTask = 5012;
    Resources::I().Override("Configs/TaskDetailDataConfig_1",
                            R"([{"taskId": 5011, "taskTargetType": 9, "logicValue": "5000", "showValue": "5000"},
                                {"taskId": 5012, "taskTargetType": 10, "logicValue": "2000", "showValue": "2000"}])");
    Resources::I().Override("Configs/TaskDataConfig_1", R"([{"TaskGroupID": 5, "TaskGroupType": 5, "lists": [
        {"TaskListID": 1, "tasks": [5011, 5012]}]}])");
    TaskTables::Replace(std::make_unique<TaskTables>());
    Helper::AddProp_MuseumCoin(100);
    Helper::AddProp_MuseumCoin(130, true);
    Helper::AddProp_MuseumCoin(2, true);
    EXPECT_EQ(Helper::RemoveProp_MuseumCoin(5), BigNum());
    EXPECT_EQ(TaskHelper::GetProcessValue(earnTask), BigNum(130));
    EXPECT_EQ(TaskHelper::GetProcessValue(spendTask), BigNum(2));
}

TEST_F(PlayerProps, AnUnreadableBalanceIsSetAside) {
    KeyValueUtils::SetString("PropFlagHead43004", "{\"TempValue\":");
    EXPECT_EQ(Helper::AddProp_MuseumCoin(3), BigNum(3));
    EXPECT_EQ(KeyValueUtils::GetString("PropFlagHead43004_bad"), "{\"TempValue\":");
}

TEST_F(PlayerProps, OnlySpentMagnifiersCountAsUsed) {
    Helper::ChangeProp_Glass(5);
    Helper::ChangeProp_Glass(-2);
    Helper::ChangeProp_Glass(-1, true);
    EXPECT_EQ(PlayerDataHelper::GetRecord(PlayerRecord::GlassUsed), 2);
}

TEST_F(PlayerProps, GainsAndUsesAreReportedWithTheNewBalance) {
    std::vector<std::string> reports;
    const Object listening;
    Log::Listen(listening, [&](const LogEntry& entry) {
        if (!entry.text.starts_with("PropsDepthReport "))
            return;
        const Json report = *Json::Parse(entry.text.substr(entry.text.find('{')));
        reports.push_back(Concat(report["type"].AsInt(), ' ', report["res_id"].AsString(), ' ',
                                 report["res_value"].AsString(), ' ', report["res_value_keep"].AsString()));
    });

    KeyValueUtils::SetFlag("Infinite_Glass");
    Helper::AcquirePropByID(PropID::Glass, 3, "turntable");
    Helper::ConsumePropByID(PropID::Glass, 1, "in_level_prop");
    Helper::AcquirePropByID(PropID::MuseumCoin, BigNum(1500), "museum_task");
    EXPECT_EQ(reports, (std::vector<std::string>{"1 1 3 3+∞", "2 1 -1 2+∞", "1 4 1500 1500"}));
}

TEST_F(PlayerProps, ASpentBoosterIsTakenOnceAndReportedByItsPlace) {
    for (const int id : {PropID::Glass, PropID::Timer, PropID::Scanner})
        Helper::ChangeProp(id, 2);
    host.ClearTraffic();
    EXPECT_EQ(Helper::Spend(PropID::Timer, {.subject = "5_2_3"}), 1);
    EXPECT_EQ(Helper::Spend(PropID::Glass, {.place = "step_level_prop"}), 1);
    EXPECT_EQ(Helper::Spend(PropID::Scanner, {.place = "", .depthKey = "floor_unlock", .subject = "4"}), 1);
    EXPECT_EQ(PlayerDataHelper::GetRecord(PlayerRecord::GlassUsed), 1);

    std::vector<std::string> reports;
    for (const HostTraffic& line : host.Traffic())
        if (const Json& report = line.data; report["event_name"].IsString())
            reports.push_back(Concat(report["event_name"].AsString(), ' ', report["res_id"].Dump(), ' ',
                                     report["res_evt_key"].AsString(), ' ', report["key_sub"].AsString()));
    EXPECT_EQ(reports, (std::vector<std::string>{"res_use \"加时器\" in_level_prop ", "prop 2 in_level_prop 5_2_3",
                                                 "res_use \"放大镜\" step_level_prop ", "prop 3 floor_unlock 4"}));
}

TEST_F(PlayerProps, FullSetsOfFragmentsBecomeBoosters) {
    struct Case {
        int id;
        int sets; // of 5 fragments each, beside 2 that are left over
        int mostSets;
        int booster;
        int boosters;
    };
    const Case cases[] = {{PropID::GlassFragment, 3, 100, PropID::Glass, 3},
                          {PropID::TaskTimerFragment, 3, 1, PropID::Timer, 1},
                          {PropID::TaskGlassFragment, 0, 1, PropID::Glass, 0},
                          {PropID::FirstLevelPiece, 3, 1, PropID::Glass, 0}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        Helper::SetProp(c.id, c.sets * 5 + 2);
        Helper::SetProp(c.booster, 1);
        const auto made = Helper::ComposeFragments(*Helper::GetPropConfig(c.id), c.mostSets, "turntable");
        EXPECT_EQ(made ? made->num : 0, c.boosters);
        EXPECT_EQ(Helper::GetProp(c.booster), 1 + c.boosters);
        EXPECT_EQ(Helper::GetProp(c.id), (c.sets - c.boosters) * 5 + 2);
    }
}

TEST_F(PlayerProps, AGrantComesBeforeItsWindowAndAnEmptyOneOpensNone) {
    int closed = 0;
    Helper::AcquireProp({{.id = PropID::Timer, .num = -1}, {.id = PropID::MuseumCoin, .isBigNum = true}},
                        [&] { ++closed; });
    EXPECT_EQ(closed, 1);

    Helper::AcquireProp({{.id = PropID::Glass, .num = 2},
                         {.id = PropID::Timer, .num = -1},
                         {.id = PropID::Scanner, .num = 1},
                         {.id = PropID::MuseumCoin, .isBigNum = true, .bigNum = BigNum(40)}});
    EXPECT_EQ(host.Received(1047).back().text, "2,0,1");
    EXPECT_EQ(Helper::GetProp_MuseumCoin(), BigNum(40));
}

TEST_F(PlayerProps, ANewPlayerGetsAMagnifierAndATimerOnce) {
    for (int start = 0; start < 2; ++start) {
        ConfigurationManager::I().props = {};
        TransitionHelper::Transition();
        EXPECT_EQ(Helper::GetProp_Glass(), 1);
        EXPECT_EQ(Helper::GetProp_Timer(), 1);
        Restart();
    }
}

TEST_F(PlayerProps, EveryPropHasItsPictures) {
    int rows = 0;
    for (int id = 43000; id < 43100; ++id) {
        if (const PropConfig* prop = Helper::GetPropConfig(id)) {
            ++rows;
            EXPECT_TRUE(Sprite::Load("Sprites/Atlas/PropIconAtlas/" + prop->propIcon)) << id;
            EXPECT_TRUE(Sprite::Load("Sprites/Atlas/PropDisplayAtlas/" + prop->propBareIcon)) << id;
        }
    }
    EXPECT_GT(rows, 0);
}

} // namespace
} // namespace vistrel

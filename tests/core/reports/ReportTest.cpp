/*
 * Calls the report helpers and compares what they post to the fake host, as text. Heard turns the
 * posts into lines and empties the record, so each check sees only what came after the one before.
 * Reports that go out once are repeated after a restart or a reset, which shows what is remembered
 * and for how long. The last test needs no host and checks only how a level's area is chosen.
 */
#include "core/config/ConfigurationManager.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Settings.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

using Pl = PlReportHelper;
using Adjust = AdjustHelper;

class ReportTest : public GameTest {
public:
    // What the host has been told since the last call, a line for each message: key/state and content.
    std::string Heard() {
        // Only posts become lines, but the other traffic is cleared with them. A message without
        // structured data shows its plain text, as in "3002/2 menu". Fields are compared in the
        // order they were written, and an empty result means that nothing was posted.
        std::vector<std::string> lines;
        for (const HostTraffic& line : host.Traffic())
            if (line.kind == "post")
                lines.push_back(
                    Concat(line.key, "/", line.state, " ", line.data.IsNull() ? line.text : line.data.Dump()));
        host.ClearTraffic();
        return Join(lines, "\n");
    }
};

TEST_F(ReportTest, EachReportReachesTheHostInItsForm) {
    // An empty expectation means the call must stay silent, as for art button 11 or a prop report
    // whose two amounts are both "5". Optional fields are left out rather than sent empty: a step
    // without a time has no time_cost, yet a step_order of 0 is kept. Some values are translated
    // on the way: SkipAd becomes "normal", and item "43002" is sent by its display name.
    const std::pair<Action, std::string_view> cases[] = {
        {[] { Pl::PublicContentReport(PlAreaID::Non); }, R"(3010/0 {"area_id":0,"scene_id":null,"pos":-1})"},
        {[] { Pl::LevelStartReport(); }, R"(3011/0 {"event_name":"progre_start"})"},
        {[] { Pl::LevelStepReport(Pl::Tools, "owl", 2); },
         R"(3011/0 {"event_name":"progre_step_completed","flags":"tools","step_id":"owl","step_order":2})"},
        {[] { Pl::LevelStepReport(Pl::SkipAd, "owl", 2, 9); },
         R"(3011/0 {"event_name":"progre_step_completed","flags":"normal","step_id":"owl","step_order":2,"time_cost":9})"},
        {[] { Pl::LevelCompleteReport(Pl::SkipTools, 40, 3); },
         R"(3011/0 {"event_name":"progre_completed","flags":"skip_tools","time_cost":40,"score":3,"stars":0})"},
        {[] { Pl::ResGetReport("store", "43002", 5, "vip"); },
         R"(3011/0 {"event_name":"res_get","res_id":"礼包","res_evt_key":"store","amount":5,"res_evt_id":"vip"})"},
        {[] { Pl::ResUseReport("放大镜", "in_level_prop", 1, "", 0); },
         R"(3011/0 {"event_name":"res_use","res_id":"放大镜","res_evt_key":"in_level_prop","amount":1,"step_order":0})"},
        {[] { Pl::BtnClickReport("rate", 0); }, R"(3011/0 {"event_name":"button_click","button_id":"rate","flags":0})"},
        {[] { Pl::ArtBtnClickReport(10); }, R"(3011/0 {"event_name":"art_btnclick","button_id":"10mission_1"})"},
        {[] { Pl::ArtBtnClickReport(11); }, ""},
        {[] { Pl::DownLoadCouting(0); }, ""},
        {[] { Pl::SendKeyValueMessage("if_download", "true", 1, "string"); },
         R"(3012/1 {"key":"if_download","value":"true","type":"string"})"},
        {[] { Adjust::SendADEventNew("timer", Adjust::Pressed); }, R"(3004/2 {"id":"timer","layer":"0"})"},
        {[] { Adjust::SendADEvent(""); }, ""},
        {[] { Adjust::SendADEvent("text"); }, R"(1029/0 {"event":"ad","data":{"Defualt":"text"}})"},
        {[] { Adjust::SendPageClosedEvent("menu", 2); }, "3002/2 menu"},
        {[] { Adjust::SendPurchaseMsg("vip"); },
         R"(3006/0 {"product_id":"vip","price":0.0,"price_code":null,"order_id":null,"result":1})"},
        {[] { Adjust::SendPropsDepthReport(1, "4", "5", "5", "event", "", 0); }, ""},
        {[] { Adjust::SendPropsDepthReport(2, "1", "1.5K", "∞", "event", "x", 0); },
         R"(3011/0 {"event_name":"prop","type":2,"res_id":1,"res_evt_key":"event","amount":0,"key_sub":"x"})"},
        {[] { Adjust::SendOccasion("findObj.5"); }, "1009/0 t4zr8e"},
        {[] { Adjust::SendOccasion("findObj.6"); }, ""},
    };
    for (const auto& [send, expected] : cases) {
        // No frame runs between the call and the check, so a report that was posted later would
        // turn up under the following case.
        send();
        EXPECT_EQ(Heard(), expected);
    }
}

TEST_F(ReportTest, OneTimeReportsStayAwayAfterARestart) {
    const Action reports[] = {
        [] { Pl::LevelPassedReport(1, "3_01"); },
        [] { Pl::LevelDownloadReport(true, PlAreaID::FindObject, "01_study"); },
        [] { Pl::ChangeFirebaseDownloadState(1); },
        [] { Pl::ChangeGoogleDownloadState(0); },
        [] { Adjust::SendOccasionOnce("detective.firstFive"); },
    };
    // The first round proves that each report does go out; without it the silence after the
    // restart would prove nothing.
    for (const Action& send : reports) {
        send();
        EXPECT_NE(Heard(), "");
    }
    // Whatever marks a report as sent has to be in the saved data, since the restart discards what
    // was in memory.
    Restart();
    for (const Action& send : reports) {
        send();
        EXPECT_EQ(Heard(), "");
    }
    // The memory is kept for each state: 1 was reported above, so 0 is still news. The 0 sent for
    // Google doesn't count for Firebase.
    Pl::ChangeFirebaseDownloadState(0);
    EXPECT_EQ(Heard(), R"(3012/0 {"key":"subpkg_status","value":"56","type":"int"})");
}

TEST_F(ReportTest, TheResetForgetsTheDownloadsOfTheMainModesOnly) {
    // The two Decode names share the number 07 and count as one level, whatever the outcome, so
    // the second is dropped. FixGame keeps its own record of level 07, which makes two messages
    // for three calls.
    const auto report = [] {
        Pl::LevelDownloadReport(false, PlAreaID::Decode, "07_a");
        Pl::LevelDownloadReport(true, PlAreaID::Decode, "07_b");
        Pl::LevelDownloadReport(true, PlAreaID::FixGame, "07_a");
    };
    report();
    EXPECT_EQ(host.Count(3011), 2);
    // Drops the first round's messages, so that Heard below returns the second round alone.
    host.ClearTraffic();
    Pl::ResetLevelDownLoadReport();
    report();
    // After the reset only the Decode level is news again; FixGame still remembers its report and
    // stays silent.
    EXPECT_EQ(Heard(), R"(3011/0 {"event_name":"progre_load","flags":"failed"})");
}

TEST_F(ReportTest, StarsAreReportedWhenTheyChangeAndEachMilestoneOnce) {
    // Maps a number of stars to the event sent on reaching it.
    Settings::I().Override("attribution.stars", Json::Object({{"2", "two"}, {"3", "three"}, {"4", "four"}}));
    const auto level = std::make_shared<DecodeLevelInfo>();
    level->unlockLevel = level->passLevel = true;
    // Three stars in total pass the milestones 2 and 3 in one go, so both events are sent, and 4
    // isn't.
    level->starCount = 3;
    ConfigurationManager::I().levelInfos_decode.infos.push_back(level);

    Adjust::SendStarReport();
    // The total hasn't changed, so this call must add nothing to the three lines expected below.
    Adjust::SendStarReport();
    EXPECT_EQ(Heard(), "3012/0 {\"key\":\"stars\",\"value\":\"3\",\"type\":\"int\"}\n1009/0 two\n1009/0 three");
}

TEST_F(ReportTest, ALevelsAreaComesFromItsModeOrElseItsGameType) {
    using enum PlAreaID;
    // Each row is mode type, game type and expected area. Mode 9 gives Detective by itself, while
    // mode 0 leaves the choice to the game type: 7 gives LimitTime, and 8, which has no area,
    // gives Non.
    const std::tuple<int, int, PlAreaID> cases[] = {
        {9, 3, Detective}, {12, 1, Christmas_2021}, {10, 1, Non},     {14, 1, Non},        {-1, 1, Non},
        {0, 7, LimitTime}, {0, 10, Decode},         {0, 11, FixGame}, {0, 12, FindObject}, {0, 8, Non},
    };
    for (const auto& [modeType, gameType, area] : cases)
        EXPECT_EQ(Pl::GetAreaIDByModeType(modeType, gameType), area) << modeType << ", " << gameType;
}

} // namespace
} // namespace vistrel

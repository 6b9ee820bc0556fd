/*
 * Plays the host's messages to the hub and checks what the game remembers, whom it tells and how
 * often it asks for online parameters. Most tests start the game, deliver messages with Hear or
 * Push and read the saved values or the parsed parameters. Some then relaunch on the same saves,
 * to tell what was stored from what was only in memory. The polling tests instead start the app
 * bare and step through its first minute.
 */
#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "shell/hub/HubTest.h"
#include "shell/hub/MessageManager.h"
#include "shell/hub/OnlineParaManager.h"

namespace vistrel {
namespace {

// Serves both ways: the host pushes parameters under this key, and the game's own requests for
// them are counted by it.
constexpr int parameterKey = 1057;

class MessagesTest : public HubTest {
public:
    // The context is itself JSON text carried as a string, so Dump escapes it and an unreadable
    // one still travels in a readable envelope.
    void Push(std::string_view key, std::string_view context) {
        Hear(parameterKey, 0, Json::Object({{"key", key}, {"context", context}}).Dump());
    }

    // The whole seconds, in the first minute, at which the game asks for parameters.
    std::vector<int> PollSeconds() {
        app->Start();
        std::vector<int> seconds;
        // 600 steps of 6 frames make the 60 seconds. Clearing the traffic before each step ties a
        // request to its own tenth of a second.
        for (int tenth = 0; tenth < 600; ++tenth) {
            host.ClearTraffic();
            Frames(6);
            if (host.Count(parameterKey) > 0)
                seconds.push_back(static_cast<int>(std::lround(Time::Now())));
        }
        return seconds;
    }

    static OnlineParaManager& Online() { return OnlineParaManager::I(); }
};

TEST_F(MessagesTest, StatesAreKeptByTheRuleOfTheirMessage) {
    // The rows run in order on the same saves, so a row for 1050 starts from what the one before
    // it left. Some keys store the state as it is, others translate it: for 1056, state 1 is kept
    // as 1 but 2 as 0.
    const struct {
        int key, state;
        const char* preference;
        int kept;
    } steps[] = {
        {1050, 5, "Player_Type", 1},
        {1050, 1, "Player_Type", 2},
        {1050, 0, "Player_Type", 2},
        {1053, 0, "WeekCard_Key", 1},
        {1056, 1, "Weekcard_Free_Show_Key", 1},
        {1056, 2, "Weekcard_Free_Show_Key", 0},
        {1058, 2, "Community_Wechet_Show", 0},
        {1064, 3, "Hide_More_Game", 3},
        {1068, 4, "Hide_Timeout_CertificationBtn", 4},
        {1069, 5, "Hide_Certification_CloseBtn", 5},
        {1072, 6, "CheckNeedComment", 6},
        {1073, 150, "SelfADHeightKey", 150},
    };
    Start();
    for (const auto& step : steps) {
        Hear(step.key, step.state);
        // The fallback -1 is no expected value, so a preference that was never written fails the
        // check.
        EXPECT_EQ(KeyValueUtils::GetInt(step.preference, -1), step.kept) << step.key << " with " << step.state;
    }
}

TEST_F(MessagesTest, UnreadableTextsChangeNothing) {
    ExpectError("unreadable");
    ExpectError("Vexel:在线参数转换失败:");
    Start();
    // Restart is true by default, as shown further down, so setting it to false first makes an
    // accidental reset visible.
    Hear(1018, 0, R"({"Restart": false})");
    Push("NativeADOnlineParams", R"({"goalWindow": {"cd": 7}})");
    for (const char* text : {"", "{", "null", "[1]", "<html>"}) {
        SCOPED_TRACE(text);
        for (const int key : {1018, 1039, parameterKey})
            Hear(key, 0, text);
        Push("NativeADOnlineParams", text);
        EXPECT_FALSE(MessageManager::GetIncentiveVideoButtons().Restart);
        EXPECT_TRUE(Hub().settingState.restore);
        EXPECT_EQ(Online().nativeADparams.goalWindow.cd, 7);
    }

    KeyValueUtils::SetString(MessageManager::IncentiveVideoButtonsFlag, "{");
    // A saved text that cannot be read gives the default instead of the last good value.
    EXPECT_TRUE(MessageManager::GetIncentiveVideoButtons().Restart);
    Relaunch();
    Start();
    EXPECT_EQ(Online().nativeADparams.goalWindow.cd, 7);
    // The push named only goalWindow; delWindow keeps its default of 30.
    EXPECT_EQ(Online().nativeADparams.delWindow.cd, 30);
}

TEST_F(MessagesTest, AWindowWaitsForItsMessageOnlyWhileItLives) {
    Start();
    std::string heard;
    auto window = std::make_unique<Object>();
    MessageManager::I().RegistMessageAction(1081, window.get(), [&] { heard += "rated "; });
    MessageManager::I().RegisterNativeKeyAction(window.get(), [&](const std::string& key) { heard += key; });
    // The first round is heard. The window dies at its end, so the second round must add nothing
    // and must not touch the dead object.
    for (int round = 0; round < 2; ++round) {
        Hear(1084);
        Hear(1081);
        Hear(1101, 0, "volume");
        window.reset();
    }
    EXPECT_EQ(heard, "rated volume");
}

TEST_F(MessagesTest, MissingParametersAreAskedForSevenTimes) {
    // The first request comes at second 3 and six more follow 5 seconds apart: 3 + 6 * 5 = 33.
    // After that the game gives up for the rest of the minute.
    EXPECT_EQ(PollSeconds(), (std::vector{3, 8, 13, 18, 23, 28, 33}));
}

TEST_F(MessagesTest, OnePollIsEnoughWhenAllIsThere) {
    // With these two added nothing is missing any more, so the poll at second 3 is the last.
    host.SetParameter("Questionnaire_OnlinePara", R"({"id": "q"})");
    host.SetParameter("new_detective_unlock_A", "4");
    EXPECT_EQ(PollSeconds(), std::vector{3});
    EXPECT_EQ(OfferTables::I().glassInfo.value().size(), 2u);
    EXPECT_EQ(OfferTables::I().scannerInfo.value().at(0).time, 120);
    EXPECT_TRUE(Online().turnTableInfo.value().vaild);
    EXPECT_EQ(ABTest_030::GetDelUnlockCondition(), 4);
}

TEST_F(MessagesTest, PollsCountFromTheMenu) {
    Resources::I().Override("Configs/ABTests", R"([{"key": "trial"}])");
    // Without an answer to 1023 the start takes longer, and the first poll moves from 3 to 6 while
    // the gap of 5 stays. A count from the launch would not move.
    host.Silence(1023);
    const std::vector<int> seconds = PollSeconds();
    EXPECT_EQ(std::vector(seconds.begin(), seconds.begin() + 2), (std::vector{6, 11}));
}

TEST_F(MessagesTest, OnlyADifferentBannedListIsAnnouncedAndItIsKept) {
    Start();
    int announced = 0;
    Online().RegisterBannedListAction(listener, [&] { ++announced; });
    // The numbers are running totals. The same ids in another order are no change, and an empty
    // text or null neither announces anything nor clears the list.
    const std::pair<const char*, int> pushes[] = {
        {"", 0}, {R"({"decode": [2, 5]})", 1}, {R"({"decode": [5, 2]})", 1}, {"null", 1}, {R"({"decode": [5]})", 2}};
    for (const auto& [list, count] : pushes) {
        Push("Under18BannedList", list);
        EXPECT_EQ(announced, count) << list;
        EXPECT_FALSE(Online().getOnlineBannedList);
    }
    Relaunch();
    Start();
    // The last readable list comes back from the saves, without a new push.
    EXPECT_EQ(Online().bannedList.value().decode, std::vector{5});
}

} // namespace
} // namespace vistrel

#include "core/base/Debuger.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/DownloadManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/ui/Button.h"
#include "host/text/I18n.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/HubTest.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

using Names = std::vector<std::string>;

class HubStartTest : public HubTest {
public:
    // All that the game has said, in order. A call that waits for its answer has a question mark.
    std::string Said() const {
        Names words;
        for (const HostTraffic& line : host.Traffic())
            if (line.kind == "started")
                words.push_back(line.kind);
            else if (line.kind == "post" || line.kind == "call" || line.kind == "request" || line.kind == "ask")
                words.push_back(Concat(line.key, line.kind == "ask" ? "?" : ""));
        return Join(words, " ");
    }

    static void RunAnExperiment() { Resources::I().Override("Configs/ABTests", R"([{"key": "trial"}])"); }

    double SecondsUntilTheMenu() {
        const double begin = Time::Now();
        app->Start();
        EXPECT_TRUE(RunUntil([] { return Hub().StartGameOver; }));
        EXPECT_EQ(Shown(), WindowIDs{WindowID_Menu});
        return Time::Now() - begin;
    }

    static SilentSoundDevice& Sound() { return SilentSoundDevice::Current(); }
    static Names Heard() { return Sound().volume > 0 ? Sound().Audible() : Names{}; }
};

TEST_F(StartedGameTest, StartsTwiceWithoutAnErrorAndGivesTheFirstGiftsOnce) {
    for (int start = 0; start < 2; ++start) {
        Wait(5);
        EXPECT_TRUE(Find("UIMenuWindow"));
        EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
        EXPECT_EQ(PropsHelper::GetProp_Timer(), 1);
        EXPECT_EQ(PropsHelper::GetProp_Scanner(), 1);
        EXPECT_TRUE(GameCenterController::I().settingState.restore) << "the host's first answers are in";
        StartAgain();
    }
}

TEST_F(HubStartTest, TheHostHearsTheStartInItsOrder) {
    RunAnExperiment();
    host.On(1083, R"({"return": true})");
    app->Start();
    EXPECT_EQ(Said(), "started 1070? 1016 1050 1064 1068 1069 1070 1073 1078 " // the messages
                      "1047 "                                                  // the first scanner
                      "1057? 1003 1023 "                                       // ad policy, prices, experiments
                      "1047 1047 "                                             // the first magnifier and timer
                      "1036 1039 1018 1083? 3012 3012");
    EXPECT_EQ(host.Received(3012).at(0).data["key"].AsString(), "user_notice");
    EXPECT_EQ(host.Received(3012).at(1).data["key"].AsString(), "if_download");

    Relaunch();
    host.On(1083, R"({"return": false})");
    app->Start();
    EXPECT_EQ(Said(), "started 1070? 1016 1050 1064 1068 1069 1070 1073 1078 1057? 1003 1036 1039 1018 1083?");
}

TEST_F(HubStartTest, GiftCodesStartBeforeTheAdsAndTheAccountAfterTheExperiments) {
    RunAnExperiment();
    std::map<StartStep, std::string> saidBefore;
    const Object listening;
    Hub().onStartStep.Add(listening, [&](StartStep step) { saidBefore[step] = Said(); });
    app->Start();
    EXPECT_TRUE(saidBefore[StartStep::Conversion].ends_with("1078 1047")) << saidBefore[StartStep::Conversion];
    EXPECT_TRUE(saidBefore[StartStep::Account].ends_with("1023")) << saidBefore[StartStep::Account];
}

TEST_F(HubStartTest, TheMenuWaitsForAnExperimentButNotForEver) {
    EXPECT_EQ(SecondsUntilTheMenu(), 0);

    Relaunch();
    RunAnExperiment();
    host.On(1023, R"({"text": {"trial": "B"}, "after": 0.25})");
    EXPECT_NEAR(SecondsUntilTheMenu(), 0.3, 0.03);

    Relaunch();
    RunAnExperiment();
    host.Silence(1023);
    EXPECT_NEAR(SecondsUntilTheMenu(), 3.1, 0.03);
}

TEST_F(HubStartTest, AHostThatAnswersNothingDoesNotStopTheStart) {
    for (const int key : {1003, 1016, 1018, 1036, 1039, 1050, 1064, 1068, 1069, 1073, 1078})
        host.Silence(key);
    for (const int key : {1057, 1070, 1083})
        host.On(key, R"({"return": null})");
    EXPECT_EQ(SecondsUntilTheMenu(), 0);
    Wait(4);
}

TEST_F(HubStartTest, TheDebugLogIsOffUntilTheHostsMessageSwitchesItOn) {
    host.On(1070, R"([{"return": true}, {"state": 1, "after": 1}])");
    Start();
    EXPECT_FALSE(Debuger::I().EnableLog);
    Wait(1);
    EXPECT_TRUE(Debuger::I().EnableLog);
    Hear(1070, 2);
    EXPECT_FALSE(Debuger::I().EnableLog);
}

TEST_F(HubStartTest, TheChosenLanguageComesBackUnlessItIsNoLongerOffered) {
    Start();
    Hub().ChangeLanguaue(SystemLanguage::Thai);
    Relaunch();
    Start();
    EXPECT_EQ(I18n::I().CurrentLanguage(), SystemLanguage::Thai);

    ConfigurationManager::I().props.language = 9999;
    ConfigurationManager::I().WriteProps();
    Relaunch();
    Start();
    EXPECT_EQ(I18n::I().CurrentLanguage(), SystemLanguage::English);
}

TEST_F(HubStartTest, WhoPassedTheFirstDecodeLevelOfOldGetsAllItsStarsOnce) {
    const auto level = [] { return ConfigurationManager::I().GetWebLevelInfo_DecodeForName("01"); };
    ConfigurationManager::I().ReadConfig();
    for (const int starsAfterStart : {3, 1}) {
        level()->passLevel = true;
        level()->starCount = 1;
        ConfigurationManager::I().WriteDecodeInfo();
        Relaunch();
        Start();
        EXPECT_EQ(level()->starCount, starsAfterStart);
        EXPECT_EQ(level()->foundClips, (std::vector{20, 1, 38}));
    }
}

TEST_F(HubStartTest, OnlyOurOwnErrorsAreReportedToTheHost) {
    ExpectError("broken");
    Start();
    Log::Warning("a little broken");
    Log::Error("broken: GLSL link error");
    Log::Error("broken table");
    Guard("a window", [] { throw std::runtime_error("broken button"); });
    ASSERT_EQ(host.Count(1021), 2);
    EXPECT_EQ(host.Received(1021)[0].text, "broken table");
    EXPECT_EQ(host.Received(1021)[1].text, "broken button\n  in a window");
}

TEST_F(HubStartTest, PreviewsAreQueuedFromTheStart) {
    Start();
    const ImageAssetPtr preview = ResourcesUtils::GetImageAsset("absent.png", "findobj");
    EXPECT_TRUE(RunUntil([&] { return preview->LoadCompelte(); }));
}

TEST_F(HubStartTest, MusicPlaysButtonsClickAndAnAdThatClosesTwiceGivesTheSoundBack) {
    host.On(0x0F000002, R"({"return": true})");
    host.On(0x0F000003, R"({"key": 1013, "state": 1, "after": 2, "times": 2})");
    Start();
    Wait(1.1);
    EXPECT_EQ(Heard(), Names{"bgm"});

    Button& button = *Make(R"({"Image": {}, "Button": {}})", Windows().UITopWidowRoot()).Get<Button>();
    Tap(button.GetNode());
    button.silent = true;
    Tap(button.GetNode());
    EXPECT_EQ(Sound().StartCount("click"), 1);

    int continued = 0;
    AdManager::I().ShowAdIns("{}", defaultAdScene, [&](bool) { ++continued; });
    Wait(1);
    EXPECT_EQ(Heard(), Names{});
    Wait(5);
    EXPECT_EQ(Heard(), Names{"bgm"});
    EXPECT_EQ(continued, 1);

    Hear(1041, 0);
    EXPECT_EQ(Heard(), Names{});
    Hear(1041, 1);
    EXPECT_EQ(Heard(), Names{"bgm"});
}

} // namespace
} // namespace vistrel

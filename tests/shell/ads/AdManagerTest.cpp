#include "shell/ads/AdManager.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/ConfigurationManager.h"
#include "core/reports/AdjustHelper.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/data/Record.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "modes/cases/module/PrefsData.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/TableADHelper.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "support/GameTest.h"

namespace vistrel {
namespace {

constexpr int videoKey = 1015;
constexpr int interstitialClosedKey = 1013;
constexpr int adCallKey = 1090;
constexpr int hasInterstitialKey = 0x0F000002;
constexpr int showInterstitialKey = 0x0F000003;
constexpr int showBannerKey = 0x0F000008;
constexpr double pastTheTimeLimit = 61;

// The host takes every ad and then says nothing, until the test speaks for it.
class AdManagerTest : public GameTest {
public:
    AdManagerTest() { Begin(); }

    void Begin() {
        ConfigurationManager::I().ReadConfig();
        host.On(videoKey, R"({"return": true})");
        host.On(hasInterstitialKey, R"({"return": true})");
        host.Silence(showInterstitialKey);
        Ads().Initialize();
    }

    static AdManager& Ads() { return AdManager::I(); }
    static LevelStore& Levels() { return ConfigurationManager::I(); }

    static bool IsSilent() { return dynamic_cast<SilentSoundDevice&>(SoundDevice::I()).volume == 0; }

    void Answer(int videoName, int state, std::vector<std::string> contexts = {}) {
        host.Send(videoKey, state, ToJsonText(IncentiveVideoMessage{videoName, std::move(contexts)}));
        Frames(2);
    }

    void Watch(int videoName, std::vector<std::string> contexts = {}) {
        ASSERT_TRUE(Ads().ShowAdVideo(videoName, defaultAdScene, contexts));
        Answer(videoName, 1, contexts);
    }

    void AskInterstitial(std::string name = "go") {
        TableADHelper::ShowAdIns("replay", 3, defaultAdScene, [this, name] { continued.push_back(name); });
    }

    // Play goes on only when the offer after an ad has been closed.
    void DeclineOffer() {
        if (!Find("UIPurchaseWindow"))
            return;
        ++offers;
        Tap("UIPurchaseWindow/Close");
        Frames(2);
    }
    int offers = 0;

    void CloseInterstitial() {
        host.Send(interstitialClosedKey, 1);
        Frames(2);
        DeclineOffer();
    }

    // Few, long frames.
    void Pass(double seconds) {
        for (int i = 0; i < seconds * 10; ++i)
            app->engine.Frame(0.1f);
    }

    std::string LastAdCall() const { return host.Received(adCallKey).back().text; }

    using Names = std::vector<std::string>;
    Names continued;
};

TEST_F(AdManagerTest, NoAnswerToAVideoLocksTheGameOrPaysTwice) {
    enum Event { Grant, Skip, Nonsense, GrantAnother, TimeOut };
    const struct {
        const char* name;
        bool hostHasVideo;
        std::vector<Event> events;
        int payouts;
    } cases[] = {
        {"watched", true, {Grant}, 1},
        {"refused", false, {}, 0},
        {"refused, yet granted", false, {Grant}, 0},
        {"failed or skipped", true, {Skip}, 0},
        {"unanswered", true, {TimeOut}, 0},
        {"answered late", true, {TimeOut, Grant}, 1},
        {"answered twice", true, {Grant, Grant}, 1},
        {"closed, then granted", true, {Skip, Grant}, 1},
        {"granted, then closed", true, {Grant, Skip}, 1},
        {"answered with nonsense", true, {Nonsense, TimeOut}, 0},
        {"answered for another video", true, {GrantAnother, TimeOut}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        KeyValueUtils::DeleteAll(); // a video that was never answered would still be due
        Restart();
        Begin();
        const int glassesBefore = PropsHelper::GetProp_Glass();
        const int videosBefore = PlayerDataHelper::GetVideoTotalCount();
        int actions = 0;
        Ads().RegistVideoAction(AdDefine::AD_ShopGlass, Ads(), [&] { ++actions; });
        host.On(videoKey, Format(R"({{"return": {0}}})", c.hostHasVideo));

        EXPECT_EQ(Ads().ShowAdVideo(AdDefine::AD_ShopGlass), c.hostHasVideo);
        EXPECT_EQ(IsSilent(), c.hostHasVideo);
        for (const Event event : c.events)
            if (event == TimeOut)
                Pass(pastTheTimeLimit);
            else if (event == Nonsense)
                host.Send(videoKey, 1, R"({"VideoName": "ten")");
            else
                Answer(event == GrantAnother ? AdDefine::AD_LimitTimeFailGetGlass : AdDefine::AD_ShopGlass,
                       event == Skip ? 0 : 1);

        EXPECT_FALSE(Ads().IsShowingAd());
        EXPECT_FALSE(IsSilent());
        EXPECT_EQ(actions, c.payouts);
        EXPECT_EQ(PropsHelper::GetProp_Glass() - glassesBefore, c.payouts);
        EXPECT_EQ(PlayerDataHelper::GetVideoTotalCount() - videosBefore, c.payouts);
    }
}

TEST_F(AdManagerTest, ASecondTapAsksForNoSecondVideo) {
    const std::vector<std::string> contexts{AdjustHelper::GetADEventMsg("timer")};
    EXPECT_TRUE(Ads().ShowAdVideo(AdDefine::AD_ShopTimer, defaultAdScene, contexts));
    EXPECT_FALSE(Ads().ShowAdVideo(AdDefine::AD_ShopTimer, defaultAdScene, contexts));
    AskInterstitial("menu");
    EXPECT_EQ(continued, Names{"menu"}) << "nobody has to wait for the video to leave a level";

    ASSERT_EQ(host.Count(videoKey), 1);
    EXPECT_EQ(host.Received(videoKey)[0].text,
              R"({"VideoName":10002,"Contexts":["{\"id\":\"timer\",\"layer\":\"0\"}"]})");
    EXPECT_EQ(LastAdCall(), R"({"flags":"cd","ad_type":"video","ad_id":"timer"})");
}

TEST_F(AdManagerTest, BoostersAreReportedAndAScannerTakesTwoVideos) {
    Settings::I().Override("attribution.video.10002", "token");
    const int timers = PropsHelper::GetProp_Timer();
    const int scanners = PropsHelper::GetProp_Scanner();

    Watch(AdDefine::AD_ShopTimer);
    EXPECT_EQ(PropsHelper::GetProp_Timer(), timers + 1);
    EXPECT_EQ(host.Received(1009).at(0).text, "token");
    EXPECT_EQ(host.Received(3011).back().data.Dump(),
              R"({"event_name":"res_get","res_id":"43001","res_evt_key":"ad","amount":1})");

    for (const int earned : {0, 1, 1, 2}) {
        Watch(AdDefine::AD_Scanner);
        EXPECT_EQ(PropsHelper::GetProp_Scanner(), scanners + earned);
    }
}

TEST_F(AdManagerTest, ActionsEndWithTheirOwnerOrTheirOneRunAndMayReplaceThemselves) {
    constexpr int code = AdDefine::AD_Comeback;
    std::string runs;
    {
        const Object window;
        Ads().RegistVideoAction(code, window, [&] { runs += "gone"; });
    }
    Watch(code);
    const Action first = [&] {
        Ads().RegistVideoAction(code, Ads(), [&] { runs += "2"; }, true);
        runs += "1";
    };
    Ads().RegistVideoAction(code, Ads(), first, true);
    for (int i = 0; i < 3; ++i)
        Watch(code);
    EXPECT_EQ(runs, "12");
}

// The second request comes while the first is still unanswered, as on a phone that has lost its connection.
TEST_F(AdManagerTest, EachRequestIsPaidOnceHoweverLateAndAlsoAfterARestart) {
    for (const bool restarts : {false, true}) {
        SCOPED_TRACE(restarts);
        for (int i = 0; i < 2; ++i) {
            ASSERT_TRUE(Ads().ShowAdVideo(AdDefine::AD_ShopTimer));
            Pass(pastTheTimeLimit);
        }
        if (restarts) {
            Restart();
            Begin();
        }
        const int timers = PropsHelper::GetProp_Timer();
        for (const int paid : {1, 2, 2}) {
            Answer(AdDefine::AD_ShopTimer, 1);
            EXPECT_EQ(PropsHelper::GetProp_Timer(), timers + paid);
        }
    }
}

TEST_F(AdManagerTest, AVideoKeepsTheActionThatItWasAskedWith) {
    std::string runs;
    const auto ask = [&](const char* name) {
        Ads().RegistVideoAction(AdDefine::AD_Package, Owner::None(), [&runs, name] { runs += name; }, true);
        return Ads().ShowAdVideo(AdDefine::AD_Package, defaultAdScene, {name});
    };
    EXPECT_TRUE(ask("a"));
    EXPECT_FALSE(ask("b"));
    Pass(pastTheTimeLimit);
    EXPECT_TRUE(ask("c"));
    Answer(AdDefine::AD_Package, 1, {"c"});
    Answer(AdDefine::AD_Package, 1, {"a"});
    EXPECT_EQ(runs, "ca");
}

// In every list that has such levels.
TEST_F(AdManagerTest, ALevelOpensAlsoWhenItsVideoIsGrantedAfterARestart) {
    const struct {
        const char* name;
        IncentiveVideoMessage video;
        std::function<bool()> isOpen;
    } cases[] = {
        {"find hidden",
         {10006, {"", "", "10_cave"}},
         [] { return Levels().GetWebLevelInfo_FindHideForName("10")->unlockLevel; }},
        {"find objects",
         {10007, {"", "", "11_clockmaker"}},
         [] { return Levels().GetWebLevelInfo_FindObjForName("11")->unlockLevel; }},
        {"decode", {10008, {"", "", "05"}}, [] { return Levels().GetWebLevelInfo_DecodeForName("05")->unlockLevel; }},
        {"differences",
         {10009, {"", "", "07_farm"}},
         [] { return Levels().GetWebLevelInfo_DifferentForName("07")->unlockLevel; }},
        {"repairs", {10034, {"", "", "05"}}, [] { return Levels().GetWebLevelInfo_FixGameForName("05")->unlockLevel; }},
        {"repairs, by the window for magnifiers",
         {10047, {"", "10034", "06"}},
         [] { return Levels().GetWebLevelInfo_FixGameForName("06")->unlockLevel; }},
        {"a festival",
         {10049, {"", "5"}},
         [] { return Levels().GetWebLevelInfo_FestivalForName("CP13")->unlockLevel; }},
        {"a timed level", {10014, {}}, [] { return Levels().GetWebLevelInfo_LimitTimeForName("01")->unlockLevel; }},
        {"a case", {10051, {"", "3"}}, [] { return cases::PrefsData::GetCurLevel() == 3; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_FALSE(c.isOpen());
        ASSERT_TRUE(Ads().ShowAdVideo(c.video.VideoName, defaultAdScene, c.video.Contexts));
        Restart();
        Begin();
        Answer(c.video.VideoName, 1);
        Restart();
        Begin();
        EXPECT_TRUE(c.isOpen());
    }
}

// The requests are saved, and a save may hold anything.
TEST_F(AdManagerTest, AVideoThatNoModeHasOpensNothing) {
    ASSERT_TRUE(Ads().ShowAdVideo(AdDefine::AD_UnlockLevel_GlassWindow, defaultAdScene, {"", "-1", "06"}));
    Answer(AdDefine::AD_UnlockLevel_GlassWindow, 1);
    EXPECT_FALSE(Levels().GetWebLevelInfo_FixGameForName("06")->unlockLevel);
}

TEST_F(AdManagerTest, ADecodeTriggerHearsOfItsOwnVideo) {
    std::vector<int> triggers;
    Ads().decodeAdVideoCallBack = [&](int id) { triggers.push_back(id); };
    Ads().OpenDecodeIncentiveVideo(7);
    Ads().OpenDecodeIncentiveVideo(8);
    Answer(AdDefine::AD_DecodeTrigger, 1);

    EXPECT_EQ(triggers, std::vector{7});
    EXPECT_EQ(host.Received(3004).back().state, AdjustHelper::NoAd);
}

TEST_F(AdManagerTest, AnInterstitialContinuesOnceWhenItCloses) {
    AskInterstitial();
    Wait(1);
    EXPECT_EQ(continued, Names{});
    EXPECT_EQ(host.Received(showInterstitialKey).at(0).text,
              R"({"message":"replay","huaweiSceneID":3,"forceShow":false,"ad_id":"replay"})");
    EXPECT_EQ(LastAdCall(), R"({"flags":"has_ad","ad_type":"interstitial","ad_id":"replay"})");

    CloseInterstitial();
    CloseInterstitial();
    EXPECT_EQ(continued, Names{"go"});
}

TEST_F(AdManagerTest, AnInterstitialThatNeverClosesEndsByItselfButOnlyInFocus) {
    AskInterstitial("first");
    AskInterstitial("second");
    Screen::I().onFocus.Emit(false);
    Pass(pastTheTimeLimit);
    EXPECT_EQ(continued, Names{});

    Screen::I().onFocus.Emit(true);
    Pass(pastTheTimeLimit);
    CloseInterstitial();
    EXPECT_EQ(continued, (Names{"first", "second"}));
    EXPECT_FALSE(IsSilent());
    EXPECT_EQ(host.Count(showInterstitialKey), 1);
}

TEST_F(AdManagerTest, WithoutAnInterstitialPlayGoesOnAtOnce) {
    host.On(hasInterstitialKey, R"({"return": false})");
    AskInterstitial("none ready");
    EXPECT_EQ(host.Received(adCallKey).back().data["flags"], "no_ad");

    KeyValueUtils::SetFlag("takeout");
    AskInterstitial("ads removed");
    Ads().ShowBanner("banner");
    EXPECT_EQ(continued, (Names{"none ready", "ads removed"}));
    EXPECT_EQ(host.Count(adCallKey), 1);
    EXPECT_EQ(host.Count(showBannerKey), 0);
}

TEST_F(AdManagerTest, AnOfferFollowsTheFirstTwoInterstitialsAndTheThirdVideoOfADay) {
    for (const int expected : {1, 2, 2}) {
        AskInterstitial();
        CloseInterstitial();
        clock->Skip(90);
        EXPECT_EQ(offers, expected);
    }
    EXPECT_EQ(continued.size(), 3u);

    offers = 0;
    UICenterMasterManager::I().ShowWindow(WindowID_FestivalChapter); // what comes unasked needs a page
    for (const int expected : {0, 0, 1, 1}) {
        Watch(AdDefine::AD_Comeback);
        Wait(1);
        DeclineOffer();
        EXPECT_EQ(offers, expected);
    }
}

TEST_F(AdManagerTest, InterstitialsArePacedByTheSteadyClock) {
    AskInterstitial();
    CloseInterstitial();
    clock->Skip(85);
    clock->SetUtcMillis(clock->UtcMillis() + 86'400'000);
    AskInterstitial();
    EXPECT_EQ(host.Received(adCallKey).back().data["flags"], "cd");
    EXPECT_EQ(continued.size(), 2u);

    clock->Skip(5);
    AskInterstitial();
    EXPECT_EQ(host.Count(showInterstitialKey), 2);
}

TEST_F(AdManagerTest, TheOnlinePolicyOverlaysTheTableWhenItComes) {
    EXPECT_EQ(Ads().GetInsAutoCd("bigmap"), 120);
    EXPECT_EQ(Ads().GetInsAutoCd("elsewhere"), 0);
    host.SetParameter("AdPolicy_OnlinePara", R"({"_default": {"videoCd": 10}, "bigmap": {"banner": false},
        "cleanroom": {"insAutoCd": 45}})");
    EXPECT_EQ(Ads().GetInsAutoCd("cleanroom"), 45);

    Watch(AdDefine::AD_Comeback);
    EXPECT_FALSE(Ads().ShowAdVideo(AdDefine::AD_Comeback, "bigmap"));
    EXPECT_EQ(Ads().GetInsAutoCd("bigmap"), 120);
    host.On(0x0F000007, R"({"return": true})");
    Ads().ShowBanner("map", "bigmap");
    Ads().ShowBanner("level");
    ASSERT_EQ(host.Count(showBannerKey), 1);
    EXPECT_EQ(host.Received(showBannerKey)[0].text, "level");
}

} // namespace
} // namespace vistrel

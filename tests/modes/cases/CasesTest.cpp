#include "core/audio/AudioManager.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/draw/Screen.h"
#include "engine/io/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptVocabulary.h"
#include "host/NativeRecords.h"
#include "host/text/I18n.h"
#include "modes/cases/dialogs/Dialogs.h"
#include "modes/cases/module/DetectiveGameModeMiddleWare.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/cases/module/Spares.h"
#include "modes/cases/play/DetectiveGame.h"
#include "modes/cases/play/GameMain.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "support/ProgramTest.h"
#include "support/Reports.h"
#include "support/StartedGameTest.h"

namespace vistrel::cases {
namespace {

using CaseModelTest = GameTest;

TEST_F(CaseModelTest, HeartsComeBackByTheClock) {
    constexpr int64_t stamp = 1'000'000;
    const struct {
        int hearts;
        const char* saved;
        int64_t now;
        int heartsAfter;
        const char* countdown; // null for a full row
    } rows[] = {
        {0, "0", stamp, 3, nullptr},
        {1, "1000000", stamp + 55'000, 1, "01:05"},
        {1, "1000000", stamp + 110'001, 1, "00:09"},
        {1, "1000000", stamp + 170'000, 2, "01:10"},
        {1, "1000000", stamp + 250'000, 3, nullptr},
        {2, "1000000", stamp - 500'000, 2, "02:00"},
        {2, "1000000", -1, 2, "02:00"},
        {1, "soon", stamp, 1, "02:00"},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(Concat(row.hearts, " hearts since ", row.saved, " at ", row.now));
        KeyValueUtils::SetInt("bk_del_global_heart", row.hearts);
        KeyValueUtils::SetString("bk_del_global_heart_last_time", row.saved);
        for (int check = 0; check < 2; ++check) {
            const int64_t left = Hearts::CheckHeartTimeDown(row.now);
            EXPECT_EQ(PrefsData::GetGlobalHeart(), row.heartsAfter);
            if (row.countdown)
                EXPECT_EQ(Hearts::Countdown(left), row.countdown);
        }
    }
}

TEST_F(CaseModelTest, ASecondLostHeartDoesNotRestartTheCountdown) {
    Hearts::Fill(0);
    Hearts::Spend(500'000);
    Hearts::Spend(560'000);
    EXPECT_EQ(Hearts::CheckHeartTimeDown(560'000), 60'000);
    EXPECT_EQ(PrefsData::GetGlobalHeart(), 1);
}

TEST_F(CaseModelTest, ReadsBothFormsOfAnswers) {
    using Names = std::vector<std::string>;
    EXPECT_EQ(GameConfig::Parse(R"({"decrypt": {"1": "lamp"}})").decrypt["1"], Names{"lamp"});
    EXPECT_EQ(GameConfig::Parse(R"({"decrypt": {"1": ["lamp", 7]}, "version": 2})").decrypt["1"], (Names{"lamp", "7"}));
    EXPECT_TRUE(GameConfig::Parse(R"({"decrypt": {"1": "lamp"}, "version": 3})").decrypt.empty());
    for (const char* broken : {"", "[]", R"({"part": [1]})", R"({"part": [{"width": "wide"}]})",
                               R"({"hideList": ["lamp"]})", R"({"decrypt": {"1": ["lamp"]}})", R"({"scale": 0})"})
        EXPECT_THROW(GameConfig::Parse(broken), std::runtime_error) << broken;
}

TEST_F(CaseModelTest, AMissingLanguageFallsBackToEnglishAndThenToAny) {
    const char* text = R"({"title": {"zh": "茶", "en": "Tea", "fr": "Thé"}, "doubts": {"zh": ["谁"]},
                           "turly": {"zh": ["他"]}, "tips": {"zh": ["看"]}})";
    EXPECT_EQ(GameBean::Parse(text, "fr").title, "Thé");
    EXPECT_EQ(GameBean::Parse(text, "de").title, "Tea");
    EXPECT_EQ(GameBean::Parse(text, "de").doubts.at(0), "谁");
    EXPECT_THROW(GameBean::Parse(R"({"doubts": {"en": ["Who?"]}})", "en"), std::runtime_error);
}

TEST_F(CaseModelTest, ArabicIsShownWithoutVowelMarks) {
    const char* text = R"({"title": {"ar": "الحقيقةُ ليلًا"}, "doubts": {"ar": ["؟"]}, "turly": {"ar": [""]},
                           "tips": {"ar": [""]}})";
    EXPECT_EQ(GameBean::Parse(text, "ar").title, "الحقيقة ليلا");
}

TEST_F(CaseModelTest, ATapHitsInsideAPartOrNearItsMiddle) {
    Node& view = Make(R"({"size": 400, "scale": 0.0052, "Cases.DetectiveGame": {}})");
    DetectiveGame& scene = *view.Get<DetectiveGame>();
    const auto picture =
        Sprite::Whole(std::make_shared<Texture>(Pixels{200, 200, std::vector<uint8_t>(200 * 200 * 4)}));
    scene.InitResView(GameConfig::Parse(R"({"version": 2, "scale": 2, "hideList": {"a": "box"},
        "part": [{"name": "box", "nodeName": "small", "width": 10, "height": 20, "dx": 30, "dy": 50},
                 {"name": "shelf", "nodeName": "wide", "width": 190, "height": 10, "dx": 0, "dy": 380}],
        "decrypt": {"1": ["small"], "2": ["wide", "small"]}})"),
                      picture);

    const Node& small = *view.FindBelow("small");
    EXPECT_FALSE(small.IsActiveSelf());
    EXPECT_EQ(small.Size(), (Vec2{20, 40}));
    EXPECT_EQ(small.Position(), (Vec2{-160, 150}));

    // Pixels of the screen, whatever its size.
    const std::pair<Vec2, bool> taps[] = {{{0, 0}, true},   {{59, 59}, true},  {{-59, -59}, true},
                                          {{60, 0}, false}, {{0, -60}, false}, {{-60, 59}, false}};
    for (const float size : {0.5f, 1.f}) {
        Screen::I().pixelSize = Screen::designSize * size;
        const Vec2 middle = Screen::I().ToPixel(scene.GetTargetPos(0));
        for (const auto& [offset, hits] : taps)
            EXPECT_EQ(scene.IsClickTarget(Screen::I().ToWorld(middle + offset), 0), hits)
                << offset.x << " " << offset.y << " at " << size;
    }

    const Node& wide = *view.FindBelow("wide");
    EXPECT_EQ(scene.GetTargetPos(1), wide.WorldPosition());
    EXPECT_TRUE(scene.IsClickTarget(wide.ToWorld({185, 0}), 1));
    EXPECT_TRUE(scene.IsClickTarget(small.WorldPosition(), 1));
    EXPECT_FALSE(scene.IsClickTarget(wide.WorldPosition(), 0));
}

TEST_F(CaseModelTest, AListenerThatIsAddedTwiceIsCalledOnce) {
    Bridge& bridge = Bridge::I();
    const Object owner;
    std::string heard;
    const Action glass = [&] { heard += "glass "; }, any = [&] { heard += "any "; };
    EXPECT_TRUE(bridge.AttachPropChangeListener(Bridge::Glass, glass, owner));
    EXPECT_FALSE(bridge.AttachPropChangeListener(Bridge::Glass, glass, owner));
    EXPECT_TRUE(bridge.AttachPropChangeListener(Bridge::AnyProp, any, owner));
    PropsHelper::SetProp(PropID::Glass, 2);
    PropsHelper::SetProp(PropID::Timer, 2);
    EXPECT_EQ(heard, "glass any any ");
    EXPECT_TRUE(bridge.DetachPropChangeListener(Bridge::Glass, glass));
    EXPECT_FALSE(bridge.DetachPropChangeListener(Bridge::Glass, glass));
}

struct VideoListener : Object, OnVideoCallback {
    void OnVideoStateChange(bool active) override { heard += active ? "ready " : "none "; }

    std::string heard;
};

TEST_F(CaseModelTest, AVideoIsAnnouncedOnceWithinThreeSeconds) {
    GlobalManager& hub = GlobalManager::I();
    VideoListener listener;
    hub.AddVideoStateListener(&listener);
    hub.AddVideoStateListener(&listener);
    for (const char* answer : {R"({"return": true})", R"({"return": false})"}) {
        host.On(ConnectionRetain::HasIncentiveVideo, answer);
        for (int step = 0; step < 300; ++step)
            hub.UpDate(0.02f);
    }
    EXPECT_EQ(listener.heard, "ready none ");
}

TEST_F(CaseModelTest, TheCaseFilesHaveTheirOwnCodesForLanguages) {
    EXPECT_EQ(BuildConfig::Data::I().curLang, "zh");
    const std::pair<SystemLanguageExtend, const char*> codes[] = {
        {SystemLanguageExtend::Hindi, "hindi"},
        {SystemLanguageExtend::Malay, "ms"},
        {SystemLanguageExtend::ChineseTraditional, "zh-Hant"},
        {SystemLanguageExtend::Dutch, "en"},
    };
    for (const auto& [language, code] : codes) {
        GlobalManager::SwitchLanguage(language);
        EXPECT_EQ(BuildConfig::Data::I().curLang, code);
    }
}

TEST_F(CaseModelTest, TheCatalogueIsInUseOnceItsComponentWakes) {
    EXPECT_EQ(BuildConfig::GetResListCount(), 0);
    Make(R"({"Cases.BuildConfig": {}})");
    EXPECT_EQ(BuildConfig::GetResList(), BuildConfig::Data::I().ResList);
    EXPECT_EQ(PathConstant::GetPicturePath(18), "Assets/Del/Textures/level/level_18/beijing-2");
}

TEST_F(CaseModelTest, PicturesComeInTheOrderOfTheirPathsUnlessTheyAreCalledOff) {
    const Object owner;
    std::vector<std::string> paths;
    for (const int resIndex : {19, 18, 10})
        paths.push_back(PathConstant::GetGameLvPath(resIndex) + "/preview");
    std::vector<std::string> loaded;
    const auto keep = [&](const std::vector<SpritePtr>& sprites) {
        for (const SpritePtr& sprite : sprites)
            loaded.push_back(sprite->texture->Name());
    };
    LoadUtil::I().LoadResAll(owner, paths, keep);
    EXPECT_TRUE(RunUntil([&] { return !loaded.empty(); }));
    EXPECT_EQ(loaded, paths);

    LoadUtil::I().LoadResAll(owner, paths, keep);
    LoadUtil::I().ReleaseAllRes();
    LoadUtil::I().ReleaseAllRes();
    Wait(1);
    EXPECT_EQ(loaded, paths);
}

class CaseTest : public StartedGameTest {
public:
    void Command(const std::string& name) { ScriptVocabulary::I().commands.at(name).run(*this, {}); }
    static int First() { return BuildConfig::Data::I().ResList.front(); }

    static void Open() {
        PrefsData::UpShowClickGuideState(false);
        ScriptVocabulary::I().modes.at("cases").open(Concat(First()));
    }

    void OpenToFirstDoubt() {
        Open();
        Tap("story_dialog/Continue");
        ASSERT_TRUE(RunUntil([] { return GameMain::Find()->TakesTaps(); }));
    }

    void TapAnswer() {
        TapAt(Screen::I().ToPixel(GameMain::Find()->Scene().GetTargetPos(GameMain::Find()->CurrentDoubt())));
    }

    void Pause(std::string_view button) {
        Back();
        Tap(Concat("UIPauseWindow/", button));
    }
};

TEST_F(CaseTest, ARestartOrLeavingDuringTheCheckJudgesNothing) {
    OpenToFirstDoubt();
    Command("miss");
    Wait(0.1);
    Pause("Restart");
    Tap("story_dialog/Continue");
    WaitUntilGone("story_dialog");
    EXPECT_EQ(PrefsData::GetGlobalHeart(), 3);

    Command("miss");
    Wait(0.1);
    Pause("Back");
    Wait(3);
    EXPECT_EQ(PrefsData::GetGlobalHeart(), 3);
    EXPECT_FALSE(GameMain::Find());
    EXPECT_TRUE(GameCenterController::I().IsInMainGame);
    EXPECT_TRUE(Find("Case_1"));
}

TEST_F(CaseTest, SwitchingSoundsOffEndsThoseOfTheCase) {
    const auto isTyping = [] {
        return std::ranges::count(SilentSoundDevice::Current().Audible(), Sounds::text_input_clip) > 0;
    };
    Open();
    Tap("story_dialog/Continue");
    ASSERT_TRUE(RunUntil(isTyping));
    for (const bool mute : {true, false})
        vistrel::AudioManager::I().SwitchSoundState(mute);
    Frames();
    EXPECT_FALSE(isTyping());
}

TEST_F(CaseTest, CountsAndLanguageAreFollowedAfterTheMenuHasReplacedItsPanel) {
    PropsHelper::SetProp(PropID::Glass, 1);
    Open();
    GameCenterController::I().ReturnToMenuWindow();
    OpenToFirstDoubt();
    Tap("game_main/Hint");
    EXPECT_EQ(TextOf(WaitFor("game_main/Hint/Count/Text")), "0");
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::German);
    LanguageChangeEvent::Trigger("language");
    EXPECT_EQ(BuildConfig::Data::I().curLang, "de");
}

TEST_F(CaseTest, WhatStandsAroundThePictureMovesBesideItWhileTheWindowIsWide) {
    OpenToFirstDoubt();
    const Vec2 upright = Screen::I().pixelSize;
    const auto placeOf = [this](std::string_view name) { return WaitFor(name).WorldBounds(); };
    const Rect before = placeOf("Root/Title");
    for (const Vec2 window : {Vec2{1600, 900}, {1024, 768}}) {
        Screen::I().pixelSize = window;
        Frames(3);
        for (const char* name : {"Root/Title", "Root/Story", "Root/Doubt", "Root/Scanner"})
            EXPECT_GT(placeOf(name).min.x, placeOf("game_main/View").max.x) << name;
    }
    TapAnswer();
    WaitFor("turly_dialog");
    Screen::I().pixelSize = upright;
    Frames(3);
    EXPECT_EQ(placeOf("Root/Title").min, before.min);
}

TEST_F(CaseTest, TheScannerMakesMissesFreeAndDoesNotMarkTheNextDoubt) {
    PropsHelper::SetProp(PropID::Scanner, 2);
    OpenToFirstDoubt();
    Tap("game_main/Scanner");
    Command("miss");
    TapAnswer();
    Tap("turly_dialog/Continue");
    Wait(4);
    EXPECT_EQ(GameMain::Find()->CurrentDoubt(), 1);
    EXPECT_FALSE(Find("game_main/Circle"));
    EXPECT_EQ(PrefsData::GetGlobalHeart(), 3);
    EXPECT_EQ(PropsHelper::GetProp_Scanner(), 1);
}

TEST_F(CaseTest, TheScannersCircleStaysAtTheClue) {
    PropsHelper::SetProp(PropID::Scanner, 1);
    OpenToFirstDoubt();
    Tap("game_main/Scanner");
    WaitFor("game_main/Circle");
    Wait(2);
    Screen::I().pixelSize = {1600, 900};
    Frames(3);
    const Vec2 off = WaitFor("game_main/Circle").WorldPosition() - GameMain::Find()->Scene().GetTargetPos(0);
    EXPECT_LT(off.Length(), 0.01f);
}

TEST_F(CaseTest, WithoutAMagnifierTheHintOpensTheShop) {
    PropsHelper::SetProp(PropID::Glass, 0);
    OpenToFirstDoubt();
    Tap("game_main/Hint");
    WaitFor("UIShop2Window");
    EXPECT_FALSE(PrefsData::IsTipLevel(First(), 0));
    Wait(1);
    Back();
    WaitUntilGone("UIShop2Window");
    EXPECT_TRUE(GameMain::Find());
    EXPECT_FALSE(Find("UIPauseWindow"));

    Back();
    WaitFor("UIPauseWindow");
    Wait(1);
    Back();
    WaitUntilGone("UIPauseWindow");
}

TEST_F(CaseTest, VideosFillTheHeartsAndUnlockTheNextCase) {
    OpenToFirstDoubt();
    for (int heart = 0; heart < 3; ++heart)
        Hearts::Spend(clock->UtcMillis());
    TapAnswer();
    Tap("get_love_dialog/Video");
    WaitUntilGone("get_love_dialog");
    EXPECT_EQ(PrefsData::GetGlobalHeart(), 3);

    Pause("Back");
    Tap("Case_2/Unlock");
    EXPECT_TRUE(RunUntil([] { return PrefsData::GetCurLevel() == 1; }));
    WaitFor("Case_3/Unlock");
}

TEST_F(CaseTest, OneBackPressClosesEveryDialog) {
    OpenToFirstDoubt();
    Node& layer = *Find("game_main/Dialogs");
    int actions = 0;
    ExitDialog::Open(layer, [&] { ++actions; });
    GetTipDialog::Open(layer, [&] { ++actions; }, [&] { ++actions; });
    Wait(0.5);
    Back();
    Wait(0.5);
    EXPECT_EQ(layer.ChildCount(), 0);
    EXPECT_EQ(actions, 0);
    EXPECT_FALSE(Find("UIPauseWindow"));
}

TEST_F(CaseTest, ABrokenCaseLeavesAUsableListAndSaysSo) {
    ExpectError("未找到资源");
    ExpectError("cannot be loaded");
    ExpectError("no node answers doubt 1");
    Resources::I().Override(PathConstant::GetGameLvPath(First()) + "/preview", std::nullopt);
    Resources::I().Override(PathConstant::GetPicturePath(First()), "no picture");
    Open();
    WaitUntilGone("game_main");
    WaitFor("UITooltipWindow");
    WaitUntilGone("DetectiveRect/LoadCover");

    Resources::I().Override(PathConstant::GetGameLvPath(First()) + "/config", R"({"decrypt": {"1": "nothing"}})");
    Tap("Case_1/item");
    EXPECT_FALSE(GameMain::Find());
    EXPECT_TRUE(GameCenterController::I().IsInMainGame);
}

TEST_F(CaseTest, ALongListIsFlungAndShowsOnlyWhatIsNear) {
    Bridge::ReturnToMenu();
    WaitFor("Case_1/item");
    WaitUntilGone("DetectiveRect/LoadCover");
    Wait(1);
    const std::string last = Concat("Case_", BuildConfig::GetResListCount());
    EXPECT_FALSE(Find(last + "/item"));

    for (int fling = 0; fling < 4; ++fling) {
        Drag(*Find("home_list/Scroll View"), {0, 500}, true);
        Wait(2);
    }
    EXPECT_TRUE(Find(last + "/Lock"));
    EXPECT_TRUE(Find("item_wait/item"));
    EXPECT_FALSE(Find("Case_1/item"));
}

TEST_F(CaseTest, TheOutcomeSellsAdRemovalAndLeadsToTheListWhileTheMuseumIsLocked) {
    PrefsData::UpLevelGift(0, true);
    Open();
    ScriptVocabulary::I().modes.at("cases").solve(*this);
    Wait(1);
    Back();
    Tap("over_dialog/RemoveAds");
    WaitUntilGone("over_dialog/RemoveAds");
    Tap("over_dialog/Museum");
    WaitFor("Case_1/Tick");
    EXPECT_FALSE(GameMain::Find());
    EXPECT_TRUE(GameCenterController::I().IsInMainGame);
}

TEST_F(CaseTest, APassIsReportedAndLeadsToAnUnlockedMuseumAndALogoutForgetsIt) {
    const auto tokensSent = [&] {
        return std::ranges::count(host.Received(1009), std::string("qb3rmu"), &HostTraffic::text);
    };
    PrefsData::UpLevelGift(0, true);
    for (int pass = 1; pass <= 2; ++pass) {
        Open();
        ScriptVocabulary::I().modes.at("cases").solve(*this);
        EXPECT_EQ(host.Count(1008), pass);
        EXPECT_EQ(tokensSent(), 1);
    }
    ConfigurationManager::I().props.unlockMuseum = true;
    Tap("over_dialog/Museum");
    WaitFor("MuseumRect");

    SaveFile::EraseAll();
    StartAgain();
    EXPECT_FALSE(PrefsData::IsLevelPass(0));
    EXPECT_EQ(PrefsData::GetCurLevel(), 0);
}

TEST_F(CaseTest, ASolvedCaseIsReportedBeforeItsLastTruthAndNotAsLeft) {
    OpenToFirstDoubt();
    while (!PrefsData::IsLevelPass(0) && !HasFailure()) {
        ASSERT_TRUE(RunUntil([] { return GameMain::Find()->TakesTaps(); }));
        TapAnswer();
        WaitFor("turly_dialog");
        if (!PrefsData::IsLevelPass(0))
            Tap("turly_dialog/Continue");
    }
    EXPECT_EQ(host.Count(1008), 1);
    Tap("turly_dialog/Continue");
    Wait(1);
    Pause("Back");
    EXPECT_EQ(ReportsNamed(host, "progre_completed").size(), 1u);
    EXPECT_TRUE(ReportsNamed(host, "progre_exit").empty());
}

TEST_F(CaseTest, TheRewardOfACaseIsMarkedInTheFrameThatPaysAlsoAfterARestart) {
    for (const bool restarts : {false, true}) {
        PrefsData::UpLevelGift(0, false);
        Open();
        ScriptVocabulary::I().modes.at("cases").solve(*this);
        host.Silence(SystemDefine::IncentiveVideo);
        Tap("UIPackageWindow/watchBtn");
        if (restarts)
            StartAgain();
        const int timers = PropsHelper::GetProp_Timer();
        host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10004})");
        EXPECT_TRUE(RunUntil([=] { return PropsHelper::GetProp_Timer() > timers; }, 3));
        EXPECT_FALSE(PrefsData::IsLevelGift(0)) << restarts;
        StartAgain();
    }
}

TEST_F(CaseTest, AQuickTapDoesNotPassOverTheRewardOfTheCase) {
    OpenToFirstDoubt();
    Command("answer");
    while (!Find("over_dialog") && !HasFailure())
        Command("answer");
    Tap("over_dialog/Next");
    Tap("UIPackageWindow/giveupBtn");
    WaitUntilGone("over_dialog");
    Frames();
    EXPECT_FALSE(Find("game_main/Stamp")) << "it belongs to the case before";
}

TEST_F(CaseTest, NextLeavesAfterTheLastCase) {
    const int last = static_cast<int>(BuildConfig::Data::I().ResList.size()) - 1;
    PrefsData::UpLevelGift(last, true);
    PrefsData::UpShowClickGuideState(false);
    ScriptVocabulary::I().modes.at("cases").open(Concat(BuildConfig::Data::I().ResList.back()));
    ScriptVocabulary::I().modes.at("cases").solve(*this);
    Tap("over_dialog/Next");
    WaitUntilGone("game_main");
    EXPECT_TRUE(GameCenterController::I().IsInMainGame);
}

TEST_F(CaseModelTest, ACircleRunsClockwiseFromItsTop) {
    const Node& node = Make(R"({"Cases.CircleView": {"segments": 4, "xradius": 2, "yradius": 1}})");
    const Vec2 expected[] = {{0, 1}, {2, 0}, {0, -1}, {-2, 0}, {0, 1}};
    EXPECT_TRUE(std::ranges::equal(node.Get<CircleView>()->CreatePoints(), expected,
                                   [](Vec2 a, Vec2 b) { return (a - b).Length() < 1e-4f; }));
}

using CasePlaysTest = ProgramTest;

TEST_F(CasePlaysTest, HeartsAreLostAndRegainedAndTwoCasesSolved) {
    EXPECT_EQ(Start(Shipped("cases")).Wait(), 0);
}

class EveryCaseTest : public ProgramTest, public testing::WithParamInterface<std::string> {};

TEST_P(EveryCaseTest, IsSolved) {
    EXPECT_EQ(Start(Written(Concat("level cases ", GetParam(), "\nsolve\ncheck cases.passed 1"))).Wait(), 0);
}

INSTANTIATE_TEST_SUITE_P(, EveryCaseTest, testing::ValuesIn(ProgramTest::LevelsOf("cases")),
                         [](const auto& info) { return info.param; });

} // namespace
} // namespace vistrel::cases

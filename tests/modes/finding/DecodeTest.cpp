#include "core/base/KeyValueUtils.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/MuseumRecords.h"
#include "core/config/MuseumSaveRecords.h"
#include "core/content/ResourcesUtils.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "host/NativeRecords.h"
#include "host/text/I18n.h"
#include "modes/finding/decode/UISeventhModeWindow.h"
#include "modes/scenes/engine/ClipImage.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "support/Bundles.h"
#include "support/StartedGameTest.h"

namespace vistrel::scenes {
namespace {

using namespace result;

constexpr const char* hints = R"([{"type": "English", "contexts": [{"name": "key", "context": "Open the drawer."},
    {"name": "dialog_1", "context": "First reel"}, {"name": "dialog_2", "context": "Second reel"}]}])";

// Plays a small level of its own in the place of the second one.
class DecodeTest : public StartedGameTest {
protected:
    enum Id { Drawer = 1, Key, Coin, Gem, Apple, OtherApple, Trap };

    static ClipInfo Clip(int id, std::string name, std::vector<Clause> clauses = {}, bool isGoal = false) {
        return {.clipName = std::move(name),
                .size = {150, 150},
                .position = {id % 5 * 200.f - 400, id % 3 * 200.f},
                .triggerInfo = TriggerInfo{.id = id, .goalItem = isGoal, .clauses = std::move(clauses)}};
    }
    static ClipInfo Hidden(ClipInfo clip) {
        clip.enable = false;
        return clip;
    }
    static Clause On(ActionType kind, Results results) {
        return {.events = {{.actionType = kind, .results = results}}};
    }

    // The drawer slides open and shows the key, whose find shows the coin. The trap spoils the gem until the reset.
    static std::vector<ClipInfo> Cabinet() {
        ClipInfo drawer = Clip(Drawer, "drawer", {On(ActionType::Click, {{Animation{0, {}, 1, Key}}})});
        drawer.clipAnimations = {{anim::Move{{{.animID = 1, .loops = 1}}, {0, -300, 0}}}};
        const TriggerResult hum{result::PlaySound{"redtime", {}, true}};
        const TriggerResult hush{result::PlaySound{"music", AnimationOperationType::Pause}};
        return {drawer,
                Hidden(Clip(Key, "key", {On(ActionType::GoalItemFound, {{ChangeSprite{{Coin}}}})}, true)),
                Hidden(Clip(Coin, "coin", {}, true)),
                Clip(Gem, "gem", {}, true),
                Clip(Apple, "apple", {}, true),
                Clip(OtherApple, "apple", {}, true),
                Clip(Trap, "trap",
                     {On(ActionType::Click, {{ShowingItemForbid{Gem}}, hum, hush}),
                      On(ActionType::Reset, {{ShowingItemFree{}}})})};
    }

    void SetUp() override {
        StartedGameTest::SetUp();
        Install(Cabinet());
    }

    void Install(std::vector<ClipInfo> clips, std::string tips = hints) {
        const SceneLevel level{.pages = {{.mainSize = {1440, 2160}, .clipInfos = std::move(clips)}}};
        InstallText(WriteLevel(level, dialects::decode).Dump(), std::move(tips));
    }

    void InstallText(std::string config, std::string tips = hints) {
        InstallBundle("decodelevel_" + asset,
                      {{"config.json", config}, {"tips.json", tips}, {"tipsSort.json", R"(["gem", "coin"])"}},
                      {"drawer", "key", "coin", "gem", "apple", "trap"});
    }

    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static UISeventhModeWindow* FindLevel() {
        return Windows().GetGameWindowScript<UISeventhModeWindow>(WindowID_SeventhMode);
    }
    static UISeventhModeWindow& Level() { return *Ref(FindLevel()); }
    static ZuTrigger& Get(int id) { return *Ref(Level().GetZutriggerByID(id)); }
    DecodeLevelInfo& Saved() const { return *ConfigurationManager::I().GetWebLevelInfo_DecodeForName(asset); }
    std::string ScenePath() const { return PathUtilsEx::MapDir() + "/deceodedata_" + asset; }

    void Request(bool restart = false) {
        Windows().ShowWindow(WindowID_SeventhMode,
                             LevelContextData{.chapterID = 1, .levelID = 2, .assetName = asset, .restart = restart});
        Level().starRule = {0, 2, 1, 0};
    }
    void WaitForPlay() {
        if (!RunUntil([] { return FindLevel() && Level().IsInGame(); }))
            throw std::runtime_error("the level did not come into play");
    }
    void Open() {
        Request();
        WaitForPlay();
    }
    void Touch(int id) {
        if (!RunUntil([&] { return Get(id).IsShown(); }, 2))
            throw std::runtime_error(Concat("clip ", id, " does not show"));
        TapAt(MiddlePixel(Get(id).GetNode()));
    }
    bool WaitForOutcome() {
        return RunUntil([] { return Windows().HasWindowShown(WindowID_GameSuccessB); }, 4);
    }

    std::string asset = "02_test";
};

TEST_F(DecodeTest, ALevelIsPassedAtItsFirstStarAndEndsOnceWithItsLastEntry) {
    Open();
    std::vector<std::string> order;
    for (const ShowingItem_Decode* entry : Level().Bar().Entries())
        order.push_back(entry->assetName);
    EXPECT_EQ(Join(order, " "), "gem coin key apple");

    Touch(OtherApple);
    Touch(Apple);
    EXPECT_EQ(Level().FoundCount(), 1);
    EXPECT_FALSE(Saved().passLevel);
    Touch(Gem);
    EXPECT_TRUE(Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 1);

    for (const int id : {Drawer, Key, Coin})
        Touch(id);
    EXPECT_EQ(Saved().starCount, 3);
    EXPECT_FALSE(WaitForOutcome()) << "the painting comes first";
    const int painting = ConfigurationManager::I().GetMuseumThingsConfigByNameID("02_painting")->id;
    EXPECT_TRUE(ConfigurationManager::I().GetMuseumThingsInfo(painting)->unlock);
    Tap("AcquireGalleryItem/Collect");
    ASSERT_TRUE(WaitForOutcome());
    EXPECT_EQ(host.Count(SystemDefine::SendPassedLevel), 1);
    EXPECT_EQ(KeyValueUtils::GetInt("Decode_GoalItemOrder_" + asset), 4);
    Tap("UIGameSuccessBWindow/Close");
    WaitUntilGone("UIGameSuccessBWindow");
    EXPECT_FALSE(WaitForOutcome());
}

TEST_F(DecodeTest, ThePaintingIsWonWithTheLastFindUnlessTheLevelHadItsStars) {
    ConfigurationManager& config = ConfigurationManager::I();
    bool& isWon = config.GetMuseumThingsInfo(config.GetMuseumThingsConfigByNameID("02_painting")->id)->unlock;
    Open();
    for (const int id : {Apple, Gem, Drawer, Key, Coin}) {
        EXPECT_FALSE(isWon);
        Touch(id);
    }
    EXPECT_TRUE(isWon) << "the star is still flying";
    GameCenterController::I().ReturnToMenuWindow();

    isWon = false;
    Request(true);
    WaitForPlay();
    for (const int id : {Apple, Gem, Drawer, Key, Coin})
        Touch(id);
    EXPECT_TRUE(WaitForOutcome());
    EXPECT_FALSE(isWon);
}

TEST_F(DecodeTest, TheThirdFindSaysHowManyPassALevelAlsoInOneThatIsPassed) {
    constexpr int goalTipTutorial = 4;
    for (const int findsToPass : {4, 2}) {
        Request(true);
        Saved().passLevel = false;
        Level().starRule = {0, 4 - findsToPass, 0, 0};
        WaitForPlay();
        SystemDefine::ResetTutorial(goalTipTutorial);
        for (const int id : {Gem, Apple, Drawer, Key})
            Touch(id);
        const auto says = [&] {
            const Node* tip = Find("UITooltipWindow");
            return tip && TextOf(*tip) == GameUtility::GetFormattedText("M_29", findsToPass);
        };
        EXPECT_TRUE(RunUntil(says, 3));
        EXPECT_FALSE(SystemDefine::HasTutorial(goalTipTutorial));
    }
}

TEST_F(DecodeTest, BehindThePauseWindowNoTimerRunsAndAPausedAnimationStaysSoAfterwards) {
    ClipInfo drawer = Clip(Drawer, "drawer", {On(ActionType::Click, {{Animation{0, AnimationOperationType::Pause}}})});
    ClipInfo trap =
        Clip(Trap, "trap",
             {On(ActionType::WaitTime, {{ChangeState{.operationType = OperationType::Add, .stateValue = 1}}})});
    trap.triggerInfo->loopLogic = true;
    drawer.clipAnimations = trap.clipAnimations = {{anim::Rotate{{{.autoPlay = true}, 60}, {0, 0, 90}}}};
    Install({Clip(Gem, "gem", {}, true), drawer, trap});
    Open();
    Touch(Drawer);
    Tap("pauseButton");
    WaitFor("UIPauseWindow");
    Frames(2);
    const auto state = [](int id) { return std::pair(Get(id).GetNode().Rotation(), Get(id).stateValue); };
    const auto drawerBefore = state(Drawer), trapBefore = state(Trap);
    Wait(4);
    EXPECT_EQ(state(Trap), trapBefore);
    Tap("UIPauseWindow/Close");
    Wait(4);
    EXPECT_GT(state(Trap).first, trapBefore.first);
    EXPECT_GT(state(Trap).second, trapBefore.second);
    EXPECT_EQ(state(Drawer), drawerBefore);
}

TEST_F(DecodeTest, AShippedLevelWithSkeletonsIsAStillPictureWhilePaused) {
    asset = "05_circus";
    Open();
    const auto moves = [this] {
        const Pixels before = Renderer::I().Capture();
        Wait(0.3);
        return Renderer::I().Capture().rgba != before.rgba;
    };
    Tap("pauseButton");
    Wait(2);
    EXPECT_FALSE(moves());
    Tap("UIPauseWindow/Close");
    Wait(2);
    EXPECT_TRUE(moves());
}

TEST_F(DecodeTest, TheGameCanBeRestartedRightAfterAnyStep) {
    for (const int id : {Drawer, Key, Trap, Coin, Apple, Gem}) {
        Open();
        EXPECT_EQ(Level().Bar().GetShowingItemForID(Gem)->forbid, id == Coin || id == Apple || id == Gem) << id;
        Touch(id);
        StartAgain();
    }
    EXPECT_EQ(Saved().starCount, 3);
    Open();
    EXPECT_EQ(Level().Bar().CompletedCount(), 4);
    EXPECT_FALSE(WaitForOutcome());
}

TEST_F(DecodeTest, WhatAFindSetsOffIsOnTheDiskWithoutLeaving) {
    Open();
    Touch(Drawer);
    Touch(Key);
    const DecodePagesData saved = ReadSavedScene(ScenePath());
    EXPECT_FALSE(saved.clipDatas.at(1).active);
    EXPECT_TRUE(saved.clipDatas.at(2).active);
}

TEST_F(DecodeTest, AForbiddenMarkReachesTheDiskWithTheSceneThatCausedIt) {
    Open();
    Touch(Trap);
    EXPECT_EQ(ReadSavedScene(ScenePath()).clipDatas.at(6).logicID, 1);
}

TEST_F(DecodeTest, RestartingForgetsFindsAndTheSceneButNotHintsOrStars) {
    Saved().unlockTips = {"key"};
    Open();
    for (const int id : {Drawer, Key, Gem, Trap})
        Touch(id);
    const auto hears = [](auto* name) { return std::ranges::count(SilentSoundDevice::Current().Audible(), name); };
    EXPECT_EQ(hears("redtime"), 1);
    EXPECT_EQ(hears("bgm"), 0) << "the music makes way";
    Tap("pauseButton");
    Tap("UIPauseWindow/Restart");
    WaitUntilGone("UIPauseWindow");
    WaitForPlay();
    EXPECT_EQ(hears("redtime"), 0);
    EXPECT_EQ(hears("bgm"), 1);
    EXPECT_TRUE(Saved().foundClips.empty() && Saved().forbidItem.empty());
    EXPECT_EQ(Get(Drawer).curentLogicID, 0);
    EXPECT_TRUE(Get(Gem).IsShown());
    EXPECT_EQ(Saved().unlockTips.size(), 1u);
    EXPECT_GE(Saved().starCount, 1);
}

TEST_F(DecodeTest, ABrokenLevelSaysSoAndLeavesTheSavesAlone) {
    Open();
    Touch(Gem);
    GameCenterController::I().ReturnToMenuWindow();
    Wait(1);
    const auto saves = [&] {
        return std::pair(SaveStore::I().Read(ScenePath()),
                         SaveStore::I().Read(ConfigurationManager::I().LevelInfoPath_Decode()));
    };
    const auto before = saves();
    ASSERT_TRUE(before.first);

    ExpectError(asset);
    const char* noGoal = R"({"mainWidth": 1, "mainHeight": 1, "mainName": "", "clipInfos": []})";
    for (const char* config : {"{ not json", R"({"pages": []})", R"([{"mainWidth": true}])", noGoal}) {
        InstallText(config);
        Request(true);
        ASSERT_TRUE(RunUntil([] { return !FindLevel(); })) << config;
        EXPECT_EQ(TextOf(WaitFor("UITooltipWindow")), GameUtility::GetText("LoadFail"));
        WaitFor("UIMenuWindow");
        EXPECT_EQ(saves(), before);
        WaitUntilGone("UITooltipWindow");
    }
}

TEST_F(DecodeTest, AHintCostsOneMagnifierOnceAndWithoutOneTheShopOpens) {
    PropsHelper::SetProp(PropID::Glass, 1);
    Open();
    for (int time = 0; time < 2; ++time) {
        Tap("itemShowing/key");
        if (time == 0) {
            const Vec2 button = MiddlePixel(WaitFor("Tips/getBtn"));
            Tap("Tips/getBtn");
            TapAt(button);
            EXPECT_FALSE(Find("UITipsFeedBack2Window")) << "a double tap is no complaint";
        }
        EXPECT_EQ(TextOf(WaitFor("Tips")), "Open the drawer.");
        EXPECT_EQ(PropsHelper::GetProp_Glass(), 0);
        TapAt(Screen::I().pixelSize * Vec2{0.5f, 0.85f});
        WaitUntilGone("Tips");
    }

    KeyValueUtils::SetInt(SystemDefine::HasInfiniteGlass, 1);
    Tap("itemShowing/gem");
    Tap("Tips/getBtn");
    EXPECT_EQ(TextOf(WaitFor("Tips")), "No Language Configuration");

    KeyValueUtils::DeleteKey(SystemDefine::HasInfiniteGlass);
    Tap("itemShowing/coin");
    Tap("Tips/getBtn");
    WaitFor("UIShop2Window");
    EXPECT_EQ(Saved().unlockTips, (std::vector<std::string>{"key", "gem"}));
}

TEST_F(DecodeTest, InAColumnALongHintCoversNoGoal) {
    Screen::I().pixelSize = {1600, 900};
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::French);
    asset = "17_canals";
    Open();
    Tap("EntryRow/trident");
    Tap("Tips/getBtn");
    Wait(0.5);
    const Rect bubble = WaitFor("Tips").WorldBounds();
    for (const char* goal : {"EntryRow/masks", "EntryRow/trident"})
        EXPECT_FALSE(bubble.Overlaps(WaitFor(goal).WorldBounds())) << goal;
}

TEST_F(DecodeTest, TheHintOfAFoundGoalIsStillForSale) {
    PropsHelper::SetProp(PropID::Glass, 1);
    Open();
    for (const int id : {Drawer, Key})
        Touch(id);
    Wait(3);
    Tap("itemShowing/key");
    Tap("Tips/getBtn");
    EXPECT_EQ(TextOf(WaitFor("Tips")), "Open the drawer.");
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 0);
}

// Above a banner the hint panel lies over the battery. The finger goes where the guide's hand goes.
TEST_F(DecodeTest, TheGuideToHintsCanBeFollowedAboveABannerAndCostsNothing) {
    constexpr int hintGuide = 13, battery = 15, socket = 12;
    host.On(ConnectionRetain::GetBannerHeight, R"({"return": 150.0})");
    SystemDefine::ResetTutorial(hintGuide);
    const int magnifiers = PropsHelper::GetProp_Glass();
    asset = "60_robots";
    Open();
    const auto readAndTap = [this] {
        WaitFor("UITutorialWindow/HeadDialog");
        Wait(1.5);
        Tap("UITutorialWindow/Mask");
    };
    readAndTap();
    Tap("EntryRow/heart");
    Tap("Tips/getBtn");
    Wait(5);
    Node& dragged = Get(battery).GetNode();
    Drag(dragged, (MiddlePixel(Get(socket).GetNode()) - MiddlePixel(dragged)) / Screen::I().PixelsPerUnit());
    readAndTap();
    WaitUntilGone("UITutorialWindow");
    EXPECT_FALSE(SystemDefine::HasTutorial(hintGuide));
    EXPECT_EQ(Saved().unlockTips, std::vector<std::string>{"heart"});
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers);
}

TEST_F(DecodeTest, WithoutHintTextsAMagnifierFindsTheGoal) {
    Install(Cabinet(), "[]");
    PropsHelper::SetProp(PropID::Glass, 2);
    Open();
    Tap("itemShowing/key");
    Tap("Tips/getBtn");
    EXPECT_EQ(Saved().foundClips, std::vector<int>{Key});
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
}

TEST_F(DecodeTest, AForbiddenGoalOffersTheReset) {
    Open();
    Touch(Trap);
    EXPECT_EQ(Saved().forbidItem, std::vector<int>{Gem});
    Tap("itemShowing/gem");
    EXPECT_FALSE(Find("Tips/getBtn"));
    Tap("Tips/resetBtn");
    EXPECT_TRUE(Saved().forbidItem.empty());
    EXPECT_FALSE(Find("gem/error"));
}

TEST_F(DecodeTest, ASkipPassesTheLevelAndNextLeadsOnOrBack) {
    ConfigurationManager& config = ConfigurationManager::I();
    config.GetWebLevelInfo_DecodeByLevelID(1)->passLevel = true;
    config.CheckUnlockNextLevel_Decode(false);
    asset = config.GetWebAssetConfig_Decode(2)->assetName;
    Install(Cabinet());
    SystemDefine::WriteTutorial(13); // the guide to hints
    Open();
    Tap("nextButton");
    Tap("UISkipLevelWindow/adUnlock");
    ASSERT_TRUE(WaitForOutcome());
    EXPECT_TRUE(Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 0);
    EXPECT_TRUE(config.DecodeLevelUnlockd(3));

    asset = config.GetWebAssetConfig_Decode(3)->assetName;
    Install(Cabinet());
    Tap("UIGameSuccessBWindow/Next");
    WaitUntilGone("UIGameSuccessBWindow");
    WaitForPlay();
    EXPECT_EQ(Level().AssetName(), asset);
}

TEST_F(DecodeTest, AClipsVideoAndTheVolumeKeysReachTheScene) {
    Install(
        {Clip(Gem, "gem", {}, true), Clip(Drawer, "drawer",
                                          {On(ActionType::Click, {{IncentiveVideo{Drawer}}}),
                                           On(ActionType::IncentiveVideo, {}), On(ActionType::NativeKeyDown, {})})});
    Open();
    Touch(Drawer);
    EXPECT_TRUE(RunUntil([] { return Get(Drawer).curentLogicID == 2; }));
    host.Send(SystemDefine::ListenNativeKey, 0, "++");
    EXPECT_TRUE(RunUntil([] { return Get(Drawer).curentLogicID == 3; }));
}

TEST_F(DecodeTest, EyelidsCloseOverTheSceneAndOpenAgain) {
    Install(
        {Clip(Gem, "gem", {}, true), Clip(Drawer, "drawer", {On(ActionType::Click, {{Blink{{0.5f, 0.5f, 0.5f}}}})})});
    Open();
    const auto isDark = [] { return Renderer::I().Capture().At(540, 400) == Color::Black(); };
    Touch(Drawer);
    EXPECT_FALSE(isDark());
    Wait(0.7);
    EXPECT_TRUE(isDark());
    Wait(1);
    EXPECT_FALSE(isDark());
}

TEST_F(DecodeTest, QuittingInTheMiddleOfAChangeOfRoomsStillTellsTheNewRoom) {
    const ChangeRoom leave{{1, {{0, {{RoomAniType::alpha, {1, 0}, 5}}}, {1, {{RoomAniType::alpha, {0, 1}, 5}}}}}};
    const SceneLevel level{SceneLevel::Layout::PageList,
                           {{.clipInfos = {Clip(Drawer, "drawer", {On(ActionType::Click, {{leave}})})}},
                            {.clipInfos = {Hidden(Clip(Gem, "gem", {}, true)),
                                           Clip(Trap, "trap", {On(ActionType::BackRoom, {{ChangeSprite{{Gem}}}})})},
                             .pageInfo = {.id = 1, .oriAlpha = 0, .isActive = false}}}};
    InstallText(WriteLevel(level, dialects::decode).Dump());
    Open();
    Touch(Drawer);
    StartAgain();
    Open();
    Touch(Gem);
    EXPECT_EQ(Level().FoundCount(), 1);
}

// Hooks

TEST_F(DecodeTest, TheFilmsBubbleFollowsItsScript) {
    const auto say = [](std::string word) {
        return On(ActionType::Click, {{InvokeAction{1, ActionParamType::String, {}, {}, {}, {word}}}});
    };
    asset = "32_test";
    Install({Clip(Gem, "gem", {}, true), Clip(1005, "drawer", {say("OLDFILM_2"), say("CLOSE")})});
    Open();
    EXPECT_NE(TextOf(WaitFor("OldFilmDialog")).find("First reel"), std::string::npos);
    Touch(1005);
    EXPECT_NE(TextOf(WaitFor("OldFilmDialog")).find("Second reel"), std::string::npos);
    Touch(1005);
    EXPECT_FALSE(Find("OldFilmDialog"));
}

TEST_F(DecodeTest, TheSliderSetsAStateFromTheFingersPlace) {
    const auto call = [](ActionType kind, std::vector<float> values) {
        return On(kind, {{InvokeAction{10, ActionParamType::Float, {}, {}, std::move(values)}}});
    };
    asset = "36_test";
    Install(
        {Clip(Gem, "gem", {}, true), Clip(14, "trap"),
         Clip(10, "drawer", {call(ActionType::PressDown, {-999, 10, 14, Gem}), call(ActionType::PressUp, {-998})})});
    Open();
    const Vec2 start = MiddlePixel(Get(10).GetNode());
    Input::I().FeedPress(0, start);
    for (const auto& [way, state] : {std::pair{400.f, 2}, {150.f, 0}, {-50.f, 0}, {900.f, 4}}) {
        Input::I().FeedMove(0, start + Vec2{way, 0});
        Frames(2);
        EXPECT_EQ(Get(10).stateValue, state) << way;
    }
    EXPECT_FALSE(Get(Gem).Img().takesTaps);
    Input::I().FeedRelease(0, start);
    Frames(2);
    EXPECT_EQ(Get(10).stateValue, 4);
    EXPECT_TRUE(Get(Gem).Img().takesTaps);
}

TEST_F(DecodeTest, AFingerOnEachContactLightsTheStar) {
    asset = "47_test";
    Install({Hidden(Clip(41, "gem", {}, true)), Clip(42, "trap"), Clip(55, "coin"), Clip(56, "key")});
    Open();
    for (const int second : {55, 56}) {
        Input::I().FeedPress(0, MiddlePixel(Get(55).GetNode()));
        Input::I().FeedPress(1, MiddlePixel(Get(second).GetNode()));
        Wait(0.6);
        EXPECT_EQ(Get(41).IsShown(), second == 56);
        Input::I().FeedCancel();
    }
    GameCenterController::I().ReturnToMenuWindow();
    Wait(4);
}

} // namespace
} // namespace vistrel::scenes

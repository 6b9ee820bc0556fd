#include "core/base/KeyValueUtils.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/ImageMask.h"
#include "engine/ui/Label.h"
#include "modes/puzzle/fixgame/UIFixGameWindow.h"
#include "modes/scenes/engine/ClipScene.h"
#include "modes/scenes/format/SceneLevel.h"
#include "modes/scenes/solver/SceneSolver.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "support/Bundles.h"
#include "support/StartedGameTest.h"

namespace vistrel::scenes {
namespace {

class FixGameTest : public StartedGameTest {
protected:
    static constexpr int pairCount = 5;
    static constexpr int partner = 10; // added to a goal's id
    static constexpr int trap = 30;

    void SetUp() override {
        StartedGameTest::SetUp();
        SystemDefine::WriteTutorial(UIFixGameWindow::firstLevelGuide);
    }

    // Five pairs that a tap repairs, a trap that spoils the last, and the four masks.
    void InstallPairs(const char* name = "03_test") {
        asset = name;
        std::vector<ClipInfo> clips;
        for (const auto& [name, y] :
             {std::pair{"UpBGMask", 200.f}, {"DownBGMask", -100}, {"UpMaskBorder", 200}, {"DownMaskBorder", -100}})
            clips.push_back({.objName = name,
                             .rayTar = false,
                             .size = {900, 200},
                             .position = {0, y},
                             .triggerInfo = TriggerInfo{.id = 40 + static_cast<int>(clips.size())}});
        for (int goal = 1; goal <= pairCount; ++goal)
            for (const int id : {goal, goal + partner})
                clips.push_back({.objName = Concat("pair", goal),
                                 .size = {150, 150},
                                 .position = {goal * 200.f - 600, id == goal ? 200.f : -100.f},
                                 .triggerInfo = TriggerInfo{.id = id, .goalItem = true}});
        const Clause spoil{
            .events = {{.actionType = ActionType::Click, .results = {{result::ShowingItemForbid{pairCount}}}}}};
        clips.push_back(
            {.size = {150, 150}, .position = {0, 500}, .triggerInfo = TriggerInfo{.id = trap, .clauses = {spoil}}});
        Install(WriteLevel({.pages = {{.clipInfos = clips}}}, dialects::fixGame).Dump());
    }

    void Install(std::string config) {
        const char* tips = R"([{"type": "English", "contexts": [{"name": "pair1", "context": "First"},
                                                                {"name": "pair2", "context": "Second"}]}])";
        InstallBundle("fixgame_" + asset, {{"config.json", config}, {"tips.json", tips}}, {"a"});
    }

    // The only one after the carousel.
    std::shared_ptr<DecodeLevelInfo> ListLockedLevel() {
        InstallPairs("99_test");
        asset = "03_carousel";
        ConfigurationManager& config = ConfigurationManager::I();
        config.fixGameConfig.resize(1);
        NormalLevelConfig& row = config.fixGameConfig.emplace_back(config.fixGameConfig.front());
        const auto info = config.levelInfos_fixGame.infos.emplace_back(std::make_shared<DecodeLevelInfo>());
        row.levelID = 2;
        row.assetName = info->levelName = "99_test";
        return info;
    }

    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static UIFixGameWindow* FindLevel() { return Windows().GetGameWindowScript<UIFixGameWindow>(WindowID_FixGameMode); }
    static UIFixGameWindow& Level() { return *Ref(FindLevel()); }
    static ZuTrigger& Get(int id) { return *Ref(Level().GetTriggerScriptByID(id)); }
    static SceneSolver Solver(Pilot& pilot) {
        return {pilot, Level().Scene(), SceneSolution::Load("fixgame", Level().AssetName())};
    }
    DecodeLevelInfo& Saved() const { return *ConfigurationManager::I().GetWebLevelInfo_FixGameForName(asset); }
    std::string ScenePath() const { return PathUtilsEx::MapDir() + "/fixGame_" + asset; }

    void Request(bool restart = false) {
        Windows().ShowWindow(WindowID_FixGameMode,
                             LevelContextData{.levelID = 1, .assetName = asset, .restart = restart});
    }
    void Open(bool restart = false) {
        Request(restart);
        if (!RunUntil([] { return FindLevel() && Level().IsInGame(); }))
            throw std::runtime_error("the level did not come into play");
    }
    void Touch(int id) { TapAt(MiddlePixel(Get(id).GetNode())); }
    int Markers(std::string_view state) {
        return std::ranges::count_if(Find("TargetList")->Children(),
                                     [&](const auto& marker) { return marker->Child(state)->IsActive(); });
    }
    bool WaitForOutcome() {
        return RunUntil([] { return Windows().HasWindowShown(WindowID_GameSuccessB); }, 4);
    }

    std::string asset = "03_carousel";
};

TEST_F(FixGameTest, StarsAndThePassAreSavedAtTheRepairAndTheLastOneEndsTheLevel) {
    InstallPairs();
    Open();
    Touch(trap);
    for (int goal = 0; const int stars : {0, 1, 1, 2, 3}) {
        Touch(++goal);
        EXPECT_FALSE(Get(goal + partner).IsShown());
        EXPECT_EQ(Saved().starCount, stars);
        EXPECT_EQ(Saved().passLevel, stars > 0);
    }
    EXPECT_TRUE(WaitForOutcome());
    EXPECT_EQ(Markers("Forbid"), 1);
    EXPECT_EQ(host.Count(SystemDefine::SendPassedLevel), 1);
}

TEST_F(FixGameTest, APairCountsOnceEvenWhenTheSceneWasNotSaved) {
    InstallPairs();
    Open();
    Touch(1 + partner);
    StartAgain();
    SaveStore::I().Erase(ScenePath());
    Open();
    EXPECT_FALSE(Get(1).IsShown());
    Get(1).CheckAction_Click(true);
    EXPECT_EQ(Saved().foundClips, std::vector{1 + partner});
    EXPECT_EQ(Markers("Complete"), 1);
}

TEST_F(FixGameTest, ASceneIsSavedWithItsPageAndAnOlderListOfClipsIsStillRead) {
    InstallPairs();
    Open();
    StartAgain();
    const Json saved = SaveStore::I().Read(ScenePath()).value();
    EXPECT_EQ(saved["scrollData"].Dump(), R"({"curPos":null,"active":false})");
    EXPECT_EQ(saved["pageDatas"].Items().size(), 1u);

    auto clips = FromJson<std::vector<DecodeClipData>>(saved["clipDatas"]);
    *std::ranges::find(clips, 2, &DecodeClipData::zuID) = {.zuID = 2, .pos = {70, 80}};
    SaveStore::I().Write(ScenePath(), ToJson(clips));
    Open();
    EXPECT_EQ(Get(2).GetNode().Position(), (Vec2{70, 80}));
}

TEST_F(FixGameTest, BothSpoiltClipsOfAPairKeepTheirMarkers) {
    InstallPairs();
    Saved().foundClips = {1};
    Saved().forbidItem = {pairCount, pairCount + partner};
    Open();
    EXPECT_EQ(Markers("Forbid"), 2);
    EXPECT_EQ(Markers("Complete"), 1);
}

TEST_F(FixGameTest, AHintIsPaidForOnceAndOutlivesARestart) {
    InstallPairs();
    Open();
    PropsHelper::ChangeProp_Glass(10);
    const int magnifiers = PropsHelper::GetProp_Glass();
    const auto hint = [this] {
        Tap("UIFixGameWindow/glassBtn");
        return Find("TipsText")->Get<Label>()->Text();
    };
    EXPECT_EQ(hint(), "First");
    Touch(1);
    Wait(1);
    EXPECT_EQ(hint(), "Second");
    for (const int goal : {3, 4, 5})
        Touch(goal);
    StartAgain();
    Open();
    EXPECT_EQ(hint(), "Second");
    EXPECT_EQ(PropsHelper::GetProp_Glass(), magnifiers - 2);
    Touch(2);

    Open(true);
    EXPECT_TRUE(Get(1).IsShown() && Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 0);
    EXPECT_EQ(Saved().unlockTips.size(), 2u);
}

TEST_F(FixGameTest, MasksGrowFromTheirDescribedPlacesEachTime) {
    InstallPairs();
    for (int visit = 0; visit < 2; ++visit) {
        Open();
        const Node& mask = Get(40).GetNode();
        EXPECT_TRUE(mask.Get<ImageMask>());
        EXPECT_GT(mask.Size().y, 200);
        EXPECT_NEAR(mask.Position().y - mask.Size().y / 2, 100, 0.1);
        StartAgain();
    }
}

TEST_F(FixGameTest, ALoadThatFailsOrIsLeftKeepsTheSave) {
    InstallPairs();
    Open();
    Touch(1);
    StartAgain();
    const auto saved = files::Read(ScenePath());
    ASSERT_TRUE(saved);
    Request();
    GameCenterController::I().ReturnToMenuWindow();
    Wait(1);

    Install(R"({"mainWidth": 1})");
    ExpectError("cannot be played");
    Request(true);
    EXPECT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_Tooltip) && !FindLevel(); }));
    EXPECT_EQ(files::Read(ScenePath()), saved);
    EXPECT_EQ(Saved().foundClips.size(), 1u);
}

TEST_F(FixGameTest, TheCarouselSurvivesTheEndOfTheGameAfterEveryGesture) {
    Open();
    Touch(6);
    EXPECT_EQ(Level().FoundCount(), 0) << "a tap mends nothing";
    for (size_t step = 0; step < Solver(*this).StepCount(); ++step) {
        Solver(*this).Play(step);
        StartAgain();
        Open();
        Solver(*this).Settle();
    }
    EXPECT_EQ(Saved().starCount, 3);
}

TEST_F(FixGameTest, TheGuideLeadsThroughThreeRepairsOnce) {
    KeyValueUtils::DeleteKey("fixGameFirstLevel");
    Open();
    Wait(1.5);
    Touch(15);
    EXPECT_TRUE(Get(15).IsShown());
    for (size_t step = 0; step < 5; ++step) {
        Wait(1);
        EXPECT_FLOAT_EQ(WaitFor("UITutorialWindow/handImg").Rotation(), step < 3 ? 0 : 330) << step;
        Solver(*this).Play(step);
        Solver(*this).Settle();
    }
    WaitUntilGone("UITutorialWindow");
    EXPECT_EQ(Level().FoundCount(), 3);
    EXPECT_FALSE(SystemDefine::HasTutorial(UIFixGameWindow::firstLevelGuide));
}

TEST_F(FixGameTest, TheHandThatShowsADragFollowsItsThingIntoAnotherWindowSize) {
    Open();
    const Node& part = Get(18).GetNode();
    UITutorialWindow& overlay = GameCenterController::I().GetTutorialWindow();
    overlay.GetNode().SetActive(true);
    overlay.HandSlide(Get(18).GetNode(), Get(21).GetNode());
    const Node& hand = WaitFor("UITutorialWindow/handImg");
    Screen::I().pixelSize = {1920, 1080};
    Frames(3);
    EXPECT_TRUE(RunUntil([&] { return (MiddlePixel(hand) - MiddlePixel(part)).Length() < 2; }, 3));
}

TEST_F(FixGameTest, WhatAStuckPlayerCouldUseNextWigglesEveryHalfMinute) {
    asset = "04_cottage";
    Open();
    // A part has the name of what it mends.
    const auto wiggles = [] {
        return std::ranges::any_of(Level().Scene().Triggers(), [](const ZuTrigger* clip) {
            return clip->GetNode().name == "hole" && clip->GetNode().Rotation() != 0;
        });
    };
    EXPECT_TRUE(RunUntil(wiggles, 1));
    Wait(5);
    EXPECT_FALSE(wiggles());
    EXPECT_TRUE(RunUntil(wiggles, 30));
}

TEST_F(FixGameTest, ASkipPassesWithoutStarsAndNextOpensTheFollowingLevel) {
    ListLockedLevel();
    Open();
    Tap("UIFixGameWindow/nextButton");
    Tap("UISkipLevelWindow/adUnlock");
    ASSERT_TRUE(WaitForOutcome());
    EXPECT_TRUE(Saved().passLevel);
    EXPECT_EQ(Saved().starCount, 0);
    Tap("UIGameSuccessBWindow/Next");
    EXPECT_TRUE(RunUntil([] { return FindLevel() && Level().IsInGame() && Level().AssetName() == "99_test"; }));
}

TEST_F(FixGameTest, TheEntranceGuideLeadsToTheListWhereAVideoOpensALevel) {
    const auto second = ListLockedLevel();
    GameCenterController::I().GetTutorialWindow().ShowWindow({.index = 19});
    WaitFor("UITutorialWindow/handImg");
    Tap("Tab_11");
    WaitUntilGone("UITutorialWindow");
    Tap("FixGameRect/Level_2/ADGetBtn");
    WaitFor("FixGameRect/Level_2/play");
    EXPECT_TRUE(second->unlockLevel);
}

} // namespace
} // namespace vistrel::scenes

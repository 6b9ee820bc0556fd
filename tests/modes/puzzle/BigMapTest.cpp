#include "core/base/KeyValueUtils.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "core/content/ResourcesUtils.h"
#include "engine/data/Files.h"
#include "engine/data/SaveStore.h"
#include "engine/draw/Screen.h"
#include "modes/puzzle/bigmap/BigMapCommands.h"
#include "modes/puzzle/bigmap/BigMapFindObjToolScripts.h"
#include "modes/puzzle/bigmap/BigMapViews.h"
#include "modes/puzzle/bigmap/FindObjScrollRect.h"
#include "modes/puzzle/bigmap/UIBigMapModeWindow.h"
#include "modes/scenes/authoring/RegisterAuthoring.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "support/Bundles.h"
#include "support/StartedGameTest.h"

namespace vistrel::scenes {
namespace {

// Goals 1 to 3 lie in area 0, 4 to 6 in area 1, and so on. The first of each area is a key, the others are bells.
class BigMapTest : public StartedGameTest {
protected:
    static constexpr int goalCount = 12;

    void SetUp() override {
        StartedGameTest::SetUp();
        SystemDefine::WriteTutorial(UIBigMapModeWindow::firstMapGuide);
        Install(asset, Description());
    }

    static Json Description() {
        std::vector<ClipInfo> clips;
        for (int index = 0; index < goalCount; ++index) {
            const int area = index / 3;
            clips.push_back({.clipName = index % 3 == 0 ? "key" : "bell",
                             .size = {60, 60},
                             .position = {area % 2 * 2160.f - 1480 + index % 3 * 400, area < 2 ? -2000.f : 2000.f},
                             .triggerInfo = TriggerInfo{.id = index + 1, .goalItem = true, .goalItemLevel = area}});
        }
        return WriteLevel({.pages = {{.mainSize = {4320, 7680}, .clipInfos = clips}}}, dialects::bigMap);
    }

    static void Install(const std::string& name, const Json& description) {
        InstallBundle("bigmap_" + name, {{"_Config.json", description.Dump()}}, {"key", "bell"});
    }

    static UICenterMasterManager& Windows() { return UICenterMasterManager::I(); }
    static UIBigMapModeWindow* FindMap() {
        return Windows().GetGameWindowScript<UIBigMapModeWindow>(WindowID_BigMapMode);
    }
    static UIBigMapModeWindow& Map() { return *Ref(FindMap()); }
    static BigMapClip& Goal(int id) { return dynamic_cast<BigMapClip&>(*Map().FindTargetItem(id)); }
    NormalLevelInfo& Saved() const { return *ConfigurationManager::I().GetWebLevelInfo_BigMapForName(asset); }
    std::string ScenePath() const { return PathUtilsEx::MapDir() + "/bigmapdata_" + asset; }

    void Request(bool restart = false) {
        ConfigurationManager::I().bigMapPassLevelConfig.front() = thresholds;
        Windows().ShowWindow(WindowID_BigMapMode,
                             LevelContextData{.levelID = 1, .assetName = asset, .restart = restart});
    }
    void Settle() {
        if (!RunUntil([] { return FindMap() && Map().IsInGame() && Map().IsAtRest(); }))
            throw std::runtime_error("the map did not come to rest");
    }
    void Open(bool restart = false) {
        Request(restart);
        Settle();
    }
    void Collect(std::initializer_list<int> ids) {
        for (const int id : ids) {
            FindOnBigMap(*this, Goal(id));
            Settle();
        }
    }
    // The numbers of the areas that are under clouds, once those that drift have gone.
    std::string Covered() {
        Wait(1.6);
        std::string areas;
        for (int area = 0; area < 4; ++area)
            areas += Find(Concat("clouds/Area", area)) ? Concat(area) : "";
        return areas;
    }
    // As they are reported, when one is used in a new play.
    std::vector<int> AreasOfUsedMagnifiers() {
        PropsHelper::SetProp(PropID::Glass, 1);
        Open();
        Tap("EntryRow/key");
        Tap("tipBtn");
        Wait(1);
        std::vector<int> areas;
        for (const HostTraffic& line : host.Received(SystemDefine::PL_COMMON_KEY))
            if (line.data["event_name"].AsString() == "res_use")
                areas.push_back(line.data["step_order"].AsInt());
        return areas;
    }
    static std::string Count(const char* goal) {
        const Node* entry = Find(Concat("EntryRow/", goal));
        return entry ? std::string(Trim(TextOf(*entry))) : "gone";
    }

    const std::string asset = "01_test";
    BigMapPassCondition thresholds{"01", 2, 4, 6, 8};
};

TEST_F(BigMapTest, FindsOpenTheAreasInTurnAndTheLastThresholdPasses) {
    Open();
    EXPECT_EQ(Covered(), "123");
    EXPECT_THROW(FindOnBigMap(*this, Goal(4)), std::runtime_error) << "its area is closed";
    Collect({1});
    EXPECT_EQ(Count("key"), "gone");
    Collect({2});
    EXPECT_EQ(Covered(), "23");
    EXPECT_EQ(Count("key"), "1/2");
    EXPECT_EQ(Count("bell"), "1/4");
    EXPECT_TRUE(KeyValueUtils::HasKey("BigMapPhaseDuration_0_1_1"));

    Collect({3, 4, 7, 8, 10});
    EXPECT_FALSE(Saved().passLevel || Find("nextButton"));
    Collect({11});
    EXPECT_EQ(Covered(), "");
    EXPECT_TRUE(Saved().passLevel && Map().IsInGame());

    NormalLevelConfig& second = ConfigurationManager::I().bigMapConfig.at(1);
    second.assetName = "02_test";
    Install(second.assetName, Description());
    Tap("nextButton");
    Tap("UIGameSuccessBWindow/Next");
    EXPECT_TRUE(RunUntil([] { return FindMap() && Map().AssetName() == "02_test" && Map().IsInGame(); }));
    EXPECT_EQ(Map().OpenClips().size(), 3u);
}

TEST_F(BigMapTest, AFindOutlivesTheGameWhileItsStarFliesAndTheFindsDecideWhatIsThere) {
    Open();
    Collect({1});
    FindOnBigMap(*this, Goal(2));
    StartAgain();
    ASSERT_EQ(Saved().foundClips, (std::vector{1, 2}));
    Open();
    EXPECT_EQ(Covered(), "23");
    StartAgain();

    Saved().foundClips = {1, 3};
    Open();
    EXPECT_TRUE(Goal(2).trigger.IsShown());
    EXPECT_FALSE(Goal(3).trigger.IsShown());
    Open(true);
    EXPECT_EQ(Map().OpenClips().size(), 3u);
    EXPECT_EQ(Covered(), "123");
}

TEST_F(BigMapTest, OnlyTheNewAreaIsUnveiledUntilTheMapIsEnteredAgain) {
    thresholds = {"01", 1, 1, 6, -1};
    Open();
    Collect({1});
    EXPECT_EQ(Covered(), "13") << "one find has passed two thresholds";
    for (const char* covered : {"013", "3"}) {
        StartAgain();
        Saved().sendAdjust_enter = covered == std::string_view("3"); // at first, the finds are from another device
        Open();
        EXPECT_EQ(Covered(), covered);
    }
    StartAgain();
    Saved().passLevel = true;
    Saved().sendAdjust_enter = false;
    Open();
    EXPECT_EQ(Covered(), "");
}

TEST_F(BigMapTest, TheMagnifierCentresAGoalAndTheToolsWorkAfterThePass) {
    thresholds = {"01", 1, 1, 1, 1};
    PropsHelper::SetProp(PropID::Glass, 2);
    Open();
    Collect({1});
    Tap("EntryRow/key");
    Tap("tipBtn");
    Wait(1);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
    EXPECT_LT(Goal(4).GetCenterWorldPosition().Length(), 100 * Screen::worldPerUnit);
    const Vec2 upright = Screen::I().pixelSize;
    for (const Vec2 size : {Vec2{1920, 1080}, upright}) {
        Screen::I().pixelSize = size;
        Wait(1);
        EXPECT_TRUE(WaitFor("lens").WorldBounds().Contains(Goal(4).GetCenterWorldPosition()));
        EXPECT_TRUE(Map().GetNode().WorldBounds().Contains(Goal(4).GetCenterWorldPosition()));
    }
    Back();
    Tap("UIPauseWindow/Continue");
    WaitUntilGone("UIPauseWindow");
    TapAt(MiddlePixel(Goal(4).GetNode()));
    Settle();
    Collect({12});
    EXPECT_EQ(Saved().foundClips, (std::vector{1, 4, 12}));
}

TEST_F(BigMapTest, AMagnifierIsReportedWithItsArea) {
    EXPECT_EQ(AreasOfUsedMagnifiers(), std::vector{1});
}

TEST_F(BigMapTest, AnUnlimitedMagnifierIsReportedWithItsAreaToo) {
    KeyValueUtils::SetFlag(SystemDefine::HasInfiniteGlass);
    EXPECT_EQ(AreasOfUsedMagnifiers(), std::vector{1});
}

TEST_F(BigMapTest, TheScannerMarksTheLastAreaFirstAndNothingTwice) {
    PropsHelper::SetProp(PropID::Scanner, 3);
    Open();
    Collect({1, 2});
    for (const int markers : {3, 4, 4}) {
        Tap("scanBtn");
        Wait(3);
        EXPECT_EQ(Find("rings")->ChildCount(), markers);
        EXPECT_EQ(Find("layers")->Position().x < 0, markers == 3) << "it shows the area that it has marked";
    }
    EXPECT_EQ(PropsHelper::GetProp_Scanner(), 0) << "the third had nothing to mark";
}

TEST_F(BigMapTest, TheGuideEndsWithTheFirstFindAndFreesTheBackKey) {
    KeyValueUtils::DeleteKey("newBigMap");
    Open();
    for (int taps = 0; taps < 20 && !Find("lens"); ++taps) {
        TapAt(MiddlePixel(Map().GetNode()));
        Wait(1);
    }
    TapAt(MiddlePixel(Goal(1).GetNode()));
    WaitUntilGone("UITutorialWindow");
    Collect({3});
    Back();
    WaitFor("UIPauseWindow");
}

TEST_F(BigMapTest, ADragThatBeginsOnAGoalMovesTheMap) {
    Open();
    const Vec2 before = Goal(2).GetCenterWorldPosition();
    Drag(Goal(2).GetNode(), {-200, 0});
    EXPECT_LT(Goal(2).GetCenterWorldPosition().x, before.x - 150 * Screen::worldPerUnit);
    EXPECT_TRUE(Saved().foundClips.empty());
}

TEST_F(BigMapTest, AWiderWindowInBetweenLosesNeitherPlaceNorZoom) {
    Open();
    const Node& layer = *Find("mainImageView/layers");
    const Vec2 position = layer.Position(), scale = layer.Scale();
    const Vec2 upright = std::exchange(Screen::I().pixelSize, {2560, 1080});
    Frames(3);
    EXPECT_GT(layer.Scale().x, scale.x);
    Screen::I().pixelSize = upright;
    Frames(3);
    EXPECT_LT((layer.Position() - position).Length(), 0.1f);
    EXPECT_EQ(layer.Scale(), scale);
}

TEST_F(BigMapTest, AnAreaLimitLetsTheMapSlideAlongTheNearerBorder) {
    Open();
    Node& layer = *Find("mainImageView/layers");
    FindObjScrollRect& scroll = *layer.Get<FindObjScrollRect>();
    for (const auto& [canvas, banner, corner] : {std::tuple(Vec2{1080, 1920}, 150.f, Vec2{440, 635}),
                                                 {Vec2{1080, 2400}, 0.f, Vec2{440, 950}},
                                                 {Vec2{1440, 1920}, 0.f, Vec2{250, 710}}}) {
        scroll.SetScreen(canvas, banner);
        scroll.SetLevel(0);
        layer.SetPosition({});
        scroll.StopMove();
        EXPECT_EQ(layer.Position(), corner);
    }
    scroll.SetMin(200, 300);
    const std::tuple<int, Vec2, Vec2> cases[] = {
        {0, {0, 0}, {200, 100}}, {1, {0, 0}, {0, 100}},  {2, {190, 0}, {200, 0}},    {2, {0, 90}, {200, 90}},
        {2, {300, 0}, {300, 0}}, {2, {0, 90}, {0, 100}}, {3, {-90, -90}, {-90, -90}}};
    for (const auto& [limit, wanted, allowed] : cases) {
        scroll.SetLevel(limit);
        layer.SetPosition(wanted);
        scroll.StopMove();
        EXPECT_EQ(layer.Position(), allowed) << limit << " " << wanted.x;
    }
}

TEST_F(BigMapTest, ALoadThatFailsOrIsLeftKeepsTheSave) {
    Open();
    Collect({1});
    StartAgain();
    const auto saved = files::Read(ScenePath());
    ASSERT_TRUE(saved);
    Request(true);
    GameCenterController::I().ReturnToMenuWindow();
    Wait(1);

    ExpectError("cannot be played");
    for (const char* key : {"clipInfos", "scenery"}) {
        Install(asset, Description().Set(key, 1));
        Request(true);
        EXPECT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_Tooltip) && !FindMap(); })) << key;
    }
    EXPECT_EQ(files::Read(ScenePath()), saved);
    EXPECT_EQ(Saved().foundClips.size(), 1u);
}

class BigMapToolTest : public GameTest {
protected:
    Json Read() const { return Json::Parse(files::Read(tool.GetPath(tool.ConfigName())).value()).value(); }

    BigMapFindObjToolScripts& tool = dynamic_cast<BigMapFindObjToolScripts&>(OpenAuthoringTool("bigmap"));
};

TEST_F(BigMapToolTest, LoadingAndSavingLosesNothingOfAShippedMap) {
    tool.OpenLevel("01_village");
    const Json original = Read();
    Tap("Authoring/CheckTarItem");
    Tap("Authoring/save");
    const auto clipsOf = [](const Json& map) {
        SceneLevel level = ReadLevel(map, dialects::bigMap);
        for (ClipInfo& clip : level.pages.at(0).clipInfos)
            clip.startRotate.z = WrapDegrees(clip.startRotate.z);
        return WriteLevel(level, dialects::bigMap);
    };
    EXPECT_TRUE(clipsOf(Read()) == clipsOf(original));
    EXPECT_TRUE(original.Find("scenery") && Read()["scenery"] == original["scenery"]);
}

TEST_F(BigMapToolTest, GoalsAreGroupedInFivesAndKeepTheirPlaces) {
    std::vector<ClipInfo> clips{{.objName = "cart", .position = {100, 0}, .triggerInfo = TriggerInfo{.id = 40}}};
    for (int index = 0; index < 10; ++index)
        clips.push_back({.clipName = index < 3 ? "key" : "bell", .position = {10.f * index, 0}, .parentID = 40});
    clips[1].triggerInfo = TriggerInfo{.id = 7};
    files::Replace(tool.GetPath("01"), WriteLevel({.pages = {{.clipInfos = clips}}}, dialects::bigMap).Dump());
    for (const char* picture : {"key.PNG", "bell.PNG"})
        files::Replace(tool.GetTarPath("01") + picture, "");
    ExpectError("key");
    ExpectError("bell");
    tool.OpenLevel("01");
    for (const char* command : {"GetTarObj", "SpawnTrigger", "save"})
        Tap(Concat("Authoring/", command));

    const std::vector<ClipInfo> saved = ReadLevel(Read(), dialects::bigMap).pages.at(0).clipInfos;
    std::string names;
    std::set<int> ids;
    for (const ClipInfo& clip : saved) {
        names += clip.objName + " ";
        ids.insert(clip.triggerInfo.value().id);
    }
    EXPECT_EQ(ids.size(), saved.size());
    ASSERT_EQ(names, "cart TarRoot Tar_0 key_0 key_1 key_2 key_0_3 key_0_4 Tar_1 bell_0 bell_1 bell_2 bell_3 bell_4 ");
    EXPECT_NEAR(saved[4].position.x, 110, 0.01);
    EXPECT_EQ(saved[4].parentID, 42);
}

} // namespace
} // namespace vistrel::scenes

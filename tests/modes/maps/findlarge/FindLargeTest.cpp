#include "base/Zip.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/io/AddressLoader.h"
#include "engine/io/Resources.h"
#include "engine/script/ScriptVocabulary.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "modes/maps/findlarge/FindLargeCommands.h"
#include "modes/maps/findlarge/MapList.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MapUI.h"
#include "modes/maps/findlarge/MiniMap.h"
#include "modes/maps/shell/AdsManager.h"
#include "modes/maps/shell/CommonUtils.h"
#include "modes/maps/shell/MapRects.h"
#include "shell/windows/GameUtility.h"
#include "support/FakeHttp.h"
#include "support/StartedGameTest.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;
using Names = std::vector<std::string>;

MapManager& Manager() {
    return MapManager::I();
}

MapSaveManager& Save() {
    return MapSaveManager::I();
}

// One white square, which is the ground, the sprite "ball" and the figure "chest".
std::string PlainBundle() {
    const std::string chest = R"({"bounds": [-50, 0, 50, 100], "parts": [{"name": "root"}], "animations": [
        {"name": "off", "seconds": 1}, {"name": "on", "seconds": 0.5}, {"name": "stop", "seconds": 0.1}]})";
    const std::string index = Concat(R"({"size": [3800, 5850], "pages": ["page.png"], "pictures": [[0, 0, 0, 64, 64]],
        "stamps": [[0, 1, 0, 0, 1, 0, 0, 0, 0, 0]], "sprites": {"ball": 0},
        "figures": {"chest": {"sheet": 0, "scale": 1, "data": )",
                                     Json(chest).Dump(), "}}}");
    return tools::PackZip(
        {{"index.json", index}, {"page.png", Pixels{64, 64, std::vector<uint8_t>(64 * 64 * 4, 255)}.EncodePng()}});
}

TargetDataPtr Ball(const char* name, Vec2 place, int kind = 0, int wave = 0) {
    return std::make_shared<TargetData>(
        TargetData{.LocalID = kind, .ResName = "ball", .Pos = place, .Scale = {1, 1}, .Name = name, .Wave = wave});
}

// Five maps of three small levels. Each level has the targets "near" and "late", which are waves 1 and 2 of the zone in
// which the camera starts, and "far", which is wave 1 of another zone. Map 2 is on the web.
class FindLargeTest : public StartedGameTest {
public:
    void SetUp() override {
        StartedGameTest::SetUp();
        for (const int number : {1, 2, 3})
            map.MapLevels.push_back({.Level = number,
                                     .TargetObjList = {Ball("near", {0, 14}, 901, 1), Ball("late", {3, 12}, 902, 2),
                                                       Ball("far", {-12, 50}, 901, 1)},
                                     .WaveRefresh = {{1, 0, 0}, {2, 2, 2}}});
        hider.TargetData->ObtainType = TargetObtainType::TargetGetType_Trigger;
        miniMap->MiniMapData = {
            .EnterChildName = "door",
            .MiniDatas = {{.TriggerEvents = {{}}, .ChildName = "jam", .TargetName = "jam", .TargetResName = "ball"}},
            .PrefabPath = "kitchen",
            .Children = {Ball("jam", {1, 1})}};
        files::Replace(dataFolder + "/one.vexel3d", bundle);
        LearnAllBut({});
    }

    static void LearnAllBut(std::initializer_list<GuideType> types) {
        for (const GuideConfig& step : GuideManager::FindLargeSteps())
            Preferences::I().SetInt(step.GuideKey, std::ranges::count(types, step.GType) == 0);
    }

    void Publish() const {
        for (MapConfig copy = map; const char* id : {"1", "2", "3", "4", "5"}) {
            copy.ID = id;
            Resources::I().Override(Concat(MapConst::ConfigRoot, id), ToJson(copy).Dump());
        }
        if (AppStart::Instance())
            return;
        Settings::I().Override("cloud.storage", "https://cloud.test");
        Resources::I().Override("Configs/OnlineMaps", R"({"2": "two.vexel3d"})");
        Resources::I().Override("Addresses", Concat(R"([
            {"key": "two.vexel3d", "location": "https://cloud.test/two", "addresses": ["BigMap2/Map/2/"]},
            {"key": "one", "addresses": ["BigMap2/Map/1/"], "location": ")",
                                                    dataFolder, R"(/one.vexel3d"}])"));
        Facade::RestoreAddress();
        AddressLoader::Replace(std::make_unique<AddressLoader>());
    }
    void OpenList() {
        Publish();
        OpenMapList(SubGameType::FindLarge);
        Wait(0.5);
    }
    void Enter(const std::string& level = "1") {
        Publish();
        ScriptVocabulary::I().modes["maps"].open(level);
        WaitForMap(*this);
    }
    void TapWorld(Vec2 place) { TapAt(Manager().MainCamera->ToPixel(place)); }
    static int Found() { return Manager().CurLevelData->GetProgress().found; }
    static bool CanBeTapped(std::string_view name) { return Find(name) && Find(name)->Get<BoxCollider>()->IsRunning(); }
    static bool IsLessonShown() { return Manager().CheckGuideBlockExcept({}); }
    static int SavedKeys() {
        return Json::Parse(files::Read(MapSaveManager::JsonPath()).value()).value()["KeyNum"].AsInt();
    }
    static void SetMagnifiers(int count) { Facade::ChangeGlassNum(count - Facade::GetGlassNum()); }
    // A finger that still moves over the map does not lead the camera away from what it flies to.
    void UseMagnifier() {
        Tap("MapIconCell_1/sp_bg2");
        Drag(*Manager().UIRoot, {30, 0});
        Wait(1.5);
    }
    void ExpectMessage(std::string_view key) {
        EXPECT_EQ(TextOf(WaitFor("UITooltipWindow")), GameUtility::GetText(key));
    }

    const std::string bundle = PlainBundle();
    MapConfig map{.PrefabPath = "map", .PSD_Config = {.NormalItems = {Ball("door", {4, 20})}}, .BGChildName = "ground"};
    // For the tests to put into a level.
    SpineData hider{.ResName = "chest",
                    .AnimationConfigs = {{.SpinePath = "chest", .AnimationNames = {"off", "on", "stop"}}},
                    .SpType = SpineData::SpineType::Trigger,
                    .Pos = {-3, 18},
                    .TargetData = Ball("hidden", {0, 1}, 7)};
    std::shared_ptr<MiniMapDataScriptObj> miniMap = std::make_shared<MiniMapDataScriptObj>();
};

// The save

TEST_F(FindLargeTest, AFreshSaveListsEveryTargetAndLaterMapsAreAdded) {
    const auto script = std::make_shared<MiniMapDataScriptObj>();
    script->MiniMapData.MiniDatas = {{}, {.TargetName = "a"}};
    AllMapConfig config{{{.ID = "1",
                          .MapLevels = {{.Level = 2,
                                         .TargetObjList = {map.MapLevels[0].TargetObjList[0]},
                                         .SpineObjList = {{}, hider},
                                         .MiniMapDataScript = script}}}}};
    const auto entry = [](const char* key) {
        return Concat(R"({"LocalKey":")", key, R"(","IsFound":false,"IsInsAndShowed":false})");
    };
    OpenList();
    Save().DeleteSave();
    Save().LoadSave(config);
    EXPECT_EQ(files::Read(dataFolder + "/MapSave.json"),
              Concat(R"({"KeyNum":0,"MapList":[{"ID":"1","LevelList":[{"LevelID":2,"TarList":[)", entry("901_0_0"), ",",
                     entry("7_1_1"), ",", entry("300200_2_0"), R"(]}],"IsUnlock":false}]})"));

    const TargetData inPlay = MapSaveManager::MiniTarget("1", 2, 1, "a");
    Save().FoundTar(inPlay);
    config.AllMaps.push_back({.ID = "2"});
    Save().LoadSave(config);
    EXPECT_TRUE(Save().IsFound(inPlay));
    EXPECT_TRUE(Save().GetMap("2"));
    Facade::ReleaseAll();
    EXPECT_FALSE(Save().IsFound(inPlay)) << "only the mode's controller gets an answer";

    SaveFile::EraseAll();
    EXPECT_FALSE(files::Exists(MapSaveManager::JsonPath()));
}

TEST_F(FindLargeTest, ATruncatedSaveGivesAMessageAndAUsableList) {
    files::Replace(MapSaveManager::JsonPath(), R"({"KeyNum":3,"MapList":[{"ID")");
    ExpectError("set aside");
    OpenList();
    ExpectMessage("Bm_saveDamaged");
    EXPECT_TRUE(files::Exists(MapSaveManager::JsonPath() + ".broken"));
    Tap("Map_1/img_start");
    WaitForMap(*this);
}

TEST_F(FindLargeTest, TheKeyIsOnTheDiskWithTheLastFind) {
    Enter();
    FindOnMap(*this, 3);
    EXPECT_EQ(SavedKeys(), 1);
    EXPECT_FALSE(Find("Layer_Finish"));

    StartAgain();
    Enter();
    EXPECT_EQ(Manager().CurLevelData->Data->Level, 2);
    EXPECT_EQ(Save().KeyNum(), 1);
}

// Waves, taps and the camera

TEST_F(FindLargeTest, ZonesAreCountedFromTheBottomLeft) {
    const std::pair<Vec2, int> rows[] = {{{0, 30}, 7},  {{0, 1}, 0},    {{-10, 10}, 0},
                                         {{10, 10}, 2}, {{16, 56}, 11}, {{0, 15.9f}, 1}};
    for (const auto& [place, zone] : rows)
        EXPECT_EQ(MapLevelData::GetZoneIndex(place), zone) << place.x << " " << place.y;
}

TEST_F(FindLargeTest, AZoneShowsItsNextWaveWhenItsLastIsFound) {
    Enter();
    EXPECT_TRUE(CanBeTapped("near") && CanBeTapped("far"));
    EXPECT_FALSE(Find("late"));

    TapWorld({0, 14});
    EXPECT_EQ(TextOf(WaitFor("TargetTip")), "1/2");
    Wait(2);
    EXPECT_EQ(TextOf(WaitFor("Game_Progress")), "1/3");
    EXPECT_FALSE(Find("near") || CanBeTapped("late"));
    Wait(0.8);
    EXPECT_TRUE(CanBeTapped("late"));

    // A finished kind goes to the front of the bar.
    TapWorld({3, 12});
    Wait(2);
    EXPECT_EQ(WaitFor("Grid_TarIcon").ChildAt(0).Get<MapIconCell>()->LocalID, 902);

    // With a third left, the first mark has been passed. It counts once.
    Manager().CurLevelData->CheckLevelProgress();
    Tap("btn_ads");
    Manager().CurLevelData->CheckLevelProgress();
    EXPECT_FALSE(Find("Layer_InterAds"));

    Tap("btn_home");
    Tap("Map_1/img_start");
    WaitForMap(*this);
    EXPECT_EQ(Manager().CurLevelData->Objects().size(), 1u);
    EXPECT_FALSE(Find("near") || Find("late"));
    EXPECT_TRUE(CanBeTapped("far"));
}

TEST_F(FindLargeTest, OnlyATapFindsAndTheViewStaysOnTheMap) {
    Enter();
    TapWorld({-5, 20});
    EXPECT_TRUE(Find("RoundTip"));
    Drag(*Find("near"), {0, -60});
    EXPECT_EQ(Found(), 0);
    EXPECT_GT(Manager().CameraPos().y, 15);

    Pinch(*Manager().UIRoot, 0.25f);
    EXPECT_EQ(Manager().MainCamera->halfHeight, 19);
    for (int drag = 0; drag < 3; ++drag)
        Drag(*Manager().UIRoot, {500, 700});
    const auto mapEdgeHeight = [this] {
        Wait(2);
        return Manager().MainCamera->ToPixel({}).y / Screen::I().PixelsPerUnit() - AdsManager::I().BannerSize;
    };
    EXPECT_NEAR(mapEdgeHeight(), 315, 1);
    EXPECT_NEAR(Manager().MainCamera->WorldBounds().min.x, -19, 0.01);
    Tap("btn_foldin");
    EXPECT_NEAR(mapEdgeHeight(), 315 - 227, 1);
}

TEST_F(FindLargeTest, TheBubbleOverTheHighestFindHangsBelowTheMapsName) {
    map.MapLevels[0].TargetObjList[2] = Ball("far", {0, 58}, 901, 1);
    Enter();
    Manager().CameraPosLimit({0, 58}, false);
    TapWorld({0, 58});
    Wait(0.5);
    EXPECT_LE(WaitFor("TargetTip").WorldBounds().max.y, WaitFor("Plate").WorldBounds().min.y);
}

TEST_F(FindLargeTest, AWideWindowNeverSeesPastTheMapsSides) {
    Enter();
    for (const Vec2 pixelSize : {Vec2{1920, 1080}, {3840, 1080}}) {
        Screen::I().pixelSize = pixelSize;
        Frames(2);
        EXPECT_NEAR(Manager().MainCamera->WorldBounds().min.x, -19, 0.01);
        Pinch(*Manager().UIRoot, 0.25f);
        EXPECT_NEAR(Manager().MainCamera->WorldBounds().max.x, 19, 0.01);
    }
}

// Characters

TEST_F(FindLargeTest, ACharacterGivesUpItsTargetOnceAndStaysOpen) {
    map.MapLevels[0].SpineObjList = {hider};
    Enter();
    SpineObject& group = *Manager().SpineObjectList.at(0);
    TargetObject& target = *group.TargetObj;
    EXPECT_EQ(group.Skeletons[0]->Current(), "off");
    TapWorld(group.Box->WorldBounds().Center());
    EXPECT_FALSE(target.Box->IsRunning());
    ASSERT_TRUE(RunUntil([&] { return target.Box->IsRunning(); }));
    TapWorld(target.GetNode().WorldPosition());
    EXPECT_EQ(Found(), 1);

    for (const char* level : {"1_1", "1_2"}) {
        Enter(level);
        EXPECT_FALSE(Manager().SpineObjectList.at(0)->TargetObj) << level;
        EXPECT_EQ(Manager().SpineObjectList.at(0)->Skeletons[0]->Current(), "stop") << level;
    }
}

TEST_F(FindLargeTest, AWalkerFacesItsWayAndRestsAtTheEnds) {
    map.MapLevels[0].SpineObjList = {
        {.ResName = "walker", .Scale = {1, 1}, .MovePoints = {{0, 0}, {3, 0}, {2, 0}}, .LookRight = true}};
    Enter();
    const Node& walker = *Find("walker");
    ASSERT_TRUE(RunUntil([&] { return walker.Position().x > 2.5f; }));
    EXPECT_EQ(walker.Scale().x, 1);
    Wait(1);
    EXPECT_EQ(walker.Scale().x, -1);
    Wait(3.3);
    EXPECT_EQ(walker.Position().x, 2);
    EXPECT_TRUE(RunUntil([&] { return walker.Position().x == 0; }, 7));
}

// The magnifier

TEST_F(FindLargeTest, TheMagnifierGoesFromTargetsToCharactersToTheEntrance) {
    map.MapLevels[0].SpineObjList = {hider};
    map.MapLevels[0].MiniMapDataScript = miniMap;
    Preferences::I().SetInt("minimapenter", 1);
    SetMagnifiers(6);
    Enter();
    for (const std::string& name : Names{"near", "far", "late", hider.ResName}) {
        UseMagnifier();
        const Node& mark = WaitFor(name + "/play_ic_correct");
        EXPECT_TRUE(Manager().MainCamera->WorldBounds().Contains(mark.WorldPosition())) << name;
    }
    for (const int left : {1, 0}) {
        UseMagnifier();
        EXPECT_TRUE(Find("MiniSpTip/SpHand"));
        EXPECT_EQ(Facade::GetGlassNum(), left);
    }
    EnterMiniMap(*this);
    EXPECT_TRUE(Manager().MiniMapGo->IsHintShowing());
    UseMagnifier();
    EXPECT_TRUE(Find("UIShop2Window") && AppStart::I().PauseGame);
    Tap("UIShop2Window/Close");
    EXPECT_TRUE(RunUntil([] { return !AppStart::I().PauseGame; }));
}

TEST_F(FindLargeTest, AMagnifiersMarkStaysInViewWhenTheWindowTurnsAndGoesWithTheLevel) {
    map.MapLevels[0].TargetObjList[0] = Ball("near", {-17, 14}, 901, 1);
    Screen::I().pixelSize = {1920, 1080};
    SetMagnifiers(3);
    Enter();
    UseMagnifier();
    Screen::I().pixelSize = {1080, 1920};
    Frames(2);
    EXPECT_TRUE(Manager().MainCamera->WorldBounds().Contains(WaitFor("near/play_ic_correct").WorldPosition()));
    Enter();
    EXPECT_FALSE(Find("near/play_ic_correct"));
}

TEST_F(FindLargeTest, AMagnifierWithNothingToShowIsKept) {
    SetMagnifiers(5);
    Enter();
    for (int use = 0; use < 4; ++use)
        UseMagnifier();
    EXPECT_EQ(TextOf(WaitFor("lb_itemCount")), "2");
}

TEST_F(FindLargeTest, AScannersButtonCountsScannersAndSpendsNothing) {
    SetMagnifiers(5);
    Facade::ChangeScannerNum(7 - Facade::GetScannerNum());
    Enter();
    MapIconCell::Create(MapIconCell::CellType::SpItem, *Manager().UIRoot, MapIconCell::Booster::Scanner).Refresh();
    Tap("Overlay/sp_bg2");
    EXPECT_TRUE(Find("Overlay/icon_sp2") && !Find("Overlay/icon_sp1"));
    EXPECT_EQ(TextOf(WaitFor("Overlay/lb_itemCount")), "7");
    EXPECT_EQ(Facade::GetGlassNum(), 5);
}

TEST_F(FindLargeTest, TheTimedOfferBringsMagnifiers) {
    host.SetParameter("AdPolicy_OnlinePara", R"({"bigmap": {"insAutoCd": 0}})");
    SetMagnifiers(0);
    Enter();
    Time::SetScale(20);
    ASSERT_TRUE(RunUntil([] { return Find("freeSp"); }, 30));
    Time::SetScale(1);
    Tap("fsp_bg1");
    WaitFor("img_flysp");
    EXPECT_EQ(TextOf(WaitFor("lb_itemCount")), Concat(Facade::GetGlassNum()));
}

TEST_F(FindLargeTest, ALevelIsReportedFromItsStartToItsEnd) {
    map.MapLevels[0].MiniMapDataScript = miniMap;
    Enter();
    FindOnMap(*this, 4);
    Wait(1);
    Names events;
    for (const HostTraffic& line : host.Received(3011))
        if (const std::string name = line.data["event_name"].AsString();
            name.starts_with("progre_") || name == "res_use")
            events.push_back(name);
    // Two waves; then the mini-map with its free hint, which ends the level before its own last flight has landed.
    EXPECT_EQ(events, (Names{"progre_start", "progre_step_completed", "progre_step_completed", "progre_start",
                             "res_use", "progre_completed", "progre_completed"}));
}

// Nothing traps the player

TEST_F(FindLargeTest, ALessonWithNothingToPointAtIsNotShown) {
    LearnAllBut({GuideType::Trigger});
    Enter();
    Wait(30);
    EXPECT_FALSE(IsLessonShown());
    Tap("btn_home");
    WaitFor("MapList");

    // Nor does it point at a character that has been opened already.
    map.MapLevels[0].SpineObjList = {hider};
    Enter();
    Manager().SpineObjectList.at(0)->ClickCheck();
    Wait(30);
    EXPECT_FALSE(IsLessonShown());
}

TEST_F(FindLargeTest, NoLessonBeginsAfterTheLastFind) {
    Enter();
    FindOnMap(*this, 2);
    LearnAllBut({GuideType::Pinch});
    Enter();
    Wait(3.5);
    Manager().IsTest = true;
    Manager().SP_FindOne(true);
    Wait(5);
    EXPECT_FALSE(IsLessonShown());
    EXPECT_EQ(TextOf(WaitFor("txt_level")), "1/3");
    Tap("btn_continue");
    ASSERT_TRUE(RunUntil(IsLessonShown));
    EXPECT_EQ(Manager().CurLevelData->Data->Level, 2);

    // While it is shown it locks the buttons; the wheel is a pinch.
    Tap("btn_home");
    EXPECT_TRUE(Manager().IsInLevel());
    Input::I().FeedWheel(Screen::I().pixelSize / 2, 1);
    EXPECT_TRUE(RunUntil([] { return !IsLessonShown(); }, 1));
}

TEST_F(FindLargeTest, AMiniMapThatIsOpenedEarlyCountsAsItsLesson) {
    map.MapLevels[0].MiniMapDataScript = miniMap;
    LearnAllBut({GuideType::Pinch, GuideType::Mini});
    Enter();
    EnterMiniMap(*this);
    FindOnMap(*this, std::ssize(Manager().MiniMapGo->GoalTarList));
    EXPECT_EQ(TextOf(WaitFor("txt_done")), GameUtility::GetText("Bm_minimap1"));
    Tap("btn_miniClose");
    EXPECT_FALSE(Find("LevelFinishAni"));
    ASSERT_TRUE(RunUntil(IsLessonShown));
    Pinch(*Manager().UIRoot, 1.2f);
    Wait(2);
    EXPECT_FALSE(Manager().CurGuide);
}

TEST_F(FindLargeTest, ATapInAMiniMapCountsThoughItSlipsOntoTheCloseButton) {
    miniMap->MiniMapData.Children = {Ball("jam", {3.8f, 5.2f})};
    map.MapLevels[0].MiniMapDataScript = miniMap;
    Enter();
    EnterMiniMap(*this);
    Frames();
    const Vec2 jam = Manager().MiniMapCamera->ToPixel(Find("jam")->WorldPosition());
    const Vec2 slip = (MiddlePixel(WaitFor("btn_miniClose")) - jam) / 20;
    Vec2 pixel = jam;
    while (!CommonUtils::IsOverUI(pixel + slip))
        pixel += slip;
    FingerDown(pixel);
    Frames();
    FingerTo(pixel + slip);
    Frames();
    FingerUp(pixel + slip);
    Frames();
    EXPECT_TRUE(Manager().CurLevelData->IsMiniAllFound());
    EXPECT_TRUE(Manager().IsMiniMapShow());
}

TEST_F(FindLargeTest, TheAdPromptLeadsBackIntoTheMiniMap) {
    host.SetParameter("AdPolicy_OnlinePara", R"({"bigmap": {"insAutoCd": 8}})");
    map.MapLevels[1].MiniMapDataScript = miniMap;
    Enter("1_1");
    Wait(10);
    EXPECT_FALSE(Find("Layer_InterAds"));

    Enter("1_2");
    Manager().ShowMiniMap(true);
    EXPECT_NE(TextOf(WaitFor("txt_progress")).find(Concat(">", Manager().CurLevelData->GetProgress().total, "<")),
              std::string::npos);
    Tap("btn_ads");
    Tap("btn_miniClose");
    Tap("btn_setting");
    Tap("UIPauseWindow/Back");
    WaitFor("MapList");
}

// The list

TEST_F(FindLargeTest, MapsAreBoughtInTurn) {
    using enum MapCell::MapState;
    const auto states = [] {
        std::vector<MapCell::MapState> all;
        for (const MapCell* cell : Manager().List->GetNode().GetAll<MapCell>())
            all.push_back(cell->CurState);
        all.resize(4);
        return all;
    };
    OpenList();
    EXPECT_EQ(states(), (std::vector{Unlock, NotEnoughKey, NeedLastMapUnlock, NeedLastMapUnlock}));
    EXPECT_TRUE(Find("Map_1/Hand"));

    Tap("Map_1/img_start");
    for (int level = 1; level <= 3; ++level) {
        ASSERT_TRUE(RunUntil([&] { return Manager().IsInLevel() && Manager().CurLevelData->Data->Level == level; }));
        FindOnMap(*this, 3);
        Tap("btn_continue");
    }
    EXPECT_EQ(states(), (std::vector{AllFinish, Lock, NeedLastMapUnlock, NeedLastMapUnlock}));
    EXPECT_FALSE(Find("Map_1/Hand"));

    ScrollTo(WaitFor("Map_2/img_start"));
    Tap("Map_2/img_start");
    EXPECT_EQ(SavedKeys(), 1);
    Tap("Map_2/img_start");
    Wait(2);
    EXPECT_FALSE(Manager().GetIsInMap());
    EXPECT_EQ(states(), (std::vector{AllFinish, Unlock, NotEnoughKey, NeedLastMapUnlock}));
}

TEST_F(FindLargeTest, OnlyDevelopersCanChooseAnyLevelAndTakeKeys) {
    OpenList();
    EXPECT_FALSE(Find("btn_addkey"));
    Facade::ReleaseAll();
    Settings::I().Override("developer.tools", true);
    OpenList();
    Tap("btn_addkey");
    EXPECT_EQ(TextOf(WaitFor("MapList/lb_keyCount")), "5");

    // Another map begins with its first level again.
    for (const char* choice : {"Dropdown_level", "Dropdown_map"})
        Tap(choice);
    EXPECT_EQ(TextOf(WaitFor("Dropdown_map")) + TextOf(WaitFor("Dropdown_level")), "地图:2关卡:1");
    for (int tap = 0; tap < 4; ++tap)
        Tap("Dropdown_map");
    for (const char* button : {"Dropdown_level", "Dropdown_level", "btn_test"})
        Tap(button);
    WaitForMap(*this);
    EXPECT_EQ(Manager().GetReportedLevel()->mapid, "1");
    EXPECT_EQ(Manager().GetReportedLevel()->level, 3);
}

// Loading and leaving

class MapLoadingTest : public FindLargeTest {
public:
    // Answers its download, which has begun.
    HttpTransferPtr EnterOnlineMap() {
        FakeHttp& web = FakeHttp::Install();
        OpenList();
        Manager().LoadMap("2");
        WaitFor("Yun/Download");
        return web.transfers.at(0);
    }
};

TEST_F(MapLoadingTest, ADownloadShowsItsProgress) {
    const HttpTransferPtr download = EnterOnlineMap();
    download->Expect(bundle.size());
    download->Receive(bundle.substr(0, bundle.size() / 4));
    Frames(3);
    EXPECT_NEAR(WaitFor("Download/Fill").Get<Image>()->fillAmount, 0.25, 0.01);
    download->Receive(bundle.substr(bundle.size() / 4));
    download->Finish(200);
    WaitForMap(*this);
    EXPECT_EQ(Manager().CurLevelData->MapID, "2");
}

TEST_F(MapLoadingTest, LeavingALoadAndEnteringAnotherMapShowsThatOne) {
    const HttpTransferPtr download = EnterOnlineMap();
    FakeHttp::Answer(*download, {200, bundle});
    WaitUntilGone("Yun/Download");
    ASSERT_FALSE(Manager().IsInLevel());
    Find("btn_back")->Get<Button>()->Click();
    EXPECT_TRUE(Find("Yun") && Find("MapList")) << "the clouds part over the list";
    WaitUntilGone("MapUI");
    Tap("Map_1/img_start");
    WaitForMap(*this);
    Wait(1);
    EXPECT_EQ(Manager().CurLevelData->MapID, "1");
    EXPECT_EQ(Manager().Root->GetAll<TargetObject>().size(), 2u);
}

TEST_F(MapLoadingTest, AMapWithoutItsPicturesGivesAMessageAndAUsableList) {
    ExpectError("cannot be opened");
    FakeHttp::Answer(*EnterOnlineMap(), {200, bundle.substr(0, 100)});
    ExpectMessage("LoadFail");
    Tap("Map_1/img_start");
    WaitForMap(*this);
}

int CountNodes(const Node& node) {
    int count = 1;
    for (const auto& child : node.Children())
        count += CountNodes(*child);
    return count;
}

TEST_F(FindLargeTest, LeavingAndReleasingGiveEverythingBack) {
    map.MapLevels[0].MiniMapDataScript = miniMap;
    Enter();
    const std::weak_ptr<Texture> page = Find("near")->Get<SpriteRenderer>()->sprite->texture;
    TapWorld({0, 14});
    Tap("btn_home");
    Wait(1);
    EXPECT_TRUE(page.expired());

    // At the list, at some moment of a load, and in a level with a find in the air.
    std::set<int> nodeCounts;
    for (int round = 0; round < 20; ++round) {
        OpenList();
        if (round % 4 == 3) {
            Enter();
            FindOnMap(*this, 1);
        } else if (round % 4 != 0) {
            Manager().LoadMap("1");
            Frames(24 + round);
        }
        Facade::ReleaseAll();
        Wait(1);
        EXPECT_FALSE(AppStart::Instance());
        nodeCounts.insert(CountNodes(Scene::Root()));
    }
    EXPECT_EQ(nodeCounts.size(), 1u);
}

} // namespace
} // namespace vistrel::maps

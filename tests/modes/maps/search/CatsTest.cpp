#include "SearchTest.h"
#include "core/base/Search.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/io/Resources.h"
#include "modes/maps/cats/BWMapList.h"
#include "modes/maps/cats/MapModule.h"
#include "modes/maps/shell/AdsManager.h"
#include "support/ProgramTest.h"

#include <thread>

namespace vistrel::maps {
namespace {

MapConfig MapOf(std::string id, const std::vector<std::string>& layers) {
    MapConfig map{.ID = std::move(id)};
    for (const std::string& name : layers)
        map.PSD_Config.NormalItems.push_back(std::make_shared<TargetData>(TargetData{.Name = name}));
    return map;
}

using CatSaveTest = GameTest;

TEST_F(CatSaveTest, ListsTheFirstHundredOutlinesEachOnce) {
    const BWMapSave save(
        {{MapOf("bw1", {"tree", "target_color_1", "target_1", "target_clolor_2", "target_ciolor_2", "target_1"})}});
    Frames();
    EXPECT_EQ(files::Read(BWMapSave::JsonPath()),
              R"({"MapList":[{"ID":"bw1","TarList":[{"LocalKey":"target_1","IsFound":false}],)"
              R"("TotalCount":0,"FindCount":0}]})");
    EXPECT_EQ(save->MapList[0].TotalCount, 1);

    std::vector<std::string> many;
    for (int number = 1; number <= 130; ++number)
        many.push_back(Concat("target_", number));
    EXPECT_EQ(BWMapJson::For(MapOf("bw2", many)).TarList.back().LocalKey, "target_100");
}

TEST_F(CatSaveTest, IsRecountedAndLearnsOfNewMaps) {
    files::Replace(BWMapSave::JsonPath(), R"({"MapList": [{"ID": "bw1", "TotalCount": 9, "FindCount": -4, "TarList": [
        {"LocalKey": "target_1", "IsFound": true}, {"LocalKey": "target_1", "IsFound": true}]}]})");
    BWMapSave save({{MapOf("bw1", {}), MapOf("bw2", {"target_5"})}});
    EXPECT_EQ(save.GetSaveData("bw1")->FindCount, 1);
    EXPECT_TRUE(save.GetSaveData("bw1")->IsComplete());
    EXPECT_EQ(save.GetSaveData("bw2")->TotalCount, 1);
}

class CatsTest : public SearchTest<MapModule, SubGameType::BlackWhite> {
protected:
    void Enter() {
        Mode().BW_LoadMap("bw1");
        AwaitMap();
    }
    // As if an earlier visit had found all but the last so many.
    static void LeaveOnly(const std::string& mapid, size_t count) {
        BWMapJson& map = Mode().GetSaveData(mapid);
        for (size_t i = 0; i < map.TarList.size(); ++i)
            map.TarList[i].IsFound = i + count < map.TarList.size();
        map.Init();
    }
    // The first map, and two more with its records but no pictures.
    static void UseThreeMaps() {
        MapConfig map = Mode().Dic_BWConfigs.at(0);
        for (const std::string& path : Resources::I().List(MapConst::BWConfigRoot))
            Resources::I().Override(path, std::nullopt);
        for (const char* id : {"bw1", "bw8", "bw9"}) {
            map.ID = id;
            Resources::I().Override(Concat(MapConst::BWConfigRoot, id), ToJsonText(map));
        }
        Mode().SavedJsonData->Erase();
        OpenList();
    }
    static BWTar& Cat(const std::string& id) { return *FindRow(Mode().MapGo->Dic_Tars, &BWTar::ID, id); }
};

TEST_F(CatsTest, ReportsItsStepsAndItsFinishOnce) {
    LeaveOnly("bw1", 52);
    Enter();
    // Cats to find, and then the steps that have been reported.
    for (const auto& [cats, steps] : {std::pair{1, 0}, {1, 1}, {1, 1}, {39, 2}, {10, 3}}) {
        FindSome(cats);
        EXPECT_EQ(CountReports("progre_step_completed"), steps) << Mode().FindCount();
    }
    WaitFor("btn_nextClose");
    EXPECT_EQ(CountReports("progre_completed"), 1);
    EXPECT_EQ(CountReports("progre_pass"), 1);
    for (const auto& [found, tier] : {std::pair{50, 1}, {51, 2}, {90, 2}, {91, 3}})
        EXPECT_EQ(MapModule::GetBWCount(found), tier);

    Enter();
    Wait(1);
    EXPECT_FALSE(Find("Layer_NextLevel")) << "a finished map can be looked at";
}

TEST_F(CatsTest, AHiddenCatComesOutForTheMagnifierAndStays) {
    for (BWMapTarJson& cat : Mode().GetSaveData("bw1").TarList)
        cat.IsFound = cat.LocalKey != "target_13";
    Mode().GetSaveData("bw1").Init();
    Mode().SavedJsonData->Write();
    Enter();
    TapOnMap(*this, Mode(), Cat("13").TarObj->WorldPosition());
    EXPECT_FALSE(Mode().IsAllFound());

    SetMagnifiers(2);
    for (int times = 0; times < 2; ++times) {
        Tap("btn_sp");
        WaitFor("Root/Hint");
        EXPECT_EQ(BigMapMiddlewareUtil::GetGlassNum(), 1);
    }
    StartAgain();
    OpenList();
    Enter();
    EXPECT_FALSE(Find("Root/Hint")) << "a mark ends with the visit";
    TapOnMap(*this, Mode(), Cat("13").TarObj->WorldPosition());
    EXPECT_TRUE(Mode().IsAllFound());
}

TEST_F(CatsTest, AWideWindowNeverSeesPastTheMapsSides) {
    Enter();
    Screen::I().pixelSize = {1920, 1080};
    Frames(2);
    EXPECT_NEAR(Mode().MainCamera->WorldBounds().min.x, -20, 0.01);

    Screen::I().pixelSize = {3840, 1080};
    SetMagnifiers(1);
    Tap("btn_sp");
    WaitFor("Root/Hint");
    EXPECT_NEAR(Mode().MainCamera->WorldBounds().min.x, -20, 0.01);
}

TEST_F(CatsTest, TheCameraStopsAtTheEdgesAndFollowsADrag) {
    Mode().MainCamera->halfHeight = 19; // where another mode has left it
    Enter();
    EXPECT_EQ(Mode().MainCamera->halfHeight, 12);
    AdsManager::I().BannerSize = 0;
    const Rect limits = Mode().GetBorderLimit(8);
    EXPECT_FLOAT_EQ(limits.max.x, 15.5f);
    EXPECT_FLOAT_EQ(limits.max.y, 32);
    EXPECT_FLOAT_EQ(limits.min.y, 6.75f);

    Drag(*AppStart::I().RealUIRoot, {-200, -200});
    EXPECT_GT(Mode().CameraPos().x, 2);
    EXPECT_GT(Mode().CameraPos().y, 17);
}

TEST_F(CatsTest, MapsOpenInTurnAndTheNextIsLookedForOnlyAhead) {
    UseThreeMaps();
    Wait(1);
    Tap("BWMapList/bw8");
    EXPECT_FALSE(Mode().GetIsInMap());
    EXPECT_TRUE(Find("BWMapList/ToCome/sp_tbd"));

    LeaveOnly("bw1", 0);
    BWMapListCell& cell = *Find("BWMapList/bw8")->Get<BWMapListCell>();
    cell.StartRoutine(cell.UnlockAnimate());
    Wait(1.2);
    EXPECT_FALSE(Find("BWMapList/bw8/lock"));
    EXPECT_TRUE(Find("BWMapList/bw9/lock"));

    ExpectError("未找到对应地图名称");
    LeaveOnly("bw1", 1);
    LeaveOnly("bw8", 0);
    Mode().BW_LoadMap("bw1");
    Mode().EnterNextMap();
    EXPECT_EQ(Mode().MapID(), "bw9");
    Mode().EnterNextMap();
    EXPECT_TRUE(Mode().HasNextLevel());
    EXPECT_FALSE(Mode().GetIsInMap());
}

TEST_F(CatsTest, AnOpenLessonLocksTheButtonsButNotThoseOfTheFinish) {
    KeyValueUtils::SetInt("BWPinch", 0);
    LeaveOnly("bw1", 1);
    for (const char* id : {"10", "13", "72"})
        KeyValueUtils::SetInt(Concat("bw1_", id), 1);
    Enter();
    Tap("btn_home");
    ASSERT_TRUE(Mode().GetIsInMap());
    TapOnMap(*this, Mode(), Mode().OpenTargets().at(0));
    Tap("btn_nextClose");
    WaitFor("BWMapList");
}

TEST_F(CatsTest, TheAdPromptCountsTheCatsThatAreLeft) {
    host.SetParameter("AdPolicy_OnlinePara", R"({"blackwhite": {"insAutoCd": 3}})");
    LeaveOnly("bw1", 63);
    Enter();
    EXPECT_NE(TextOf(WaitFor("txt_progress")).find(">63<"), std::string::npos);
    Tap("btn_ads");
    Tap("btn_home");
    WaitFor("BWMapList");
    EXPECT_EQ(CountReports("counting"), 1);
}

TEST_F(CatsTest, ADamagedSaveGivesAFreshListAndALogoutErasesIt) {
    Frames();
    files::Replace(BWMapSave::JsonPath(), "{\"MapList\": [{");
    ExpectError("BWMapSave.json");
    StartAgain();
    OpenList();
    EXPECT_EQ(TextOf(WaitFor("bw1/lb_levelProgress")), "0/100");
    Frames();
    SaveFile::EraseAll();
    EXPECT_FALSE(files::Exists(BWMapSave::JsonPath()));
}

using CatsProgramTest = ProgramTest;

TEST_F(CatsProgramTest, ThirtySevenCatsSurviveAKill) {
    Process killed = Start(Written("set preference:decodeEnterTutorial 1\nrestart\n"
                                   "level cats bw1\ncats.find 37\nshot ready\nwait 1000000"));
    for (int tries = 0; tries < 20'000 && !files::Exists(shots + "/ready.png"); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    killed.Kill();
    EXPECT_EQ(Start(Written("check cats.found:bw1 37")).Wait(), 0);
}

} // namespace
} // namespace vistrel::maps

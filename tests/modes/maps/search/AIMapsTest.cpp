#include "SearchTest.h"
#include "core/base/ClickGate.h"
#include "core/base/SystemDefine.h"
#include "engine/data/Files.h"
#include "engine/draw/Screen.h"
#include "engine/io/Resources.h"
#include "engine/ui/BoxCollider.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "host/NativeRecords.h"
#include "modes/maps/ai/AIMapModule.h"
#include "modes/maps/shell/CommonUtils.h"
#include "shell/hub/PurchaseManager.h"
#include "support/ProgramTest.h"

namespace vistrel::maps {
namespace {

using Facade = BigMapMiddlewareUtil;

class AIMapsTest : public SearchTest<AIMapModule, SubGameType::AI> {
protected:
    static AIJsonData& Save() { return **Mode().MapSave; }
    static int Stars(size_t index) { return Mode().GetLevelRecordStar(Mode().List_Maps.at(index).BGResName); }

    // Three short maps with the first one's picture, in place of the shipped ones.
    static void UseShortMaps() {
        AI_MapConfig map = Mode().List_Maps.at(0);
        map.TargetObjList.resize(2);
        for (const std::string& path : Resources::I().List(MapConst::AIConfigRoot))
            Resources::I().Override(path, std::nullopt);
        for (const int number : {1, 2, 3}) {
            map.BGResName = Concat("short", number);
            Resources::I().Override(Concat(MapConst::AIConfigRoot, "ai_", number), ToJsonText(map));
        }
        OpenList();
    }
    void Enter(size_t index = 0) {
        Mode().EnterMap(index);
        AwaitMap();
    }
    void Miss(int times) {
        for (; times > 0; --times)
            TapBesideTargets(*this, Mode());
    }
    // The place of a thing that nobody looks for.
    static Vec2 Decoy() {
        const auto isClear = [](const TargetDataPtr& thing) { return !Mode().MapGo->TargetAt(thing->Pos); };
        return (*std::ranges::find_if(Mode().List_Maps[0].NormalObjList, isClear))->Pos;
    }
};

TEST_F(AIMapsTest, StarsGoByTheHeartsLeftAndAReplayEarnsNoneTwice) {
    UseShortMaps();
    // Wrong taps, and then the map's record, which is also all that has been earned.
    for (const auto& [misses, record] : {std::pair{4, 1}, {3, 1}, {2, 2}, {4, 2}, {1, 2}, {0, 3}, {0, 3}}) {
        Enter();
        Miss(misses);
        FindAll();
        EXPECT_EQ(Stars(0), record) << misses << " wrong taps";
        EXPECT_EQ(Save().TotalStarCount, record);
    }
    // The last tap has saved them, before anything has moved.
    const AIJsonData onDisk = ParseRecord<AIJsonData>(files::Read(AIMapSave::JsonPath()).value()).value();
    EXPECT_EQ(onDisk.TotalStarCount, 3);
}

TEST_F(AIMapsTest, OnlyAStillTapOnThePictureCostsAHeart) {
    Enter();
    const auto heartsAfter = [&](Vec2 world, float slip, int moves = 1) {
        Vec2 pixel = Mode().MainCamera->ToPixel(world);
        Input::I().FeedPress(0, pixel);
        Frames();
        for (; moves > 0; --moves) {
            Input::I().FeedMove(0, pixel += Vec2{slip, 0});
            Frames();
        }
        Input::I().FeedRelease(0, pixel);
        Wait(0.4); // a second click would be none
        return Mode().LifeCount;
    };
    const Vec2 corner{10.75f, 6.78f};
    EXPECT_EQ(heartsAfter({0, 8}, 0), 5);
    EXPECT_EQ(heartsAfter(corner, -2), 5);
    const float height = Mode().CameraPos().y;
    EXPECT_EQ(heartsAfter(corner, -1, 30), 4) << "a finger that creeps is at rest";
    EXPECT_EQ(Mode().CameraPos().y, height);
    Pinch(*AppStart::I().RealUIRoot, 0.8f);
    EXPECT_EQ(Mode().LifeCount, 4);

    EXPECT_EQ(heartsAfter(Decoy(), 0), 3);
    heartsAfter(Mode().OpenTargets().at(0), 2);
    EXPECT_EQ(Mode().FindCount(), 1) << "a slip still finds";
    const Rect place = Mode().MapGo->targets.back().node->Get<BoxCollider>()->WorldBounds();
    EXPECT_EQ(heartsAfter({place.Center().x, place.max.y + 0.1f}, 0), 2) << "just beside is beside";
}

TEST_F(AIMapsTest, ADoubleClickOnATargetCostsNoHeart) {
    Enter();
    const Vec2 pixel = Mode().MainCamera->ToPixel(Mode().OpenTargets().at(0));
    for (int clicks = 0; clicks < 2; ++clicks) {
        FingerDown(pixel); // TapAt would wait
        Frames();
        FingerUp(pixel);
        Frames();
    }
    EXPECT_EQ(Mode().FindCount(), 1);
    EXPECT_EQ(Mode().LifeCount, 5);
    TapAt(pixel, {});
    EXPECT_EQ(Mode().LifeCount, 4) << "it is no longer there";
}

TEST_F(AIMapsTest, OnlyAPinchEndsTheFirstLesson) {
    for (const char* key : {"AIPinch", "AITouch"})
        KeyValueUtils::SetInt(key, 0);
    Enter();
    TapOnMap(*this, Mode(), Mode().OpenTargets().at(0));
    TapOnMap(*this, Mode(), Decoy(), false);
    EXPECT_EQ(Mode().LifeCount, 4);
    EXPECT_EQ(KeyValueUtils::GetInt("AIPinch"), 0);
    Input::I().FeedWheel(Screen::I().pixelSize / 2, 1);
    Tap("touchzone");
    EXPECT_EQ(KeyValueUtils::GetInt("AITouch"), 1);
    WaitFor("Root/Hint");
}

TEST_F(AIMapsTest, ThePictureCanBeSeenClearOfTheBarsOnEveryScreen) {
    for (const Vec2 screen : {Vec2{1080, 1920}, {540, 1200}, {1920, 1080}}) {
        Screen::I().pixelSize = screen;
        Enter();
        for (const float side : {-1.f, 1.f})
            EXPECT_FALSE(CommonUtils::IsOverUI(Mode().MainCamera->ToPixel({0, side * Mode().BGSizeY / 2}))) << screen.x;
        const float middle = Mode().CameraPos().x;
        Mode().CameraPosLimit({5, 0}, false);
        EXPECT_NEAR(Mode().CameraPos().x, middle, 1e-4);

        Mode().SetCameraSize(Mode().ZoomMin);
        for (const float side : {-1.f, 1.f}) {
            Mode().CameraPosLimit({0, side * 100}, false);
            EXPECT_FALSE(CommonUtils::IsOverUI(Mode().MainCamera->ToPixel({0, side * (Mode().BGSizeY / 2 - 0.1f)})))
                << screen.x << " from near";
        }
    }
}

TEST_F(AIMapsTest, TheThingsToFindStayWithinAWindowThatGetsNarrower) {
    Screen::I().pixelSize = {1920, 1080};
    Enter();
    const float fitting = Mode().MainCamera->halfHeight;
    Pinch(*Mode().UIRoot, 0.25f);
    EXPECT_EQ(Mode().MainCamera->halfHeight, fitting) << "there is only wall to see";
    const Node& strip = WaitFor("Strip");
    const float wide = strip.Size().x;
    Screen::I().pixelSize = {1080, 1920};
    Frames(2);
    EXPECT_LT(strip.Size().x, Screen::I().CanvasSize().x);
    Screen::I().pixelSize = {1920, 1080};
    Frames(2);
    EXPECT_EQ(strip.Size().x, wide);
    EXPECT_EQ(Mode().MainCamera->halfHeight, fitting);

    Pinch(*Mode().UIRoot, 1.5f);
    const float near = Mode().MainCamera->halfHeight;
    ASSERT_LT(near, fitting);
    Screen::I().pixelSize = {1910, 1080};
    Frames(2);
    EXPECT_EQ(Mode().MainCamera->halfHeight, near) << "a little wider or narrower is no reason to lose the place";
}

TEST_F(AIMapsTest, TheStripScrollsToAnIconWithThreeBeforeItAndStopsAtItsEnd) {
    Enter();
    const ScrollView& strip = *WaitFor("Strip").Get<ScrollView>();
    ASSERT_EQ(strip.Content().Children().size(), 10);
    for (const auto& [index, x] : std::map<int, float>{{3, 0}, {4, -184.6f}, {6, -497.8f}, {7, -550}, {9, -550}})
        EXPECT_NEAR(CommonUtils::IconGridX(strip, strip.Content().ChildAt(index)), x, 0.01) << index;
}

TEST_F(AIMapsTest, ALostPlayGoesOnAfterAVideoOrStartsAfresh) {
    Enter();
    FindSome(2);
    Miss(5);
    EXPECT_EQ(CountReports("progre_failed"), 1);
    Tap("btn_continue_lose");
    ASSERT_TRUE(RunUntil([] { return Mode().LifeCount == 5; }));
    EXPECT_EQ(Mode().FindCount(), 2);
    EXPECT_FALSE(AppStart::I().PauseGame);

    Miss(5);
    host.On(1015, R"({"return": false})");
    Tap("btn_continue_lose");
    Wait(2);
    Tap("btn_replay");
    AwaitMap();
    EXPECT_EQ(Mode().LifeCount, 5);
    EXPECT_EQ(Mode().FindCount(), 0);
    EXPECT_FALSE(AppStart::I().PauseGame);

    Miss(5);
    for (const char* answer : {"btn_cancel", "btn_ok"}) {
        WaitFor("Layer_Lose");
        Back();
        Tap(answer);
    }
    WaitFor("AI_MapList");
}

TEST_F(AIMapsTest, ALateVideoPaysItsHeartsToTheReplay) {
    Enter();
    Miss(5);
    host.Silence(SystemDefine::IncentiveVideo);
    Tap("btn_continue_lose");
    Tap("btn_replay");
    AwaitMap();
    host.Send(SystemDefine::IncentiveVideo, 1, host.Received(SystemDefine::IncentiveVideo).back().text);
    EXPECT_TRUE(RunUntil([] { return Mode().LifeCount == 10; }));
}

TEST_F(AIMapsTest, ThePauseWindowRestartsInMidFlightAndAsksBeforeLeaving) {
    Enter();
    FindSome(1);
    Mode().StartNewGame();
    AwaitMap();
    for (const char* answer : {"btn_cancel", "btn_ok"}) {
        EXPECT_FALSE(AppStart::I().PauseGame);
        Tap("btn_home");
        Tap("UIPauseWindow/Back");
        Tap(answer);
    }
    WaitFor("AI_MapList");
    EXPECT_EQ(CountReports("progre_exit"), 1);
    EXPECT_EQ(host.Received(SystemDefine::AdCallReport).size(), 3u) << "one with each question, and one after the yes";
    EXPECT_EQ(AppStart::I().ModuleConfig.Root->ChildCount(), 0);
}

TEST_F(AIMapsTest, TheMagnifierPointsAtEachTargetOnceAndOtherwiseCostsNothing) {
    UseShortMaps();
    Enter();
    SetMagnifiers(3);
    for (const int left : {2, 1, 1}) {
        Tap("btn_sp");
        Mode().Sp_FindOne(false);
        Wait(0.7);
        EXPECT_EQ(Facade::GetGlassNum(), left);
    }
    SetMagnifiers(0);
    ClickGate::I().Pass();
    Mode().Sp_FindOne(false);
    EXPECT_FALSE(AppStart::I().PauseGame) << "the shop was refused";
    Wait(0.5);
    Tap("btn_sp");
    WaitFor("UIShop2Window");
    EXPECT_TRUE(AppStart::I().PauseGame);
    Tap("UIShop2Window/Close");
    EXPECT_TRUE(RunUntil([] { return !AppStart::I().PauseGame; }));
}

TEST_F(AIMapsTest, TheLessonThatBlocksAllElseFollowsItsButtonInANarrowerWindow) {
    KeyValueUtils::SetInt("AITouch", 0);
    Screen::I().pixelSize = {1920, 1080};
    Enter();
    Screen::I().pixelSize = {1080, 1920};
    Tap("touchzone");
    WaitFor("Root/Hint");
    EXPECT_EQ(CountReports("res_use"), 0);
}

TEST_F(AIMapsTest, AFinishBuysOneGiftAtMostAndLeadsToTheNextUnfinishedMap) {
    Resources::I().Override(AIGiftRewardJson::Path, R"({"List_Datas": [
        {"ID": 4, "StarCount": 1, "RewardType": 1, "RewardCount": 2, "NextID": 5},
        {"ID": 5, "StarCount": 1, "RewardType": 2, "RewardCount": 1, "NextID": 99}]})");
    UseShortMaps();
    Wait(1);
    Tap("Content1/1");
    EXPECT_FALSE(Mode().GetIsInMap()) << "it is locked";
    Mode().MapSave->FinishLevel("short3", 3);
    const int scanners = Facade::GetScannerNum();

    Enter();
    for (const int spendable : {5, 7}) {
        AwaitMap();
        FindAll();
        EXPECT_EQ(Save().CurStarCount, spendable);
        EXPECT_EQ(Facade::GetScannerNum(), scanners + 2) << "before the gift opens";
        WaitFor("btn_claim");
        Tap("btn_claim");
        Tap("btn_continue");
    }
    EXPECT_NE(TextOf(WaitFor("AI_MapList")).find("7/1"), std::string::npos);
    EXPECT_FALSE(Mode().UseGiftStar()) << "the chain has broken off";
    EXPECT_EQ(Save().CurStarCount, 7);
    Facade::ReleaseAll();
    OpenList();
    EXPECT_TRUE(Mode().CanBuyGift()) << "it has begun again";
}

TEST_F(AIMapsTest, TheShippedGiftsFormAnEndlessChain) {
    const AIGiftRewardJson& gifts = Mode().GiftRewardJson;
    ASSERT_FALSE(gifts.List_Datas.empty());
    for (const AIGiftRewardData& gift : gifts.List_Datas)
        EXPECT_TRUE(gifts.GetCurData(gift.NextID) && gift.RewardCount > 0) << gift.ID;
    // A finish earns three stars at most and opens one gift, so a cheaper one would leave a full bar behind.
    EXPECT_GE(std::ranges::min(gifts.List_Datas, {}, &AIGiftRewardData::StarCount).StarCount, 3);
}

TEST_F(AIMapsTest, TheAdPromptCountsWhatIsLeftAndNeverFollowsTheLastFind) {
    host.SetParameter("AdPolicy_OnlinePara", R"({"cleanroom": {"insAutoCd": 3}})");
    UseShortMaps();
    Enter();
    FindSome(1);
    EXPECT_NE(TextOf(WaitFor("txt_progress")).find(">1<"), std::string::npos);
    FindAll();
    EXPECT_FALSE(RunUntil([] { return Find("Layer_Ads"); }, 5));
}

TEST_F(AIMapsTest, TheBarComesDownWhenTheBannerBelowItIsBoughtAway) {
    host.On(ConnectionRetain::GetBannerHeight, R"({"return": 90.0})");
    Enter();
    const float height = WaitFor("bg_btm").Position().y;
    PurchaseManager::GetTakeoutAd();
    EXPECT_LT(Find("bg_btm")->Position().y, height);
}

TEST_F(AIMapsTest, GoingBackDuringALoadPlacesNothingAndAFailedLoadCanBeLeft) {
    Mode().EnterMap(0);
    Find("btn_back")->Get<Button>()->Click();
    Wait(2);
    EXPECT_EQ(AppStart::I().ModuleConfig.Root->ChildCount(), 0);
    EXPECT_EQ(CountReports("progre_start"), 0);

    Mode().List_Maps[0].AddressGroupName = "nowhere";
    for (const bool byKey : {false, true}) {
        ExpectError("未找到对应地图名称");
        Tap("Content1/0");
        Wait(3);
        EXPECT_FLOAT_EQ(WaitFor("Loading/Bar/Fill").Get<Image>()->fillAmount, 0.99f);
        byKey ? Back() : Tap("btn_back");
        WaitFor("AI_MapList");
    }
}

TEST_F(AIMapsTest, ADamagedSaveIsSetAsideAndALogoutErasesTheNewOne) {
    Frames();
    files::Replace(AIMapSave::JsonPath(), R"({"TotalStarCount": 3, "MapL)");
    ExpectError("AIMapSave.json");
    StartAgain();
    OpenList();
    WaitFor("Content1/0");
    const auto copies = [&] {
        return std::ranges::count_if(files::List(dataFolder), [&](const std::string& name) {
            return name.starts_with("AIMapSave") && files::Read(dataFolder + "/" + name)->ends_with("MapL");
        });
    };
    EXPECT_EQ(copies(), 1);
    EXPECT_TRUE(files::Exists(AIMapSave::JsonPath()));
    SaveFile::EraseAll();
    EXPECT_FALSE(files::Exists(AIMapSave::JsonPath()));
}

// The parameter is "MODE ASSET".
class EverySearchMapTest : public ProgramTest, public testing::WithParamInterface<std::string> {};

TEST_P(EverySearchMapTest, IsSolved) {
    EXPECT_EQ(
        Start(Written(Concat("set preference:decodeEnterTutorial 1\nrestart\nlevel ", GetParam(), "\nsolve"))).Wait(),
        0);
}

std::vector<std::string> EverySearchMap() {
    std::vector<std::string> maps;
    for (const std::string& source : ProgramTest::LevelsOf("maps"))
        if (const std::string id = Split(source, '_').front(); id.starts_with("ai"))
            maps.push_back("ai " + id.substr(2));
        else if (id.starts_with("bw"))
            maps.push_back("cats " + id);
    return maps;
}

INSTANTIATE_TEST_SUITE_P(, EverySearchMapTest, testing::ValuesIn(EverySearchMap()),
                         [](const auto& info) { return ReplaceAll(info.param, " ", "_"); });

} // namespace
} // namespace vistrel::maps

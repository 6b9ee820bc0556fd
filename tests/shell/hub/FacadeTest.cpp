#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/io/AddressLoader.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"
#include "shell/ads/TimedOffers.h"
#include "shell/hub/HubTest.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/hub/facade/BigMapMiddlewareUtil.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "support/FakeHttp.h"

namespace vistrel {
namespace {

using Facade = BigMapMiddlewareUtil;

class FacadeTest : public StartedHubTest {
public:
    // Results are appended as they arrive, so the string shows the order of completion, not of the
    // requests.
    void Load(const std::string& mapID) {
        Facade::LoadMapRes(mapID, listener, [this, mapID](Facade::ResState state) {
            loads += mapID + (state == Facade::ResState::Success ? "+" : "-");
        });
    }

    FakeHttp& PutMapsOnTheWeb() {
        Settings::I().Override("cloud.storage", "https://cloud.test");
        // Map 3 is left out on purpose, and the name for 8 points outside the folder of the maps.
        Resources::I().Override("Configs/OnlineMaps", R"({"6": "six", "7": "seven", "8": "../eight"})");
        // The settings are in place before a map is loaded; the tests use the returned fake to
        // answer or to count requests.
        return FakeHttp::Install();
    }

    std::string loads;
};

TEST_F(FacadeTest, EnteringAndLeavingIsSymmetricAndAReplayOnlyHidesAndShowsTheMenu) {
    // MiniMap shares area 15 with FindLarge but neither enters nor leaves a sub game in the menu,
    // and it sends no 3010.
    const std::tuple<SubGameType, int, const char*> games[] = {
        {SubGameType::BlackWhite, 17, "hide enter17 show exit17 "}, {SubGameType::MiniMap, 15, "hide show "},
        {SubGameType::FindLarge, 15, "hide enter15 show exit15 "},  {SubGameType::AI, 18, "hide enter18 show exit18 "},
        {SubGameType::Detective, 19, "hide enter19 show exit19 "},
    };
    std::string& asked = Window(WindowID_Menu)->asked;
    for (const auto& [type, area, steps] : games) {
        host.ClearTraffic();
        Facade::EnterGame(type);
        Facade::EnterLevel(type, "3", 2);
        Facade::ExitGame(type);
        // The exchange empties the notes, so the next round starts clean.
        EXPECT_EQ(std::exchange(asked, {}), steps);
        EXPECT_EQ(static_cast<int>(Facade::GetCurAreaID()), area);
        // The comparison yields 1 or 0, which is the expected number of messages.
        EXPECT_EQ(host.Count(3010), type != SubGameType::MiniMap);
    }
    EXPECT_EQ(UnlockModeUtils::GetOtherModeBtnReport(SubGameType::FindLarge), UnlockModeUtils::reportDone);
    // A replay has no area, and the lookup throws only after the menu is hidden and the current
    // type is set. Both effects remain, as the next check and the last one show.
    EXPECT_THROW(Facade::EnterGame(SubGameType::AI_Replay), std::out_of_range);
    EXPECT_EQ(Facade::CurGameType(), SubGameType::AI_Replay);
    EXPECT_THROW(Facade::ExitGame(SubGameType::AI_Replay), std::out_of_range);
    EXPECT_EQ(asked, "hide show ");
}

// Is its own owner as well as the map application, so it can be passed for both arguments of
// SetMapApplication.
struct NotingMaps final : Object, IMapApplication {
    void ShowLevelList(SubGameType type, std::function<void(Node&)>) override { asked += Concat("list", type, ' '); }
    void ReleaseLevelList(SubGameType type, bool) override { asked += Concat("unlist", type, ' '); }
    void ShowMapListLayer() override { asked += "back "; }
    void AppExitTrackEvent() override { asked += "exit "; }
    void ReleaseAll() override { asked += "release "; }

    std::string asked;
};

TEST_F(FacadeTest, TheMapsAreDrivenUntilAnotherModeReleasesThemOrTheyGo) {
    NotingMaps maps;
    Facade::SetMapApplication(maps, maps);
    // The same steps run for two types, but the expected notes hold a single round, so only one of
    // the types is handed to the maps.
    for (const SubGameType type : {SubGameType::Detective, SubGameType::AI}) {
        Facade::ShowLevelList({}, type);
        Facade::EnterGame(type);
        Facade::PauseBtnOnClick(listener, {}, {}, {});
        Invoke(Window(WindowID_Pause)->context.Get<PauseContextData>().backCallback);
        Facade::ReleaseLevelList(type, true);
    }
    Window(WindowID_Menu)->asked.clear();
    // Area AIFind keeps the maps, so the first exit reaches them. The first Del2 releases them,
    // and the later exits and the second Del2 find nothing left to call.
    for (const PlAreaID area : {PlAreaID::AIFind, PlAreaID::Del2, PlAreaID::Del2}) {
        Hub().ReleaseOtherMode(area);
        Facade::OnExitApp();
    }
    EXPECT_EQ(std::exchange(maps.asked, {}), "list3 back unlist3 exit release ");
    EXPECT_EQ(Window(WindowID_Menu)->asked, "release ");

    // The temporary owner dies at the end of this statement. The maps object itself is still
    // alive, yet it must hear nothing.
    Facade::SetMapApplication(Object(), maps);
    Facade::OnExitApp();
    EXPECT_EQ(maps.asked, "");
}

// Removal takes away one registration, not all of the listener's, and the one under a temporary
// owner is already dead. One call is left, so the font is noted once; it is the new one, which
// means listeners run after the switch.
TEST_F(FacadeTest, ALanguageListenerAddedTwiceAndRemovedOnceStillHears) {
    std::string fonts;
    const Action note = [&] { fonts += Facade::GetFont(); };
    Facade::AddLanguageChangeListener(listener, note);
    Facade::AddLanguageChangeListener(listener, note);
    Facade::AddLanguageChangeListener(Object(), note);
    Facade::RemoveLanguageChangeListener(listener);
    Hub().ChangeLanguaue(SystemLanguage::Thai);
    EXPECT_EQ(fonts, "Thai");
}

TEST_F(FacadeTest, PurchaseActionsEndWithTheGame) {
    int bought = 0;
    Facade::EnterGame(SubGameType::AI);
    // The amounts 10 and 1 differ so that the sum tells which action ran: 11 means each ran once.
    Facade::RegistInfiniteGlassPurchaseAction(listener, [&] { bought += 10; });
    Facade::FreeADBtnOnClick(listener, [&] { ++bought; });
    Frames(5);
    EXPECT_TRUE(Facade::HasFreeAD());
    Hear(1004, 0, "inapp_infinite_glass_only");
    Facade::ExitGame(SubGameType::AI);
    // Both actions were dropped on leaving, so these purchases add nothing.
    Hear(1004, 0, "noads");
    Hear(1004, 0, "inapp_infinite_glass");
    EXPECT_EQ(bought, 11);
}

TEST_F(FacadeTest, AnInterstitialAlwaysCallsBackAndAVideoOnlyWhenRewarded) {
    const auto callsBack = [&](AdType type) {
        // The owner lives only inside this call. It must outlast the wait, and a callback that
        // came later would find its counter gone.
        const Object map;
        int calls = 0;
        Facade::ShowAd(type, map, [&](AdResult) { ++calls; });
        Wait(1);
        return calls;
    };
    EXPECT_EQ(callsBack(AdType::VIDEO), 1);
    EXPECT_EQ(callsBack(AdType::INTERSTITIAL), 1);
    EXPECT_EQ(callsBack(AdType::SPLASH), 0);
    host.Script(R"({"notices": "refuse"})");
    EXPECT_EQ(callsBack(AdType::VIDEO), 0);
    PurchaseManager::GetTakeoutAd();
    // Video notices are still refused here and the ads have been taken out, but the caller of an
    // interstitial is waiting to go on and is called back all the same.
    EXPECT_EQ(callsBack(AdType::INTERSTITIAL), 1);
}

TEST_F(FacadeTest, ThePauseAndTheShopOpenForAMap) {
    int closed = 0;
    Facade::PauseBtnOnClick(listener, {}, [&] { ++closed; }, {});
    const PauseContextData& pause = Window(WindowID_Pause)->context.Get<PauseContextData>();
    // An empty function stays empty in the context instead of being wrapped, so the window can
    // tell that there is no restart.
    EXPECT_FALSE(pause.restartCallback);
    pause.backCallback();
    EXPECT_EQ(closed, 1);

    Facade::ShopBtnOnClick(PlAreaID::AIFind, listener, {});
    Facade::ShopBtnOnClick(PlAreaID::AIFind, listener, {});
    EXPECT_TRUE(Window(WindowID_Shop2Window));
    // The second click on the shop sends no second message.
    EXPECT_EQ(host.Count(3010), 1);
}

TEST_F(FacadeTest, TheTimedOfferWithAndWithoutRules) {
    const auto offer = [] {
        return Concat(Facade::GetLimitTimeADInterval(0), ' ', Facade::GetLimitTimeADInterval(5), ' ',
                      Facade::GetLimitTimeRewardNum(119.9f), ' ', Facade::GetLimitTimeRewardNum(120));
    };
    // With no table the reward is 2 before 120 seconds and 1 from then on. A table that is present
    // but empty gives 1 throughout, so the two states must not be confused.
    EXPECT_EQ(offer(), "300 1800 2 1");
    OfferTables::I().glassInfo = OfferTable();
    EXPECT_EQ(offer(), "300 1800 1 1");
    OfferTables::I().glassInfo = {
        {.purchaseCount = 1, .itemNum = 3, .time = 60}, {.itemNum = 4, .time = 120}, {.itemNum = 5, .time = 180}};
    // The interval for index 0 is the time of the first row. At 119.9 seconds the row for 60
    // applies and gives 3; at exactly 120 the second row takes over with 4.
    EXPECT_EQ(offer(), "60 210 3 4");
    PlayerDataHelper::AddPurchaseCount("vip");
    // After one purchase the second row no longer fits, and the first, with purchaseCount 1,
    // serves for 120 seconds too. After two purchases neither fits and the reward falls back to 1.
    EXPECT_EQ(offer(), "60 210 3 3");
    PlayerDataHelper::AddPurchaseCount("vip");
    EXPECT_EQ(offer(), "60 210 1 1");
}

TEST_F(FacadeTest, OverlappingDownloadsReportTheirOwnResults) {
    ExpectError("未找到对应地图名称");
    ExpectError("关卡资源:7加载 失败！");
    const FakeHttp& web = PutMapsOnTheWeb();
    for (const char* mapID : {"3", "6", "7", "8", "9"})
        Load(mapID);
    Frames(2);
    // Only 6 and 7 go to the web: 3 succeeds without it, while 8 and 9 fail without a request.
    ASSERT_EQ(web.transfers.size(), 2u);
    // The slashes are encoded because the whole path is a single object name in the storage
    // address.
    EXPECT_EQ(web.transfers[0]->request.url, "https://cloud.test/addressables%2FAndroid%2Fsix?alt=media");

    // The later request is answered first, so a result credited to the wrong map would change the
    // order in the string below.
    FakeHttp::Answer(*web.transfers[1], {.status = 404});
    Frames(2);
    FakeHttp::Answer(*web.transfers[0], {.status = 200, .body = "a map"});
    Frames(2);
    // No further answer is given, so this success comes from the file that the first download
    // saved.
    Load("6");
    EXPECT_EQ(loads, "3+8-9-7-6+6+");
    EXPECT_EQ(files::Read(Facade::GetSavedPathName("six")), "a map");
}

TEST_F(FacadeTest, AStoppedDownloadStaysSilentAndCanBeTriedAgain) {
    FakeHttp& web = PutMapsOnTheWeb();
    Load("6");
    Frames(2);
    // The stopped load must report neither success nor failure; otherwise the string would hold
    // more than the single result of the second try.
    Facade::StopDownload();
    web.serve = [](const HttpRequest&) { return HttpReply{.status = 200, .body = "a map"}; };
    Load("6");
    Wait(1);
    EXPECT_EQ(loads, "6+");
}

TEST_F(FacadeTest, ADownloadedMapThatCannotBeOpenedIsNotKept) {
    Resources::I().Override("Addresses", R"([{"key": "six", "location": "https://a.test/6", "addresses": ["a"]}])");
    // The broken file stands where a finished download would, and the rewritten address leads the
    // loader to it instead of the web. Opening it fails, and the file has to go or it would be
    // used again next time.
    files::Replace(Facade::GetSavedPathName("six"), "no map");
    Facade::TransformAddress();
    const AddressHandle load = AddressLoader::I().Load("a", TextPtr());
    ASSERT_TRUE(RunUntil([&] { return load->IsDone(); }));
    EXPECT_FALSE(files::Exists(Facade::GetSavedPathName("six")));
}

TEST_F(FacadeTest, RewritingTwiceIsUndoneByOneRestore) {
    // A reference to the loader's own slot, so the calls below use whatever transform is installed
    // at that moment.
    AddressLoader::IdTransform& transform = AddressLoader::I().idTransform;
    transform = [](const ResourceLocation&) { return "as before"; };
    const ResourceLocation map{
        .resourceType = ResourceLocation::Type::Bundle, .internalId = "https://cloud.test/six", .primaryKey = "six"};
    Facade::TransformAddress();
    // The second rewrite must not remember the first one as the transform to return to, and the
    // second restore must not lose the one put back.
    Facade::TransformAddress();
    EXPECT_EQ(transform(map), Facade::GetSavedPathName("six"));
    Facade::RestoreAddress();
    Facade::RestoreAddress();
    EXPECT_EQ(transform(map), "as before");
}

} // namespace
} // namespace vistrel

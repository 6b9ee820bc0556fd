#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/FestivalHelper.h"
#include "core/config/PetMoodHelper.h"
#include "core/time/TimeUtility.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Image.h"
#include "host/NativeRecords.h"
#include "host/text/I18n.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/MenuTest.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/shop/SalePackageHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

class MenuWindowTest : public MenuTest {
public:
    void StartWithEveryMode() {
        AddEveryMode();
        Start();
    }

    static std::string VisiblePanels() {
        std::vector<std::string> names;
        for (const BaseMenuRect* panel : Menu().GetNode().GetAll<BaseMenuRect>(false))
            names.push_back(panel->GetNode().name);
        return Join(names, " ");
    }

    static std::string ModesWith(std::string_view mark) {
        std::vector<std::string> names;
        for (const char* mode : {"decode", "detective", "museum", "findmode", "challenge"})
            if (Find(Concat("BottomContainer/", mode, "/", mark)))
                names.emplace_back(mode);
        return Join(names, " ");
    }

    std::vector<int> Returns() const {
        std::vector<int> states;
        for (const HostTraffic& line : host.Traffic())
            if (line.kind == "return")
                states.push_back(line.state);
        return states;
    }
};

TEST_F(MenuWindowTest, TheHostHearsOfTheFirstShowOnce) {
    host.Silence(SystemDefine::GetPriceCode); // the prices also ask for a restore
    app->Start();
    ASSERT_TRUE(RunUntil([] { return GameCenterController::I().StartGameOver; }));
    EXPECT_TRUE(Find("maskImage"));
    const std::string updateTime = KeyValueUtils::GetString(FestivalHelper::UpdateTimeKey);
    Wait(2.5);
    EXPECT_FALSE(Find("maskImage"));
    ShowMenuAgain();

    std::vector<int> keys = host.ReceivedKeys();
    std::erase_if(keys, [](int key) { return key != 1056 && key != 1082 && key != 1100; });
    EXPECT_EQ(keys, (std::vector{1056, 1082, 1100}));

    Menu().RestartMenu();
    EXPECT_EQ(host.Count(1056), 2);
    EXPECT_EQ(host.Count(1082), 1);
    EXPECT_FALSE(updateTime.empty());
    EXPECT_EQ(KeyValueUtils::GetString(FestivalHelper::UpdateTimeKey), updateTime);
}

TEST_F(MenuWindowTest, RequestsSwitchPanels) {
    StartWithEveryMode();
    ASSERT_EQ(VisiblePanels(), "DecodeRect");
    const struct {
        int request;
        const char* panel;
        const char* mode;
        const char* pageEvent;
    } steps[] = {
        {0, "FindHideRect", "findmode", "Menu_FindHide"},
        {3, "FindObjRect", "findmode", "Menu_FindObject"},
        {3, "FindObjRect", "findmode", ""},
        {4, "DecodeRect", "decode", "Menu_Decode"},
        {0, "FindObjRect", "findmode", "Menu_FindObject"},
        {2, "DifferentRect", "findmode", "Menu_FindDifferent"},
        {0, "DifferentRect", "findmode", ""},
        {15, "BigMapRect", "findmode", ""},
        {18, "AIFindRect", "challenge", ""},
        {0, "BigMapRect", "findmode", ""},
        {7, "MuseumRect", "museum", "Menu_Museum"},
        {19, "Detective2Rect", "detective", "Menu_Detective"},
        {11, "FixGameRect", "decode", "Menu_FixGame"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(Concat(step.request, " to ", step.panel));
        host.ClearTraffic();
        Menu().GotoTargetPanel(step.request);
        EXPECT_EQ(VisiblePanels(), step.panel);
        EXPECT_EQ(ModesWith("Selected"), step.mode);
        const auto events = host.Received(SystemDefine::DEPTHREPORT_PAGE_OPEN);
        EXPECT_EQ(events.empty() ? "" : events.back().text, step.pageEvent);
    }

    ShowMenuAgain();
    EXPECT_EQ(VisiblePanels(), "FixGameRect");
    Menu().RestartMenu();
    EXPECT_EQ(VisiblePanels(), "DecodeRect");
}

TEST_F(MenuWindowTest, ARequestNotToMoveHoldsForOneShow) {
    StartWithEveryMode();
    const Ref<BaseMenuRect> decode = Find("DecodeRect")->Get<BaseMenuRect>();
    Menu().GotoTargetPanel(PanelID::Decode, false, true);
    EXPECT_FALSE(decode->needMove);
    ShowMenuAgain();
    EXPECT_TRUE(decode->needMove);
}

TEST_F(MenuWindowTest, ButtonsAndTabsLeadToOpenModesAndExplainLockedOnes) {
    StartWithEveryMode();
    Tap("BottomContainer/museum");
    EXPECT_EQ(Tip(), "Finish 3 Decode levels to unlock this.");
    Tap("BottomContainer/detective");
    EXPECT_EQ(Tip(), "Finish 5 Decode levels to unlock this.");
    EXPECT_EQ(VisiblePanels(), "DecodeRect");

    Tap("BottomContainer/findmode");
    Tap("ViceTopContainer/Tab_3");
    EXPECT_EQ(VisiblePanels(), "FindObjRect");
    Wait(0.5);
    EXPECT_LE(Find("FindObjRect")->WorldBounds().max.y, Find("ViceTopContainer")->WorldBounds().min.y + 1e-4f);
    Config().props.unlockDifferent = false;
    Tap("ViceTopContainer/Tab_2");
    EXPECT_NE(Tip(), "");
    EXPECT_EQ(VisiblePanels(), "FindObjRect");
}

TEST_F(MenuWindowTest, DecodeAndFindHiddenOpenDespiteTheirLocks) {
    StartWithEveryMode();
    Menu().GotoTargetPanel(PanelID::FindObj);
    Config().props.unlockFindHide = Config().props.unlockDecode = false;
    Tap("ViceTopContainer/Tab_1");
    EXPECT_EQ(VisiblePanels(), "FindHideRect");
    EXPECT_TRUE(Config().props.unlockFindHide);
    Tap("BottomContainer/decode");
    EXPECT_EQ(VisiblePanels(), "DecodeRect");
}

TEST_F(MenuWindowTest, OneSettingShowsTheTabsOfTheSideModes) {
    StartWithEveryMode();
    for (const bool open : {true, false}) {
        Settings::I().Override("modes.openDoors", open);
        for (const auto& [panel, tab] : {std::pair{4, 11}, {3, 15}, {3, 17}, {6, 18}, {9, 19}}) {
            Menu().GotoTargetPanel(panel, true, true);
            EXPECT_EQ(Find(Concat("Tab_", tab)) != nullptr, open) << tab;
        }
    }
}

TEST_F(MenuWindowTest, ANewBannedListRenewsTheDecodePanelOnlyWhileItIsShown) {
    StartWithEveryMode();
    const FakePanel& decode = *Find("DecodeRect")->Get<FakePanel>();
    host.Send(1057, 0, R"({"key": "Under18BannedList", "context": "{\"decode\": [5]}"})");
    ASSERT_TRUE(RunUntil([&] { return decode.shows == 2; }));
    Menu().GotoTargetPanel(PanelID::FindObj);
    Menu().ForceFreshCurrentRect();
    EXPECT_EQ(decode.shows, 2);
}

TEST_F(MenuWindowTest, ASadPetCallsThePlayerIntoAnOpenMuseum) {
    StartWithEveryMode();
    KeyValueUtils::SetInt("FirstEnterMuseumFlag", 1);
    PetMoodEmptyEvent::Trigger(0);
    EXPECT_FALSE(Find("museum/RedDot"));

    PassDecodeLevels(3);
    ShowMenuAgain();
    PetMoodEmptyEvent::Trigger(0);
    Menu().GotoTargetPanel(PanelID::FindObj);
    EXPECT_TRUE(Find("museum/RedDot"));

    Menu().GotoTargetPanel(PanelID::Museum);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::MuseumRect);
    PetMoodEmptyEvent::Trigger(0);
    EXPECT_FALSE(Find("museum/RedDot"));
}

TEST_F(MenuWindowTest, TheFirstShowGrantsTheTableOfALevelOnce) {
    for (const auto& [stars, granted] : {std::pair{0, false}, {1, true}, {2, false}}) {
        SCOPED_TRACE(stars);
        Restart();
        AddWindow(WindowID_AcquireTable);
        StartGame(*this);
        Config().decodeConfig.back().levels.back().levelID = 30;
        Config().GetWebLevelInfo_DecodeByLevelID(30)->starCount = stars;
        Wait(1.1);
        EXPECT_EQ(Config().HasMuseumAppearanceID(130011), stars > 0);
        EXPECT_EQ(Reported("unlockItem"), granted);
        EXPECT_EQ(Windows().HasWindowShown(WindowID_AcquireTable), granted);
    }
}

TEST_F(MenuWindowTest, TheGuideIntoDecodeComesOnceAndInPlaceOfTheCheckIn) {
    AddEveryMode();
    AddWindow(WindowID_DailyBonus);
    SystemDefine::ResetTutorial(MenuGuides::decodeEnter);
    Start();
    EXPECT_FALSE(SystemDefine::HasTutorial(MenuGuides::decodeEnter));
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_DailyBonus));

    SystemDefine::ResetTutorial(MenuGuides::decodeEnter);
    Menu().GotoTargetPanel(PanelID::FindObj);
    ShowMenuAgain();
    EXPECT_TRUE(SystemDefine::HasTutorial(MenuGuides::decodeEnter)) << "it waits for the decode panel";
    Menu().GotoTargetPanel(PanelID::Decode);
    ShowMenuAgain();
    EXPECT_FALSE(SystemDefine::HasTutorial(MenuGuides::decodeEnter));
    ShowMenuAgain();
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_DailyBonus));
}

TEST_F(MenuWindowTest, WhoHasOnlyDecodedIsShownTheFindModesUntilTheyLook) {
    StartWithEveryMode();
    for (const int passed : {14, 15}) {
        PassDecodeLevels(passed);
        ShowMenuAgain();
        EXPECT_EQ(Find("findmode/Hint") != nullptr, passed == 15);
    }
    for (const Vec2 size : {Vec2{1600, 900}, Vec2{540, 960}}) {
        Screen::I().pixelSize = size;
        Frames(3);
        EXPECT_NEAR(Find("DecodeRect")->WorldBounds().min.y, Find("HintShelf")->WorldBounds().max.y, 0.01) << size.x;
    }
    Tap("BottomContainer/findmode");
    Tap("BottomContainer/decode");
    EXPECT_FALSE(Find("findmode/Hint"));
}

TEST_F(MenuWindowTest, TheSaleButtonCountsDownAndGoesWithTheSale) {
    Start();
    Tap("MenuTopContent/Shop");
    Tap("UIShop2Window/Close");
    WaitUntilGone("UIShop2Window");
    EXPECT_TRUE(Find("MenuLeftItemList/SalePackage"));

    AddWindow(WindowID_SalePackage);
    GameCenterController::I().SalePackageCheck();
    Tap("SalePackage/bg");
    EXPECT_EQ(ContextOf<SalePackageContextData>(WindowID_SalePackage).channel, 3);
    clock->Skip(SalePackageHelper::GetRemainTime() - 3);
    EXPECT_TRUE(RunUntil([] { return TextOf(*Find("SalePackage/bg")) == "0:01"; }));
    WaitUntilGone("MenuLeftItemList/SalePackage");
    EXPECT_FALSE(SalePackageHelper::HasSale());
}

TEST_F(MenuWindowTest, TheTurntableStartsAndStaysForItsDays) {
    host.SetParameter("TurnTable_OnlinePara", R"({"vaild": true, "eventTime": 2})");
    Start();
    ASSERT_TRUE(RunUntil([] { return OnlineParaManager::I().turnTableInfo.has_value(); }, 60));
    ShowMenuAgain();
    EXPECT_TRUE(TurnTableHelper::TurnTableEventVaild());

    AddWindow(WindowID_TurnTableWindow);
    ShowMenuAgain();
    Tap("MenuLeftItemList/TurnTable");
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_TurnTableWindow));
    EXPECT_TRUE(Reported("turn_guide_button"));
    ShowMenuAgain();
    ASSERT_TRUE(Find("MenuLeftItemList/TurnTable"));
    clock->Skip(2 * DateTime::secondsPerDay);
    Wait(1.1);
    EXPECT_FALSE(Find("MenuLeftItemList/TurnTable"));
}

TEST_F(MenuWindowTest, AnOpenModeHasADotUntilItIsVisited) {
    StartWithEveryMode();
    EXPECT_EQ(ModesWith("RedDot"), "challenge");
    PassDecodeLevels(3);
    ShowMenuAgain();
    EXPECT_EQ(ModesWith("RedDot"), "museum challenge");
    EXPECT_EQ(ModesWith("LockIcon"), "detective");

    Tap("BottomContainer/challenge");
    EXPECT_EQ(ModesWith("RedDot"), "museum");
    KeyValueUtils::SetInt("FirstEnterMuseumFlag", 1);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::MuseumRect);
    EXPECT_EQ(ModesWith("RedDot"), "");

    Settings::I().Override("modes.openDoors", true);
    Tap("BottomContainer/findmode");
    EXPECT_TRUE(Find("Tab_15/RedDot"));
    ReddotEvent::Trigger(ReddotType::BigMap, false);
    ShowMenuAgain();
    EXPECT_FALSE(Find("Tab_15/RedDot"));
}

TEST_F(MenuWindowTest, ANewDayBringsTheDotOfTheCheckInToAnOpenMenu) {
    CheckInUtils::CheckIn();
    Start();
    EXPECT_FALSE(Find("MenuTopContent/CheckIn/RedDot"));
    clock->Skip(DateTime::secondsPerDay);
    Wait(1.1);
    EXPECT_TRUE(Find("MenuTopContent/CheckIn/RedDot"));
}

TEST_F(MenuWindowTest, EachEntranceLeadsToItsWindow) {
    const std::pair<const char*, WindowID> entrances[] = {
        {"MenuTopContent/Shop", WindowID_Shop2Window},
        {"MenuTopContent/CheckIn", WindowID_DailyBonus},
        {"MenuTopContent/WeekCard", WindowID_WeekCardWindow},
        {"MenuTopContent/Setting", WindowID_Settting},
        {"MenuLeftItemList/RemoveAds", WindowID_PurchaseWindow},
        {"MenuLeftItemList/Questionnaire", WindowID_Questionnaire},
        {"UncompleteItem/button", WindowID_Pushmore},
    };
    Start();
    host.Send(SystemDefine::ShowQuestion, 2);
    Frames(3);
    for (const auto& [path, window] : entrances) {
        SCOPED_TRACE(path);
        EXPECT_TRUE(Find(path));
        AddWindow(window);
        GameCenterController::I().FobidCheckIn = true;
        ShowMenuAgain();
        ScrollTo(WaitFor(path));
        Tap(path);
        EXPECT_TRUE(Windows().HasWindowShown(window));
        Windows().HideWindowDirectly(window);
    }

    host.Send(SystemDefine::PurchaseCode, 0, "noads");
    Frames(3);
    EXPECT_FALSE(Find("MenuLeftItemList/RemoveAds"));
}

TEST_F(MenuWindowTest, TheCheckInIsOfferedOnceAndKeepsItsDotUntilItIsClaimed) {
    AddWindow(WindowID_DailyBonus);
    Start();
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_DailyBonus));
    ShowMenuAgain();
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_DailyBonus));
    EXPECT_TRUE(Find("CheckIn/RedDot"));

    CheckInUtils::CheckIn();
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::CheckinRedDot);
    EXPECT_FALSE(Find("CheckIn/RedDot"));
}

TEST_F(MenuWindowTest, AShowBehindTheAnnouncementOfAModeOffersNoCheckIn) {
    CheckInUtils::CheckIn();
    AddWindow(WindowID_DailyBonus);
    Start();
    clock->Skip(DateTime::secondsPerDay);
    Menu().ShowWindow({});
    Windows().ShowWindow(WindowID_UnlockModeWindow, UnlockModeContextData{});
    Wait(1.5);
    Tap("UIUnlockModeWindow/Later");
    Wait(1.5);
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_DailyBonus));
    ShowMenuAgain();
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_DailyBonus));
}

TEST_F(MenuWindowTest, TheTopBarShowsTheWayToTheNextStarLevel) {
    AddWindow(WindowID_Personal2);
    AddWindow(WindowID_Shop2Window);
    StartWithEveryMode();
    const struct {
        int stars;
        const char* text;
        float fill;
        bool hasHeadToClaim;
    } cases[] = {{0, "0/3", 0, false}, {3, "3/8", 0.375f, true}, {320, "320/300", 1, true}};
    for (const auto& c : cases) {
        Config().props.pvpStarCount = c.stars;
        ShowMenuAgain();
        EXPECT_EQ(TextOf(*Find("Experience")), c.text);
        EXPECT_FLOAT_EQ(Find("Experience/Fill")->Get<Image>()->fillAmount, c.fill);
        EXPECT_EQ(Find("Personal/RedDot") != nullptr, c.hasHeadToClaim);
    }
    PropsHelper::ChangeProp_Glass(12, true);
    EXPECT_EQ(TextOf(*Find("MenuTopContent/Shop")), "12");
    host.Send(SystemDefine::PurchaseCode, 0, SystemDefine::sku_infinite_glass_only);
    Frames(3);
    EXPECT_EQ(TextOf(*Find("MenuTopContent/Shop")), "∞");
}

TEST_F(MenuWindowTest, TheFestivalEntranceSilencesItsAnnouncement) {
    AddWindow(WindowID_FestivalChapter);
    StartWithEveryMode();
    EXPECT_FALSE(Find("FestivalLevelList/FestivalChapter"));
    PassDecodeLevels(7);
    Menu().GotoTargetPanel(PanelID::Decode, true, true);
    EXPECT_FALSE(UnlockModeUtils::CheckFestivalChapterUnlockState({}, true, {}));
    Tap("FestivalLevelList/FestivalChapter");
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_FestivalChapter));
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_Menu));
}

TEST_F(MenuWindowTest, ASubGameKeepsOnlyItsOwnList) {
    StartWithEveryMode();
    std::vector<FakePanel*> lists;
    for (const int id : {PanelID::BigMap, PanelID::FindCat, PanelID::Detective2}) {
        Menu().GotoTargetPanel(id);
        lists.push_back(Menu().GetNode().GetAll<FakePanel>(false).at(0));
    }
    Menu().EnterSubGame(PlAreaID::BlackWhite);
    EXPECT_FALSE(GameCenterController::I().IsInMainGame);
    Menu().EnterSubGame(PlAreaID::Detective);
    EXPECT_EQ((std::vector{lists[0]->releases, lists[1]->releases, lists[2]->releases}), (std::vector{2, 1, 2}));
    Menu().ExitSubGame(PlAreaID::Detective);
    EXPECT_TRUE(GameCenterController::I().IsInMainGame);
}

TEST_F(MenuWindowTest, ALanguageChangeRewritesTheListAndReportsNoNewPage) {
    StartOn(PanelID::FindObj);
    host.ClearTraffic();
    const std::string english = TextOf(*Find("Level_1/title"));
    I18n::I().SetCurrentLanguageExtend(SystemLanguageExtend::ChineseSimplified);
    EXPECT_EQ(english, "The study");
    EXPECT_EQ(TextOf(*Find("Level_1/title")), "书房");
    EXPECT_EQ(host.Count(SystemDefine::DEPTHREPORT_PAGE_OPEN), 0);
}

TEST_F(MenuWindowTest, TheHostAddsAndRemovesTheTabOfItsOtherGames) {
    Start();
    host.Send(SystemDefine::HideMoreGame, 0);
    EXPECT_GT(WaitFor("ViceTopContainer/MoreGame").Size().x, Find("Tab_4")->Size().x / 2) << "its title fits, too";
    Tap("ViceTopContainer/MoreGame");
    EXPECT_EQ(host.Count(SystemDefine::MoreGame), 1);
    EXPECT_LE(Find("DecodeRect")->WorldBounds().max.y, Find("ViceTopContainer")->WorldBounds().min.y + 1e-4f);
    host.Send(SystemDefine::HideMoreGame, 1);
    WaitUntilGone("ViceTopContainer/MoreGame");
}

TEST_F(MenuWindowTest, DecliningTheProposedModeOffersBothAndStoresTheChoice) {
    Start();
    OpenSampleWindow(WindowID_GameTypeConfirmWindow);
    Tap("UIGameTypeConfirmWindow/Later");
    Tap("UIGameTypeSelectWindow/FindHideBtn");
    WaitUntilGone("UIGameTypeSelectWindow");
    EXPECT_FALSE(ABTest_007::FromDecodeStart());
    EXPECT_LT(WaitFor("BottomContainer/findmode").WorldPosition().x,
              WaitFor("BottomContainer/decode").WorldPosition().x);
}

TEST_F(MenuWindowTest, TheBackKeyAsksBeforeItLeaves) {
    Start();
    Back();
    Wait(1);
    Back();
    Wait(1);
    Tap("UIConfirmWindow/Cancel");
    WaitUntilGone("UIConfirmWindow");
    EXPECT_TRUE(Returns().empty());
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_Menu));

    Back();
    Tap("UIConfirmWindow/Confirm");
    ASSERT_TRUE(RunUntil([&] { return !Returns().empty(); }));
    EXPECT_EQ(Returns(), std::vector{static_cast<int>(ReturnState::Normal)});
}

TEST_F(MenuWindowTest, AHostWithItsOwnWayOutGetsTheBackKey) {
    Start();
    host.Send(SystemDefine::ReturnSwitch, 1);
    Frames(3);
    Back();
    Frames(2);
    EXPECT_EQ(Returns(), std::vector{static_cast<int>(ReturnState::Refresh)});
    EXPECT_FALSE(Find("UIConfirmWindow"));
}

} // namespace
} // namespace vistrel

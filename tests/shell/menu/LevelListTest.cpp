#include "cloud/CloudServer.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TexturePool.h"
#include "engine/data/Files.h"
#include "engine/data/Settings.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Sprite.h"
#include "engine/io/Resources.h"
#include "engine/ui/Image.h"
#include "modes/level/lists/ChapterItemData.h"
#include "modes/level/lists/LevelItemData.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdFilter.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/BlockAdManager.h"
#include "shell/menu/MenuTest.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "support/FakeHttp.h"

namespace vistrel {
namespace {

class LevelListTest : public MenuTest {
public:
    // Nine levels, however many are shipped.
    void SetUp() override {
        Start();
        Config().findObjConfig.resize(9);
        Config().levelInfos_findObj.infos.resize(9);
        ShowMenuAgain();
    }

    void Start() { StartOn(PanelID::FindObj); }

    static NormalLevelInfo& Level(int id) { return *Config().levelInfos_findObj.infos.at(id - 1); }

    void PassLevels(int count) {
        for (int id = 1; id <= count; ++id) {
            Level(id).passLevel = true;
            Config().CheckUnlockNextLevel_FindObj(true);
        }
        ShowMenuAgain();
    }

    void MakeAdLevel(int id) {
        Config().findObjConfig.at(id - 1).adUnlock = true;
        ShowMenuAgain();
    }

    static Node& Card(int id) { return *Find(Concat("FindObjRect/Level_", id)); }

    void TapCard(int id) {
        ScrollTo(Card(id));
        Tap(Card(id));
    }

    static std::string Marks(int id) {
        const Node& card = Card(id);
        std::string marks = card.FindBelow("showingImg")->Get<Image>()->grey ? "grey" : "colour";
        for (const char* mark : {"play", "passed", "lockImg", "adImg", "newImg", "fullStarFrame", "package", "stars"})
            if (card.Child(mark)->IsActive())
                marks += Concat(" ", mark);
        for (const char* star : {"Star1", "Star2", "Star3"})
            marks += card.Child(Concat("stars/", star, "/Lit"))->IsActive() ? "*" : "";
        return marks;
    }

    // Levels by their numbers, a house ad as "A".
    static std::string Order() {
        std::vector<const Node*> cards;
        for (const auto& cell : Find("FreeLayout")->Children())
            if (cell->IsActive() && cell->name != "UncompleteItem" && cell->name != "BigMapEntrance")
                cards.push_back(cell.get());
        std::ranges::sort(cards, {},
                          [](const Node* card) { return std::pair{-card->Position().y, card->Position().x}; });
        std::string order;
        for (const Node* card : cards)
            order += card->name.starts_with("Level_") ? card->name.back() : 'A';
        return order;
    }

    static bool IsInView(int id) {
        const Rect view = Find("FindObjRect/Viewport")->WorldBounds();
        return view.Contains(Card(id).WorldBounds().min) && view.Contains(Card(id).WorldBounds().max);
    }

    void WaitForPlay() {
        WaitFor("FindObjGameWindow");
        ASSERT_TRUE(RunUntil([] { return !Windows().HasWindowShown(WindowID_Load); }, 60));
        EXPECT_TRUE(Windows().HasWindowShown(WindowID_SixthMode));
        EXPECT_FALSE(Windows().HasWindowShown(WindowID_Menu));
    }
};

TEST_F(LevelListTest, ATemplateThatItsCodeCannotUseStaysAsItWasBeforeTheReload) {
    const std::string marks = Marks(1);
    for (const char* spoilt : {"FindObjItem", "UIMenuWindow"}) {
        Resources::I().Override(Concat("UIPrefab/", spoilt), R"({"Button": {}, "FindObjItem": {}})");
        ExpectError(spoilt);
    }
    Resources::I().Reload();
    Frames(2);
    Menu().GotoTargetPanel(PanelID::FindObj);
    Wait(1.1);
    EXPECT_EQ(Marks(1), marks);
}

TEST_F(LevelListTest, ACardShowsTheStateOfItsLevel) {
    const struct {
        bool unlocked;
        bool passed;
        int stars;
        bool adUnlock;
        const char* marks;
    } cases[] = {
        {true, true, 3, false, "colour passed fullStarFrame stars***"},
        {true, true, 2, false, "colour passed stars**"},
        {true, true, 0, false, "colour passed"},
        {true, false, 0, false, "colour play"},
        {false, false, 0, false, "grey lockImg"},
        {false, true, 1, false, "colour lockImg stars"},
        {false, false, 0, true, "grey adImg"},
        {true, false, 0, true, "colour play"},
    };
    for (int id = 1; const auto& c : cases) {
        Level(id).unlockLevel = c.unlocked;
        Level(id).passLevel = c.passed;
        Level(id).starCount = c.stars;
        Config().findObjConfig[id++ - 1].adUnlock = c.adUnlock;
    }
    Config().levelInfos_findObj.infos.pop_back();
    ShowMenuAgain();

    for (int id = 1; const auto& c : cases)
        EXPECT_EQ(Marks(id++), c.marks);
    EXPECT_EQ(Marks(9), "grey lockImg") << "a level without a record";
    EXPECT_EQ(TextOf(*Find("Experience")), "0/3") << "the stars of find objects raise no level";
    EXPECT_EQ(Config().GetAdjustStrByID_FindObj(8), "v-1");
}

TEST_F(LevelListTest, EveryCardGetsItsOwnPreviewAndAHiddenListHoldsNone) {
    std::vector<std::weak_ptr<const Sprite>> previews;
    for (const NormalLevelConfig& level : Config().findObjConfig) {
        const SpritePtr preview = WaitFor(Concat("Level_", level.levelID, "/showingImg")).Get<Image>()->sprite;
        EXPECT_NE(preview->name.find(level.showingImgName), std::string::npos);
        previews.push_back(preview);
    }
    Windows().HideWindowDirectly(WindowID_Menu);
    Frames(2);
    EXPECT_EQ(TexturePool::Count(), 0);
    EXPECT_TRUE(std::ranges::all_of(previews, &std::weak_ptr<const Sprite>::expired));
}

TEST_F(LevelListTest, AFreshPlayerReachesTheFirstLevel) {
    Tap("FindObjRect/Level_1");
    WaitForPlay();
    EXPECT_EQ(SystemDefine::I().CurrentLevelID, 1);
}

TEST_F(LevelListTest, ALockedLevelPointsBackToTheOneToPlay) {
    TapCard(8);
    EXPECT_EQ(Tip(), "Finish the earlier levels first.");
    EXPECT_FALSE(IsInView(1));
    Tap("UITooltipWindow/Bubble");
    Wait(0.5);
    EXPECT_TRUE(IsInView(1));
    EXPECT_FALSE(Windows().GetGameWindow(WindowID_SixthMode));
}

// A later version may put one among those that are passed.
TEST_F(LevelListTest, ThePlayerComesBackToTheLevelToPlay) {
    PassLevels(4);
    EXPECT_TRUE(IsInView(5));
    EXPECT_FALSE(Find("topBtn"));

    PassLevels(6);
    Tap("topBtn");
    Tap("Level_2");
    WaitForPlay();
    ShowMenuAgain();
    EXPECT_TRUE(IsInView(7));

    Tap("topBtn");
    Tap("bottomBtn");
    Wait(0.5);
    EXPECT_TRUE(IsInView(7));

    // With nothing left to play, the list stays where it was.
    const float offset = Find("FreeLayout")->Position().y;
    PassLevels(9);
    EXPECT_EQ(Find("FreeLayout")->Position().y, offset);
}

TEST_F(LevelListTest, ANewWindowSizeKeepsTheCardInTheMiddle) {
    PassLevels(5);
    ASSERT_TRUE(IsInView(6));
    const Node& list = *Find("FreeLayout");
    const float y = list.Position().y;
    const Vec2 portrait = std::exchange(Screen::I().pixelSize, {1920, 1080});
    Wait(0.5);
    EXPECT_TRUE(IsInView(6));
    Screen::I().pixelSize = portrait;
    Wait(0.5);
    EXPECT_EQ(list.Position().y, y) << "other cards of its row are as near to the middle";

    PassLevels(6);
    Screen::I().pixelSize = {1920, 1080};
    Wait(0.5);
    EXPECT_TRUE(IsInView(7));
    Tap("topBtn");
    Tap("bottomBtn"); // and while it glides
    Screen::I().pixelSize = portrait;
    Wait(0.5);
    EXPECT_TRUE(IsInView(7));
}

TEST_F(LevelListTest, NewLevelsArePointedOutOnceInARun) {
    Config().NewLevelsInfo = {Config().levelInfos_findObj.infos[7], Config().levelInfos_findObj.infos[8]};
    ShowMenuAgain();
    EXPECT_TRUE(IsInView(8));
    EXPECT_EQ(Marks(7) + ", " + Marks(8) + ", " + Marks(9), "grey lockImg, grey lockImg newImg, grey lockImg newImg");
    ShowMenuAgain();
    EXPECT_TRUE(IsInView(1));
    EXPECT_FALSE(Find("newImg"));
}

TEST_F(LevelListTest, TheCloudLevelFailsBackToItsCardAndThenDownloads) {
    CloudServer cloud(Folders::I().content + "/cloud");
    Settings::I().Override("cloud.storage", cloud.Address());
    Config().findObjConfig[8].assetName = Level(9).levelName = "10_greenhouse";
    PassLevels(8);

    cloud.SetFault(CloudServer::Fault::Fail);
    Tap("Level_9");
    WaitFor("UILoadWindow");
    ASSERT_TRUE(RunUntil([] { return Windows().HasWindowShown(WindowID_Menu); }, 60));
    EXPECT_EQ(Tip(), GameUtility::GetText("LoadFail"));
    Wait(1.1);
    EXPECT_TRUE(IsInView(9));
    EXPECT_EQ(Marks(9), "colour play");

    cloud.SetFault(CloudServer::Fault::None);
    Tap("Level_9");
    WaitForPlay();
}

TEST_F(LevelListTest, OnlyAWatchedVideoOpensAnAdLevel) {
    MakeAdLevel(8);
    host.On(SystemDefine::IncentiveVideo, R"({"return": false})");
    TapCard(8);
    Tap("UIUnlockLevelWindow/adUnlock");
    EXPECT_EQ(Tip(), GameUtility::GetText("AdsNotReady"));
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10007, "Contexts": ["", "", "08_station"]})");
    Frames(3);
    EXPECT_EQ(Marks(8), "grey adImg") << "nobody has asked for that video";

    Restart();
    Start();
    MakeAdLevel(8);
    TapCard(8);
    Tap("UIUnlockLevelWindow/adUnlock");
    WaitForPlay();
    EXPECT_FALSE(Find("UIUnlockLevelWindow"));
    EXPECT_EQ(SystemDefine::I().CurrentLevelID, 8);
    EXPECT_TRUE(Reported("e3sdvk"));
    Restart();
    Start();
    EXPECT_EQ(Marks(8), "colour play");
}

TEST_F(LevelListTest, WhatAnOfferUnlocksIsSavedEvenWhenTheListHasGone) {
    AddWindow(WindowID_UnlockLevel);
    MakeAdLevel(2);
    TapCard(2);
    const auto offer = ContextOf<UnlockLevelContextData>(WindowID_UnlockLevel);
    EXPECT_EQ(Concat(offer.id, " ", offer.levelName), "10007 02_garden");
    Windows().HideAllShownWindow(true);
    Frames();
    offer.unlockAction();
    Restart();
    Start();
    EXPECT_EQ(Marks(2), "colour play");
}

TEST_F(LevelListTest, ASecondTapWhileTheVideoComesIsNoRefusal) {
    MakeAdLevel(2);
    host.Silence(SystemDefine::IncentiveVideo);
    TapCard(2);
    Tap("UIUnlockLevelWindow/adUnlock");
    ASSERT_TRUE(AdManager::I().IsShowingAd());
    Tap("UIUnlockLevelWindow/adUnlock");
    EXPECT_EQ(Tip(), "");
}

TEST_F(LevelListTest, ALateVideoOpensItsLevelBehindTheShop) {
    MakeAdLevel(2);
    host.Silence(SystemDefine::IncentiveVideo);
    TapCard(2);
    Tap("UIUnlockLevelWindow/adUnlock");
    Windows().CloseWindow(WindowID_UnlockLevel);
    WaitUntilGone("UIUnlockLevelWindow");
    Tap("UIMenuWindow/Shop");
    WaitFor("UIShop2Window");
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10007})");
    Wait(1);
    EXPECT_TRUE(Find("UIShop2Window"));
    Back();
    WaitUntilGone("UIShop2Window");
    EXPECT_EQ(Marks(2), "colour play");
}

TEST_F(LevelListTest, ALevelThatALateVideoHasPassedSaysSo) {
    PassLevels(1);
    AdManager::I().RegistVideoAction(AdDefine::AD_NextLevel_Decode, Owner::None(), [] { Level(2).passLevel = true; });
    GameUtility::SendADMessageButtonClick(AdDefine::AD_NextLevel_Decode, {});
    EXPECT_TRUE(RunUntil([] { return Marks(2) == "colour passed"; }, 3)) << Marks(2);
}

TEST_F(LevelListTest, TheRewardForThreeStarsIsTakenOnlyByItsVideo) {
    Level(1).starCount = 3;
    PassLevels(2);
    AddWindow(WindowID_Package);
    Card(1).Child("package")->SetActive(true); // its experiment is off
    Tap("Level_1/package");
    const auto offer = ContextOf<PackageContextData>(WindowID_Package);
    EXPECT_EQ(offer.levelStr + " " + offer.AdjustStr, "12-1-2 findObj-f-1");
    EXPECT_TRUE(Reported("findObj-f-1-click"));

    offer.closeCallback(false);
    EXPECT_FALSE(Level(1).packageAcquired);
    offer.closeCallback(true);
    EXPECT_TRUE(Reported("findObj-f-1-video"));
    EXPECT_FALSE(Find("Level_1/package"));
    Restart();
    Start();
    EXPECT_TRUE(Level(1).packageAcquired);
}

TEST_F(LevelListTest, APurchaseOpensEveryAdLevelAtOnce) {
    MakeAdLevel(8);
    MakeAdLevel(9);
    host.Send(SystemDefine::PurchaseCode, 0, SystemDefine::sku_vip);
    Frames(3);
    EXPECT_EQ(Marks(7) + ", " + Marks(8) + ", " + Marks(9), "grey lockImg, colour play, colour play");
}

TEST_F(LevelListTest, AWideWindowCutsNothingAboveTheFirstCards) {
    Screen::I().pixelSize = {1600, 900};
    Menu().GotoTargetPanel(PanelID::FindObj);
    Wait(1.1);
    EXPECT_LE(WaitFor("FindObjRect/BigMapEntrance").WorldBounds().max.y,
              WaitFor("FindObjRect/List/Viewport").WorldBounds().max.y);
}

TEST_F(LevelListTest, HouseAdsStandAmongTheLeadingFreeLevels) {
    Config().findObjConfig[6].adUnlock = true;
    const std::pair<int, const char*> cases[] = {
        {0, "A123A456789"}, {2, "12A345A6789"}, {6, "123456789"}, {101, "123456789"}};
    for (const auto& [offset, order] : cases) {
        const Json list = *Json::Parse(Concat(R"({"interval": [2, 2], "offset": )", offset, R"(, "ads": [
            {"image": "ui/gift", "link": "https://example.com", "texts": {"en": {"Caption": "Tiles"}}}]})"));
        BlockAdManager::I().Ads = BlockAds::Read(list, AdFilter({}));
        BlockAdManager::I().adsReady = true;
        ShowMenuAgain();
        EXPECT_EQ(Order(), order);
    }
}

TEST_F(LevelListTest, TheHostPlacesAndTakesAwayItsOwnCards) {
    const FakeHttp& web = FakeHttp::Install();
    const struct {
        int key;
        int slot;
        const char* text;
        const char* order;
    } steps[] = {
        {1001, 0,
         R"({"tag": "findobj_free", "adList": [{"position": 99, "image": "../Props"},
             {"position": 2, "name": "Tiles", "image": "https://example.com/a.png"}]})",
         "12A3456789A"},
        {1001, 0, R"({"tag": "findobj_ad", "adList": [{"position": 0}]})", "12A3456789A"},
        {1001, 0, "{broken", "12A3456789A"},
        {1002, 99, R"({"tag": "findobj_free"})", "12A3456789"},
        {1002, 2, R"({"tag": "findobj_free", "adInfo": {"name": "Dots"}})", "12A3456789"},
        {1002, -4, R"({"tag": "findobj_free", "adInfo": {}})", "A1A23456789"},
        {1001, 0, R"({"tag": "findobj_free"})", "123456789"},
    };
    for (const auto& step : steps) {
        host.Send(step.key, step.slot, step.text);
        Frames(3);
        EXPECT_EQ(Order(), step.order) << step.text;
    }
    ASSERT_EQ(web.transfers.size(), 1u);
    EXPECT_EQ(web.transfers[0]->request.url, "https://example.com/a.png");
}

TEST_F(LevelListTest, OnlyFreePicturesOfTimedModesCountDown) {
    const NormalLevelConfig& level = Config().decodeConfig.back().levels.front();
    AcquirePicHelper::SetDecodeAcquireState(level.assetName, AcquireState::InTiming);
    const struct {
        const char* group;
        bool free;
        bool countsDown;
        bool unlocksInSave;
    } cases[] = {{"Decode", true, true, true},
                 {"ClassicPuzzle", true, true, true},
                 {"Decode", false, false, true},
                 {"FixGame", true, false, false}};
    for (const auto& c : cases) {
        const auto entry = Config().GetWebLevelInfo_DecodeForName(level.assetName);
        entry->unlockLevel = false;
        LevelItemData data;
        data.ResetConfig(4, c.free, false, c.group, level);
        data.Unlock();
        EXPECT_EQ(data.OnCountdown, c.countsDown) << c.group;
        EXPECT_EQ(entry->unlockLevel, c.unlocksInSave) << c.group;
    }
}

TEST_F(LevelListTest, AChapterShowsItsFirstLevelUnlessItIsTheFreeOne) {
    files::Replace(ResourcesUtils::GetSavedPathByName(ResourcesUtils::GetLevelShowingCompletelyName("a", "FindHide")),
                   Pixels{2, 2, std::vector<uint8_t>(16, 255)}.EncodePng());
    for (const bool free : {true, false}) {
        ChapterItemData chapter({.free = free, .levels = {{.showingImgName = "a"}, {.showingImgName = "b"}}});
        int calls = 0;
        chapter.RegisterSpriteAction(&chapter, [&] { ++calls; });
        chapter.ChangeInfo(true, false);
        chapter.ChangeInfo(true, false);
        EXPECT_EQ(RunUntil([&] { return chapter.texture != nullptr; }, 3), !free);
        EXPECT_EQ(calls, free ? 0 : 1);
    }
}

} // namespace
} // namespace vistrel

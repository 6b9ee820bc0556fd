// The lists of find hidden and decode, and the ways to unlock their levels.

#include "core/base/KeyValueUtils.h"
#include "core/base/PropConfig.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelRecords.h"
#include "core/content/TexturePool.h"
#include "core/time/TimeUtility.h"
#include "engine/draw/Screen.h"
#include "host/NativeRecords.h"
#include "modes/level/lists/LevelCard.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/MenuTest.h"
#include "shell/player/AcquirePicHelper.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/MuseumContexts.h"

namespace vistrel {
namespace {

class ChaptersTest : public MenuTest {
public:
    void SetUp() override { StartOn(PanelID::FindHide); }

    void OpenChapter(int id) {
        Windows().HideAllShownWindow(true);
        Windows().ShowWindow(WindowID_Chapter, ChapterContextData{.chapterId = id});
        Wait(0.5);
    }

    static bool IsUnlocked(int chapter, int level) {
        return Config()
            .GetWebLevelInfo_FindHideForName(Config().GetWebAssetConfig_FindHide(chapter, level)->assetName)
            ->unlockLevel;
    }

    void Skip(double seconds) {
        clock->Skip(seconds);
        TimeUtility::UpdateTime();
        Wait(1.2);
    }

    void HaveNoVideo() { host.On(ConnectionRetain::HasIncentiveVideo, R"({"return": false})"); }

    static const NormalLevelConfig& MuseumLevel() {
        for (const DecodeChapterConfig& chapter : Config().decodeConfig)
            for (const NormalLevelConfig& level : chapter.levels)
                if (level.adUnlock)
                    return level;
        throw std::runtime_error("no decode level is opened by the museum");
    }
};

TEST_F(ChaptersTest, AChapterOpensWithTheStarsOfTheOneBefore) {
    const ChapterConfig& second = *Config().GetChapterConfig_FindHide(4);
    ScrollTo(WaitFor("Chapter_4"));
    Tap("Chapter_4");
    EXPECT_EQ(Tip(), Format("Earn {0} stars in chapter 1 to unlock this.", second.unlockStar));

    for (const NormalLevelConfig& level : Config().GetChapterConfig_FindHide(3)->levels)
        Config().GetWebLevelInfo_FindHideForName(level.assetName)->starCount = 3;
    ShowMenuAgain();
    Tap("Chapter_4");
    EXPECT_EQ(TextOf(WaitFor("UIChapterWindow/title")), "Chapter 2");
    Back();
    WaitFor("FindHideRect");
}

TEST_F(ChaptersTest, ANewPlayerSeesTheBannersFromTheSecondDay) {
    KeyValueUtils::SetInt(SystemDefine::Player_Type, 1);
    KeyValueUtils::DeleteKey(PlayerDataHelper::NEW_START_GAME_TIME); // then the first look at them counts
    ShowMenuAgain();
    EXPECT_FALSE(Find("Chapter_1") || Find("Chapter_2"));
    Skip(86401);
    ShowMenuAgain();
    EXPECT_TRUE(Find("Chapter_1") && Find("Chapter_2"));
}

TEST_F(ChaptersTest, ADailyPictureComesWithTimeAndTheNextForAVideo) {
    OpenChapter(1);
    EXPECT_TRUE(TextOf(*Find("Level_1/acquireText")).starts_with("04:59:"));
    EXPECT_EQ(TextOf(*Find("Level_1/title")) + ", " + TextOf(*Find("Level_1/hint")), "Level 1, Locked");
    EXPECT_FALSE(Find("Level_2"));

    Skip(AcquirePicHelper::secondsPerPicture);
    EXPECT_EQ(TextOf(*Find("Level_1/acquireBtn")), "Collect");
    Tap("Level_2/acquireBtn");
    WaitFor("Level_2/redImg");
    EXPECT_FALSE(IsUnlocked(1, 2)) << "the video only ends the wait";
    Tap("Level_1/acquireBtn");
    EXPECT_FALSE(Find("Level_1/acquire"));

    Restart();
    Start();
    EXPECT_TRUE(IsUnlocked(1, 1));
}

TEST_F(ChaptersTest, TheThirdDailyPictureWaitsUntilAnotherIsTaken) {
    OpenChapter(1);
    Skip(2 * AcquirePicHelper::secondsPerPicture);
    Skip(AcquirePicHelper::secondsPerPicture);
    EXPECT_EQ(TextOf(*Find("Level_3/acquire")), "00:00:00\nGet it now");
    Tap("Level_1/acquireBtn");
    EXPECT_EQ(TextOf(*Find("Level_3/acquireBtn")), "Collect");
}

TEST_F(ChaptersTest, AVideoThatEndsAfterTheChapterHasGoneStillUnlocksItsLevel) {
    OpenChapter(2);
    host.Silence(SystemDefine::IncentiveVideo);
    Tap("Level_2");
    Tap("UIUnlockLevelWindow/adUnlock");
    ShowMenuAgain();
    const std::string asset = Config().GetWebAssetConfig_FindHide(2, 2)->assetName;
    host.Send(SystemDefine::IncentiveVideo, 1, Concat(R"({"VideoName": 10006, "Contexts": ["", "", ")", asset, "\"]}"));
    Frames(3);
    EXPECT_TRUE(IsUnlocked(2, 2));
    EXPECT_FALSE(IsUnlocked(2, 1) || Find("FindHideGameWindow"));
}

TEST_F(ChaptersTest, WithoutAVideoAMagnifierUnlocksAndClosingBringsTheOfferBack) {
    HaveNoVideo();
    PropsHelper::SetProp(PropID::Glass, 0);
    OpenChapter(2);
    Tap("Level_1");
    Tap("UIUnlockLevelWindow/adUnlock");
    Tap("UIUnlockLevelByPropWindow/Close");
    Tap("UIUnlockLevelWindow/adUnlock");
    Tap("UIUnlockLevelByPropWindow/PropUnlock");
    WaitFor("UIShop2Window");
    EXPECT_FALSE(IsUnlocked(2, 1));
    Windows().CloseWindow(WindowID_Shop2Window);

    PropsHelper::SetProp(PropID::Glass, 2);
    Tap("UIUnlockLevelByPropWindow/PropUnlock");
    WaitUntilGone("UIUnlockLevelByPropWindow");
    EXPECT_FALSE(Find("UIUnlockLevelWindow"));
    EXPECT_TRUE(Find("UIChapterWindow/Level_1/play"));
    EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());

    Restart();
    Start();
    EXPECT_TRUE(IsUnlocked(2, 1));
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
}

TEST_F(ChaptersTest, NoMagnifierIsTakenForAPictureWhoseTimeHasComeMeanwhile) {
    HaveNoVideo();
    OpenChapter(1);
    Tap("Level_1/acquireBtn");
    WaitFor("UIUnlockLevelByPropWindow/PropUnlock");
    Skip(AcquirePicHelper::secondsPerPicture);
    EXPECT_FALSE(Find("UIUnlockLevelByPropWindow"));
    EXPECT_EQ(TextOf(*Find("Level_1/acquireBtn")), "Collect");
}

TEST_F(ChaptersTest, TheMagnifierOfferAsksForAVideoEveryThreeSecondsUntilThereIsOne) {
    HaveNoVideo();
    Windows().ShowWindow(WindowID_UnlockLevelByPropWindow, UnlockLevelByPropWContextData{});
    host.ClearTraffic();
    Wait(7);
    EXPECT_EQ(host.Count(ConnectionRetain::HasIncentiveVideo), 2);
    host.On(ConnectionRetain::HasIncentiveVideo, R"({"return": true})");
    Wait(7);
    EXPECT_EQ(host.Count(ConnectionRetain::HasIncentiveVideo), 3);
}

TEST_F(ChaptersTest, TheHostFillsTheAdSectionBelowTheDifferences) {
    Config().differentConfig[1].adUnlock = true;
    Menu().GotoTargetPanel(PanelID::Different);
    Wait(0.5);
    EXPECT_TRUE(Find("DifferentRect/Level_3") && !Find("DifferentRect/Level_2"));
    host.Send(SystemDefine::ADListCode, 0, R"({"tag": "different_ad", "adList": [{"position": 1, "name": "Tiles"}]})");
    host.Send(SystemDefine::RefreshADCode, 1, R"({"tag": "different_ad"})");
    Node& end = WaitFor("DifferentRect/UncompleteItem");
    ScrollTo(end);
    const Node& last = WaitFor("DifferentRect/" + LevelCard::NameOf(Config().differentConfig.back().levelID));
    const Node& card = WaitFor("DifferentRect/FindHideADItem");
    const auto place = [](const Node& cell) { return std::pair{-cell.Position().y, cell.Position().x}; };
    EXPECT_LT(place(last), place(card));
    EXPECT_LT(place(card), place(end));

    ShowMenuAgain();
    EXPECT_FALSE(Find("DifferentRect/FindHideADItem"));
}

TEST_F(ChaptersTest, ALongChapterKeepsAtMostTenCardsAndLeaksNoPreview) {
    std::vector<NormalLevelConfig>& levels = Config().findHideConfig.at(2).levels;
    levels.resize(60, levels.front());
    for (int id = 0; NormalLevelConfig & level : levels)
        level.levelID = ++id;
    OpenChapter(3);
    std::set<std::string> seen;
    for (int drags = 0; drags < 40 && !seen.contains("Level_60"); ++drags) {
        Drag(*Find("UIChapterWindow/Viewport"), {0, 800});
        for (const LevelCard* card : Find("UIChapterWindow")->GetAll<LevelCard>(false)) {
            EXPECT_EQ(card->GetNode().name, LevelCard::NameOf(card->Data().m_LevelID));
            seen.insert(card->GetNode().name);
        }
        ASSERT_LE(Find("UIChapterWindow")->GetAll<LevelCard>().size(), 10u);
    }
    EXPECT_GE(seen.size(), 58u);
    Windows().HideWindowDirectly(WindowID_Chapter);
    Frames(2);
    EXPECT_EQ(TexturePool::Count(), 0);
}

TEST_F(ChaptersTest, AShortChapterFillsAWideWindow) {
    OpenChapter(3);
    for (const Vec2 size : {Vec2{1600, 900}, Vec2{2560, 1080}, Vec2{1280, 800}}) {
        SCOPED_TRACE(size.x);
        Screen::I().pixelSize = size;
        Wait(0.5);
        const Rect view = Find("UIChapterWindow/Viewport")->WorldBounds();
        const Rect first = Find("UIChapterWindow/Level_1")->WorldBounds();
        const Rect last = Find("UIChapterWindow/Level_3")->WorldBounds();
        EXPECT_NEAR(first.min.x - view.min.x, view.max.x - last.max.x, 0.05f);
        EXPECT_GT(last.max.x - first.min.x, 0.8f * view.Size().x);
        EXPECT_GT(first.min.y, view.min.y);
    }
}

TEST_F(ChaptersTest, TheMuseumsDecodeLevelsAppearLateAndARefusedVideoUnlocksNothing) {
    const NormalLevelConfig& level = MuseumLevel();
    const std::string card = "DecodeRect/" + LevelCard::NameOf(level.levelID);
    const auto goToLevel = [&] {
        Windows().ShowWindow(WindowID_UnlockLevelByMuseumWindow,
                             UnlockLevelByMuseumContextData{.type = 3, .index = level.levelID});
        Tap("UIUnlockLevelByMuseumWindow/Go");
        WaitUntilGone("UIUnlockLevelByMuseumWindow");
    };
    goToLevel();
    EXPECT_TRUE(Find("DecodeRect") && !Find(card));

    PassDecodeLevels(13);
    Menu().ForceFreshCurrentRect();
    goToLevel();
    EXPECT_NE(TextOf(WaitFor(card + "/museumText")).find("Floor\u00A03"), std::string::npos);
    host.On(SystemDefine::IncentiveVideo, R"({"return": false})");
    Tap(card + "/museumADBtn");
    EXPECT_FALSE(Config().DecodeLevelUnlockd(level.levelID));

    host.On(SystemDefine::IncentiveVideo, "[]");
    Tap(card + "/museumADBtn");
    host.Send(SystemDefine::IncentiveVideo, 1,
              Concat(R"({"VideoName": 10011, "Contexts": ["", "", ")", level.levelID, "\"]}"));
    WaitFor(card + "/play");
}

TEST_F(ChaptersTest, WithoutAVideoAMagnifierOpensALevelOfTheMuseum) {
    const std::string card = "DecodeRect/" + LevelCard::NameOf(MuseumLevel().levelID);
    HaveNoVideo();
    PropsHelper::SetProp(PropID::Glass, 1);
    PassDecodeLevels(15);
    Menu().GotoTargetPanel(PanelID::Decode);
    Menu().MoveToTargetItemPos(MuseumLevel().levelID);
    Wait(1.1);
    Tap(card + "/museumADBtn");
    Wait(1);
    Tap("UIUnlockLevelByPropWindow/PropUnlock");
    WaitFor(card + "/play");
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 0);
}

TEST_F(ChaptersTest, WithNothingToPlayTheListStaysAtItsTop) {
    PassDecodeLevels(15);
    Menu().GotoTargetPanel(PanelID::Decode);
    Wait(1.1);
    EXPECT_EQ(Find("DecodeRect/FreeLayout")->Position().y, 0);
}

} // namespace

} // namespace vistrel

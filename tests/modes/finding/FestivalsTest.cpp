#include "core/base/DateTime.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/audio/SilentSoundDevice.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/finding/festivals/FestivalItems.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/bars/FestivalLevelList.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

constexpr int hour = 3600;

class FestivalsTest : public StartedGameTest {
protected:
    void Enter(const Festival& festival) {
        UICenterMasterManager::I().HideAllShownWindow(false);
        UICenterMasterManager::I().ShowWindow(WindowID_FestivalChapter);
        Tap(festival.IsChristmas() ? "Chapter_2" : "Chapter_1");
        Wait(0.5);
    }
    // A digit for each level: 1 when it is open.
    static std::string Open(const Festival& festival) {
        std::string digits;
        for (const LevelItemData& level : festival.ReadLevels())
            digits += level.m_Unlock ? '1' : '0';
        return digits;
    }
    std::string Music() {
        Wait(2);
        return SilentSoundDevice::Current().Audible().at(0);
    }
    void Skip(double seconds) {
        clock->Skip(seconds);
        Wait(1.1);
    }
    void StartGuide(int id, const char* entrance) {
        Node& list = Scene::Root().GetAll<FestivalLevelList>().at(0)->GetNode();
        list.Child(entrance)->SetActive(true);
        GameCenterController::I().GetTutorialWindow().ShowWindow({.index = id});
        WaitFor("UITutorialWindow/handImg");
    }
};

// A game that is started 100,000 seconds before Christmas becomes free.
class BeforeChristmasTest : public FestivalsTest {
    void SetUp() override {
        clock->SetUtcMillis(DateTime(2021, 12, 5).Millis() - 100'000'000);
        FestivalsTest::SetUp();
    }
};

TEST_F(FestivalsTest, APuzzleOfAFestivalIsSavedThereAndLeadsBackThroughBothLists) {
    ConfigurationManager& config = ConfigurationManager::I();
    NormalLevelConfig& first = config.halloweenLevelConfig.front();
    config.GetWebLevelInfo_FestivalForName(first.assetName)->levelName = "CP07_reef";
    first.assetName = "CP07_reef";
    first.gameType = GameType::ClassicPuzzle;
    Enter(Festival::halloween);
    EXPECT_EQ(Open(Festival::halloween), "100");
    Tap("Level_2");
    WaitFor("UITooltipWindow");

    Tap("Level_1");
    ScriptVocabulary::Mode& puzzle = ScriptVocabulary::I().modes.at("classicpuzzle");
    ASSERT_TRUE(RunUntil(puzzle.isInPlay));
    puzzle.solve(*this);
    Tap("UIGameSuccessBWindow/Menu");
    WaitFor("UIHalloweenThemeWindow/Level_1/passed");
    EXPECT_EQ(Open(Festival::halloween), "110");
    EXPECT_FALSE(config.GetWebLevelInfo_DecodeForName("CP07_reef")->passLevel);
    Back();
    Tap("UIFestivalChapterWindow/close");
    WaitFor("UIMenuWindow");
}

TEST_F(FestivalsTest, TheFreeLevelsOfChristmasOpenByTheClockOrForAVideo) {
    Enter(Festival::christmas);
    EXPECT_EQ(Music(), "bgm_christmas");
    EXPECT_EQ(Open(Festival::christmas), "100000");
    Skip(2 * hour + 30);
    EXPECT_TRUE(TextOf(WaitFor("Level_4/Plate")).starts_with("03:59:")) << TextOf(WaitFor("Level_4/Plate"));
    Skip(4 * hour);
    WaitFor("Level_4/play");

    ScrollTo(WaitFor("Level_4/Card"));
    Drag(WaitFor("UIChristmasThemeWindow/List"), {0, 500});
    host.Silence(SystemDefine::IncentiveVideo);
    Tap("Level_5/ADGetBtn");
    Tap("UIChristmasThemeWindow/close");
    EXPECT_EQ(Open(Festival::christmas), "100100");
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10049, "Contexts": ["", "5"]})");
    EXPECT_EQ(Music(), "bgm");
    StartAgain();
    EXPECT_EQ(Open(Festival::christmas).substr(3), "110") << "the video was granted after the list had gone";
}

TEST_F(BeforeChristmasTest, TheListCountsDownAndAVideoThenOpensAll) {
    Enter(Festival::christmas);
    EXPECT_EQ(Trim(TextOf(WaitFor("Level_1/Plate"))), "1d 3h left");
    Tap("Level_2/ADGetBtn");
    WaitFor("Level_2/play");
    EXPECT_EQ(Open(Festival::christmas), "010000");
    Skip(100'000);
    WaitFor("Level_3/play");
    EXPECT_EQ(Open(Festival::christmas), "111111");
    EXPECT_EQ(FestivalLevelItem::TimeText(24 * hour - 1), "23:59:59");
}

TEST_F(BeforeChristmasTest, TheGuideTellsTheWait) {
    StartGuide(16, "Christmas");
    Tap("FestivalLevelList/Christmas");
    Wait(2);
    EXPECT_NE(TextOf(WaitFor("UITutorialWindow/HeadDialog")).find("1d 3h"), std::string::npos);
    TapAt(MiddlePixel(WaitFor("UIChristmasThemeWindow")));
    WaitUntilGone("UITutorialWindow");
}

TEST_F(FestivalsTest, TheChapterGuideOnlyPointsAndTheHalloweenGuideLeadsIn) {
    StartGuide(17, "FestivalChapter");
    Wait(1.5);
    TapAt(MiddlePixel(WaitFor("FestivalLevelList/FestivalChapter")));
    WaitUntilGone("UITutorialWindow");
    EXPECT_FALSE(Find("UIFestivalChapterWindow"));

    StartGuide(15, "Halloween");
    Tap("FestivalLevelList/Halloween");
    WaitUntilGone("UITutorialWindow");
    WaitFor("UIHalloweenThemeWindow/Level_1/play");
}

} // namespace
} // namespace vistrel

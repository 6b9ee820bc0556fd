#include "modes/challenge/ChallengeTest.h"

#include "core/content/ResourcesUtils.h"
#include "engine/base/Random.h"
#include "modes/challenge/endless/InfiniteGameWindow.h"
#include "modes/challenge/endless/SpawnItem.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

using Packer = RectangleArrangeNew;

SpritePtr Picture(std::string name, float width, float height) {
    return std::make_shared<Sprite>(Sprite{.name = std::move(name), .area = {{}, {width, height}}});
}

using PackerTest = GameTest;

TEST_F(PackerTest, FiftySeedsNeverOverlapOrLeaveTheBoard) {
    constexpr std::string_view guided[] = {"0", "1"};
    const Rect board{{10, 10}, {4310, 1390}};
    for (int seed = 0; seed < 50; ++seed) {
        SCOPED_TRACE(seed);
        Random::Seed(seed);
        std::vector<SpritePtr> pictures;
        for (int i = 0; i < 150; ++i)
            pictures.push_back(Picture(Concat(i), Random::Range(40, 200), Random::Range(40, 200)));
        const auto placed = Packer::Arrange(pictures, {{4320, 1400}, 30, seed % 2 ? 70 : 25, 10, guided, 100, 30});
        ASSERT_GT(placed.size(), 90u);
        EXPECT_EQ(placed[25].sprite->name, "0");
        EXPECT_EQ(placed[50].sprite->name, "1");

        std::vector<Rect> areas;
        for (const SpawnItemData& item : placed) {
            const Rect area{item.position, item.position + item.Footprint()};
            ASSERT_TRUE(board.Contains(area.min) && board.Contains(area.max));
            ASSERT_TRUE(std::ranges::none_of(areas, [&](const Rect& other) { return area.Overlaps(other); }));
            areas.push_back(area);
        }
    }
}

TEST_F(PackerTest, APictureIsTurnedOnlyWhenItMustBe) {
    const SpritePtr wide[] = {Picture("wide", 100, 40)};
    const auto first = [&](Vec2 region) {
        const auto placed = Packer::Arrange(wide, {region, 1, 10, 5, {}, 3, 0});
        return placed.empty() ? "none" : placed[0].rotation ? "turned" : "upright";
    };
    EXPECT_STREQ(first({130, 200}), "upright");
    EXPECT_STREQ(first({129, 200}), "turned");
    EXPECT_STREQ(first({69, 200}), "none");
}

TEST_F(PackerTest, AShortLineJoinsTheNearerOfItsDeeperNeighbours) {
    using Lines = std::vector<Packer::Line>;
    const std::pair<Lines, Lines> cases[] = {
        {{{0, 50, 100}, {100, 0, 30}, {130, 50, 100}}, {{0, 50, 130}, {130, 50, 100}}},
        {{{130, 40, 100}, {0, 50, 100}, {100, 0, 30}}, {{0, 50, 100}, {100, 40, 130}}},
        {{{0, 50, 100}, {100, 0, 31}}, {{0, 50, 100}, {100, 0, 31}}},
        {{{0, 50, 100}, {100, 60, 30}}, {{0, 50, 100}, {100, 60, 30}}},
    };
    for (auto [lines, merged] : cases) {
        Packer::RefreshMainLine(lines, 30);
        EXPECT_EQ(lines, merged);
    }
}

TEST_F(PackerTest, AReplacementIsAnotherPictureThatFits) {
    const SpritePtr pictures[] = {Picture("shown", 100, 40), Picture("tall", 30, 90), Picture("large", 50, 50)};
    const SpawnItemData shown{{7, -9}, pictures[0], false};
    const auto replacement = Packer::GenerateNewSpawnItemData(pictures, shown);
    ASSERT_TRUE(replacement);
    EXPECT_EQ(replacement->sprite->name, "tall");
    EXPECT_TRUE(replacement->rotation);
    EXPECT_EQ(replacement->position, shown.position);
    EXPECT_FALSE(Packer::GenerateNewSpawnItemData(pictures, *replacement));
}

class EndlessTest : public ChallengeTest {
public:
    InfiniteGameWindow& Open() { return Play<InfiniteGameWindow>(WindowID_FifthMode); }

    void FinishLevel(const InfiniteGameWindow& game) {
        for (const int index = game.LevelIndex(); game.LevelIndex() == index;)
            FindEndlessThings(*this, 1);
    }

    void TapUnwanted(const InfiniteGameWindow& game) {
        const Rect screen = Rect{{}, Screen::I().pixelSize}.Shrunk({50, 0, 50, 0});
        for (const SpawnItem* item : game.Items())
            if (item->IsValid() && !game.IsWanted(*item) && screen.Contains(MiddlePixel(item->GetNode())))
                return TapAt(MiddlePixel(item->GetNode()));
        FAIL() << "nothing unwanted is in view";
    }
};

TEST_F(EndlessTest, TheShippedThingsAllHavePicturesAndEveryTagHasSeveral) {
    const BundlePtr bundle =
        Bundle::Open(ResourcesUtils::GetLevelStreamingPathByName("publicspriteslice.vexel3d", "Common"));
    ASSERT_TRUE(bundle);
    EXPECT_EQ(bundle->Entries().size(), Config().spawnItemCfg_infinite.size());
    std::map<int, int> members;
    for (const SpawnItemConfig& thing : Config().spawnItemCfg_infinite) {
        EXPECT_TRUE(bundle->Find(thing.itemname, Bundle::Kind::Sprite)) << thing.itemname;
        for (const int tag : thing.tag)
            ++members[tag];
    }
    for (const auto& [tag, name] : Config().spawnItemNameDic)
        EXPECT_GE(members[tag], 4) << name.en;
}

TEST_F(EndlessTest, LevelsPayTheirBonusOnceAndEveryThirdBringsANewBoard) {
    InfiniteGameWindow& game = Open();
    const size_t firstBoard = game.Items().size();
    for (int level = 0; level < 3; ++level) {
        InPlay<InfiniteGameWindow>(WindowID_FifthMode);
        while (game.SecondsLeft() > 70)
            TapUnwanted(game);
        EXPECT_EQ(game.Items().size(), firstBoard);
        FinishLevel(game);
        const float before = game.SecondsLeft();
        Tap("continueBtn");
        WaitUntilGone("continueBtn");
        EXPECT_EQ(game.SecondsLeft(), std::min(120.f, before + Config().infiniteSpriteRefreshConfigs[level].bonusTime));
    }
    EXPECT_EQ(game.LevelIndex(), 3);
    EXPECT_GT(game.Items().size(), firstBoard);
    EXPECT_GT(game.Score(), 0);
}

TEST_F(EndlessTest, TheGuideEndsAndLeavesNoTapsThatCountOutsidePlay) {
    SystemDefine::ResetTutorial(endlessGuide);
    Windows().ShowWindow(WindowID_FifthMode);
    FindEndlessThings(*this, 2);
    InfiniteGameWindow& game = *Windows().GetGameWindowScript<InfiniteGameWindow>(WindowID_FifthMode);
    EXPECT_EQ(game.Score(), Config().infiniteSpriteRefreshConfigs[0].taskScore);
    WaitUntilGone("UITutorialWindow");
    EXPECT_FALSE(game.IsInGame()) << "the next task is still being announced";
    const float announced = game.SecondsLeft();
    TapUnwanted(game);
    EXPECT_EQ(game.SecondsLeft(), announced - 10);

    FinishLevel(game);
    const float seconds = game.SecondsLeft();
    TapUnwanted(game);
    Wait(2);
    EXPECT_EQ(game.LevelIndex(), 1);
    EXPECT_EQ(game.SecondsLeft(), seconds);
}

TEST_F(EndlessTest, APauseDuringATipNeitherStartsTheClockNorLetsTheTipStartIt) {
    InfiniteGameWindow& game = Open();
    while (game.IsInGame())
        FindEndlessThings(*this, 1);
    Tap("pauseButton");
    Tap("UIPauseWindow/Continue");
    WaitUntilGone("UIPauseWindow");
    EXPECT_FALSE(game.IsInGame());

    Tap("pauseButton");
    const float seconds = game.SecondsLeft();
    Wait(4);
    EXPECT_EQ(game.SecondsLeft(), seconds);
    Tap("UIPauseWindow/Continue");
    WaitUntilGone("UIPauseWindow");
    EXPECT_FALSE(game.IsInGame()) << "the tip stood still too";
    EXPECT_TRUE(RunUntil([&] { return game.IsInGame(); }, 5));
}

TEST_F(EndlessTest, TheScoreIsKeptAtGameOverAndAVideoBuysAMinute) {
    PropsHelper::SetProp(PropID::Glass, 1);
    InfiniteGameWindow& game = Open();
    Tap("glassTool");
    WaitFor("GlassToolShowingItem");
    Back();
    Tap("UIPauseWindow/Continue");
    WaitUntilGone("UIPauseWindow");
    FindEndlessThings(*this, 1);
    EXPECT_FALSE(game.HasMarkedItem());
    InPlay<InfiniteGameWindow>(WindowID_FifthMode);
    while (game.IsInGame())
        TapUnwanted(game);
    EXPECT_GT(game.Score(), 0);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(false), game.Score());
    const auto title = [this] { return TextOf(WaitFor("UIFifthGameOverWindow/Title")); };
    const std::string record = GameUtility::GetText("Perfert");
    EXPECT_EQ(title(), record);

    Tap("UIFifthGameOverWindow/adBtn");
    EXPECT_NEAR(InPlay<InfiniteGameWindow>(WindowID_FifthMode).SecondsLeft(), 60, 0.1);
    Tap("pauseButton");
    Tap("UIPauseWindow/Back");
    EXPECT_EQ(title(), record) << "the run's first end is no earlier run";
    Tap("UIFifthGameOverWindow/returnBtn");
    EXPECT_TRUE(Shows(WindowID_Menu));
}

TEST_F(EndlessTest, WhatTheMagnifierShowsStaysInViewInANewWindowSize) {
    Screen::I().pixelSize = {1920, 1080};
    InfiniteGameWindow& game = Open();
    const auto right = std::ranges::max_element(game.Items(), {}, [](const SpawnItem* item) {
        const float x = MiddlePixel(item->GetNode()).x;
        return item->IsValid() && x < 1900 ? x : 0;
    });
    game.MarkItem(static_cast<int>(right - game.Items().begin()));
    Wait(0.5);
    Screen::I().pixelSize = {1080, 1920};
    Wait(0.5);
    const float x = MiddlePixel((*right)->GetNode()).x;
    EXPECT_TRUE(x > 0 && x < 1080) << x;

    for (const Vec2 size : {Vec2{1920, 1080}, Vec2{1080, 1920}}) {
        Screen::I().pixelSize = size;
        Wait(0.5);
    }
    EXPECT_NEAR(MiddlePixel((*right)->GetNode()).x, x, 1);
}

TEST_F(EndlessTest, ARunThatIsBrokenOffLeavesNoScore) {
    InfiniteGameWindow& game = Open();
    FindEndlessThings(*this, 1);
    EXPECT_GT(game.Score(), 0);
    Tap("pauseButton");
    Tap("UIPauseWindow/Restart");
    InPlay<InfiniteGameWindow>(WindowID_FifthMode);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(false), 0);
}

TEST_F(EndlessTest, ARunCountsForTheWeekInWhichItEnds) {
    constexpr int lastWeek = 9999;
    PVPDataHelper::SetChallengeScore(lastWeek, false);
    InfiniteGameWindow& game = Open();
    FindEndlessThings(*this, 1);
    SkipSeconds(RankHelper::GetWeekRemainTime() + 1);
    const int score = game.Score();
    Tap("pauseButton");
    Tap("UIPauseWindow/Back");
    Tap("UIFifthGameOverWindow/returnBtn");
    ASSERT_TRUE(Shows(WindowID_Menu));
    StartAgain();
    EXPECT_GT(score, 0);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(true), score);
    EXPECT_EQ(PVPDataHelper::GetChallengeScore(false), lastWeek);
}

TEST_F(EndlessTest, AMissingBundleEndsOnTheMenu) {
    // The game is handed this asset, which looks in the wrong folder. A menu that hides later would drop it.
    Windows().HideAllShownWindow(true);
    ResourcesUtils::GetABAsset("publicspriteslice.vexel3d", "Nowhere");
    Windows().ShowWindow(WindowID_FifthMode);
    ASSERT_TRUE(Shows(WindowID_Tooltip));
    EXPECT_TRUE(IsShown(WindowID_Menu));
    EXPECT_FALSE(IsShown(WindowID_Load));
    EXPECT_TRUE(TextOf(WaitFor("UITooltipWindow")).starts_with(GameUtility::GetText("LoadFail")));
}

} // namespace
} // namespace vistrel::challenge

#include "MuseumTest.h"

#include "engine/draw/Screen.h"
#include "modes/museum/MuseumResources.h"
#include "modes/museum/page/PaintingListWindow.h"
#include "modes/museum/page/Widgets.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::museum {
namespace {

class MuseumPage : public MuseumTest {
public:
    // The exhibit on each table of the first floor, by the floors' save; 0 for none. The exhibits' save must agree.
    static std::vector<int> OnTheTables() {
        std::vector<int> ids;
        for (const int key : {1101, 1102, 1103}) {
            const TableInfo& table = Stand(key);
            ids.push_back(table.isPlace ? table.thingsInfo->id : 0);
            std::vector<int> claiming;
            for (const MuseumThingsInfo& thing : Config().webMuseumThingsInfos.infos)
                if (thing.isPlace && StandID::Key(thing.floorID, thing.tableID) == key)
                    claiming.push_back(thing.id);
            EXPECT_EQ(claiming, table.isPlace ? std::vector{ids.back()} : std::vector<int>()) << key;
        }
        return ids;
    }

    void OpenStand(int id) { Tap(Concat("Floor_1/Stand_", id, "/levelAndPutBtn")); }

    void TapCard(int thing, const char* button) {
        Node& node = WaitFor(Concat("Thing_", thing, "/", button));
        Wait(0.3);
        ScrollTo(node);
        Tap(node);
    }
};

TEST_F(MuseumPage, AFloorIsChargedOnceAndItsBuildingCanBeHurried) {
    Furnish(1);
    Config().GetWebMuseumFloorInfosForID(2)->time = 45 * 60;
    Profit().SetProfit(100'000);
    PropsHelper::SetProp(PropID::Timer, 5);
    Stand(1103).unlock = false;
    Enter();
    Page().GetFloorByID(2)->lockClick->Click();
    EXPECT_TRUE(TextOf(WaitFor("Floor_2/lockTip")).starts_with("Open every table and frame on floor 1"));
    Stand(1103).unlock = true;

    Page().GetFloorByID(2)->lockClick->Click();
    Button& confirm = *WaitFor("UIUnlockFloorWindow/confirm").Get<Button>();
    confirm.onClick.Emit();
    confirm.onClick.Emit();
    EXPECT_EQ(Balance(), 60'000);
    EXPECT_TRUE(Find("decorationBtn"));

    WaitFor("Floor_2/AddSpeedBtn").Get<Button>()->Click();
    Tap("propBtn");
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 4);
    EXPECT_NEAR(FloorUnlockHelper::GetFloorRemainTime(), 15 * 60, 5);
    Tap("UIMuseumReduceTimeWindow/adBtn");
    EXPECT_TRUE(RunUntil([&] { return FloorUnlockHelper::GetFloorRemainTime() <= 0; }));
    EXPECT_FALSE(Find("Floor_2/AddSpeedBtn")) << "there is nothing left to hurry";
    WaitFor("Floor_3");
    EXPECT_TRUE(Config().IsFloorUnlocked(2));
    WaitUntilGone("UIMuseumReduceTimeWindow");
}

TEST_F(MuseumPage, AFloorOpensOnTimeWhateverIsUpAndTellsOfItsLevels) {
    constexpr int built = 3;
    for (int level = 0; level < 13; ++level)
        Config().levelInfos_decode.infos.at(level)->unlockLevel = true;
    Furnish(built - 1);
    Config().GetWebMuseumFloorInfosForID(built)->showTime = true;
    FloorUnlockHelper::SetTargetTime(600);
    Enter();
    OpenStand(101);
    Skip(600);
    Wait(2.5);
    EXPECT_TRUE(Config().IsFloorUnlocked(built));
    EXPECT_TRUE(Find("UIUnlockLevelByMuseumWindow"));
}

TEST_F(MuseumPage, TheFifthFloorAddsNoSecondSixthAndTakesNoLongerThanItsTime) {
    Furnish(4);
    Config().GetWebMuseumFloorInfosForID(5)->showTime = true;
    Config().WriteMuseumFloorInfos();
    FloorUnlockHelper::SetTargetTime(1'000'000);
    Frames();
    StartAgain();
    ASSERT_EQ(Config().webMuseumFloorInfos.infos.size(), 6u);
    Enter();
    Skip(Config().GetWebMuseumConfig(5)->time);
    ASSERT_TRUE(RunUntil([] { return Config().IsFloorUnlocked(5); }));
    EXPECT_EQ(Config().webMuseumFloorInfos.infos.size(), 6u);
}

TEST_F(MuseumPage, AStandIsBoughtOnceByCoinsOrByAVideo) {
    Config().GetWebMuseumFloorInfosForID(1)->unlock = true;
    Profit().SetProfit(420);
    Enter();
    Tap("Stand_201/unlockButton");
    Button& confirm = *WaitFor("UIUnlockTableWindow/confirm").Get<Button>();
    Tap(confirm.GetNode());
    confirm.onClick.Emit();
    Page().GetStand(1, 201)->UnlockTable(false);
    EXPECT_EQ(Balance(), 20);

    Tap("Stand_103/unlockButton");
    Tap("UIUnlockTableWindow/confirm");
    EXPECT_FALSE(Stand(1103).unlock);
    Tap("UIUnlockTableWindow/getFree");
    EXPECT_TRUE(RunUntil([] { return Stand(1103).unlock; }));
    EXPECT_EQ(Balance(), 20);
}

TEST_F(MuseumPage, HoldingBuysLevelsWhileTheCoinsLast) {
    Furnish(1, 8);
    BigNum three;
    for (const int level : {8, 9, 10})
        three += BigNum(Config().GetWebMuseumBasicOutputConfig(1101, level)->upConsumption);
    Profit().SetProfit(three + 1);
    Enter();
    OpenStand(101);
    Wait(0.4);
    const Vec2 button = MiddlePixel(WaitFor("upLevelBtn"));
    Input::I().FeedPress(0, button);
    Frames(2);
    EXPECT_EQ(Stand(1101).level, 9);
    Wait(0.25);
    EXPECT_EQ(Stand(1101).level, 11) << "one each tenth of a second";
    Wait(0.5);
    Input::I().FeedRelease(0, button);
    Frames(2);
    EXPECT_EQ(Stand(1101).level, 11);
    EXPECT_EQ(Stand(1101).stage, 2);
    EXPECT_NEAR(Balance(), 1, 0.01);
    EXPECT_EQ(Page().paintingListWindow->GetState(), -1);
    EXPECT_TRUE(Find("upLevelDisabledBtn"));
    Profit().AddCoin(1'000'000);
    EXPECT_TRUE(Find("upLevelBtn")) << "a supervisor has brought coins";

    const Node& list = WaitFor("FreeLayout");
    const float zoomed = list.Position().y;
    Tap("PaintingListWindow/Close");
    Frames(2);
    EXPECT_GT(list.Position().y, zoomed / 10) << "it slides back";
    Wait(0.5);
    EXPECT_EQ(list.Position().y, 0);

    Stand(1101).level = 60;
    Profit().SetProfit(BigNum(Config().GetWebMuseumBasicOutputConfig(1101, 60)->upConsumption));
    OpenStand(101);
    EXPECT_TRUE(Find("FullLevel") && !Find("costLine"));
    Tap("upLevelBtn");
    EXPECT_EQ(Stand(1101).level, 60);
}

// In a wide window two floors lie side by side, and the panel opens beside its stand.
TEST_F(MuseumPage, AResizedWindowKeepsWhatThePlayerLooksAt) {
    Furnish(4);
    Enter();
    Page().MoveToTargetSite(4);
    Wait(0.5);
    Node& stand = WaitFor("Floor_4/Stand_103/levelAndPutBtn");
    const auto isInReach = [&] {
        const std::vector<Node*> hits = Input::I().RayCast(MiddlePixel(stand));
        return !hits.empty() && hits.front()->IsWithin(stand);
    };
    for (const bool isPanelOpen : {false, true}) {
        if (isPanelOpen)
            Tap(stand);
        Wait(0.5);
        for (const Vec2 size : {Vec2{1600, 900}, Vec2{800, 900}, Vec2{1280, 800}, Vec2{540, 960}}) {
            Screen::I().pixelSize = size;
            Frames(3);
            EXPECT_TRUE(isInReach()) << size.x << (isPanelOpen ? " with its panel" : "");
            EXPECT_LE(WaitFor("Floor_4").WorldBounds().Size().y, Page().GetNode().WorldBounds().Size().y) << size.x;
            if (Screen::I().IsWide())
                EXPECT_LE(WaitFor("FreeLayout").Position().y, 0) << "there is nothing below the street";
            const Vec2 third = MiddlePixel(WaitFor("Floor_3")), fourth = MiddlePixel(WaitFor("Floor_4"));
            EXPECT_EQ(third.y == fourth.y, Screen::I().IsWide()) << size.x;
        }
    }
}

TEST_F(MuseumPage, AnExhibitStandsOnOneStandAtMost) {
    Furnish(1);
    const std::vector<int> start = OnTheTables();
    const int a = start[0], b = start[1], c = start[2];
    Enter();
    OpenStand(101);
    Tap("Tab2");

    TapCard(b, "replaceBtn");
    EXPECT_EQ(OnTheTables(), (std::vector{b, a, c})) << "a swap";
    TapCard(b, "removeBtn");
    Tap("UIPaintingRemoveWindow/Close");
    EXPECT_EQ(OnTheTables(), (std::vector{b, a, c}));
    WaitUntilGone("UIPaintingRemoveWindow");
    TapCard(b, "removeBtn");
    Tap("UIPaintingRemoveWindow/neverHint");
    EXPECT_EQ(OnTheTables(), (std::vector{0, a, c}));
    WaitUntilGone("UIPaintingRemoveWindow");
    TapCard(c, "replaceBtn");
    Tap("UIPaintingTransferWindow/confirm");
    EXPECT_EQ(OnTheTables(), (std::vector{c, a, 0})) << "a move to an empty stand";
    WaitUntilGone("UIPaintingTransferWindow");
    TapCard(b, "putBtn");
    EXPECT_EQ(OnTheTables(), (std::vector{b, a, 0})) << "one from the store";
    TapCard(b, "removeBtn");
    Frames();
    StartAgain();
    EXPECT_EQ(OnTheTables(), (std::vector{0, a, 0})) << "no question this time";

    Enter();
    OpenStand(101);
    TapCard(c, "putBtn");
    EXPECT_EQ(OnTheTables(), (std::vector{c, a, 0})) << "an empty stand opens on its exhibits";
}

TEST_F(MuseumPage, ACompletedSetIsAnnouncedOnceAndPaysAtOnce) {
    Furnish(1);
    const GroupInfo set = Config().webMuseumThingsGroupConfig.front().infos.front();
    std::erase_if(Config().webGroupInfos.infos, [&](const GroupInfo& each) { return each.group_id == set.group_id; });
    Enter();
    EXPECT_FLOAT_EQ(Config().museumProfitSaveData.floorProfitDatas[1].thingBuff, set.multiply);
    Tap("UIMuseumGroupTipWindow/check");
    WaitUntilGone("UIMuseumGroupTipWindow");

    // The second set has one curio, and its level is still locked.
    Tap("Set_60/Thing_51018");
    EXPECT_TRUE(Find("PageA/noText"));
    EXPECT_FALSE(Find("PageA/previous"));
    Tap("PageA/next");
    WaitFor("PageB/complete");
    Tap("PageB/Close");
    Tap("UIMuseumThingGroupWindow/Close");
    WaitUntilGone("UIMuseumThingGroupWindow");
    Leave();
    Enter();
    EXPECT_FALSE(Find("UIMuseumGroupTipWindow"));
}

TEST_F(MuseumPage, TheHandbookLeadsToTheDecodeLevels) {
    Furnish(1);
    Config().GetWebLevelInfo_DecodeForName("15")->unlockLevel = true;
    Enter();
    Tap("groupBtn");
    Tap("Book_2");
    ScrollTo(WaitFor("Thing_52035"));
    Tap("Thing_52035");
    Tap("PageA/confirm");
    EXPECT_EQ(Menu().GetLastPanelID(), PanelID::Decode);
    WaitUntilGone("UIMuseumThingGroupWindow");
}

TEST_F(MuseumPage, ALookFromAVideoIsOwnedThenChosenAndOutlastsLevels) {
    Furnish(2, MuseumCommon::DecorationLevel);
    Stand(1102).level = MuseumCommon::DecorationLevel - 1;
    Enter();
    Tap("decorationBtn");
    Tap("Floor_1/Stand_102/DecorationLock");
    WaitFor("Floor_1/lockTip");
    OpenStand(101);
    Tap("Look_130010");
    ASSERT_TRUE(RunUntil([] { return Config().HasMuseumAppearanceID(130010); }));
    EXPECT_EQ(Stand(1101).stage, 4);
    Tap("Look_130011");
    EXPECT_EQ(Stand(1101).stage, 4) << "not earned";
    Wait(2.5);
    Tap("Look_130010");
    EXPECT_TRUE(Find("Look_130010/selectedImage"));
    Back(); // the stand's panel
    Wait(0.5);
    Back();
    WaitUntilGone("decoratBackBtn");
    Page().SetFloorAllTableUpLevel(1, 99, false);
    EXPECT_EQ(Stand(1101).level, 60);
    EXPECT_EQ(Stand(1101).stage, 5);
    EXPECT_EQ(Stand(1102).stage, 4);
}

TEST_F(MuseumPage, AGiftOfLevelsIsShownOnlyWhereAStandCouldRise) {
    constexpr int top = 60;
    Furnish(1, top);
    Stand(1101).level = top - 1;
    Enter();
    for (const bool show : {false, true})
        Page().SetFloorAllTableUpLevel(1, 2, show);
    EXPECT_EQ(TextOf(WaitFor("Floor_1/Stand_101/numRect")), "Lv.+1");
    EXPECT_FALSE(Find("Floor_1/Stand_102/numRect"));
}

TEST_F(MuseumPage, ItLoadsOnlyAfterAnUnloadAndCanBeLeftMeanwhile) {
    Furnish(2);
    Menu().GotoTargetPanel(PanelID::Museum);
    EXPECT_TRUE(Find("UIMuseumLoadWindow"));
    Leave();
    Wait(1);
    EXPECT_FALSE(Find("UIMuseumLoadWindow") || Find("MuseumRect"));
    EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());

    Enter();
    Wait(5);
    Tap("groupBtn");
    Windows().HideWindowDirectly(WindowID_Menu);
    EXPECT_FALSE(Windows().HasWindowShown(WindowID_MuseumThingGroupWindow));
    EXPECT_FALSE(MuseumResources::GetSpriteWithName("tablelevel_1"));
    GameCenterController::I().ReturnToMenuWindow();
    WaitFor("UIMuseumLoadWindow");
    WaitFor("Floor_1/AvatarRect");
}

TEST_F(MuseumPage, AGridOfSevenHasThreeRows) {
    auto& grid = Scene::Root().AddChild("Grid").Add<GridLayoutCtrl>();
    for (int i = 0; i < 7; ++i)
        grid.GetNode().AddChild("Cell");
    EXPECT_EQ(grid.Repaire(), 678);
}

TEST_F(MuseumPage, TheEventsShowsEndWithTheirActions) {
    Furnish(1);
    Enter();
    int done = 0;
    FloorItem& row = *Page().GetFloorByID(1);
    row.ShowStarStage([&] { ++done; });
    WaitFor("Floor_1/mubuAnimationTran/Stage");
    EXPECT_TRUE(RunUntil([&] { return done == 1; }));
    row.ShowDogAnimation([&] { ++done; });
    WaitFor("Floor_1/floor_unlock");
    WaitUntilGone("Floor_1/Dog");
    EXPECT_EQ(done, 2);
}

} // namespace
} // namespace vistrel::museum

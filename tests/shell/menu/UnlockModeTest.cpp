#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/ui/Image.h"
#include "shell/menu/MenuGuides.h"
#include "shell/menu/MenuTest.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

class UnlockModeTest : public MenuTest {
public:
    void SetUp() override {
        AddEveryMode();
        AddWindow(WindowID_FestivalChapter);
        SystemDefine::WriteTutorial(MenuGuides::decodeEnter);
        Start();
    }

    static std::string OpenModes() {
        const Props& props = Config().props;
        const bool allFinds = props.unlockFindHide && props.unlockFindObj && props.unlockDifferent;
        const bool festival = KeyValueUtils::GetInt(UnlockModeUtils::ShowedFestivalChapterKey) == 1;
        return Concat(allFinds ? "find" : "", props.unlockPvP ? " race" : "", props.unlockMuseum ? " museum" : "",
                      props.unlockDetective ? " detective" : "", festival ? " festival" : "");
    }

    static std::string Announced() {
        const Node* text =
            Find("UIUnlockModeWindow/Container") ? Find("UIUnlockModeWindow/Container")->Child("Text") : nullptr;
        return text ? TextOf(*text) : "";
    }
};

TEST_F(UnlockModeTest, PassedLevelsOpenAndAnnounceEachModeOnce) {
    const struct {
        int passed;
        const char* open;
        std::string announcement;
    } steps[] = {
        {0, "find race", ""},
        {2, "find race", ""},
        {3, "find race museum", "ABTestUnlock_2"},
        {4, "find race museum", ""},
        {5, "find race museum detective", "Unlock_tips_10"},
        {6, "find race museum detective", ""},
        {7, "find race museum detective festival", "Unlock_tips_13"},
        {8, "find race museum detective festival", ""},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.passed);
        PassDecodeLevels(step.passed);
        EXPECT_EQ(UnlockModeUtils::CheckAllGameModeUnlockState({}, true), !step.announcement.empty());
        EXPECT_EQ(OpenModes(), step.open);
        EXPECT_EQ(Announced(), step.announcement.empty() ? "" : GameUtility::GetText(step.announcement));
        Windows().HideWindowDirectly(WindowID_UnlockModeWindow);
    }
    EXPECT_FALSE(Find("BottomContainer/LockIcon"));

    Restart();
    Start();
    EXPECT_EQ(OpenModes(), "find race museum detective festival");
}

TEST_F(UnlockModeTest, AResultAnnouncesTheNewModeInPlaceOfItsOffer) {
    AddWindow(WindowID_Package);
    PassDecodeLevels(3);
    for (const auto& [button, expected] : {std::pair{"Later", "next"}, {"Goto", "museum"}}) {
        Config().props.unlockMuseum = false;
        std::string way;
        const GameSuccessCallback ways{.NextAction = [&] { way += "next"; }, .MuseumAction = [&] { way += "museum"; }};
        Windows().ShowWindow(WindowID_GameSuccessB,
                             GameSuccessContextData{.starCount = 3, .callback = ways, .packageStr = "a"});
        const Image& museum = *WaitFor("UIGameSuccessBWindow/Museum").Get<Image>();
        EXPECT_TRUE(museum.grey);
        WaitFor("UIUnlockModeWindow");
        EXPECT_FALSE(museum.grey);
        Tap(Concat("UIUnlockModeWindow/", button));
        Wait(1.5);
        EXPECT_EQ(way, expected);
        EXPECT_FALSE(Windows().HasWindowShown(WindowID_Package));
        ShowMenuAgain();
    }
}

TEST_F(UnlockModeTest, OnlyARecheckClosesAMode) {
    PassDecodeLevels(3);
    UnlockModeUtils::CheckAllGameModeUnlockState();
    PassDecodeLevels(2);
    UnlockModeUtils::CheckAllGameModeUnlockState();
    EXPECT_EQ(OpenModes(), "find race museum");

    GameCenterController::I().needRecheck = true;
    UnlockModeUtils::CheckAllGameModeUnlockState();
    EXPECT_FALSE(GameCenterController::I().needRecheck);
    EXPECT_TRUE(Find("museum/LockIcon"));
    Restart();
    Start();
    EXPECT_EQ(OpenModes(), "find race");
}

TEST_F(UnlockModeTest, AConditionOfZeroStillNeedsOneRecord) {
    Config().props = {};
    Config().levelInfos_decode.infos.clear();
    EXPECT_FALSE(UnlockModeUtils::CheckAllGameModeUnlockState());
    EXPECT_EQ(OpenModes(), "");
}

TEST_F(UnlockModeTest, TheAnnouncementSuitsItsAreaAndRunsOneChoice) {
    const struct {
        PlAreaID area;
        const char* icon;
        const char* button;
        const char* report;
        int bigMapState;
    } cases[] = {
        {PlAreaID::Art, "museum", "Goto", "artguide_go_button", 0},
        {PlAreaID::Art, "museum", "Later", "art_guide_later", 0},
        {PlAreaID::Christmas_2021, "christmas", "Goto", "festivalguide_go_button", 0},
        {PlAreaID::FindLarge, "big_map", "Goto", "bigmap_popup", UnlockModeUtils::reportCounting},
        {PlAreaID::FindLarge, "big_map", "Later", "not_findlarge", UnlockModeUtils::reportDone},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.report);
        host.ClearTraffic();
        std::string chosen;
        Windows().ShowWindow(WindowID_UnlockModeWindow,
                             UnlockModeContextData{.area_id = static_cast<int>(c.area),
                                                   .gotoCallBack = [&] { chosen += "Goto"; },
                                                   .closeCallBack = [&] { chosen += "Later"; }});
        EXPECT_TRUE(Find("ModeIcon")->Get<Image>()->sprite->name.ends_with(c.icon));
        EXPECT_EQ(Find("FestivalHeadIcon") != nullptr, c.area == PlAreaID::Christmas_2021);

        Tap(Concat("UIUnlockModeWindow/", c.button));
        WaitUntilGone("UIUnlockModeWindow");
        EXPECT_EQ(chosen, c.button);
        EXPECT_TRUE(Reported(c.report));
        EXPECT_EQ(UnlockModeUtils::GetOtherModeBtnReport(SubGameType::FindLarge), c.bigMapState);
    }
}

TEST_F(UnlockModeTest, TheTipOfANewModeLeadsToItsPanel) {
    Config().props.unlockDifferent = false;
    int closes = 0;
    EXPECT_TRUE(UnlockModeUtils::CheckDifferentModeUnlockState([&] { ++closes; }, true));
    Tap("UIUnlockModeTipWindow/Goto");
    WaitFor("DifferentRect");
    EXPECT_EQ(closes, 1);
    EXPECT_EQ(Windows().ShownWindows().size(), 1u);
}

TEST_F(UnlockModeTest, TheConditionTipShowsItsProgressAndLeavesByItself) {
    const struct {
        int done;
        int needed;
        float width;
    } cases[] = {{1, 3, 174}, {1, 100, 30}, {0, 5, 0}, {0, 0, 522}};
    for (const auto& c : cases) {
        Windows().ShowWindow(
            WindowID_UnlockModeConditionTipWindow,
            UnlockModeConditionTipWindowContextData{.currentConditoin = c.done, .needCondition = c.needed});
        const Node& fill = *Find("Process/Fill");
        EXPECT_NEAR(fill.Get<Image>()->fillAmount * fill.Size().x, c.width, 0.1);
        Wait(2.9);
        EXPECT_EQ(TextOf(WaitFor("ProcessText")), Concat(c.done, "/", c.needed));
        Wait(0.6);
        EXPECT_FALSE(Find("ProcessText"));
    }
}

TEST_F(UnlockModeTest, AnAcceptedPromptReportsWhatThePlayerDidNext) {
    const std::pair<std::vector<bool>, std::string> cases[] = {
        {{false, true}, ""}, {{true, true, false}, "go_findlarge_play"}, {{true, false, true}, "go_findlarge_other"}};
    for (const auto& [shows, report] : cases) {
        host.ClearTraffic();
        UnlockModeUtils::ClearModeBtnReport(SubGameType::FindLarge);
        UnlockModeUtils::ChangeOtherModeBtnReport(UnlockModeUtils::reportCounting, SubGameType::FindLarge);
        for (const bool show : shows)
            UnlockModeUtils::CheckOtherModeBtnReport(show, SubGameType::FindLarge);
        EXPECT_EQ(host.Count(SystemDefine::PL_COMMON_KEY), report.empty() ? 0 : 1);
        EXPECT_TRUE(report.empty() || Reported(report)) << report;
    }
}

} // namespace
} // namespace vistrel

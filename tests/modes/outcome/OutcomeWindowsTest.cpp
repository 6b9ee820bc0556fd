#include "core/audio/AudioManager.h"
#include "core/base/Events.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/ui/Image.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "support/Reports.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

using Words = std::vector<std::string>;

// The three windows by themselves, with actions that write down when they run.
class OutcomeWindowsTest : public StartedGameTest {
protected:
    static UICenterMasterManager& Manager() { return UICenterMasterManager::I(); }
    static ConfigurationManager& Config() { return ConfigurationManager::I(); }

    // The word gets " early" when the window is still there.
    Action Note(std::string word, WindowID id) {
        return [=, this] { heard.push_back(Manager().HasWindowShown(id) ? word + " early" : word); };
    }

    void TapTwice(std::string_view path) {
        const Node& button = WaitFor(path);
        Tap(path);
        TapAt(MiddlePixel(button));
    }

    int Reports(std::string_view part) const { return CountMentions(host, part); }

    void ShowSuccess(int oldStars, int stars, PlAreaID area = PlAreaID::FindHide, int nextLevelID = 0) {
        const WindowID id = WindowID_GameSuccessB;
        const GameSuccessCallback ways{.NextAction = Note("next", id),
                                       .MenuAction = Note("menu", id),
                                       .CloseAction = Note("close", id),
                                       .nextLevelID = nextLevelID};
        Manager().ShowWindow(
            id, GameSuccessContextData{
                    .oldStarCount = oldStars, .starCount = stars, .callback = ways, .area_id = static_cast<int>(area)});
    }

    void ShowPause(bool canRestart = true) {
        const WindowID id = WindowID_Pause;
        Manager().ShowWindow(id, PauseContextData{.closeCallback = Note("continue", id),
                                                  .restartCallback = canRestart ? Note("restart", id) : Action(),
                                                  .backCallback = Note("back", id)});
    }

    void ShowSkip() {
        const WindowID id = WindowID_SkipLevel;
        Manager().ShowWindow(
            id, SkipLevelContextData{.remainCount = 5,
                                     .passCallback = Note("pass", id),
                                     .completeCallback = [=, this](int paidBy) { Note(Concat("paid ", paidBy), id)(); },
                                     .closeCallback = Note("close", id)});
    }

    void LeaveShop() {
        WaitFor("UIShop2Window");
        Wait(1);
        Back();
        WaitUntilGone("UIShop2Window");
    }

    Words heard;
};

TEST_F(OutcomeWindowsTest, EachWayOnRunsOnceEvenForADoubleTap) {
    const Action success = [this] { ShowSuccess(0, 1); };
    const Action pause = [this] { ShowPause(); };
    const Action skip = [this] { ShowSkip(); };
    const std::tuple<Action, const char*, const char*> cases[] = {
        {success, "UIGameSuccessBWindow/Next", "next"},
        {success, "UIGameSuccessBWindow/Menu", "menu"},
        {success, "UIGameSuccessBWindow/Close", "close early"},
        {pause, "UIPauseWindow/Continue", "continue"},
        {pause, "UIPauseWindow/Close", "continue"},
        {pause, "UIPauseWindow/Restart", "restart"},
        {pause, "UIPauseWindow/Back", "back"},
        {skip, "UISkipLevelWindow/adUnlock", "pass early, paid 1"},
        {skip, "UISkipLevelWindow/glassUnlock", "pass early, paid 2"},
        {skip, "UISkipLevelWindow/Close", "close early"},
    };
    PropsHelper::ChangeProp_Glass(5, true);
    for (const auto& [show, button, expected] : cases) {
        SCOPED_TRACE(button);
        show();
        TapTwice(button);
        Wait(1);
        EXPECT_EQ(Join(std::exchange(heard, {}), ", "), expected);
        EXPECT_TRUE(GameCenterController::I().CanPopWindow.IsOpen());
    }
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 4);
}

TEST_F(OutcomeWindowsTest, StarsLandOneByOneWhileNothingCanBePressed) {
    ShowSuccess(0, 2);
    WaitFor("Star1/Lit");
    Wait(0.2);
    EXPECT_FALSE(Find("StarsFull/Star2/Lit"));
    TapAt(MiddlePixel(WaitFor("UIGameSuccessBWindow/Next")));
    WaitUntilGone("UIGameSuccessBWindow/maskImg");
    Back();
    Wait(1);
    EXPECT_TRUE(Find("StarsFull/Star2/Lit"));
    EXPECT_FALSE(Find("StarsFull/Star3/Lit"));
    EXPECT_EQ(heard, Words{});
    EXPECT_TRUE(Find("UIGameSuccessBWindow/Museum"));

    // The player has dismissed the announcement of a new mode.
    WindowEvent::Trigger(WindowID_GameSuccessB, 1);
    Wait(1);
    EXPECT_EQ(heard, Words{"next"});
}

TEST_F(OutcomeWindowsTest, NewStarsFlyIntoThePlayersLevel) {
    struct Case {
        int total, oldStars, stars, flying;
        const char *before, *after;
        float fill;
    };
    const Case cases[] = {
        {5, 2, 3, 1, "Lv.2\n4/8", "Lv.2\n5/8", 5 / 8.f},
        {5, 3, 2, 0, "Lv.2\n5/8", "Lv.2\n5/8", 5 / 8.f},
        {8, 0, 3, 3, "Lv.2\n5/8", "Lv.3\n8/15", 8 / 15.f},
        {30, 0, 2, 2, "Lv.3\n28/15", "Lv.3\n30/15", 1},
    };
    Config().levelBonusCfg = {{1, 3}, {2, 8}, {3, 15}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.after);
        Config().SetPVPModeStarCount(c.total);
        ShowSuccess(c.oldStars, c.stars);
        const Node& bar = WaitFor("UIGameSuccessBWindow/process");
        EXPECT_EQ(TextOf(bar), c.before);
        WaitUntilGone("UIGameSuccessBWindow/maskImg");
        EXPECT_EQ(std::ssize(bar.Child("stars_drop")->GetAll<Image>(false)), c.flying);
        Wait(1);
        EXPECT_EQ(TextOf(bar), c.after);
        EXPECT_FLOAT_EQ(bar.Child<Image>("Bar/Fill")->fillAmount, c.fill);
        Manager().HideWindowDirectly(WindowID_GameSuccessB);
    }
    EXPECT_EQ(heard, Words{}) << "a direct hide runs no action";

    Config().levelBonusCfg.clear();
    ShowSuccess(0, 3);
    Tap("UIGameSuccessBWindow/Next");
}

TEST_F(OutcomeWindowsTest, ALockedNextLevelOpensForAMagnifierOrAVideo) {
    for (const char* button : {"UnlockByProp", "UnlockByVideo"}) {
        SCOPED_TRACE(button);
        SystemDefine::I().CurrentGameType = GameType::Decode;
        NormalLevelConfig next = Config().decodeConfig.back().levels.back();
        Config().decodeConfig.back().chapterID = 3;
        Config().GetWebLevelInfo_DecodeForName(next.assetName)->unlockLevel = false;
        Config().WriteDecodeInfo();
        PropsHelper::ChangeProp_Glass(1, true);

        ShowSuccess(0, 1, PlAreaID::Decode, next.levelID);
        EXPECT_FALSE(Find("UIGameSuccessBWindow/Next"));
        TapTwice(Concat("UIGameSuccessBWindow/", button));
        Wait(1);
        EXPECT_EQ(std::exchange(heard, {}), Words{"next"});
        EXPECT_EQ(Reports("e3sdvk"), 0) << "only the videos of find objects and find hidden are counted";

        StartAgain();
        EXPECT_TRUE(Config().GetWebLevelInfo_DecodeForName(next.assetName)->unlockLevel);
        EXPECT_EQ(PropsHelper::GetProp_Glass(), button == std::string_view("UnlockByProp") ? 0 : 1);
    }
}

TEST_F(OutcomeWindowsTest, TheBackKeyLeavesTheShopButNotTheResultUnderIt) {
    ShowSuccess(0, 1);
    Tap("UIGameSuccessBWindow/GetProp");
    PropsHelper::ChangeProp_Glass(42, true);
    LeaveShop();
    Back();
    Wait(1);
    EXPECT_EQ(TextOf(WaitFor("UIGameSuccessBWindow/GetProp")), "42");
    EXPECT_EQ(heard, Words{});
}

TEST_F(OutcomeWindowsTest, ThePauseSwitchesShowAndKeepTheirState) {
    ShowPause();
    Tap("UIPauseWindow/music");
    Tap("UIPauseWindow/shake"); // it starts off
    AudioManager::I().SwitchSoundState();
    EXPECT_TRUE(Find("UIPauseWindow/soundeffect/Off"));

    StartAgain();
    ShowPause();
    EXPECT_TRUE(AudioManager::I().GetMusicMuteState());
    EXPECT_TRUE(Find("UIPauseWindow/music/Off"));
    EXPECT_TRUE(Find("UIPauseWindow/soundeffect/Off"));
    EXPECT_FALSE(Find("UIPauseWindow/shake/Off"));
}

TEST_F(OutcomeWindowsTest, ThePauseOffersOnlyWhatCanBeDone) {
    ShowPause(false);
    Tap("UIPauseWindow/Restart");
    Wait(1);
    const Node& panel = WaitFor("UIPauseWindow/Container");
    const float height = panel.Size().y;
    Tap("UIPauseWindow/TakeoutAD");
    WaitUntilGone("UIPauseWindow/TakeoutAD");
    EXPECT_LT(panel.Size().y, height);
    EXPECT_EQ(heard, Words{});
}

TEST_F(OutcomeWindowsTest, ASkipWhoseVideoFailsCanBeTriedAgain) {
    ShowSkip();
    host.Script(R"({"notices": "refuse"})");
    Tap("UISkipLevelWindow/adUnlock");
    Wait(2);
    EXPECT_GT(Reports("onButtonClick"), 0);
    EXPECT_EQ(Reports("noads"), 0);

    host.On(SystemDefine::IncentiveVideo, R"({"return": false})");
    Tap("UISkipLevelWindow/adUnlock");
    WaitFor("UITooltipWindow");
    EXPECT_EQ(Reports("noads"), 1);
    WaitUntilGone("UITooltipWindow");
    EXPECT_EQ(heard, Words{});

    host.Script(R"({"notices": "accept", "on": {"1015": {"usual": true}}})");
    Tap("UISkipLevelWindow/adUnlock");
    Wait(2);
    EXPECT_EQ(heard, (Words{"pass early", "paid 1"}));
}

TEST_F(OutcomeWindowsTest, WhileItsVideoRunsASkipNeitherClosesNorTakesAMagnifier) {
    PropsHelper::ChangeProp_Glass(1, true);
    host.Silence(SystemDefine::IncentiveVideo);
    ShowSkip();
    Tap("UISkipLevelWindow/adUnlock");
    Back();
    Wait(1);
    Tap("UISkipLevelWindow/glassUnlock");
    host.Send(SystemDefine::IncentiveVideo, 1, R"({"VideoName": 10012})");
    Wait(1);
    EXPECT_EQ(heard, (Words{"pass early", "paid 1"}));
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1);
}

TEST_F(OutcomeWindowsTest, ASkipWithoutMagnifiersNeedsTheUnlimitedOne) {
    PropsHelper::ChangeProp_Glass(0, true);
    ShowSkip();
    Tap("UISkipLevelWindow/glassUnlock");
    LeaveShop();
    EXPECT_EQ(heard, Words{});

    KeyValueUtils::SetString(SystemDefine::HasInfiniteGlass, "value");
    Tap("UISkipLevelWindow/glassUnlock");
    Wait(1);
    EXPECT_EQ(std::exchange(heard, {}), (Words{"pass early", "paid 2"}));

    PropsHelper::ChangeProp_Glass(2, true);
    ShowSkip();
    Tap("UISkipLevelWindow/glassUnlock");
    Wait(1);
    EXPECT_EQ(PropsHelper::GetProp_Glass(), 1) << "it is needed only where no other is left";
}

} // namespace
} // namespace vistrel

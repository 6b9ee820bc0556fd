#include "modes/finding/LevelTest.h"

#include "core/audio/AudioManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/io/Resources.h"
#include "engine/ui/CanvasGroup.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/WindowID.h"
#include "support/Reports.h"

namespace vistrel {
namespace {

// The least that a mode can be.
class TimedMode : public BaseGameWindow {
public:
    using BaseGameWindow::SetTimerBarColor;

    vistrel::GameType GameType() const override { return GameType::Infinite; }
    std::string ModeName() const override { return "Timed"; }
    std::string AdjustLevelContext() const override { return "timed-0"; }

    void ShowWindow(const WindowContext& context) override {
        BaseGameWindow::ShowWindow(context);
        Initialize();
        SetPhase(Phase::Playing);
    }

private:
    void RefreshPropsCount() override {}
    void RealEnterNextLevel() override {}
    void RealRestartLevel() override {}
};

class LevelBaseTest : public LevelTest {
protected:
    static TimedMode& OpenMode(int modeType = 0) {
        Resources::I().Override("UIPrefab/TimedMode",
                                R"({"use": "challenge/Frame", "children": [{"use": "Parts/CountdownWarning"}]})");
        Windows().ReplaceWindowClass(WindowID_SixthMode,
                                     {"TimedMode", [](Node& node) -> UIWindowBase& { return node.Add<TimedMode>(); }});
        Windows().ShowWindow(WindowID_SixthMode, LevelContextData{.chapterID = 2, .levelID = 3, .modeType = modeType});
        return *Windows().GetGameWindowScript<TimedMode>(WindowID_SixthMode);
    }

    static auto LoopingSounds() {
        return std::ranges::count_if(AudioManager::I().GetNode().GetAll<AudioSource>(),
                                     [](const AudioSource* source) { return source->IsPlaying() && source->Loop(); });
    }

    bool HostHeard(std::string_view part) const { return CountMentions(host, part) > 0; }
};

TEST_F(LevelBaseTest, TheLastTenSecondsPulseAndSoundUntilThereIsTimeAgainOrTheLevelIsLeft) {
    TimedMode& mode = OpenMode();
    Wait(2);
    const auto music = LoopingSounds();
    for (const float secondsLeft : {60.f, 10.f, 10.1f, 3.f}) {
        SCOPED_TRACE(secondsLeft);
        for (int frame = 0; frame < 30; ++frame, Frames())
            mode.SetTimerBarColor(secondsLeft);
        const Node* glow = Find("countdownBG");
        EXPECT_EQ(glow && glow->Get<CanvasGroup>()->alpha > 0.9f, secondsLeft <= 10);
        EXPECT_EQ(LoopingSounds(), music + (secondsLeft <= 10));
    }
    Windows().HideWindowDirectly(WindowID_SixthMode);
    EXPECT_EQ(LoopingSounds(), music);
}

TEST_F(LevelBaseTest, ATimerIsSpentAndReportedWithItsLevel) {
    PropsHelper::SetProp(PropID::Timer, 1);
    TimedMode& mode = OpenMode();
    mode.TimerToolOnClick();
    mode.TimerToolOnClick();
    Frames();
    EXPECT_EQ(PropsHelper::GetProp_Timer(), 0);
    EXPECT_TRUE(HostHeard("5_2_3"));
    EXPECT_TRUE(Windows().HasWindowShown(WindowID_Shop2Window) && !mode.IsInGame());

    Windows().HideAllShownWindow(true);
    PropsHelper::SetProp(PropID::Timer, 1);
    Windows().ShowWindow(WindowID_SixthMode);
    Windows().GetGameWindowScript<TimedMode>(WindowID_SixthMode)->TimerToolOnClick();
    Frames();
    EXPECT_FALSE(HostHeard("5_0_0")) << "an endless mode has no level";
}

TEST_F(LevelBaseTest, TheShopOpensInFrontOfAGuideThatOnlyPoints) {
    PropsHelper::SetProp(PropID::Timer, 0);
    TimedMode& mode = OpenMode();
    Node& guide = GameCenterController::I().GetTutorialWindow().GetNode();
    guide.SetActive(true);
    mode.TimerToolOnClick();
    Frames();
    EXPECT_LT(guide.SiblingIndex(), WaitFor("UIShop2Window").SiblingIndex());
}

TEST_F(LevelBaseTest, LeavingForAFestivalEndsTheGuideAndLetsTasksGoOn) {
    TimedMode& mode = OpenMode(11);
    GameCenterController::I().GetTutorialWindow().SetNodeActive(true);
    ASSERT_FALSE(TaskTipManager::I().CanShowTip);
    mode.SkipIncentiveADOnce();
    mode.LeaveOn();
    EXPECT_EQ(Find("UITutorialWindow"), nullptr);
    EXPECT_TRUE(TaskTipManager::I().CanShowTip && TaskHelper::CanEnterNextTaskGroup());
}

} // namespace
} // namespace vistrel

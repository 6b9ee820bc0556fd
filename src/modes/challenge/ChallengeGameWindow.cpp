#include "modes/challenge/ChallengeGameWindow.h"

#include "core/audio/AudioManager.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Label.h"
#include "modes/challenge/Samples.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/views/GlassToolShowingItem.h"
#include "modes/level/views/ItemBase.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

constexpr float dangerSeconds = 10;
constexpr float addedTimeRise = 300;

} // namespace

WindowContext ChallengeGameWindow::SampleContext() {
    return SampleWithTables();
}

void ChallengeGameWindow::InitWindowOnAwake() {
    BaseGameWindow::InitWindowOnAwake();
    m_GlassCount = Field<BoosterCount>("glassCount");
    UIWindowBase::OnClick("pauseBtn", [this] { PauseBtnOnClick(); });
    UIWindowBase::OnClick("glassTool", [this] {
        if (IsInGame())
            GlassToolOnClick(anyTarget, HonoursInfiniteGlass());
    });
}

void ChallengeGameWindow::EndPlay() {
    BaseGameWindow::EndPlay();
    CloseGlassToolView();
}

void ChallengeGameWindow::Pause() {
    const bool awaitsPlay =
        CurrentPhase() == Phase::Waiting && !IsInterrupted() && !GameCenterController::I().TutorialWindow();
    if (IsInGame() || awaitsPlay)
        PauseBtnOnClick();
}

void ChallengeGameWindow::ClosePauseWindow() {
    Resume();
    UICenterMasterManager::I().CloseWindowDirectly(WindowID_Pause);
}

void ChallengeGameWindow::RefreshPropsCount() {
    m_GlassCount->Show(PropsHelper::GetProp_Glass(), HonoursInfiniteGlass() && PropsHelper::HasInfiniteGlass());
}

void ChallengeGameWindow::ShowSpotlight(float pictureScale) {
    if (boosters.targetGlassItem)
        GlassToolShowingItem::Fetch().ShowWithin(GetNode(), boosters.targetGlassItem->GetRaycastRect(), pictureScale);
}

void ChallengeGameWindow::SoundMiss() {
    AudioManager::I().PlayVibrate();
    AudioManager::I().PlaySound(AudioName::SecondError);
}

// The clock

void ClockGameWindow::InitWindowOnAwake() {
    ChallengeGameWindow::InitWindowOnAwake();
    m_TimeText = Field<Label>("time");
    m_TimerCount = Field<BoosterCount>("timerCount");
    m_AddTimeText = Field<Label>("addtimeText");
    UIWindowBase::OnClick("timerTool", [this] {
        if (IsInGame())
            TimerToolOnClick();
    });
    // The time must not run out while the player is looking at something else.
    Screen::I().onFocus.Add(this, [this](bool focused) {
        if (!focused && UICenterMasterManager::I().FrontWindow() == this)
            Pause();
    });
}

void ClockGameWindow::Initialize() {
    ChallengeGameWindow::Initialize();
    BeginPlay();
    currentTime = totalSeconds;
    ShowTime();
}

void ClockGameWindow::EndPlay() {
    ChallengeGameWindow::EndPlay();
    loader.Release();
    m_AddTimeText->SetNodeActive(false);
}

void ClockGameWindow::RealRestartLevel() {
    SendGameState(GameState::Ended, duration, RestartLabel());
    HideBanner();
    m_LevelData->restart = true;
    ShowWindow(m_LevelData);
}

void ClockGameWindow::Update() {
    ChallengeGameWindow::Update();
    // The warning is silent while the clock stands.
    const bool isDangerous = IsInGame() && !StandsStill() && currentTime <= dangerSeconds;
    if (std::exchange(setDangerColor, isDangerous) != isDangerous)
        SetTimerBarColor(isDangerous ? currentTime : totalSeconds);
    if (!IsInGame())
        return;
    CheckTutorial5();
    TakeTime(Time::Delta());
    if (currentTime <= 0)
        OnTimeOut();
}

void ClockGameWindow::TakeTime(float seconds) {
    currentTime = std::max(0.f, currentTime - seconds);
    ShowTime();
}

void ClockGameWindow::AddTime2Timer(int seconds) {
    ShowAddtimeAnimation(seconds);
    currentTime = std::min<float>(currentTime + seconds, totalSeconds);
    ShowTime();
}

void ClockGameWindow::OnUseTimerToolSuccess() {
    ChallengeGameWindow::OnUseTimerToolSuccess();
    AddTime2Timer(boosterSeconds);
}

void ClockGameWindow::RefreshPropsCount() {
    ChallengeGameWindow::RefreshPropsCount();
    m_TimerCount->Show(PropsHelper::GetProp_Timer());
}

void ClockGameWindow::ShowTime() {
    m_TimeText->SetText(TimeText(static_cast<int>(std::ceil(currentTime))));
}

void ClockGameWindow::ShowAddtimeAnimation(int seconds) {
    seq.Kill();
    Node& node = m_AddTimeText->GetNode();
    node.SetActive(true);
    node.SetY(0);
    m_AddTimeText->SetText(Format("+{0}s", seconds));
    m_AddTimeText->SetAlpha(1);
    seq = tween::Sequence(play.get())
              .Append(tween::MoveY(node, addedTimeRise, 2))
              .Insert(1, tween::Fade(*m_AddTimeText, 0, 1))
              .OnComplete([&node] { node.SetActive(false); });
}

} // namespace vistrel::challenge

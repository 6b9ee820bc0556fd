#pragma once

#include "engine/input/Pointer.h"
#include "modes/level/BaseGameWindow.h"
#include "modes/level/LevelLoader.h"

namespace vistrel {
class BoosterCount;
class Label;
} // namespace vistrel

namespace vistrel::challenge {

// What the timed levels, the endless mode and the race share: the two bars, the magnifier's spotlight, and a pause
// that gives back the state which it interrupted. Its template uses "challenge/Frame".
class ChallengeGameWindow : public BaseGameWindow, public ClickHandler {
public:
    static WindowContext SampleContext();

    // Also while play is only being announced.
    void Pause() override;
    void PauseBtnOnClick() override;
    void PauseCallback() override;

protected:
    static constexpr float enterSeconds = 0.5f;

    void InitWindowOnAwake() override;
    void ReleaseLevel() override;
    void RealEnterNextLevel() override {}
    void RefreshPropsCount() override;
    virtual bool HonoursInfiniteGlass() const { return false; }

    // Ends the last play, and fits the screen for a new one, with the mask up.
    void BeginPlay();
    virtual void EndPlay();
    // Shows the banner, and slides the bars in.
    Tween EnterBars();
    // Play runs once it is set and no pause holds it back.
    void SetPlaying(bool playing);
    void ClosePauseWindow();
    // Closes in on the marked item, whose picture is shown at that scale.
    void ShowSpotlight(float pictureScale);
    static void SoundMiss();

    // Owns all that belongs to one play and must not reach into the next.
    std::unique_ptr<Object> play;
    Node* maskObj = nullptr; // takes all taps, also those on the buttons

private:
    BoosterCount* m_GlassCount = nullptr;
    Node* m_Room = nullptr;
    Node* m_TopContainer = nullptr;
    Node* m_BottomContainer = nullptr;
    float bannerHeight = 0;
    bool isPlaying = false;
    bool isPaused = false;
};

// A play against a clock, which warns of its last seconds and can be wound by the timer booster. Its template uses
// "challenge/ClockFrame".
class ClockGameWindow : public ChallengeGameWindow {
public:
    float SecondsLeft() const { return currentTime; }
    // Never beyond what the clock began with.
    void AddTime2Timer(int seconds);

    void Update() override;

protected:
    ClockGameWindow(int totalSeconds, int boosterSeconds)
        : totalSeconds(totalSeconds), boosterSeconds(boosterSeconds) {}

    void InitWindowOnAwake() override;
    void Initialize() override;
    void EndPlay() override;
    void RefreshPropsCount() override;
    void OnUseTimerToolSuccess() override;
    void RealRestartLevel() override;

    // When that empties the clock, the next frame of play ends it.
    void TakeTime(float seconds);
    // Play stands, the warning ends, and the mask is up until the outcome has been answered.
    void StopClock();
    virtual void OnTimeOut() = 0;
    virtual std::string TimeText(int seconds) const = 0;
    // The level's name in the report of a restart; empty for its usual one.
    virtual std::string_view RestartLabel() const { return {}; }

    LevelLoader loader;
    Label* m_TimeText = nullptr;

private:
    void SetTimeText();
    void ShowAddtimeAnimation(int seconds);

    const int totalSeconds;
    const int boosterSeconds;
    float currentTime = 0;
    bool setDangerColor = false;
    BoosterCount* m_TimerCount = nullptr;
    Label* m_AddTimeText = nullptr;
    float addTimeLockY = 0;
    Tween seq;
};

} // namespace vistrel::challenge

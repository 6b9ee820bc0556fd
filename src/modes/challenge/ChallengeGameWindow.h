#pragma once

#include "engine/input/Pointer.h"
#include "modes/level/BaseGameWindow.h"
#include "modes/level/LevelLoader.h"

namespace vistrel {
class BoosterCount;
class Button;
class Label;
} // namespace vistrel

namespace vistrel::challenge {

// What the timed levels, the endless mode and the race share: taps that reach the whole window, and the magnifier's
// spotlight. Its template uses "challenge/Frame".
class ChallengeGameWindow : public BaseGameWindow, public ClickHandler {
public:
    static WindowContext SampleContext();

    // Also while play is only being announced.
    void Pause() override;

protected:
    void InitWindowOnAwake() override;
    void EndPlay() override;
    void RealEnterNextLevel() override {}
    void RefreshPropsCount() override;
    virtual bool HonoursInfiniteGlass() const { return false; }

    void ClosePauseWindow();
    // Closes in on the marked item, whose picture is shown at that scale.
    void ShowSpotlight(float pictureScale);
    static void SoundMiss();

private:
    BoosterCount* m_GlassCount = nullptr;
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
    virtual void OnTimeOut() = 0;
    virtual std::string TimeText(int seconds) const = 0;
    // The level's name in the report of a restart; empty for its usual one.
    virtual std::string_view RestartLabel() const { return {}; }

    LevelLoader loader;
    Label* m_TimeText = nullptr;

private:
    void ShowTime();
    void ShowAddtimeAnimation(int seconds);

    const int totalSeconds;
    const int boosterSeconds;
    float currentTime = 0;
    bool setDangerColor = false;
    BoosterCount* m_TimerCount = nullptr;
    Label* m_AddTimeText = nullptr;
    Tween seq;
};

} // namespace vistrel::challenge

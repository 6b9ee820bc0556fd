// The three limited-time levels.

#include "engine/base/Time.h"
#include "modes/challenge/timed/LimitTimeWindow.h"
#include "modes/challenge/timed/TimedViews.h"
#include "shell/windows/ClassOf.h"

namespace vistrel::challenge {

// The things lie on a table that turns, but for while the magnifier marks one.
class UILimitTimeModeWindow : public LimitTimeWindow {
public:
    UILimitTimeModeWindow() : LimitTimeWindow(timedLevels[0]) {}

private:
    void InitWindowOnAwake() override {
        LimitTimeWindow::InitWindowOnAwake();
        rotateDTA = tween::Spin(*Field("wheel"), -360, maxFindTime).SetEase(Ease::Linear).SetLoops(Forever);
    }

    void ResetBoard() override {}
    void OnMarked() override { rotateDTA.Pause(); }
    std::string_view StartLabel() const override { return "limitTimeLevel"; }

    void CloseGlassToolView() override {
        LimitTimeWindow::CloseGlassToolView();
        rotateDTA.Resume();
    }

    Tween rotateDTA;
};

// The things sit in shells, and can be taken only from an open one.
class UILimitTimeShellModeWindow : public LimitTimeWindow {
public:
    UILimitTimeShellModeWindow() : LimitTimeWindow(timedLevels[1]) {}

    bool CanBeTaken(const SpriteClip& clip) const override { return Shell(clip).IsOpen(); }

private:
    static SpriteClipAnmaiton& Shell(const SpriteClip& clip) { return *clip.GetNode().Get<SpriteClipAnmaiton>(); }

    void ResetBoard() override {
        for (const SpriteClip* clip : Clips())
            Shell(*clip).Show();
    }

    SpritePtr IconOf(const SpriteClip& clip) const override { return Shell(clip).OpenSprite(); }
    bool ResetsDuration() const override { return false; }
};

// The things ride a belt, which the magnifier stops until the next find.
class UILimitTimePipeliningWindow : public LimitTimeWindow {
public:
    UILimitTimePipeliningWindow() : LimitTimeWindow(timedLevels[2]) {}

    void Update() override {
        LimitTimeWindow::Update();
        if (!pauseMove)
            TryActiveBox();
    }

private:
    static constexpr float clipSpeed = 1;
    static constexpr float activeInterval = 2.6f;
    static constexpr size_t firstReleased = 3;

    void InitWindowOnAwake() override {
        LimitTimeWindow::InitWindowOnAwake();
        std::vector<Vec2> wayPoints;
        for (const auto& point : Field("wayPoints")->Children())
            wayPoints.push_back(point->Position());
        riders = Field("clips")->GetAll<PipeliningClip>();
        for (PipeliningClip* rider : riders)
            rider->SetWayPoints(wayPoints, clipSpeed);
        playArea = Field("view")->ChildAt(0).LocalRect();
    }

    void ResetBoard() override {
        nextActiveTime = activeInterval;
        currentIndex = firstReleased;
        for (PipeliningClip* rider : riders)
            rider->Init();
        ResumeMove();
    }

    // The belt begins and ends out of sight, where a marked thing could never be tapped.
    bool CanBeMarked(const SpriteClip& clip) const override {
        return riders[clip.id]->IsOnBelt() && playArea.Contains(clip.GetNode().Position());
    }

    void OnMarked() override { PauseMove(); }
    void OnFound() override { ResumeMove(); }

    void PauseMove() {
        pauseMove = true;
        std::ranges::for_each(riders, &PipeliningClip::PauseMove);
    }

    void ResumeMove() {
        pauseMove = false;
        std::ranges::for_each(riders, &PipeliningClip::ResumeMove);
    }

    void TryActiveBox() {
        nextActiveTime += Time::Delta();
        if (nextActiveTime < activeInterval || riders[currentIndex]->IsOnBelt())
            return;
        nextActiveTime = 0;
        riders[currentIndex]->StartRun();
        currentIndex = (currentIndex + riders.size() - 1) % riders.size();
    }

    std::vector<PipeliningClip*> riders;
    Rect playArea;
    float nextActiveTime = 0;
    size_t currentIndex = 0;
    bool pauseMove = false;
};

} // namespace vistrel::challenge

namespace vistrel {

template WindowClass ClassOf<challenge::UILimitTimeModeWindow>();
template WindowClass ClassOf<challenge::UILimitTimeShellModeWindow>();
template WindowClass ClassOf<challenge::UILimitTimePipeliningWindow>();

} // namespace vistrel

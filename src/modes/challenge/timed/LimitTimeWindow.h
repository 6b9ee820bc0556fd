#pragma once

#include "modes/challenge/ChallengeGameWindow.h"
#include "modes/challenge/timed/TimedLevels.h"
#include "shell/guides/GuideRoles.h"

namespace vistrel {
class PictureView;
class ProcessOverlay;
class ShowingItem;
class SpriteClip;
} // namespace vistrel

namespace vistrel::challenge {

class TimedBar;

// Six of the things on a board, which is part of the window's template, are to be found in a minute. A presentation
// says how those things behave.
class LimitTimeWindow : public ClockGameWindow, public IZoomLessonHost {
public:
    static constexpr int findCount = 6;
    static constexpr int maxFindTime = 60;

    vistrel::GameType GameType() const override { return vistrel::GameType::LimitTime; }
    std::string ModeName() const override { return std::string(level.modeName); }
    std::string AdjustLevelContext() const override;

    // A clip's id is its place in this list. Those that are not completed are the open targets.
    const std::vector<SpriteClip*>& Clips() const { return spriteClips; }
    // Whether a tap on that target would now be a find.
    virtual bool CanBeTaken(const SpriteClip&) const { return true; }

    // For the failure window.
    void RestartLevel_action();
    void LeaveAfterFailed();

    // For guides.
    void Tutor_Zoom(float seconds) override;
    void CloseScroll(bool close) override;
    void CloseZoom(bool) override {} // the board never zooms for the player

    void ShowWindow(const WindowContext& context) override;
    void PauseBtnOnClick() override;
    ItemBase* FindOneItem() override;
    void OnClick(const PointerEvent& event) override;
    void Update() override;

    // Spares: nothing in the game calls these.
    bool Tutor_ClickTargetItem(int id) const;
    void Tutor_Move(float seconds, Node* hand = nullptr);

protected:
    explicit LimitTimeWindow(const TimedLevel& level);

    void InitWindowOnAwake() override;
    void Initialize() override;
    void CloseGlassToolView() override;
    void Adapt() override;
    void SavePackageAcquired() override;

    // Puts the board as it is when a play begins.
    virtual void ResetBoard() = 0;
    virtual SpritePtr IconOf(const SpriteClip& clip) const;
    // Whether the magnifier may choose that open target.
    virtual bool CanBeMarked(const SpriteClip&) const { return true; }
    virtual void OnMarked() {}
    virtual void OnFound() {}
    // The level's name in the report of a start; empty for its usual one.
    virtual std::string_view StartLabel() const { return {}; }
    // False when it goes on with the play time that the three levels share.
    virtual bool ResetsDuration() const { return true; }

private:
    bool HonoursInfiniteGlass() const override { return true; }
    std::string TimeText(int seconds) const override;
    std::string_view RestartLabel() const override { return "limitTime"; }
    void OnTimeOut() override;
    void MarkItem(ItemBase& item) override;

    void LoadImage();
    Routine EnterAnimation();
    void ClickFailHandle(Vec2 screenPixel);
    void ClickSuccessHandle(SpriteClip& clip);
    void RecordFind(int id);
    void CheckComplete(ShowingItem& entry);
    void ShowCompleteWindow();

    const TimedLevel& level;
    std::shared_ptr<LimitTimeLevelInfo> m_LevelInfo;
    std::vector<SpriteClip*> spriteClips;
    PictureView* m_View = nullptr;
    TimedBar* m_Bar = nullptr;
    ProcessOverlay* processOverlay = nullptr;
    Node* m_Rings = nullptr;
    int oldStarCount = 0;
};

} // namespace vistrel::challenge

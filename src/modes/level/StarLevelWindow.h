#pragma once

#include "core/config/LevelMode.h"
#include "modes/level/BaseGameWindow.h"
#include "modes/level/LevelLoader.h"

namespace vistrel {

class BoosterCount;
class ProcessOverlay;
class Surroundings;

// A level that comes from a bundle and is played for stars, between a top bar and a tray: what pictures and scenes
// share from the loading screen to the outcome. Its template uses "Parts/LevelFrame".
class StarLevelWindow : public BaseGameWindow {
public:
    vistrel::GameType GameType() const override { return mode.gameType; }
    std::string ModeName() const override { return std::string(mode.name); }

    void ShowWindow(const WindowContext& context) override;

protected:
    static constexpr float enterSeconds = LevelFrame::enterSeconds;
    static constexpr float enterZoom = 2;
    static constexpr float heldBackAlpha = 0.5f; // of the button Next

    StarLevelWindow(const LevelMode& mode, ModeNumber starTable, int loadTip, LimitTimeAD::Type timedOffer)
        : mode(mode), starTable(starTable), loadTip(loadTip), timedOffer(timedOffer) {}

    void InitWindowOnAwake() override;
    // The button answers only while the level is in play.
    void BindButton(std::string_view field, Action handler);

    // Opening

    void Initialize() override;
    // From the mode's star table.
    virtual void SetPassLevelConfig();
    // Asks for the level's bundle on behalf of that owner. When it has been read, the mode tells the loader.
    virtual std::shared_ptr<ABAsset> RequestLevel(Owner owner) = 0;
    // For a level that has been built, with the star rule's count set.
    void BeginProgress(int found);
    // Starts as the bars begin to slide in, and ends with the phase Playing.
    virtual Routine EnterAnimation() = 0;

    // Playing

    void ClickFailHandle(Vec2 screenPixel);
    // One more find has been shown: moves the progress on, and celebrates a star that it lights.
    void CountShownFind();
    // Without the celebration.
    void MoveProgressOn();
    // The finds that the bars count, which is fewer than have been made while stars are flying.
    int ShownCount() const { return shownCount; }
    virtual void ShowProgress();
    // Where the very first level cannot be skipped, the button Next answers once it is passed.
    void HoldBackFirstLevel(bool isPassed);
    // True once in the life of an install, for the tip that says how many finds pass a level.
    static bool TakeGoalTip();
    void ShowPassedTip() const;
    void RefreshPropsCount() override;
    void SavePackageAcquired() override;
    virtual void TopMenuRefreshShow();

    // Ending

    virtual void NextButtonOnclick() = 0;
    // Offers to pass the level for a video or a magnifier. `pass` saves that, and must not count on the window: a video
    // may be granted after the level has been left.
    void ShowSkipLevelWindow(Action pass);
    // Calls ShowOutcome.
    virtual void ShowCompleteWindow(bool immediate) = 0;
    // Waits for what has interrupted the play.
    void ShowOutcomeSoon();
    // The mode gives what it alone knows. All that follows from the level is filled in here.
    void ShowOutcome(GameSuccessContextData outcome, bool immediate);
    GameSuccessCallback OutcomeActions();
    // The list in which the next level has the next number.
    virtual std::vector<NormalLevelConfig> LevelsInOrder() const { return mode.levels(); }
    // Plays the next level in this window, or returns to the list when there is none or it is locked.
    void RealEnterNextLevel() override;
    void EndPlay() override;

    const LevelMode& mode;
    Node* btn_next = nullptr;
    LevelLoader loader;
    Surroundings* surroundings = nullptr; // empty at the start of a play
    int oldStarCount = 0;
    bool showedCompletion = false; // the outcome has been seen with everything found

private:
    void LeaveUnloaded();
    void OnLoaded();
    Routine WaitAndShowOutcome();

    const ModeNumber starTable;
    const int loadTip;
    const LimitTimeAD::Type timedOffer;

    ProcessOverlay* processOverlay = nullptr;
    BoosterCount* m_GlassCount = nullptr;
    Node* m_TakeoutADBtn = nullptr;
    int shownCount = 0;
};

} // namespace vistrel

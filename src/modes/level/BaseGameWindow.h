#pragma once

#include "core/base/GameType.h"
#include "core/base/PlAreaID.h"
#include "engine/motion/Tween.h"
#include "modes/level/Boosters.h"
#include "modes/level/LevelFrame.h"
#include "modes/level/LevelOffers.h"
#include "modes/level/StageRecord.h"
#include "modes/level/StarRule.h"
#include "shell/ads/TableADHelper.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

class CanvasGroup;
class ErrorItem;
class ItemBase;
struct LevelContextData;
struct MessageFlowEvent;
struct PropChangeEvent;

// What every window in which a level is played has in common: the level's context, the phases and the bars around them,
// the star rule, the play-time clock, the ways out with their interstitials, and the buttons of the boosters. A mode
// adds loading, taps and completion.
class BaseGameWindow : public UIWindowBase,
                       public ILevelWindow,
                       public MMEventListener<PropChangeEvent>,
                       public MMEventListener<MessageFlowEvent> {
public:
    enum class GameState { Started, Ended, Paused, Resumed, Left };
    // The mask is up while a level opens, and once it is over. A window that lies over the level, such as the pause,
    // changes nothing here.
    enum class Phase {
        Opening,
        Waiting, // for the next task, which is being announced
        Playing,
        Over,
    };
    static constexpr int anyTarget = -1;

    virtual vistrel::GameType GameType() const = 0;
    virtual std::string ModeName() const = 0;
    // The level's short label in reports, such as "findObj-3".
    virtual std::string AdjustLevelContext() const = 0;

    // False while it loads, is interrupted or shows its outcome.
    bool IsInGame() const { return phase == Phase::Playing && !isInterrupted; }
    StarRule starRule;
    int currentStarCount = 0;
    // Whole seconds of play in this level, over all runs of the game.
    int duration = 0;

    void ShowWindow(const WindowContext& context) override;
    // Begins afresh, with that level.
    void UpdataWindow(const WindowContext& context) override { ShowWindow(context); }
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;

    // Only while it is in play.
    void Pause() override;
    virtual void PauseBtnOnClick();
    void PauseCallback();

    // The ways out. Each reports the level and may show an interstitial first.
    virtual void EnterNextLevel();
    virtual void RestartLevel();
    virtual void LeaveOn();
    void ReturnMenu();
    void ReturnMuseum();
    void SkipIncentiveADOnce() override { skipIncentiveAD = true; }
    // Asks for a rating when one is due. The callback runs after the prompt, or at once.
    void CheckShowComment(Action callback);

    // Costs nothing unless a target gets marked.
    virtual void GlassToolOnClick(int id, bool canUseInfiniteGlass);
    virtual void TimerToolOnClick();
    // Open targets only; null when there is none.
    virtual ItemBase* FindOneItem() { return nullptr; }
    virtual ItemBase* FindTargetItem(int /*id*/) { return nullptr; }

    static int GetGameDuration(vistrel::GameType gameType, int chapter, int level);
    static void SetGameDuration(vistrel::GameType gameType, int chapter, int level, int seconds);

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    using UIWindowBase::OnMMEvent;
    void OnMMEvent(const PropChangeEvent&) override { RefreshPropsCount(); }
    void OnMMEvent(const MessageFlowEvent& event) override;

protected:
    // What a stage report says in place of a number of stars.
    enum StageResult { Left = -2, Loaded = -3, Restarted = -4 };

    WindowTraits InitWindowCoreData() const override {
        return {.PageType = fullPage,
                .windowData = {.windowSite = UIWindowSite::Normal,
                               .showMode = UIWindowShowMode::HideOtherWindow,
                               .forceClearNavigation = true}};
    }
    void InitWindowOnAwake() override;
    bool KeepWhenHidden() const override { return onEnterNextLevel; }

    void SetPhase(Phase next);
    Phase CurrentPhase() const { return phase; }
    // For what must not be disturbed during play.
    void HoldTaps(bool hold);
    // Shows the banner, and slides the bars in.
    Tween EnterBars();

    // Ends the last play, and fits the screen for a new one.
    void BeginPlay();
    // What the template cannot place by itself. It runs as a play begins, and whenever the window is resized.
    virtual void Adapt() {}
    virtual void EndPlay();
    // For each level: a first one, a restart and a next one.
    virtual void Initialize();
    // The level's number among all of the mode, for the reports.
    virtual int LevelNumber() const { return m_LevelData->levelID; }
    // Lets go of the level, and ends its guide, as the window is hidden.
    virtual void ReleaseLevel();
    virtual void RealEnterNextLevel() = 0;
    // Shows the window again with the context's `restart` set.
    virtual void RealRestartLevel();
    virtual void RealLeaveOn();
    // Whether the pause window offers a restart.
    virtual bool CanRestart() const { return true; }
    // The usual actions of the success window, for as long as the play lasts. `onClose` runs when the player closes
    // that window and goes on playing.
    GameSuccessCallback OutcomeActions(Action onClose);
    // Shows the list from which the level was opened.
    virtual void ReturnToLevelList() { ReturnToMenuOrFestival(); }
    // For other windows and ads to call back: it does nothing once the level has been left.
    Action WhileShown(void (BaseGameWindow::*step)());
    // For a window that is about to open over the level: no tip must stay in front of it.
    void Interrupt();
    void Resume() { isInterrupted = false; }
    bool IsInterrupted() const { return isInterrupted; }
    // A window that failed to open will never call back.
    void ResumeUnlessShown(WindowID id);
    // While a level is played, tasks show no tips and do not move on.
    static void HoldTasks(bool hold);

    virtual void RefreshPropsCount() = 0;
    // The level's reward package has been taken. Not every mode has one.
    virtual void SavePackageAcquired() {}
    virtual void MarkItem(ItemBase& /*item*/) {}
    void OnUseGlassToolSuccess(ItemBase& item, bool canUseInfiniteGlass);
    virtual void OnUseGlassToolFail() { OpenShop(); }
    virtual void OnUseScannerFail() { OpenShop(); }
    virtual void OnUseTimerToolSuccess() { boosters.SpendTimer(); }
    virtual void OnUseTimerToolFail() { OpenShop(); }
    virtual void CloseGlassToolView() { boosters.CloseGlassToolView(); }
    // For a target that has been found.
    virtual void CheckCloseGlassToolView(const ItemBase& item);

    int ComputeStarCount(int clipCount) { return currentStarCount = starRule.StarsFor(clipCount); }
    void ShowHoldbackTootip(Node& nextBtn) const;
    ErrorItem& GetErrorItem();
    // For a mode against the clock, whose template uses "Parts/CountdownWarning": warns of the last seconds.
    void SetTimerBarColor(float secondsLeft);
    static void CheckTutorial5();
    void ShowBanner() const;
    static void HideBanner();
    static void HideNativeAd();

    // Without a label, under the level's own.
    void SendGameState(GameState state, int time, std::string_view label = {}) const;
    void SendAdjust(int result, int score) const;
    void SendAdjust_FoundItem(int index) { stageRecord.CountFind(index); }
    AdjustHelper::ADEvent_Old GetVideoADAdjust() const;

    std::optional<LevelFrame> frame;
    std::optional<LevelOffers> offers; // where the template has a badge for them
    StageRecord stageRecord;
    Boosters boosters{stageRecord};
    // Owns all that belongs to one play and must not reach into the next.
    std::unique_ptr<Object> play;
    // Never null once it has been shown.
    std::shared_ptr<LevelContextData> m_LevelData;
    PlAreaID area_id = PlAreaID::Non;
    std::string PLPasslevelSaveKey;
    // A mode's starting level shows no interstitials.
    bool isFirstLevel = false;
    // How the level was ended without a star, as a PlReportHelper::Flag; 0 when it was not.
    int skipFinishType = 0;
    bool onEnterNextLevel = false; // this window stays for the next level
    bool isNextBtnClicked = false;
    // A guide has had its turn in this level, so no offer is forced on the player.
    bool hastutorial = false;
    bool hasNativeAds = true; // some modes ask for none, and so need not hide one before the next play

private:
    bool ReturnLogic();
    void ReportOpening();
    void SaveDuration() const;
    AdjustHelper::ADEvent_Old GetADEvent(int type) const;
    std::string GetBannerADEvent() const;

    void ReportEnd(void (*reportUnfinished)(int seconds)) const;
    void PassInterstitialGate(TableADHelper::Exit exit, void (BaseGameWindow::*continuation)());
    void TakeWayOut();
    void RestartFromZero();
    void RealReturnMenu();
    void RealReturnMuseum();
    void ReturnToMenuOrFestival() const;

    void OpenShop();

    Phase phase = Phase::Opening;
    bool isInterrupted = false;
    void (BaseGameWindow::*wayOut)() = nullptr; // while an interstitial may be in between
    Ref<ErrorItem> errorItem;
    CanvasGroup* countdownDA = nullptr;
    float timer = 0; // towards the next whole second
    bool skipIncentiveAD = false;
    bool showedCommentWindow = false;
};

} // namespace vistrel

// What stands in a racer's way: the warning after a row of misses, and the three windows that a lock brings.

#include "core/audio/AudioManager.h"
#include "core/base/GameType.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/race/PVPFailHelper.h"
#include "modes/challenge/race/RaceContexts.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel::challenge {
namespace {

constexpr int raceType = static_cast<int>(GameType::PvpDifferent); // also its area in reports
constexpr float followUpDelay = 0.1f;

} // namespace

// Hides the pictures for some seconds, while the opponents play on.
class UIPVPErrorWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() { return PVPErrorContextData{.remianCount = 1}; }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        HoldPopups();
        const int remainCount = context.Get<PVPErrorContextData>().remianCount;
        Field<Label>("RemainText")->SetText(Concat(GameUtility::GetText("Warning_Remian"), ":", remainCount));
    }

    void Update() override {
        remainTime -= Time::Delta();
        if (remainTime > -1)
            m_CountDownText->SetText(Format("00:0{0}", static_cast<int>(std::ceil(remainTime))));
        else if (!IsClosing())
            CloseWindow();
    }

private:
    void InitWindowOnAwake() override { m_CountDownText = Field<Label>("countdown"); }

    Label* m_CountDownText = nullptr;
    float remainTime = 5;
};

// A window with a button that spends a timer booster, or leads to the shop when there is none.
class TimerOfferWindow : public ChallengePopup {
public:
    void RefreshText() override { m_PropText->SetText(Concat(PropsHelper::GetProp_Timer())); }

protected:
    static constexpr int belowShop = 8; // in whose place the back key would else find this window

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = belowShop}; }

    void InitWindowOnAwake() override {
        m_PropText = Field<Label>("PropText");
        OnClick("timerSkipBtn", [this] { OnTimerButtonClick(); });
        RefreshText();
    }

    virtual void OnTimerSpent() = 0;
    // Whatever a timer would end is over by itself.
    virtual bool IsOver() const { return false; }

private:
    void OnTimerButtonClick() {
        // A video that is on its way pays for the same.
        if (AdManager::I().IsShowingAd())
            return;
        if (IsOver())
            return CloseWindow();
        if (PropsHelper::GetProp_Timer() < 1)
            return OpenShop();
        PropsHelper::Spend(PropID::Timer, {.subject = Concat(raceType)});
        RefreshText();
        OnTimerSpent();
    }

    void OpenShop() {
        constexpr float returnDelay = 0.3f;
        TransparencyWindow(true);
        const Action onClosed = WhileAlive(this, [this] {
            RefreshText();
            TransparencyWindow(false, returnDelay);
        });
        GameCenterController::I().ShowShopWindow(
            {ShopContextData{.CloseCallback = onClosed, .GameType = raceType, .area_id = raceType}});
    }

    Label* m_PropText = nullptr;
};

// The last chance has gone: a timer lets the race go on.
class UIPVPErrorFailWindow : public TimerOfferWindow {
public:
    static WindowContext SampleContext() { return PromotionContextData{}; }

    void ShowWindow(const WindowContext& context) override {
        TimerOfferWindow::ShowWindow(context);
        HoldPopups();
        playOn = context.Get<PromotionContextData>().OnCloseCallback;
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = belowShop, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        TimerOfferWindow::InitWindowOnAwake();
        OnClick("ReturnBtn", [] { GameCenterController::I().ReturnToMenuWindow(); });
    }

    void OnTimerSpent() override {
        Invoke(playOn);
        CloseWindow();
    }

    Action playOn;
};

// Counts the lock down, and offers to end it for a video or a timer. It closes by itself when the lock is over.
class RaceLockWindow : public TimerOfferWindow {
public:
    void ShowWindow(const WindowContext& context) override {
        TimerOfferWindow::ShowWindow(context);
        ShowOffer(video, *m_VideoBtn);
    }

    void Update() override {
        timer += Time::Delta();
        if (timer < 1 || IsClosing())
            return;
        timer = 0;
        if (!IsOver())
            m_CountdownText->SetText(PVPFailHelper::RemainText());
        else
            CloseWindow();
    }

protected:
    explicit RaceLockWindow(VideoOffer video) : video(std::move(video)) {}

    // So that a sample has something to count.
    static void LockForSample() { PVPFailHelper::SaveFailTime(); }

    void InitWindowOnAwake() override {
        TimerOfferWindow::InitWindowOnAwake();
        m_CountdownText = Field<Label>("countdown");
        const auto goOn = [this] {
            if (IsShown() && !IsClosing())
                OnVideoWatched();
        };
        m_VideoBtn = OnClick("adSkipBtn",
                             [this, goOn] { IsOver() ? CloseWindow() : Ask(video, {.show = WhileAlive(this, goOn)}); });
    }

    // The lock has been ended.
    virtual void OnVideoWatched() = 0;

private:
    bool IsOver() const override { return PVPFailHelper::GetRemainTime() == 0; }

    const VideoOffer video;
    Button* m_VideoBtn = nullptr;
    Label* m_CountdownText = nullptr;
    float timer = 1;
};

// The player is out of the race.
class UIPVPFailWindow : public RaceLockWindow {
public:
    UIPVPFailWindow()
        : RaceLockWindow(ChallengeVideo(AdDefine::AD_PvpFail_Different, "pvpdifferent_fail",
                                        {.stage_type = raceType, .type_sub = 3, .reward_type = 7})) {}

    static WindowContext SampleContext() {
        LockForSample();
        return CallbackContextData{};
    }

    void ShowWindow(const WindowContext& context) override {
        RaceLockWindow::ShowWindow(context);
        HoldPopups();
        actions = context.Get<CallbackContextData>();
        AudioManager::I().PlaySound(AudioName::EndLevel);
    }

private:
    Action DefaultChoice() override { return actions.closeCallback; }
    void OnVideoWatched() override { GameCenterController::I().ReturnToMenuWindow_Delay(followUpDelay); }

    void OnTimerSpent() override {
        PVPFailHelper::ClearFailTime();
        Invoke(actions.callback_2);
        GameCenterController::I().ReturnToMenuWindow();
    }

    CallbackContextData actions;
};

// The menu's answer to a race that is asked for while the lock runs.
class UIPVPWaitWindow : public RaceLockWindow {
public:
    UIPVPWaitWindow()
        : RaceLockWindow(ChallengeVideo(AdDefine::AD_PvpSkipWait, "pvpdifferent_skipWait",
                                        {.stage_type = raceType, .type_sub = 1, .reward_type = 7})) {}

    static WindowContext SampleContext() {
        LockForSample();
        return {};
    }

private:
    void OnVideoWatched() override { StartRace(); }

    void OnTimerSpent() override {
        PVPFailHelper::ClearFailTime();
        StartRace();
    }

    // The race hides this window, which takes no second payment meanwhile.
    void StartRace() {
        Lock();
        UICenterMasterManager::I().ShowWindowDelay(followUpDelay, WindowID_PVPDifferentMode,
                                                   {LevelContextData{.assetName = "01"}});
    }
};

} // namespace vistrel::challenge

namespace vistrel {

template WindowClass ClassOf<challenge::UIPVPErrorWindow>();
template WindowClass ClassOf<challenge::UIPVPErrorFailWindow>();
template WindowClass ClassOf<challenge::UIPVPFailWindow>();
template WindowClass ClassOf<challenge::UIPVPWaitWindow>();

} // namespace vistrel

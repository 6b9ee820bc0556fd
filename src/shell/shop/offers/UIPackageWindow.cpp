#include "core/base/ABTests.h"
#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/Gifts.h"
#include "shell/hub/MessageManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/PopInWindow.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr float holdBackSeconds = 2;
constexpr float giveUpFadeSeconds = 1;

// None outside a level.
std::optional<AdjustHelper::ADEvent_Old> LevelEvent() {
    if (!GameCenterController::I().InGameWindow)
        return {};
    const SystemDefine& current = SystemDefine::I();
    return AdjustHelper::ADEvent_Old{.stage_type = static_cast<int>(current.CurrentGameType),
                                     .stage = current.CurrentLevelID,
                                     .stage_sub = current.CurrentChapterID,
                                     .type = 1,
                                     .type_sub = 3,
                                     .channel = 4,
                                     .reward_type = 11,
                                     .reward_num = 1};
}

// It needs no window, since a video may end after the window has gone. An empty `ADkey` sends no depth reports.
void GrantPackage(const std::function<void(bool)>& closeCallback, const std::string& ADkey) {
    PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}, {.id = PropID::Timer, .num = 1}},
                             [closeCallback] { Invoke(closeCallback, true); });
    AdjustHelper::SendOccasion("levelPackage");
    MessageFlowEvent::Trigger(MessageManager::RefreshPackageAcquired);
    if (!ADkey.empty())
        for (const int propID : {PropID::Glass, PropID::Timer})
            ReportBoosterGain(propID, 1, "gameover_reward", ADkey);
}

} // namespace

// A level's package: a magnifier and a timer for a video. This plain form sends only the older reports.
class UIPackageBWindow : public PopInWindow {
public:
    static WindowContext SampleContext() { return PackageContextData{}; }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;

protected:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1050, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    virtual VideoOffer Video() const;

    Node* giveupBtn = nullptr;
    std::string titleStr;
    std::string ADkey;

private:
    void WatchBtnOnClick();

    Label* titleText = nullptr;
    Label* contentsText = nullptr;
    std::string level;
    std::function<void(bool)> closeCallback;
    bool watched = false;
};

void UIPackageBWindow::InitWindowOnAwake() {
    giveupBtn = Field("giveupBtn");
    titleText = Field<Label>("TitleText");
    contentsText = Child<Label>("Container/Text");
    OnClick("giveupBtn", [this] { CloseWindow(); });
    OnClick("watchBtn", [this] { WatchBtnOnClick(); });
}

void UIPackageBWindow::ShowWindow(const WindowContext& context) {
    PopInWindow::ShowWindow(context);
    const PackageContextData& package = context.Get<PackageContextData>();
    level = package.AdjustStr;
    closeCallback = package.closeCallback;
    Video().ReportShown();
    RefreshText();
}

// After a video, the callback waits for the reward window instead.
void UIPackageBWindow::HideWindow(Action onComplete) {
    PopInWindow::HideWindow(std::move(onComplete));
    if (!watched)
        Invoke(closeCallback, false);
}

void UIPackageBWindow::RefreshText() {
    titleText->SetText(titleStr.empty() ? GameUtility::GetText("M_37") : titleStr);
    contentsText->SetText(Concat(GameUtility::GetText("M_41"), "x1\n", GameUtility::GetText("M_42"), "x1"));
}

void UIPackageBWindow::WatchBtnOnClick() {
    WatchAD = true;
    const auto leave = [this] {
        watched = true;
        CloseWindow();
    };
    Video().Ask({.pay = [callback = closeCallback, key = ADkey] { GrantPackage(callback, key); },
                 .show = WhileAlive(this, leave)});
}

VideoOffer UIPackageBWindow::Video() const {
    return {.video = AdDefine::AD_Package, .event = LevelEvent(), .contexts = {level}};
}

// The form that the game uses. It takes a title, reports by area, and may hold its close button back.
class UIPackageWindow : public UIPackageBWindow {
public:
    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1050, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    VideoOffer Video() const override;
    void HoldBackCloseButton();
};

void UIPackageWindow::ShowWindow(const WindowContext& context) {
    const PackageContextData& package = context.Get<PackageContextData>();
    titleStr = package.titleText;
    ADkey = PlReportHelper::GetThreeStarPackageADKey(static_cast<PlAreaID>(package.area_id));
    UIPackageBWindow::ShowWindow(context);
    if constexpr (ABTest_013::ContainPassLevelPackage())
        HoldBackCloseButton();
}

void UIPackageWindow::HoldBackCloseButton() {
    CanvasGroup& group = giveupBtn->GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    giveupBtn->SetActive(false);
    tween::Sequence(this)
        .Wait(holdBackSeconds)
        .Call([this] { giveupBtn->SetActive(true); })
        .Append(tween::Fade(group, 1, giveUpFadeSeconds));
}

VideoOffer UIPackageWindow::Video() const {
    VideoOffer video = UIPackageBWindow::Video();
    video.adId = ADkey;
    video.namesRefusal = video.event.has_value();
    return video;
}

template WindowClass ClassOf<UIPackageWindow>();
template WindowClass ClassOf<UIPackageBWindow>();

} // namespace vistrel

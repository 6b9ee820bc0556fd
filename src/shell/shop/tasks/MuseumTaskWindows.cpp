// The museum's current task, and the reward for completing it.

#include "core/audio/AudioManager.h"
#include "core/audio/AudioName.h"
#include "core/base/ABTests.h"
#include "core/base/StoredRecord.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/VideoOffer.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/shop/RewardContexts.h"
#include "shell/shop/tasks/MuseumTaskVideo.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/MuseumContexts.h"
#include "shell/windows/effects/EffectAnim.h"

namespace vistrel {
namespace {

constexpr std::string_view reportKey = "museum_task";
constexpr const char* askedKey = "MuseumTaskDoubleAsked"; // the reward that a video was last asked for

constexpr float minSliderValue = 0.06f;
constexpr float enterSeconds = 1;
constexpr float picShowTime = 0.3f;
constexpr float restSeconds = 0.3f;
constexpr float fadeSeconds = 0.5f;
constexpr int burstStars = 14;
constexpr float burstRadius = 420;

// The reward has been granted once by the time that its window shows.
struct MuseumTaskRewardWindowContextData : BaseWindowContextData {
    bool IsCoins() const {
        return config.reward.propID == PropID::MuseumCoin || config.reward.propID == PropID::MuseumIncomeSeconds;
    }
    bool IsFragments() const { return config.reward.propID == PropID::GlassFragment; }

    MuseumTaskConfig config;
    int level_ID = -1; // the decode level that the task has opened
    BigNum coinNum;    // income is reckoned once, so that a video gives the same again
    bool isDoubled = false;

    template <class F> friend void Describe(F& f, MuseumTaskRewardWindowContextData& r) {
        f("config", r.config);
        f("coinNum", r.coinNum);
    }
};

// Answers what is left to show: the magnifier that the fragments have completed.
std::vector<AcquirePropInfo> Grant(const MuseumTaskRewardWindowContextData& reward, std::string_view subKey) {
    const int taskID = reward.config.id;
    if (reward.IsCoins())
        PropsHelper::AcquirePropByID(PropID::MuseumCoin, reward.coinNum, reportKey, subKey, taskID);
    if (!reward.IsFragments())
        return {};

    const PropConfig& fragment = *PropsHelper::GetPropConfig(PropID::GlassFragment);
    PropsHelper::AcquirePropByID(fragment.id, reward.config.reward.num, reportKey, subKey, taskID);
    const auto magnifier = PropsHelper::ComposeFragments(fragment, 1, reportKey, subKey, taskID);
    return magnifier ? std::vector{*magnifier} : std::vector<AcquirePropInfo>();
}

void CompleteTask() {
    const MuseumTaskContext task = MuseumTaskHelper::GetCurrentTaskState();
    if (!task.canComplete || task.finished)
        return;
    const MuseumTaskReward& due = task.config.reward;
    const MuseumTaskRewardWindowContextData reward{
        .config = task.config,
        .level_ID = MuseumTaskHelper::CompleteCurrentTask(),
        .coinNum = due.propID == PropID::MuseumIncomeSeconds ? MuseumTaskHelper::IncomeOf(due.num) : BigNum(due.num)};
    std::vector<AcquirePropInfo> composed = Grant(reward, {});

    UICenterMasterManager::I().ShowWindow(WindowID_MuseumTaskRewardWindow, reward);
    PropsHelper::ShowAcquirePropWindow(std::move(composed));
    MuseumTaskHelper::CheckMuseumTask(false); // the tip would cover the reward
}

std::optional<MuseumTaskRewardWindowContextData> AskedReward() {
    return LoadRecord<MuseumTaskRewardWindowContextData>(askedKey);
}

void GrantAgain(const MuseumTaskRewardWindowContextData& reward) {
    if (const auto asked = AskedReward(); asked && asked->config.id == reward.config.id)
        KeyValueUtils::DeleteKey(askedKey);
    PropsHelper::ShowAcquirePropWindow(Grant(reward, "ad"));
}

} // namespace

void DoubleMuseumTaskByVideo() {
    if (const auto asked = AskedReward())
        GrantAgain(*asked);
}

class UIMuseumTaskWindow : public UIWindowBase {
public:
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1001, .windowData = {.windowSite = UIWindowSite::Normal}};
    }
    void InitWindowOnAwake() override;
    void GoBtnOnClick();

    Node* m_ContainerRect = nullptr;
    Label* m_TileText = nullptr;
    Label* m_MissionText = nullptr;
    Label* m_ProgressText = nullptr;
    Button* m_CompleteBtn = nullptr;
    Node* m_GoBtn = nullptr;
    Image* m_ProgressSlider = nullptr;
    MuseumTaskContext taskData;
};

void UIMuseumTaskWindow::InitWindowOnAwake() {
    m_ContainerRect = Child("Container");
    m_TileText = Field<Label>("m_TileText");
    m_MissionText = Field<Label>("m_MissionText");
    m_ProgressText = Field<Label>("m_ProgressText");
    m_CompleteBtn = Field<Button>("m_CompleteBtn");
    m_GoBtn = Field("m_GoBtn");
    m_ProgressSlider = Field<Image>("m_ProgressSlider");
    OnClick("m_CloseBtn", [this] { CloseWindow(); });
    OnClick("m_GoBtn", [this] { GoBtnOnClick(); });
    OnClick("m_CompleteBtn", [this] {
        if (!IsShown())
            return;
        CloseWindow();
        CompleteTask();
    });
}

void UIMuseumTaskWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    const auto given = context.As<MuseumTaskWindowContextData>();
    taskData = given && given->data ? *given->data : MuseumTaskHelper::GetCurrentTaskState();
    RefreshText();

    m_GoBtn->SetActive(!taskData.canComplete);
    m_CompleteBtn->SetNodeActive(taskData.canComplete);
    m_CompleteBtn->interactable = !taskData.finished;
    m_CompleteBtn->GetNode().Get<Image>()->grey = taskData.finished;
    const float progress = static_cast<float>(taskData.currentValue) / std::max(1, taskData.taskValue);
    m_ProgressSlider->fillAmount = taskData.canComplete ? 1 : std::clamp(progress, minSliderValue, 1.f);

    m_ContainerRect->SetScale(0);
    tween::Scale(*m_ContainerRect, 1, enterSeconds).SetEase(Curves::I().WindowEnterCurve).SetUnscaled();
}

void UIMuseumTaskWindow::RefreshText() {
    m_TileText->SetText(GameUtility::GetFormattedText("TaskNum", taskData.missionIndex + 1));
    m_MissionText->SetText(MuseumTaskHelper::GetMisstionText(taskData.config));
    m_ProgressText->SetText(Format("({0} {1}/{2})", GameUtility::GetText("Progress"),
                                   taskData.canComplete ? taskData.taskValue : taskData.currentValue,
                                   taskData.taskValue));
    // The last task stays to be seen.
    m_CompleteBtn->GetNode().Child<Label>("Text")->SetText(GameUtility::GetText(taskData.finished ? "Got" : "Get"));
}

void UIMuseumTaskWindow::GoBtnOnClick() {
    const bool movesAfterClosing = ABTest_022::ContainNewMuseumTask();
    if (movesAfterClosing)
        CloseWindow();
    MuseumTaskHelper::MoveToTaskTarget(taskData.config);
    CloseWindow();
}

// Shows the reward, and offers it a second time for a video.
class UIMuseumTaskRewardWindow : public UIWindowBase {
public:
    static WindowContext SampleContext() {
        return MuseumTaskRewardWindowContextData{.config = {.reward = {PropID::MuseumCoin, 1500}}, .coinNum = 1500};
    }

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void RefreshText() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1001, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    void ShowLoopAnimation();
    void DoubleGetBtnOnClick();

    const VideoOffer video{.video = AdDefine::AD_MuseumTaskDouble, .adId = "museum_task_double_reward"};
    Node* m_Item = nullptr;
    Node* m_Glod = nullptr;
    Node* m_GlassFragment = nullptr;
    Node* m_DoubleGetBtn = nullptr;
    Label* m_ItemDesText = nullptr;
    CanvasGroup* m_OtherEffectGroup = nullptr;
    BoomAnim* m_StarParticle = nullptr;
    std::shared_ptr<MuseumTaskRewardWindowContextData> data;
};

void UIMuseumTaskRewardWindow::InitWindowOnAwake() {
    m_Item = Field("m_Item");
    m_Glod = Field("m_Glod");
    m_GlassFragment = Field("m_GlassFragment");
    m_DoubleGetBtn = Field("m_DoubleGetBtn");
    m_ItemDesText = Field<Label>("m_ItemDesText");
    m_OtherEffectGroup = Field<CanvasGroup>("m_OtherEffectGroup");
    m_StarParticle = Field<BoomAnim>("m_StarParticle");
    m_StarParticle->Init(1, burstStars, burstRadius);
    OnClick("m_CloseBtn", [this] { CloseWindow(); });
    OnClick("m_DoubleGetBtn", [this] { DoubleGetBtnOnClick(); });
}

void UIMuseumTaskRewardWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    context.Get<MuseumTaskRewardWindowContextData>(); // fails the show when it is missing
    data = context.As<MuseumTaskRewardWindowContextData>();
    m_Glod->SetActive(data->IsCoins());
    m_GlassFragment->SetActive(data->IsFragments());
    RefreshText();
    video.ReportShown();
    ShowLoopAnimation();
}

void UIMuseumTaskRewardWindow::HideWindow(Action onComplete) {
    UIWindowBase::HideWindow(std::move(onComplete));
    if constexpr (ABTest_019::ContainDecodeLevelUnlockByMuseumTask())
        if (data && data->level_ID > 0)
            UICenterMasterManager::I().ShowWindow(
                WindowID_UnlockLevelByMuseumWindow,
                UnlockLevelByMuseumContextData{.type = UnlockLevelByMuseumContextData::DecodeLevel,
                                               .index = data->level_ID});
}

void UIMuseumTaskRewardWindow::RefreshText() {
    if (!data)
        return;
    const int times = data->isDoubled ? 2 : 1;
    m_DoubleGetBtn->SetActive(!data->isDoubled);
    m_ItemDesText->SetNodeActive(data->IsCoins() || data->IsFragments());
    m_ItemDesText->SetText(
        data->IsCoins() ? PropViews::NameAndAmount(PropID::MuseumCoin, (data->coinNum * times).ToString())
                        : PropViews::NameAndAmount(PropID::GlassFragment, Concat(data->config.reward.num * times)));
}

// The buttons take no tap before they show, so that a double tap on "complete" skips nothing.
void UIMuseumTaskRewardWindow::ShowLoopAnimation() {
    m_Item->SetScale(0);
    m_OtherEffectGroup->alpha = 0;
    m_OtherEffectGroup->blocksTaps = false;
    m_StarParticle->Show(m_Item->WorldPosition());
    AudioManager::I().PlaySound(AudioName::Reward);
    tween::Sequence(this)
        .Append(tween::Scale(*m_Item, 1, picShowTime).SetEase(Curves::I().AcquireItemShowCurves))
        .Wait(restSeconds)
        .Call([this] { m_OtherEffectGroup->blocksTaps = true; })
        .Append(tween::Fade(*m_OtherEffectGroup, 1, fadeSeconds))
        .SetUnscaled();
}

void UIMuseumTaskRewardWindow::DoubleGetBtnOnClick() {
    SaveRecord(askedKey, *data);
    const auto payOnce = [reward = data] {
        if (!std::exchange(reward->isDoubled, true))
            GrantAgain(*reward);
    };
    video.Ask({.pay = payOnce, .show = WhileAlive(this, [this] { RefreshText(); })});
}

template WindowClass ClassOf<UIMuseumTaskWindow>();
template WindowClass ClassOf<UIMuseumTaskRewardWindow>();

} // namespace vistrel

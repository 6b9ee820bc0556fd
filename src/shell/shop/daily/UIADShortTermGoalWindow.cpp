#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

constexpr int autoCloseTime = 3;
constexpr int adsPerReward = 5;

struct Goal {
    const char* counterKey;
    const char* titleKey;
    const char* tipKey;
    const char* iconField;
};

// By the type of the context, from 1.
constexpr Goal goals[] = {{SystemDefine::AD_SHORTGOAL_INTERSTITIAL, "ABTestTarget_2", "ABTestTarget_3", "ADIcon_1"},
                          {SystemDefine::AD_SHORTGOAL_INSPIRING, "ABTestTarget_5", "ABTestTarget_6", "ADIcon_2"}};

} // namespace

// Shows how many ads are still missing for a magnifier, grants it when none is, and leaves by itself.
class UIADShortTermGoalWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return ADShortTermGoalWindowContextData{}; }

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1100, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;

    Image* processSlider = nullptr;
    Label* processText = nullptr;
    Label* titleText = nullptr;
    Label* tipText = nullptr;
    Label* closeBtnText = nullptr;
    std::vector<Node*> icons;
    const Goal* goal = nullptr;
    int restTime = adsPerReward;
};

void UIADShortTermGoalWindow::InitWindowOnAwake() {
    processSlider = Field<Image>("processSlider");
    processText = Field<Label>("processText");
    titleText = Field<Label>("titleText");
    tipText = Field<Label>("tipText");
    closeBtnText = Field<Label>("closeBtnText");
    for (const Goal& each : goals)
        icons.push_back(Field(each.iconField));
    OnClick("closeBtn", [this] { CloseWindow(); });
}

void UIADShortTermGoalWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    const int type = context.Get<ADShortTermGoalWindowContextData>().type;
    goal = type >= 1 && type <= std::ssize(goals) ? &goals[type - 1] : nullptr;
    const int count = goal ? std::max(0, KeyValueUtils::GetInt(goal->counterKey)) : 0;
    restTime = std::max(0, adsPerReward - count);
    if (goal)
        icons[type - 1]->SetActive(true);
    processText->SetText(Concat(count, "/", adsPerReward));
    processSlider->fillAmount = Clamp01(static_cast<float>(count) / adsPerReward);
    RefreshText();

    const Action close = WhileAlive(this, [this] { CloseWindow(); });
    if (restTime > 0) {
        tween::Delay(this, autoCloseTime, close).SetUnscaled();
    } else {
        KeyValueUtils::SetInt(goal->counterKey, count - adsPerReward);
        PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}}, close);
    }
}

void UIADShortTermGoalWindow::RefreshText() {
    closeBtnText->SetText(GameUtility::GetFormattedText("ABTestTarget_4", autoCloseTime));
    if (!goal)
        return;
    titleText->SetText(GameUtility::GetFormattedText(goal->titleKey, restTime, GameUtility::GetText("M_41") + "x1"));
    tipText->SetText(GameUtility::GetText(goal->tipKey));
}

template WindowClass ClassOf<UIADShortTermGoalWindow>();

} // namespace vistrel

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/shop/PropViews.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel {

// Hangs at the top of the screen for a moment, and tells how far it is to the next mode. It takes no taps.
class UIUnlockModeConditionTipWindow : public UIWindowBase {
public:
    static WindowContext SampleContext() {
        return UnlockModeConditionTipWindowContextData{
            .currentConditoin = 1, .needCondition = 3, .mode = UnlockModeConditionTipWindowContextData::Museum};
    }

    void ShowWindow(const WindowContext& context) override {
        UIWindowBase::ShowWindow(context);
        RefreshShowing(context.Get<UnlockModeConditionTipWindowContextData>());
        m_ContainerRect->SetY(hiddenY);
        slide = tween::Sequence(this)
                    .Append(tween::MoveY(*m_ContainerRect, lockY, enterSeconds).SetEase(Ease::OutCubic))
                    .Wait(ShowWindowDuration - enterSeconds)
                    .OnComplete([this] { CloseWindow(); });
    }

    void HideWindow(Action onComplete) override {
        slide.Kill();
        slide = tween::MoveY(*m_ContainerRect, hiddenY, exitSeconds).OnComplete([this, onComplete] {
            UIWindowBase::HideWindow(onComplete);
        });
    }

private:
    static constexpr float ShowWindowDuration = 3;
    static constexpr float FillMaxLength = 522;
    static constexpr float enterSeconds = 0.4f;
    static constexpr float exitSeconds = 0.3f;
    static constexpr float hiddenY = 400; // also clears a notch

    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1999,
                .windowData = {.navigationMode = IgnoreNavigation, .fixedWindow = true, .isNotice = true}};
    }

    void InitWindowOnAwake() override {
        m_ContainerRect = Child("Container");
        m_Icon = Child<Image>("Container/Icon");
        m_DescribeText = Child<Label>("Container/Describe");
        m_ProcessText = Child<Label>("Container/ProcessText");
        m_ProcessFill = Child<Image>("Container/Process/Fill");
        lockY = m_ContainerRect->Position().y;
    }

    void RefreshShowing(const UnlockModeConditionTipWindowContextData& tip) {
        constexpr const char* icons[] = {"menu/decode", "menu/museum", "menu/find", "menu/challenge"};
        const int done = tip.currentConditoin;
        const int needed = tip.needCondition;
        m_Icon->SetSprite(icons[std::clamp<int>(tip.mode, 1, std::size(icons)) - 1]);
        m_DescribeText->SetText(GameUtility::GetFormattedText("ABTestUnlock_9", std::max(needed - done, 0)));
        m_ProcessText->SetText(Format("{0}/{1}", done, needed));
        m_ProcessFill->fillAmount =
            PropViews::BarFill(needed > 0 ? static_cast<float>(done) / needed : 1, FillMaxLength);
    }

    Node* m_ContainerRect = nullptr;
    Image* m_Icon = nullptr;
    Label* m_DescribeText = nullptr;
    Label* m_ProcessText = nullptr;
    Image* m_ProcessFill = nullptr;
    Tween slide;
    float lockY = 0;
};

template WindowClass ClassOf<UIUnlockModeConditionTipWindow>();

} // namespace vistrel

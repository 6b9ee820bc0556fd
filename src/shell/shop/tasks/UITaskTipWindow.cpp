#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/TaskContexts.h"
#include "shell/shop/PropViews.h"
#include "shell/shop/tasks/TaskItem.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel {
namespace {

constexpr float ShowWindowDuration = 3;
constexpr float FillMaxLength = 590;
constexpr float hiddenY = 300;
constexpr float enterSeconds = 0.4f;
constexpr float quitSeconds = 0.3f;

} // namespace

// A banner that says how far a task has come. It takes no taps and leaves by itself.
class UITaskTipWindow : public UIWindowBase {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 2000,
                .windowData = {.navigationMode = IgnoreNavigation, .fixedWindow = true, .isNotice = true}};
    }
    void InitWindowOnAwake() override;
    bool KeepWhenHidden() const override { return true; }

    Node* m_ContainerRect = nullptr;
    Image* m_Background = nullptr;
    Label* m_Describe = nullptr;
    Image* m_ProcessFill = nullptr;
    Label* m_ProcessText = nullptr;
    float lockY = 0; // where it rests
    Action OnCloseCallback;
    Tween motion;
};

WindowContext UITaskTipWindow::SampleContext() {
    return TaskTipContextData{
        .TaskTipEvent = {.TaskConfig = {.taskTargetType = TaskTarget::TargetFound, .logicValue = "20"},
                         .CurrentValue = "12",
                         .TargetValue = "20",
                         .CurrentPercent = 0.6f}};
}

void UITaskTipWindow::InitWindowOnAwake() {
    m_ContainerRect = Child("Container");
    m_Background = Child<Image>("Container/Background");
    m_Describe = Child<Label>("Container/Description");
    m_ProcessFill = Child<Image>("Container/Bar/Fill");
    m_ProcessText = Child<Label>("Container/Bar/Text");
    lockY = m_ContainerRect->Position().y;
}

void UITaskTipWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    const TaskTipContextData& given = context.Get<TaskTipContextData>();
    const TaskTipEvent& event = given.TaskTipEvent;
    OnCloseCallback = given.OnCloseCallback;
    m_Describe->SetText(TaskItem::FormatDescribe(event.TaskConfig.taskTargetType, event.TaskConfig.logicValue));
    m_Background->SetSprite(event.CurrentPercent >= 1 ? "rewards/tasks/background_finish"
                                                      : "rewards/tasks/background_unfinish");
    m_ProcessFill->fillAmount = PropViews::BarFill(event.CurrentPercent, FillMaxLength);
    m_ProcessText->SetText(Concat(event.CurrentValue, "/", event.TargetValue));

    motion.Kill();
    m_ContainerRect->SetY(hiddenY);
    motion = tween::Sequence(this)
                 .Append(tween::MoveY(*m_ContainerRect, lockY, enterSeconds))
                 .Wait(ShowWindowDuration - enterSeconds)
                 .SetUnscaled() // also over the result that has followed it
                 .OnComplete([this] { CloseWindow(); });
}

void UITaskTipWindow::HideWindow(Action onComplete) {
    Lock();
    motion.Kill();
    motion = tween::MoveY(*m_ContainerRect, hiddenY, quitSeconds)
                 .SetUnscaled()
                 .EndsWith(this)
                 .OnComplete([this, onComplete] {
                     Invoke(std::exchange(OnCloseCallback, {}));
                     UIWindowBase::HideWindow(onComplete);
                 });
}

void UITaskTipWindow::HideWindowDirectly() {
    motion.Kill();
    Invoke(std::exchange(OnCloseCallback, {}));
    UIWindowBase::HideWindowDirectly();
}

template WindowClass ClassOf<UITaskTipWindow>();

} // namespace vistrel

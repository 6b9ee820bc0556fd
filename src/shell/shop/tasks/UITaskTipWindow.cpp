#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/hub/TaskTipRoom.h"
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
constexpr float leastWidthWithPicture = 600;
constexpr float besidePicture = 112;
constexpr float margin = 24;
constexpr float enterSeconds = 0.4f;
constexpr float quitSeconds = 0.3f;

} // namespace

// A banner that tells of a finished task. It takes no taps and leaves by itself.
class UITaskTipWindow : public UIWindowBase {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    void HideWindowDirectly() override;
    void LateUpdate() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 2000,
                .windowData = {.navigationMode = IgnoreNavigation, .fixedWindow = true, .isNotice = true}};
    }
    void InitWindowOnAwake() override;
    void MoveToPage();
    void MoveIn(float share);
    bool KeepWhenHidden() const override { return true; }

    Node* m_ContainerRect = nullptr;
    Node* m_Picture = nullptr;
    Node* m_Bar = nullptr;
    Image* m_Background = nullptr;
    Label* m_Describe = nullptr;
    Image* m_ProcessFill = nullptr;
    Label* m_ProcessText = nullptr;
    Vec2 place;
    Vec2 hidden;     // beyond the edge of the screen
    float shown = 0; // the share of its way from there
    Action OnCloseCallback;
    Tween motion;
    Tween stay;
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
    m_Picture = Child("Container/Icon");
    m_Bar = Child("Container/Bar");
    m_Background = Child<Image>("Container/Background");
    m_Describe = Child<Label>("Container/Description");
    m_ProcessFill = Child<Image>("Container/Bar/Fill");
    m_ProcessText = Child<Label>("Container/Bar/Text");
    place = m_ContainerRect->Position();
    hidden = {place.x, hiddenY};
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
    stay.Kill();
    shown = 0;
    MoveToPage();
    motion = tween::Value(this, 0, 1, enterSeconds, [this](float share) { MoveIn(share); });
    stay = tween::Delay(this, ShowWindowDuration, [this] { CloseWindow(); });
}

void UITaskTipWindow::LateUpdate() {
    if (stay.IsActive())
        MoveToPage();
}

// It follows the player to another page.
void UITaskTipWindow::MoveToPage() {
    if (const TaskTipRoom* room = TaskTipManager::I().FrontRoom()) {
        const Rect screen = GetNode().LocalRect();
        const Vec2 size = room->BannerSize();
        m_ContainerRect->SetSize(size);
        place = GetNode().ToLocal(room->WorldCorner()) - Vec2{screen.min.x, screen.max.y};
        // In the lower half it comes from the side, so that it passes no button.
        const float middle = screen.Size().x / 2;
        const float besideX = place.x + size.x / 2 < middle ? -size.x : 2 * middle;
        hidden = place.y > -screen.Size().y / 2 ? Vec2{place.x, hiddenY} : Vec2{besideX, place.y};
    }
    // A narrow one has no room for its picture.
    const bool hasPicture = m_ContainerRect->Size().x >= leastWidthWithPicture;
    m_Picture->SetActive(hasPicture);
    for (Node* part : {&m_Describe->GetNode(), m_Bar}) {
        Insets insets = part->GetInsets();
        insets.left = hasPicture ? besidePicture : margin;
        part->SetInsets(insets);
    }
    MoveIn(shown);
}

void UITaskTipWindow::MoveIn(float share) {
    shown = share;
    m_ContainerRect->SetPosition(Lerp(hidden, place, shown));
}

void UITaskTipWindow::HideWindow(Action onComplete) {
    Lock();
    stay.Kill();
    motion.Kill();
    motion = tween::Value(this, shown, 0, quitSeconds, [this](float share) {
                 MoveIn(share);
             }).OnComplete([this, onComplete] {
        Invoke(std::exchange(OnCloseCallback, {}));
        UIWindowBase::HideWindow(onComplete);
    });
}

void UITaskTipWindow::HideWindowDirectly() {
    stay.Kill();
    motion.Kill();
    Invoke(std::exchange(OnCloseCallback, {}));
    UIWindowBase::HideWindowDirectly();
}

template WindowClass ClassOf<UITaskTipWindow>();

} // namespace vistrel

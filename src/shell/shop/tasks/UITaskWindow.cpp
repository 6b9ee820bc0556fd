#include "engine/ui/Label.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/shop/PropViews.h"
#include "shell/shop/acquire/ItemCollectManager.h"
#include "shell/shop/tasks/FragmentQuantity.h"
#include "shell/shop/tasks/TaskListView.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

constexpr float scrollDelay = 0.3f;
constexpr float taskWindowDelay = 0.3f;

} // namespace

// The main tasks and, on a second tab, the achievements.
class UITaskWindow : public UIPopupWindow, public IFragmentCounters, public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override { Refresh(); }
    void AcquireFragment(int propID, int quantity, Vec2 from) override;
    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;

private:
    struct Tab {
        void Bind(const Node& tab);
        void Refresh(bool isOpen, int groups) const;

        Node* openMark = nullptr;
        Label* text = nullptr;
        Node* redDot = nullptr;
    };

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1010}; }
    void InitWindowOnAwake() override;
    void OnDismissed() override;
    void OpenTab(bool showTaskList);
    void Refresh();

    TaskListView* list = nullptr;
    Tab taskTab;
    Tab achievementTab;
    // A flight lifts a counter out of the window for a while.
    std::vector<Ref<FragmentQuantity>> counters;
    bool onShowTaskList = true;
};

void UITaskWindow::Tab::Bind(const Node& tab) {
    openMark = tab.Child("Open");
    text = tab.Child<Label>("Row/Text");
    redDot = tab.Child("RedDot");
}

void UITaskWindow::Tab::Refresh(bool isOpen, int groups) const {
    openMark->SetActive(isOpen);
    text->color = isOpen ? defaultTextColor : Color::White();
    redDot->SetActive(TaskHelper::HasFinishAndUnacquireTask(TaskHelper::TaskType::Main, groups));
}

void UITaskWindow::InitWindowOnAwake() {
    list = Field<TaskListView>("m_List");
    taskTab.Bind(*Field("m_TaskMarkOverlay"));
    achievementTab.Bind(*Field("m_AchievementMarkOverlay"));
    counters = {Field<FragmentQuantity>("m_TimerFragement"), Field<FragmentQuantity>("m_GlassFragement")};
    OnClick("m_TaskMarkOverlay", [this] { OpenTab(true); });
    OnClick("m_AchievementMarkOverlay", [this] { OpenTab(false); });
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
}

void UITaskWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    TaskHelper::UpdateTaskProcess(); // its red-dot event builds the list
    list->MoveToFinishedTaskSite(scrollDelay);
}

void UITaskWindow::OnDismissed() {
    list->HideRewardItemTip(true);
}

void UITaskWindow::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (event.RedDotType == RedDotHelper::Task && IsShown())
        Refresh();
}

void UITaskWindow::OpenTab(bool showTaskList) {
    if (std::exchange(onShowTaskList, showTaskList) == showTaskList)
        return;
    list->HideRewardItemTip(true);
    list->ResetScrollRect();
    Refresh();
}

void UITaskWindow::Refresh() {
    taskTab.Refresh(onShowTaskList, TaskHelper::withoutAchievements);
    achievementTab.Refresh(!onShowTaskList, TaskHelper::onlyAchievements);
    std::vector<TaskList> lists = TaskHelper::GetCurrentViewTasks(TaskHelper::TaskType::Main);
    std::erase_if(lists, [this](const TaskList& each) {
        return (each.TaskGroupType == TaskList::achievementGroupType) == onShowTaskList;
    });
    list->emptyKey = onShowTaskList ? "NoTask" : "Task_AllCollected"; // no achievement comes later
    list->SpawnAndSortTaskItems(lists, onShowTaskList);
}

void UITaskWindow::AcquireFragment(int propID, int quantity, Vec2 from) {
    for (const Ref<FragmentQuantity>& counter : counters) {
        if (!counter || counter->GetPropID() != propID)
            continue;
        counter->Refresh(false);
        ItemCollectEvent::Trigger(PropViews::Icon(propID), from, counter->GetNode(), quantity);
    }
}

// Says that a level's pieces come from tasks, and leads there.
class UIFragmentLevelHintWindow : public UIPopupWindow {
    void InitWindowOnAwake() override {
        OnClick("m_GotoBtn", [this] {
            CloseWindow();
            UICenterMasterManager::I().ShowWindowDelay(taskWindowDelay, WindowID_Task);
        });
    }
};

template WindowClass ClassOf<UITaskWindow>();
template WindowClass ClassOf<UIFragmentLevelHintWindow>();

} // namespace vistrel

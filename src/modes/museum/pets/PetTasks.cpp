#include "modes/museum/pets/PetTasks.h"

#include "shell/player/TaskHelper.h"
#include "shell/shop/tasks/TaskListView.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel::museum {

void PetHomeTaskRedDotDisplay::OnEnable() {
    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
    Check();
}

void PetHomeTaskRedDotDisplay::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (event.RedDotType == RedDotHelper::Task && IsRunning())
        Check();
}

void PetHomeTaskRedDotDisplay::Check() const {
    Child("RedDot")->SetActive(TaskHelper::HasFinishAndUnacquireTask(TaskHelper::TaskType::Pet));
}

// The pet tasks that are still to be done or to be claimed.
class UIPetTaskWindow : public UIPopupWindow, public MMEventListener<RedDotHelper::RedDotEvent> {
public:
    void ShowWindow(const WindowContext& context) override {
        constexpr float scrollDelay = 0.3f;
        UIPopupWindow::ShowWindow(context);
        TaskHelper::UpdateTaskProcess(); // its red-dot event builds the list
        m_List->HideRewardItemTip(true);
        m_List->MoveToFinishedTaskSite(scrollDelay);
    }

    using UIPopupWindow::OnMMEvent;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override {
        if (event.RedDotType == RedDotHelper::Task && IsShown())
            Refresh();
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1010}; }
    bool KeepWhenHidden() const override { return true; }
    void OnDismissed() override { m_List->HideRewardItemTip(true); }

    void InitWindowOnAwake() override {
        m_List = Field<TaskListView>("m_List");
        m_List->namesOnlyPieces = true;
        EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
    }

    void Refresh() {
        std::vector<TaskList> lists = TaskHelper::GetCurrentViewTasks(TaskHelper::TaskType::Pet);
        std::erase_if(lists, [](const TaskList& list) { return list.TaskGroupType == TaskList::achievementGroupType; });
        m_List->SpawnAndSortTaskItems(lists, true);
    }

    TaskListView* m_List = nullptr;
};

} // namespace vistrel::museum

template vistrel::WindowClass vistrel::ClassOf<vistrel::museum::UIPetTaskWindow>();

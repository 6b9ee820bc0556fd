#include "shell/hub/TaskTipManager.h"

#include "core/base/SystemDefine.h"
#include "engine/data/Settings.h"
#include "shell/player/TaskContexts.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

void TaskTipManager::Wake() {
    constexpr int petTutorial = 7;
    ZuSingleton::Wake();
    CanPushMainTask = Settings::I()["modes.openDoors"].AsBool();
    CanPushPetTask = CanPushMainTask && SystemDefine::CompletedMuseumTutorial(petTutorial);
}

void TaskTipManager::OnEnable() {
    EventRegister::MMEventStartListening<TaskTipEvent>(this);
}

void TaskTipManager::OnDisable() {
    EventRegister::MMEventStopListening<TaskTipEvent>(this);
}

void TaskTipManager::OnMMEvent(const TaskTipEvent& event) {
    if (event.EventType == TaskTipEvent::WindowClosed)
        tipWindow = nullptr;
    else
        EnqueueElement(event);
}

void TaskTipManager::EnqueueElement(const TaskTipEvent& event) {
    if (!(event.TaskType == TaskHelper::TaskType::Main ? CanPushMainTask : CanPushPetTask))
        return;
    std::erase_if(taskTipEventCache,
                  [&](const TaskTipEvent& waiting) { return waiting.TaskConfig.taskId == event.TaskConfig.taskId; });
    taskTipEventCache.push_back(event);
}

void TaskTipManager::Update() {
    if (!CanShowTip || taskTipEventCache.empty() || OnShowTaskTip())
        return;
    const TaskTipEvent next = std::move(taskTipEventCache.front());
    taskTipEventCache.pop_front();
    ShowTaskTipWindow(next);
}

// The window itself is asked, because one that is swept away with all the others never reports its end.
bool TaskTipManager::OnShowTaskTip() const {
    return tipWindow && tipWindow->IsShown();
}

void TaskTipManager::ShowTaskTipWindow(const TaskTipEvent& event) {
    UICenterMasterManager& windows = UICenterMasterManager::I();
    const Action onClose = WhileAlive(this, [this] { tipWindow = nullptr; });
    windows.ShowWindow(WindowID_TaskTip, TaskTipContextData{.TaskTipEvent = event, .OnCloseCallback = onClose});
    tipWindow = windows.GetGameWindow(WindowID_TaskTip);
}

} // namespace vistrel

#include "shell/hub/TaskTipManager.h"

#include "core/base/SystemDefine.h"
#include "engine/data/Settings.h"
#include "engine/input/Input.h"
#include "shell/hub/TaskTipRoom.h"
#include "shell/player/TaskContexts.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/UnaskedQueue.h"
#include "shell/windows/WindowID.h"

namespace vistrel {
namespace {

bool DoorsAreOpen() {
    return Settings::I()["modes.openDoors"].AsBool();
}

} // namespace

void TaskTipManager::Wake() {
    ZuSingleton::Wake();
    CanPushMainTask = DoorsAreOpen();
}

bool TaskTipManager::CanPushPetTask() {
    constexpr int petTutorial = 7;
    return DoorsAreOpen() && SystemDefine::CompletedMuseumTutorial(petTutorial);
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
    if (!(event.TaskType == TaskHelper::TaskType::Main ? CanPushMainTask : CanPushPetTask()))
        return;
    std::erase_if(taskTipEventCache,
                  [&](const TaskTipEvent& waiting) { return waiting.TaskConfig.taskId == event.TaskConfig.taskId; });
    taskTipEventCache.push_back(event);
}

void TaskTipManager::Update() {
    constexpr double restSeconds = 0.5; // a list may get shorter, and must not under a finger
    const bool isFree = CanShowTip && UnaskedQueue::I().IsIdle();
    if (OnShowTaskTip() && !isFree && !tipWindow->IsClosing())
        tipWindow->CloseWindow();
    if (OnShowTaskTip() || !isFree || taskTipEventCache.empty() || Input::I().IdleSeconds() < restSeconds ||
        UICenterMasterManager::I().HasWindowShown(WindowID_Tooltip))
        return;
    const TaskTipEvent next = std::move(taskTipEventCache.front());
    taskTipEventCache.pop_front();
    // Its reward may have been claimed meanwhile, over a level's result.
    if (!TaskHelper::IsTaskAcquired(next.TaskConfig.taskId))
        ShowTaskTipWindow(next);
}

// The window itself is asked, because one that is swept away with all the others never reports its end.
bool TaskTipManager::OnShowTaskTip() const {
    return tipWindow && tipWindow->IsShown();
}

bool TaskTipManager::HasTip() const {
    return OnShowTaskTip() && (!tipWindow->IsClosing() || !taskTipEventCache.empty());
}

TaskTipRoom* TaskTipManager::FrontRoom() const {
    // One without a height belongs to a part that only upright windows have.
    const auto room = std::find_if(rooms.rbegin(), rooms.rend(),
                                   [](const auto& each) { return each && each->GetNode().Size().y > 0; });
    return room == rooms.rend() ? nullptr : room->Get();
}

void TaskTipManager::ShowTaskTipWindow(const TaskTipEvent& event) {
    UICenterMasterManager& windows = UICenterMasterManager::I();
    const Action onClose = WhileAlive(this, [this] { tipWindow = nullptr; });
    windows.ShowWindow(WindowID_TaskTip, TaskTipContextData{.TaskTipEvent = event, .OnCloseCallback = onClose});
    tipWindow = windows.GetGameWindow(WindowID_TaskTip);
}

} // namespace vistrel

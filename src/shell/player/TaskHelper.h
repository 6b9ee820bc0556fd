#pragma once

#include "core/base/BigNum.h"
#include "core/base/MMEventManager.h"
#include "shell/player/TaskConfig.h"

namespace vistrel {

// Tasks and achievements. A family has groups, a group has lists, and one list of each group is on view: only its tasks
// advance, and the next list follows when all of them are claimed. Daily tasks begin anew each day.
struct TaskHelper {
    enum class TaskType { Main = 0, Pet = 1 };
    // The filters of HasFinishAndUnacquireTask.
    static constexpr int allGroups = 0;
    static constexpr int withoutAchievements = 1;
    static constexpr int onlyAchievements = 2;

    // False while a level is played: no group moves on to its next list then.
    static bool CanEnterNextTaskGroup();
    static void SetCanEnterNextTaskGroup(bool can);

    static std::vector<TaskList> GetCurrentViewTasks(TaskType type);
    // Null for an unknown id.
    static const TaskConfig* GetTaskConfig(int taskId);

    // Looks at all tasks on view again.
    static void UpdateTaskProcess();
    // Something of that TaskTarget has happened. The value is an integer or the JSON of a BigNum; none counts 1. Finds
    // in a decode chapter give "chapter,amount".
    static void UpdateTaskProcess(int type, std::string_view value = {});

    static BigNum GetProcessValue(int taskId);
    static bool IsTaskFinished(int taskId);
    static bool IsTaskAcquired(int taskId);
    // The caller grants the reward.
    static void SetTaskAcquired(int taskId);
    static bool CheckTaskListAcquired(const std::vector<TaskConfig>& tasks);
    static bool HasFinishAndUnacquireTask(TaskType taskType, int type = allGroups);

    static bool CanShowDaliyTask(int taskId);
    // Hides a daily task until tomorrow.
    static void SaveDaliyTaskData(int taskId);
};

// A task has advanced.
struct TaskTipEvent {
    static constexpr const char* PushEvent = "PushEvent";

    static void Trigger(TaskTipEvent event) { MMEventManager::TriggerEvent(std::move(event)); }

    std::string EventType;
    TaskHelper::TaskType TaskType = TaskHelper::TaskType::Main;
    vistrel::TaskConfig TaskConfig;
    std::string CurrentValue;
    std::string TargetValue;
    float LastPercent = 0; // from 0 to 1
    float CurrentPercent = 0;

    // Spares: nothing in the game sends this. The tip that showed the advance has closed.
    static constexpr const char* WindowClosed = "WindowClosed";
};

} // namespace vistrel

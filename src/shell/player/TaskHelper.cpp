#include "shell/player/TaskHelper.h"

#include "core/base/StoredRecord.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/RedDotHelper.h"
#include "shell/player/TaskTables.h"

namespace vistrel {
namespace {

using TaskType = TaskHelper::TaskType;

struct TaskState : Single<TaskState> {
    bool canEnterNextTaskGroup = true;
};

// What is saved of a task.

struct TaskProcess {
    BigNum value;
    bool finished = false;
    bool acquired = false;
};

template <class F> void Describe(F& f, TaskProcess& r) {
    f("value", r.value);
    f("finished", r.finished);
    f("acquired", r.acquired);
}

std::string ProcessKey(int taskId) {
    return Concat("TaskProcessHead_", taskId);
}

std::string DailyFlagKey(int taskId) {
    return Concat("CanShowDaliyTaskHead_", taskId);
}

TaskProcess LoadProcess(int taskId) {
    return LoadRecord<TaskProcess>(ProcessKey(taskId)).value_or(TaskProcess{});
}

// Which tasks are on view.

void RollToToday(int dailyTaskId) {
    const std::string dayKey = Concat("LastAcquireDailyTaskDataFlagHead_", dailyTaskId);
    if (!CheckInUtils::HasDailyBonus(dayKey))
        return;
    CheckInUtils::SaveGetDailyBonusDay(dayKey);
    KeyValueUtils::SetFlag(DailyFlagKey(dailyTaskId));
    KeyValueUtils::DeleteKey(ProcessKey(dailyTaskId));
}

const TaskList& ListOnView(TaskType family, const TaskTables::Group& group) {
    if (group.front().TaskGroupType == TaskList::dailyGroupType) {
        for (const TaskConfig& task : group.front().TaskConfigs)
            RollToToday(task.taskId);
        return group.front();
    }

    const std::string key = Concat("TaskViewListHead_", family, '_', group.front().TaskGroupID);
    auto list = std::ranges::find(group, KeyValueUtils::GetInt(key), &TaskList::TaskListID);
    if (list == group.end())
        list = group.begin();
    while (TaskHelper::CanEnterNextTaskGroup() && list + 1 != group.end() &&
           TaskHelper::CheckTaskListAcquired(list->TaskConfigs))
        KeyValueUtils::SetInt(key, (++list)->TaskListID);
    return *list;
}

std::vector<const TaskConfig*> AllTasksOnView() {
    std::vector<const TaskConfig*> tasks;
    for (const TaskType family : {TaskType::Main, TaskType::Pet})
        for (const TaskTables::Group& group : TaskTables::I().Groups(family))
            for (const TaskConfig& task : ListOnView(family, group).TaskConfigs)
                tasks.push_back(&task);
    return tasks;
}

// How the targets count.

int NumberAt(std::string_view text, size_t index) {
    const std::vector<std::string> parts = Split(text, ',');
    return index < parts.size() ? ParseInt(parts[index]).value_or(0) : 0;
}

// None for the targets that count events.
std::optional<int> ReadState(const TaskConfig& task) {
    const auto argument = [&](size_t index) { return NumberAt(task.logicValue, index); };
    switch (task.taskTargetType) {
    case TaskTarget::DecodeChapterStars:
        return LevelStore::I().GetDecodePassedLevelQuantity(argument(0), argument(2));
    case TaskTarget::DecodeLevel:
        return LevelStore::I().IsPassedDecodeLevel(argument(0));
    case TaskTarget::FloorOpen:
        return MuseumStore::I().IsFloorUnlocked(argument(0));
    case TaskTarget::FindHidePassed:
        return LevelStore::I().GetMaxLevel_FindHide(false);
    case TaskTarget::DifferentPassed:
        return LevelStore::I().GetMaxLevel_Different(false);
    case TaskTarget::DecodePassed:
        return LevelStore::I().GetMaxLevel_Decode(false);
    case TaskTarget::LimitTimePassed:
        return LevelStore::I().levelInfos_limitTime.LevelCount(false);
    case TaskTarget::FindHideThreeStars:
        return LevelStore::I().levelInfos_findHide.ThreeStarCount();
    case TaskTarget::FindObjThreeStars:
        return LevelStore::I().levelInfos_findObj.ThreeStarCount();
    case TaskTarget::DifferentThreeStars:
        return LevelStore::I().levelInfos_different.ThreeStarCount();
    case TaskTarget::DecodeThreeStars:
        return LevelStore::I().levelInfos_decode.ThreeStarCount();
    case TaskTarget::Exhibits:
        return MuseumStore::I().GetMuseumThingsQuantity();
    case TaskTarget::CurioShown:
        return MuseumStore::I().GetCurioQuantity();
    case TaskTarget::FloorStands:
        return MuseumStore::I().GetFloorUnlockTableNum(argument(0));
    case TaskTarget::FloorStandLevel:
        return MuseumStore::I().GetAnyTableOrFrameOnFloorMaxLevel(argument(0));
    case TaskTarget::Pets:
        return ConfigurationManager::I().GetPetCount();
    case TaskTarget::TotalStars:
        return ConfigurationManager::I().GetStarCount();
    case TaskTarget::Videos:
        return PlayerDataHelper::GetVideoTotalCount();
    case TaskTarget::MuseumLevelUps:
        return PlayerDataHelper::GetRecord(PlayerRecord::MuseumLvUp);
    case TaskTarget::GlassUsed:
        return PlayerDataHelper::GetRecord(PlayerRecord::GlassUsed);
    }
    return std::nullopt;
}

// What an event with that value adds to the task.
BigNum Gain(const TaskConfig& task, std::string_view value) {
    switch (task.taskTargetType) {
    case TaskTarget::DecodeChapterNewGoal:
    case TaskTarget::DecodeChapterFind:
        return NumberAt(value, 0) == NumberAt(task.logicValue, 0) ? 1 : 0;
    }
    if (value.empty())
        return 1;
    if (const std::optional<int> count = ParseInt(value))
        return *count;
    return ParseRecord<BigNum>(value).value_or(BigNum());
}

void ShowTaskProcessTip(const TaskConfig& task, BigNum before, BigNum after, BigNum target) {
    TaskTipEvent::Trigger({.EventType = TaskTipEvent::PushEvent,
                           .TaskType = task.taskTargetType == TaskTarget::Pets ? TaskType::Pet : TaskType::Main,
                           .TaskConfig = task,
                           .CurrentValue = after.ToString(),
                           .TargetValue = target.ToString(),
                           .LastPercent = before / target,
                           .CurrentPercent = after / target});
}

// True when this has finished it. Progress never goes back, not even when a state does.
bool Advance(const TaskConfig& task, BigNum gain) {
    TaskProcess process = LoadProcess(task.taskId);
    if (process.finished)
        return false;

    const BigNum before = process.value;
    const BigNum target(task.showValue);
    const std::optional<int> state = ReadState(task);
    process.value = std::min(state ? std::max(before, BigNum(*state)) : before + gain, target);
    process.finished = process.value == target;
    if (process.value == before && !process.finished)
        return false;

    SaveRecord(ProcessKey(task.taskId), process);
    ShowTaskProcessTip(task, before, process.value, target);
    return process.finished;
}

} // namespace

bool TaskHelper::CanEnterNextTaskGroup() {
    return TaskState::I().canEnterNextTaskGroup;
}

void TaskHelper::SetCanEnterNextTaskGroup(bool can) {
    TaskState::I().canEnterNextTaskGroup = can;
}

std::vector<TaskList> TaskHelper::GetCurrentViewTasks(TaskType type) {
    std::vector<TaskList> lists;
    for (const TaskTables::Group& group : TaskTables::I().Groups(type))
        lists.push_back(ListOnView(type, group));
    return lists;
}

const TaskConfig* TaskHelper::GetTaskConfig(int taskId) {
    return TaskTables::I().Find(taskId);
}

void TaskHelper::UpdateTaskProcess() {
    for (const TaskConfig* task : AllTasksOnView())
        Advance(*task, 0);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Task);
}

void TaskHelper::UpdateTaskProcess(int type, std::string_view value) {
    bool anyFinished = false;
    for (const TaskConfig* task : AllTasksOnView())
        if (task->taskTargetType == type)
            anyFinished |= Advance(*task, Gain(*task, value));
    if (anyFinished)
        RedDotHelper::RedDotEvent::Trigger(RedDotHelper::Task);
}

BigNum TaskHelper::GetProcessValue(int taskId) {
    return LoadProcess(taskId).value;
}

bool TaskHelper::IsTaskFinished(int taskId) {
    return LoadProcess(taskId).finished;
}

bool TaskHelper::IsTaskAcquired(int taskId) {
    return LoadProcess(taskId).acquired;
}

void TaskHelper::SetTaskAcquired(int taskId) {
    TaskProcess process = LoadProcess(taskId);
    process.acquired = true;
    SaveRecord(ProcessKey(taskId), process);
}

bool TaskHelper::CheckTaskListAcquired(const std::vector<TaskConfig>& tasks) {
    return std::ranges::all_of(tasks, IsTaskAcquired, &TaskConfig::taskId);
}

bool TaskHelper::HasFinishAndUnacquireTask(TaskType taskType, int type) {
    const auto isClaimable = [](const TaskConfig& task) {
        const TaskProcess process = LoadProcess(task.taskId);
        return process.finished && !process.acquired;
    };
    for (const TaskTables::Group& group : TaskTables::I().Groups(taskType)) {
        const TaskList& list = ListOnView(taskType, group);
        const bool isAchievement = list.TaskGroupType == TaskList::achievementGroupType;
        const bool isLeftOut = type == (isAchievement ? withoutAchievements : onlyAchievements);
        if (!isLeftOut && std::ranges::any_of(list.TaskConfigs, isClaimable))
            return true;
    }
    return false;
}

bool TaskHelper::CanShowDaliyTask(int taskId) {
    RollToToday(taskId);
    return KeyValueUtils::HasKey(DailyFlagKey(taskId));
}

void TaskHelper::SaveDaliyTaskData(int taskId) {
    KeyValueUtils::DeleteKey(DailyFlagKey(taskId));
}

} // namespace vistrel

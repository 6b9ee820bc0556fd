#include "shell/player/TaskTables.h"

#include "core/config/ReadTable.h"

namespace vistrel {

template <class F> void Describe(F& f, TaskConfig& r) {
    f("taskId", r.taskId);
    f("taskTargetType", r.taskTargetType);
    f("logicValue", r.logicValue);
    f("showValue", r.showValue);
    f("taskReward", r.taskReward);
    f("skipPanel", r.skipPanel);
}

namespace {

struct ListRow {
    int TaskListID = 0;
    std::vector<int> tasks;
};

template <class F> void Describe(F& f, ListRow& r) {
    f("TaskListID", r.TaskListID);
    f("tasks", r.tasks);
}

struct GroupRow {
    int TaskGroupID = 0;
    int TaskGroupType = 0;
    std::vector<ListRow> lists;
};

template <class F> void Describe(F& f, GroupRow& r) {
    f("TaskGroupID", r.TaskGroupID);
    f("TaskGroupType", r.TaskGroupType);
    f("lists", r.lists);
}

} // namespace

TaskTables::TaskTables() {
    groups = {ReadFamily(""), ReadFamily("_1")};
}

const TaskConfig* TaskTables::Find(int taskId) const {
    const auto found = tasks.find(taskId);
    return found == tasks.end() ? nullptr : &found->second;
}

std::vector<TaskTables::Group> TaskTables::ReadFamily(std::string_view suffix) {
    for (const TaskConfig& task : ReadResourcesCfg<std::vector<TaskConfig>>(Concat("TaskDetailDataConfig", suffix))) {
        if (ParseDouble(task.showValue).value_or(0) < 1 ||
            task.showValue.find_first_not_of("0123456789") != std::string::npos)
            Log::Error("Task ", task.taskId, " has no amount to reach");
        else if (!tasks.emplace(task.taskId, task).second)
            Log::Error("Task ", task.taskId, " is described twice");
    }

    std::vector<Group> family;
    for (const GroupRow& groupRow : ReadResourcesCfg<std::vector<GroupRow>>(Concat("TaskDataConfig", suffix))) {
        Group group;
        for (const ListRow& listRow : groupRow.lists) {
            TaskList& list = group.emplace_back(groupRow.TaskGroupID, groupRow.TaskGroupType, listRow.TaskListID);
            for (const int taskId : listRow.tasks) {
                if (const TaskConfig* task = Find(taskId))
                    list.TaskConfigs.push_back(*task);
                else
                    Log::Error("Task list ", list.TaskListID, " names the unknown task ", taskId);
            }
        }
        if (!group.empty())
            family.push_back(std::move(group));
    }
    return family;
}

} // namespace vistrel

#pragma once

#include "engine/base/Single.h"
#include "shell/player/TaskHelper.h"

#include <array>
#include <map>

namespace vistrel {

// The task tables of both families, read on first use: the first tasks advance while the game's other tables are still
// being read.
class TaskTables : public Single<TaskTables> {
public:
    using Group = std::vector<TaskList>; // never empty

    TaskTables();

    const std::vector<Group>& Groups(TaskHelper::TaskType family) const { return groups[static_cast<int>(family)]; }
    // Null for an unknown id.
    const TaskConfig* Find(int taskId) const;

private:
    std::vector<Group> ReadFamily(std::string_view suffix);

    std::map<int, TaskConfig> tasks;
    std::array<std::vector<Group>, 2> groups;
};

} // namespace vistrel

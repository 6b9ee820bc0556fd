#include "app/checks/CheckPlayerTables.h"

#include "core/content/CheckedTable.h"
#include "core/content/SpriteManager.h"

#include <algorithm>

namespace vistrel {
namespace {

// The records of these tables are private to the helpers that read them.
using Table = CheckedTable<std::vector<Json>>;

bool HasRow(const Table& table, std::string_view field, int id) {
    return std::ranges::any_of(table.rows, [&](const Json& row) { return row[field].AsInt() == id; });
}

void CheckProps(const Table& props) {
    for (const Json& prop : props.rows) {
        const std::string icon = prop["propIcon"].AsString();
        const std::string bareIcon = prop["propBareIcon"].AsString();
        props.RequireText(prop["nameTextId"].AsString());
        props.RequirePicture(SpriteManager::I().GetPropIcon(icon), icon);
        props.RequirePicture(SpriteManager::I().GetPropDisplay(bareIcon), bareIcon);
    }
}

void CheckTasks(const Table& groups, const Table& tasks, const Table& props) {
    for (const Json& task : tasks.rows) {
        tasks.RequireText(Concat("TaskTargetType_", task["taskTargetType"].AsInt()));
        for (const Json& reward : task["taskReward"].Items()) {
            const std::string id = reward.Items().empty() ? "" : reward.Items().front().AsString();
            tasks.Require(HasRow(props, "id", ParseInt(id).value_or(0)), "there is no prop ", id);
        }
    }
    for (const Json& group : groups.rows)
        for (const Json& list : group["lists"].Items())
            for (const Json& id : list["tasks"].Items())
                groups.Require(HasRow(tasks, "taskId", id.AsInt()), "there is no task ", id.AsInt());
}

} // namespace

void CheckPlayerTables(std::vector<std::string>& problems) {
    const auto read = [&](const auto&... name) { return Table(Concat("Configs/", name...), problems); };
    const Table props = read("PropConfig");
    CheckProps(props);
    for (const char* family : {"", "_1"})
        CheckTasks(read("TaskDataConfig", family), read("TaskDetailDataConfig", family), props);

    const Table notifications = read("NotifyConfig");
    for (const Json& notification : notifications.rows)
        notifications.RequireText(notification["textKey"].AsString());

    const Table survey = read("SurveyConfig");
    for (const Json& question : survey.rows) {
        survey.RequireText(question["titleKey"].AsString());
        for (const Json& option : question["options"].Items())
            survey.RequireText(option["textKey"].AsString());
    }
}

} // namespace vistrel

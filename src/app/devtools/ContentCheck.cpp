/*
 * Gathers the mistakes in tables, sources and templates into one list of lines, in that order.
 * Tables and sources hand back their lines directly, while the templates log theirs, so an
 * ErrorLog listens during the loop and its lines are added last. An empty list means that none of
 * the three had anything to report.
 */
#include "app/devtools/ContentCheck.h"

#include "app/checks/CheckSources.h"
#include "app/checks/CheckTables.h"
#include "app/devtools/ErrorLog.h"
#include "engine/data/Files.h"
#include "engine/io/Resources.h"
#include "engine/scene/Templates.h"
#include "host/text/I18n.h"

namespace vistrel {
namespace {

void CheckTextKeys(const std::string& path, const Json& node) {
    for (const auto& [name, value] : node.Entries()) {
        const std::string key = value["key"].AsString();
        if (!key.empty() && !I18n::I().GetTextOrNull(key))
            Log::Error(path, ": there is no text \"", key, "\"");
        CheckTextKeys(path, value);
    }
    for (const Json& child : node.Items())
        CheckTextKeys(path, child);
}

} // namespace

std::vector<std::string> CheckContent() {
    std::vector<std::string> problems = CheckTables();
    // The program is built in build/NAME of the repository.
    std::ranges::move(CheckSources(Folders::I().program + "/../.."), std::back_inserter(problems));

    // Templates report their mistakes through the log.
    ErrorLog errors;
    for (const std::string& path : Resources::I().List("UIPrefab/")) {
        const std::string text = Resources::I().Read(path).value_or("");
        Templates::I().Parse(text, path);
        // Text that does not parse becomes an empty Json here, which has no keys to look up.
        CheckTextKeys(path, Json::Parse(text).value_or(Json()));
    }
    problems.insert(problems.end(), errors.lines.begin(), errors.lines.end());
    return problems;
}

} // namespace vistrel

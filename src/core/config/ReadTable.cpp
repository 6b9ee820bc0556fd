#include "core/config/ReadTable.h"

#include "engine/data/Paths.h"
#include "engine/io/Resources.h"

namespace vistrel {

Json ReadTableJson(std::string_view path) {
    const std::optional<std::string> text = Resources::I().Read(path);
    Json table = text ? Json::ParseOrLog(*text, path) : Json();
    if (table.IsNull())
        Log::Error(paths::LastName(path), " not found");
    return table;
}

} // namespace vistrel

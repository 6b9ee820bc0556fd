#include "core/config/ReadTable.h"

#include "engine/io/Resources.h"

namespace vistrel {

Json ReadTableJson(std::string_view path) {
    const std::optional<std::string> text = Resources::I().Read(path);
    Json table = text ? Json::ParseOrLog(*text, path) : Json();
    if (table.IsNull())
        Log::Error(path.substr(path.rfind('/') + 1), " not found");
    return table;
}

} // namespace vistrel

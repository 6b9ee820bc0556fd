#include "host/GameEntrance.h"

#include "engine/base/Log.h"
#include "engine/scene/Node.h"

namespace vistrel {

std::optional<GameInfo> GameInfo::Create(std::string_view text) {
    const std::vector<std::string> parts = Split(text, '#');
    if (parts.size() >= 2) {
        const std::optional<int64_t> map = ParseInt64(parts[0]);
        const std::optional<int64_t> archive = ParseInt64(parts[1]);
        if (map && archive)
            return GameInfo{*map, *archive, parts.size() > 2 ? std::optional(parts[2]) : std::nullopt};
    }
    Log::Error("Analyzed Game Info Error:", text);
    return std::nullopt;
}

void AbsGameEntrance::Wake() {
    GetNode().name = GameInfo::Entrance;
}

} // namespace vistrel

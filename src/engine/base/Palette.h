#pragma once

#include "engine/base/Math.h"
#include "engine/base/Single.h"

#include <map>

namespace vistrel {

// The game's own colour names, which Color::Parse knows. The engine reads them from the resource "Palette".
struct Palette : Single<Palette> {
    static std::optional<Color> Find(std::string_view name) {
        if (!Exists())
            return {};
        const auto found = I().colors.find(name);
        return found == I().colors.end() ? std::nullopt : std::optional(found->second);
    }

    std::map<std::string, Color, std::less<>> colors;
};

} // namespace vistrel

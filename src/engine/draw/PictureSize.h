#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <string_view>

namespace vistrel {

// Of a PNG or JPEG picture, from its header alone. None for bytes that would not be decoded.
std::optional<Vec2> PictureSize(std::string_view bytes);

} // namespace vistrel

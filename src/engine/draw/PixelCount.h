#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <string_view>

namespace vistrel {

// What decoding a PNG or JPEG picture would give, by its header alone. None for bytes that would not be decoded.
std::optional<size_t> PixelCount(std::string_view bytes);
// From its header alone. None when it is no PNG.
std::optional<Vec2> PngSize(std::string_view bytes);

} // namespace vistrel

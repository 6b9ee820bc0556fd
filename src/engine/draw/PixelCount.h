#pragma once

#include <optional>
#include <string_view>

namespace vistrel {

// What decoding a PNG or JPEG picture would give, by its header alone. None for bytes that would not be decoded.
std::optional<size_t> PixelCount(std::string_view bytes);

} // namespace vistrel

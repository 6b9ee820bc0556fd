#pragma once

#include <cairo.h>
#include <optional>
#include <string_view>

namespace vistrel::tools {

// Reads the value of an SVG "transform" attribute.
std::optional<cairo_matrix_t> ParseTransform(std::string_view text);

} // namespace vistrel::tools

#pragma once

#include "picture/Image.h"

#include <filesystem>
#include <optional>
#include <string>

namespace vistrel::tools {

// The file of an installed font, by a fontconfig name such as "Noto Sans:style=Bold". Never a substitute.
std::optional<std::filesystem::path> FindFont(const std::string& name);

// The font size at which a colour glyph is as large as its picture.
inline constexpr double GlyphFontSize = 109;

// The picture of a text that is exactly one emoji, or null. It lives as long as the process.
const Image* FindColourGlyph(const std::string& text);

// Whether a text has any letter that only the emoji font can draw.
bool HasEmoji(const std::string& text);

} // namespace vistrel::tools

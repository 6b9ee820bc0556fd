#pragma once

#include "engine/base/Strings.h"

namespace vistrel::tools {

inline constexpr std::string_view Blanks = " \t\r\n";

// The trimmed pieces between any of the separators; empty ones are left out.
std::vector<std::string> SplitAtAny(std::string_view text, std::string_view separators);

// Numbers between blanks or commas; nothing if anything else is there.
std::optional<std::vector<double>> ParseNumbers(std::string_view text);

std::string ToBase64(std::string_view bytes);

// SHA-256, in hexadecimal.
std::string Digest(std::string_view bytes);

// An emoji without its variation selectors, which sources add and omit at will.
std::string PlainEmoji(std::string_view emoji);

} // namespace vistrel::tools

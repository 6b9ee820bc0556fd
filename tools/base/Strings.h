#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel::inline tools {

inline constexpr std::string_view Blanks = " \t\r\n";

std::string Trim(std::string_view text);

// The trimmed pieces between any of the separators; empty ones are left out.
std::vector<std::string> Split(std::string_view text, std::string_view separators);

// Nothing unless the whole text is one finite number.
std::optional<double> ParseNumber(std::string_view text);

// Numbers between blanks or commas; nothing if anything else is there.
std::optional<std::vector<double>> ParseNumbers(std::string_view text);

std::string ToBase64(std::string_view bytes);

// SHA-256, in hexadecimal.
std::string Digest(std::string_view bytes);

// An emoji without its variation selectors, which sources add and omit at will.
std::string PlainEmoji(std::string emoji);

} // namespace vistrel::inline tools

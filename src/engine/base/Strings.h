#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace vistrel {

// One value on its way into a text. Texts are UTF-8 throughout.
class TextArgument {
public:
    TextArgument(std::string_view text) : text(text) {}
    TextArgument(const std::string& text) : text(text) {}
    TextArgument(const char* text) : text(text) {}
    TextArgument(char letter) : text(1, letter) {}
    TextArgument(bool flag) : text(flag ? "true" : "false") {}
    TextArgument(float value);
    TextArgument(double value);
    template <std::integral T> TextArgument(T value) : text(std::to_string(value)), number(value) {}
    template <class T>
        requires std::is_enum_v<T>
    TextArgument(T value) : TextArgument(static_cast<int64_t>(value)) {}

    std::string text; // reals in their shortest form
    std::optional<double> number;
};

std::string ConcatList(std::initializer_list<TextArgument> parts);
template <class... T> std::string Concat(const T&... parts) {
    return ConcatList({TextArgument(parts)...});
}

// Fills "{0}", "{1,5}", "{0:d2}", "{0:N2}", "{0:F1}", "{0:00}" and "{0:0.##}"; braces are written doubled.
// Throws std::invalid_argument on a broken pattern or a missing argument.
std::string FormatList(std::string_view pattern, std::span<const TextArgument> arguments);
template <class... T> std::string Format(std::string_view pattern, const T&... arguments) {
    return FormatList(pattern, std::initializer_list<TextArgument>{TextArgument(arguments)...});
}

// Empty parts are kept.
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(std::span<const std::string> parts, std::string_view separator);
std::string_view Trim(std::string_view text);
std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to);
// ASCII letters only.
std::string ToLower(std::string_view text);

// The whole text must be the number, but for white space around it and a leading plus.
std::optional<int> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);

} // namespace vistrel

#include "base/Strings.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <glib.h>

namespace vistrel::inline tools {

std::string Trim(std::string_view text) {
    const size_t first = text.find_first_not_of(Blanks);
    if (first == text.npos)
        return {};
    return std::string(text.substr(first, text.find_last_not_of(Blanks) - first + 1));
}

std::vector<std::string> Split(std::string_view text, std::string_view separators) {
    std::vector<std::string> pieces;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find_first_of(separators, start), text.size());
        if (std::string piece = Trim(text.substr(start, end - start)); !piece.empty())
            pieces.push_back(std::move(piece));
        start = end + 1;
    }
    return pieces;
}

std::optional<double> ParseNumber(std::string_view text) {
    if (text.starts_with('+'))
        text.remove_prefix(1);
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size() || !std::isfinite(number))
        return std::nullopt;
    return number;
}

std::optional<std::vector<double>> ParseNumbers(std::string_view text) {
    std::vector<double> numbers;
    for (const std::string& word : Split(text, ", \t\r\n")) {
        const auto number = ParseNumber(word);
        if (!number)
            return std::nullopt;
        numbers.push_back(*number);
    }
    return numbers;
}

std::string ToBase64(std::string_view bytes) {
    constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t start = 0; start < bytes.size(); start += 3) {
        const size_t count = std::min<size_t>(3, bytes.size() - start);
        uint32_t group = 0;
        for (size_t i = 0; i < count; ++i)
            group |= static_cast<uint8_t>(bytes[start + i]) << (16 - 8 * i);
        for (size_t i = 0; i < 4; ++i)
            text += i <= count ? Digits[(group >> (18 - 6 * i)) & 63] : '=';
    }
    return text;
}

std::string Digest(std::string_view bytes) {
    gchar* digits =
        g_compute_checksum_for_data(G_CHECKSUM_SHA256, reinterpret_cast<const guchar*>(bytes.data()), bytes.size());
    const std::string digest = digits;
    g_free(digits);
    return digest;
}

std::string PlainEmoji(std::string emoji) {
    constexpr std::string_view Selector = "\uFE0F";
    for (size_t at; (at = emoji.find(Selector)) != emoji.npos;)
        emoji.erase(at, Selector.size());
    return emoji;
}

} // namespace vistrel::inline tools

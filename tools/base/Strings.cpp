#include "base/Strings.h"

#include <algorithm>
#include <cstdint>
#include <glib.h>

namespace vistrel::tools {

std::vector<std::string> SplitAtAny(std::string_view text, std::string_view separators) {
    std::vector<std::string> pieces;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find_first_of(separators, start), text.size());
        if (const std::string_view piece = Trim(text.substr(start, end - start)); !piece.empty())
            pieces.emplace_back(piece);
        start = end + 1;
    }
    return pieces;
}

std::optional<std::vector<double>> ParseNumbers(std::string_view text) {
    std::vector<double> numbers;
    for (const std::string& word : SplitAtAny(text, ", \t\r\n")) {
        const auto number = ParseDouble(word);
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

std::string PlainEmoji(std::string_view emoji) {
    return ReplaceAll(emoji, "\uFE0F", "");
}

} // namespace vistrel::tools

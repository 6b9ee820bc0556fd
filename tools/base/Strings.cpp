/*
 * Splits text, reads lists of numbers, and wraps GLib's encoders so that their results come back
 * as std::string. ParseNumbers builds on SplitAtAny; ToBase64 and Digest hand GLib's buffers to
 * Take.
 */
#include "base/Strings.h"

#include <algorithm>
#include <glib.h>

namespace vistrel::tools {
namespace {

// Owns `text` from here on: it is copied first, then given back with g_free, so the caller must
// not touch it again.
std::string Take(gchar* text) {
    const std::string copy = text;
    g_free(text);
    return copy;
}

} // namespace

std::vector<std::string> SplitAtAny(std::string_view text, std::string_view separators) {
    std::vector<std::string> pieces;
    for (size_t start = 0; start < text.size();) {
        // With no separator left, npos is cut to the text's size, which makes this the last round.
        // "a, ,b" split at commas gives "a" and "b".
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
    return Take(g_base64_encode(reinterpret_cast<const guchar*>(bytes.data()), bytes.size()));
}

std::string Digest(std::string_view bytes) {
    return Take(
        g_compute_checksum_for_data(G_CHECKSUM_SHA256, reinterpret_cast<const guchar*>(bytes.data()), bytes.size()));
}

std::string PlainEmoji(std::string_view emoji) {
    return ReplaceAll(emoji, "\uFE0F", "");
}

} // namespace vistrel::tools

/*
 * Splits a marked-up text into plain UTF-16 letters and the looks that hold along them. Parse goes
 * from one '<' to the next and has OpenTags judge what follows it. A valid tag changes the stacks
 * and begins a new span with the look that now holds; anything else stays among the letters. The
 * first span begins at 0, so every letter has a look.
 */
#include "engine/text/RichText.h"

#include "engine/base/Strings.h"
#include "engine/text/Unicode.h"

namespace vistrel {
namespace {

// This includes the closing bracket, so at most 31 characters may stand between the two.
constexpr size_t longestTag = 32;
constexpr double largestSize = 1000;

std::optional<float> ParseSize(std::string_view text) {
    const std::optional<double> size = ParseDouble(text);
    return size && *size > 0 && *size <= largestSize ? std::optional<float>(*size) : std::nullopt;
}

std::string_view Unquoted(std::string_view text) {
    return text.size() >= 2 && text.starts_with('"') && text.ends_with('"') ? text.substr(1, text.size() - 2) : text;
}

// A value that could not be parsed leaves the stack alone and gives false, so the whole tag stays
// visible as text.
template <class T> bool Open(std::vector<T>& stack, std::optional<T> value) {
    if (value)
        stack.push_back(*value);
    return value.has_value();
}

template <class T> bool Close(std::vector<T>& stack) {
    if (stack.empty())
        return false;
    stack.pop_back();
    return true;
}

// Each kind of tag nests by itself, so that they may be closed in any order.
class OpenTags {
public:
    // False when what stood between the brackets is no tag.
    bool Apply(std::string_view tag) {
        const size_t equals = tag.find('=');
        // Without '=' this is the whole tag. Case does not matter but spaces do: "size =20" is no
        // tag, while "size= 20" is one.
        const std::string name = ToLower(tag.substr(0, equals));
        if (equals != std::string_view::npos) {
            const std::string_view value = Unquoted(Trim(tag.substr(equals + 1)));
            return (name == "color" && Open(colors, Color::Parse(value))) ||
                   (name == "size" && Open(sizes, ParseSize(value)));
        }
        // A closing tag with nothing open gives false too and is shown as written.
        return (name == "b" && Open(bolds, std::optional(true))) || (name == "/b" && Close(bolds)) ||
               (name == "/color" && Close(colors)) || (name == "/size" && Close(sizes));
    }

    TextLook Look(float plainSize) const {
        return {sizes.empty() ? plainSize : sizes.back(), colors.empty() ? std::nullopt : std::optional(colors.back()),
                !bolds.empty()};
    }

private:
    std::vector<Color> colors;
    std::vector<float> sizes;
    std::vector<bool> bolds;
};

} // namespace

RichText RichText::Parse(std::string_view text, const TextStyle& style) {
    OpenTags tags;
    RichText result{{}, {{0, tags.Look(style.size)}}};
    size_t taken = 0;
    for (size_t at = text.find('<'); style.richText && at != std::string_view::npos; at = text.find('<', at + 1)) {
        // A '<' that opens no tag is passed over by one character only, so in "a<<b>" the second
        // one still counts.
        const size_t length = text.substr(at + 1, longestTag).find('>');
        if (length == std::string_view::npos || !tags.Apply(text.substr(at + 1, length)))
            continue;
        result.letters += unicode::ToUtf16(text.substr(taken, at - taken));
        // Spans count UTF-16 units of the cleaned text. In "a<b>c" the tag is at 1 with length 1:
        // the letters so far are "a", the span begins at 1 and `taken` becomes 4, the place of
        // "c". Tags in a row give spans with the same beginning, of which the last holds.
        result.spans.push_back({static_cast<int>(result.letters.size()), tags.Look(style.size)});
        taken = at + length + 2;
    }
    result.letters += unicode::ToUtf16(text.substr(taken));
    return result;
}

} // namespace vistrel

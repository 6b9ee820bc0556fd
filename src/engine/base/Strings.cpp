/*
 * Turns values into text and text back into numbers, without regard to the locale. A value first
 * becomes a TextArgument, which carries its ready text and, for numbers, a double. ConcatList
 * joins the ready texts; FormatList walks a pattern and hands what stands between braces to
 * FormatField, which goes back to the double when a style asks for other digits. Parsing runs
 * through ParseNumber, which answers with nothing where the text is no number. The functions share
 * no state.
 */
#include "engine/base/Strings.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace vistrel {
namespace {

constexpr int maxFieldWidth = 99;

template <class T, class... Style> std::string Digits(T value, Style... style) {
    // The largest double has 309 digits before the point, and maxFieldWidth allows 99 after it:
    // 409 characters in all. A higher limit needs a larger buffer.
    char buffer[512];
    return {buffer, std::to_chars(buffer, std::end(buffer), value, style...).ptr};
}

template <class T> std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    // from_chars knows no leading plus, so one is taken off here. "+-5" keeps its plus and is
    // therefore refused, instead of passing as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Stopping before the end means that something else follows, so "12px" gives nothing, as does
    // a number too large for T.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

struct NumberStyle {
    int wholeDigits = 1;
    int minDecimals = 0;
    int maxDecimals = 0;
    bool grouped = false;
};

std::optional<NumberStyle> ParseStyle(std::string_view text) {
    if (text.find_first_not_of("0#.") == text.npos) {
        const std::string_view whole = text.substr(0, text.find('.'));
        // For "0.##" the whole part has one zero and the decimals none, which gives at least one
        // whole digit and zero to two decimals: 2.5 stays "2.5" and 3.14159 becomes "3.14".
        const std::string_view decimals = text.substr(std::min(text.size(), whole.size() + 1));
        return NumberStyle{int(std::ranges::count(whole, '0')), int(std::ranges::count(decimals, '0')),
                           std::min(int(decimals.size()), maxFieldWidth)};
    }
    const char kind = ToLower(text.substr(0, 1))[0];
    const int count = std::clamp(ParseInt(text.substr(1)).value_or(kind == 'd' ? 1 : 2), 0, maxFieldWidth);
    if (kind == 'd')
        return NumberStyle{.wholeDigits = count};
    if (kind == 'f' || kind == 'n')
        return NumberStyle{.minDecimals = count, .maxDecimals = count, .grouped = kind == 'n'};
    // An unknown style is no error: FormatField then falls back to the argument's plain text.
    return std::nullopt;
}

std::string FormatNumber(double value, NumberStyle style) {
    const std::string digits = Digits(std::abs(value), std::chars_format::fixed, style.maxDecimals);
    std::string whole = digits.substr(0, digits.find('.'));
    std::string decimals = digits.substr(std::min(digits.size(), whole.size() + 1));
    while (std::ssize(decimals) > style.minDecimals && decimals.back() == '0')
        decimals.pop_back();
    whole.insert(0, std::max(0, style.wholeDigits - int(whole.size())), '0');
    // Goes from right to left, so that a comma put in does not shift the places still to come:
    // 1234567 gets one at 4, then one at 1, and reads "1,234,567".
    for (int at = int(whole.size()) - 3; style.grouped && at > 0; at -= 3)
        whole.insert(at, ",");
    // The sign comes last because zeros and commas are counted on the bare digits: -5 in the style
    // "00" is "-05".
    return (value < 0 ? "-" : "") + whole + (decimals.empty() ? "" : "." + decimals);
}

// The inside of a pair of braces: index[,width][:style].
std::string FormatField(std::string_view field, std::span<const TextArgument> arguments) {
    const std::string_view place = field.substr(0, field.find(':'));
    const std::string_view styleText = field.substr(std::min(field.size(), place.size() + 1));
    const std::vector<std::string> numbers = Split(place, ',');
    const std::optional<int> index = ParseInt(numbers[0]);
    // A missing width counts as 0, but one that is written and cannot be read, as in "{0,}",
    // throws below.
    const std::optional<int> width = numbers.size() > 1 ? ParseInt(numbers[1]) : 0;
    if (!index || *index < 0 || *index >= std::ssize(arguments) || !width)
        throw std::invalid_argument(Concat("no value for {", field, "}"));

    const TextArgument& argument = arguments[*index];
    const auto style = argument.number && !styleText.empty() ? ParseStyle(styleText) : std::nullopt;
    const std::string text = style ? FormatNumber(*argument.number, *style) : argument.text;
    // Clamped before abs, which has no answer for the smallest int. A negative width puts the
    // padding behind the text.
    const int wanted = std::abs(std::clamp(*width, -maxFieldWidth, maxFieldWidth));
    const std::string padding(std::max(0, wanted - int(text.size())), ' ');
    return *width < 0 ? text + padding : padding + text;
}

} // namespace

// The digits are made from the float itself, so 0.1f reads "0.1"; widened to a double first, it
// would read 0.10000000149011612.
TextArgument::TextArgument(float value) : text(Digits(value, std::chars_format::fixed)), number(value) {}
TextArgument::TextArgument(double value) : text(Digits(value, std::chars_format::fixed)), number(value) {}

std::string ConcatList(std::initializer_list<TextArgument> parts) {
    std::string text;
    for (const TextArgument& part : parts)
        text += part.text;
    return text;
}

std::string FormatList(std::string_view pattern, std::span<const TextArgument> arguments) {
    std::string text;
    for (size_t at = 0; at < pattern.size(); ++at) {
        const char letter = pattern[at];
        if (letter != '{' && letter != '}') {
            text += letter;
        } else if (at + 1 < pattern.size() && pattern[at + 1] == letter) {
            text += pattern[++at];
        } else {
            const size_t close = pattern.find('}', at);
            if (letter == '}' || close == pattern.npos)
                throw std::invalid_argument(Concat("unpaired brace in \"", pattern, "\""));
            text += FormatField(pattern.substr(at + 1, close - at - 1), arguments);
            // The loop's own step then moves past the closing brace.
            at = close;
        }
    }
    return text;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    // The test is <= so that an empty rest still counts as a part: "a," gives "a" and "", and an
    // empty text gives one empty part. FormatField relies on there being a first part.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        parts.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return parts;
}

std::string Join(std::span<const std::string> parts, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i)
        text.append(i > 0 ? separator : "").append(parts[i]);
    return text;
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view space = " \t\r\n\v\f";
    text.remove_prefix(std::min(text.find_first_not_of(space), text.size()));
    // When nothing is left, npos + 1 wraps to 0 and the result is empty. It is a view into the
    // caller's text and must not outlive it.
    return text.substr(0, text.find_last_not_of(space) + 1);
}

std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    // The search goes on behind each match and does not look at what was put in, so replacing "a"
    // with "aa" comes to an end. An empty `from` changes nothing.
    for (size_t at; !from.empty() && (at = text.find(from)) != text.npos; text.remove_prefix(at + from.size()))
        result.append(text.substr(0, at)).append(to);
    return result.append(text);
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return lower;
}

std::optional<int> ParseInt(std::string_view text) {
    return ParseNumber<int>(text);
}
std::optional<int64_t> ParseInt64(std::string_view text) {
    return ParseNumber<int64_t>(text);
}

std::optional<double> ParseDouble(std::string_view text) {
    const std::optional<double> value = ParseNumber<double>(text);
    // from_chars also reads "inf" and "nan", which are turned away here.
    return value && std::isfinite(*value) ? value : std::nullopt;
}

} // namespace vistrel

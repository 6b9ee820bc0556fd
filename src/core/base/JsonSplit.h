#pragma once

#include <string_view>

namespace vistrel {

// A quick look at whether a cached or downloaded text is an object or an array at all. It is no validator: it lets
// unquoted keys pass, and refuses arrays directly in arrays and bare array items other than digits.
struct JsonSplit {
    static bool IsJson(std::string_view text);
    // `errIndex` is the character at fault, or 0.
    static bool IsJson(std::string_view text, int& errIndex);
};

} // namespace vistrel

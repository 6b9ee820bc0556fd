#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace vistrel::unicode {

// Broken sequences become the replacement character.
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u32string CodePoints(std::u16string_view text);

// Where the graphemes begin, and then the text's length.
std::vector<int> GraphemeBounds(std::u16string_view text);
// The ascending places where a line may begin. Thai is parted by a dictionary.
std::vector<int> LineBreaks(std::u16string_view text);

int CountGraphemes(std::string_view text);
// How many bytes the first graphemes take; all of them when there are fewer.
size_t GraphemeOffset(std::string_view text, int count);

} // namespace vistrel::unicode

#pragma once

#include <string_view>

// Also for the content builder, so it includes nothing of the game.

namespace vistrel::cases {

// How the files of the cases write a language's code, such as "zh_Hant".
constexpr std::string_view CodeOf(std::string_view code) {
    return code == "zh_Hant" ? "zh-Hant" : code == "hi" ? "hindi" : code;
}

} // namespace vistrel::cases

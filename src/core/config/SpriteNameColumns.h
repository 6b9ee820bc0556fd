#pragma once

#include <string_view>

// Also for the content builder, so it includes nothing of the game.

namespace vistrel {

// The columns of "Configs/SpriteNameConfig" after the id, by the codes of their languages.
inline constexpr std::string_view spriteNameColumns[] = {"zh", "en", "zh_Hant", "ja", "ko", "ar", "de", "es", "fr",
                                                         "id", "it", "pt",      "ru", "th", "vi", "ms", "pl"};

} // namespace vistrel

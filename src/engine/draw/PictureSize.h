#pragma once

#include "engine/draw/Sprite.h"

#include <optional>
#include <string_view>

namespace vistrel {

// Of a PNG or JPEG picture, as its header claims. None for other bytes.
std::optional<Vec2> PictureSize(std::string_view bytes);

// For a picture that comes alone, such as a preview or a house ad: other than those of a bundle, it has no budget with
// others, and a small file could fill the memory. Refuses one that is larger than any screen needs.
std::optional<Pixels> DecodeSinglePicture(std::string_view bytes, std::string* error = nullptr);

} // namespace vistrel

#pragma once

#include "engine/draw/Sprite.h"

#include <span>

namespace vistrel {

struct FindObjConfig;

// Why a level cannot be played from that description and those sprites; empty when it can.
std::string_view DescriptionFault(const FindObjConfig& config, std::span<const SpritePtr> sprites, int layerCount);

} // namespace vistrel

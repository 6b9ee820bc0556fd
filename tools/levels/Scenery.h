#pragma once

// Scenery is merged into a level's main picture, but for the pieces that have to stay in front of a clip.

#include "picture/Image.h"

namespace vistrel::tools {

// Fainter than this, the rim of a shadow may pass behind what it should fall on.
constexpr uint8_t NoticeableAlpha = 8;

// Notes where a clip may be seen. Zones that overlap become one, so that no seam between two pieces of scenery runs
// across a clip.
void AddZone(std::vector<Box>& zones, Box zone);

// For a piece that becomes a clip. What is opaque also stays behind it and hides its seams; the rest would show twice
// as strong.
void TakeOut(const Image& piece, Image& scenery);

} // namespace vistrel::tools

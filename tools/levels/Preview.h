#pragma once

#include "picture/Image.h"

#include <filesystem>

namespace vistrel::tools {

// For whoever draws: writes any SVG file as OUT.png. For a level it prints what the checker finds, and also writes
// - OUT.blind.png, the play area and the bar as a player gets them;
// - OUT.targets.png, with the targets ringed and the play area outlined;
// - OUT.closeups.png, each target enlarged beside its icon.
// Tells whether the level passes.
bool Preview(const std::filesystem::path& file, const std::filesystem::path& output);

void DrawOutline(Image& image, Box box, int thickness, Pixel colour);

} // namespace vistrel::tools

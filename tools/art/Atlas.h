#pragma once

#include "pipeline/Job.h"

namespace vistrel {

bool IsSpriteSource(const fs::path& file);

// Draws the sprites of one folder and packs them into NAME.0.png, NAME.1.png ..., which NAME.atlas describes.
void BuildAtlas(const std::vector<fs::path>& sources, const fs::path& name, Outputs& outputs);

} // namespace vistrel

#pragma once

#include "levels/LevelBuilder.h"

namespace vistrel::tools {

// Whether that level is a picture to be cut into pieces: its name begins with "CP".
bool IsPuzzle(const fs::path& level);
void BuildPuzzle(const fs::path& level, Outputs& outputs);

} // namespace vistrel::tools

#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// A large drawing that the game loads by itself, not with an atlas: one in a folder named "backdrops".
bool IsBackdrop(const fs::path& file);

// Writes it into that folder of the outputs: as NAME.jpg, or NAME.png if something lies behind it.
void BuildBackdrop(const fs::path& drawing, const fs::path& folder, Outputs& outputs);

} // namespace vistrel::tools

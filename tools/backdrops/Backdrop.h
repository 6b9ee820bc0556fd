#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// A large opaque drawing that the game loads by itself, not with an atlas: one in a folder named "backdrops".
bool IsBackdrop(const fs::path& file);

// Writes NAME.jpg into that folder of the outputs.
void BuildBackdrop(const fs::path& drawing, const fs::path& folder, Outputs& outputs);

} // namespace vistrel::tools

#pragma once

#include "pipeline/Job.h"

namespace vistrel {

// Checks a level and writes its bundle and its preview, both where the game ships them and where the cloud serves them.
void BuildLevel(const fs::path& level, Outputs& outputs);

} // namespace vistrel

#pragma once

#include "pipeline/Job.h"

namespace vistrel {

// Plays a score and writes it as `name`, whose extension becomes ".wav" for an effect and ".ogg" for music.
// The same source always gives the same bytes.
void BuildSound(const fs::path& source, fs::path name, Outputs& outputs);

} // namespace vistrel

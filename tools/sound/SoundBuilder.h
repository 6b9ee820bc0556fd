#pragma once

#include "base/Zip.h"
#include "pipeline/Job.h"

namespace vistrel::tools {

// Plays a score and writes it as `name`, whose extension becomes ".wav" for an effect and ".ogg" for music.
// The same source always gives the same bytes.
void BuildSound(const fs::path& source, fs::path name, Outputs& outputs);

// The same as an entry of a bundle, named like its source.
ZipEntry EncodeSound(const fs::path& source);

} // namespace vistrel::tools

#pragma once

#include "pipeline/Job.h"

namespace vistrel::tools {

// The picture that a clip's description names.
fs::path PictureOfVideo(const fs::path& description);

// Films a magnifier's round trip over that picture as an MP4 file, which loops without a seam.
void BuildVideo(const fs::path& description, const fs::path& file, Outputs& outputs);

} // namespace vistrel::tools

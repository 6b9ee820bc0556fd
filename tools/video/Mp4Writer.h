#pragma once

#include "picture/Image.h"

#include <filesystem>
#include <functional>

namespace vistrel::tools {

// Encodes opaque pictures of one even size as MPEG-4 video. Throws std::runtime_error when it cannot.
void WriteMp4(const std::filesystem::path& file, int framesPerSecond, int frameCount,
              const std::function<Image(int frame)>& draw);

} // namespace vistrel::tools

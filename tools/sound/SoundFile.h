#pragma once

#include "sound/Signal.h"

#include <filesystem>

namespace vistrel::tools {

// Writes 16-bit PCM. Throws std::runtime_error, naming the file.
void WriteWav(const std::filesystem::path& path, const StereoSignal& signal);

// Writes Ogg Vorbis, always the same bytes for the same signal. Throws std::runtime_error, naming the file.
void WriteOgg(const std::filesystem::path& path, const StereoSignal& signal);

} // namespace vistrel::tools

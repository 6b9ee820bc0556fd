#pragma once

#include <filesystem>
#include <string>

namespace vistrel {

/// Synthesises the score in `source` and writes it to `outputWithoutExtension` + `SoundExtension(source)`.
/// The same source always gives the same bytes, and several sounds may be built at once.
/// Throws std::runtime_error, naming the file and the place in it.
void BuildSound(const std::filesystem::path& source, const std::filesystem::path& outputWithoutExtension);

/// ".wav" for an effect, ".ogg" for music. Throws as BuildSound does.
std::string SoundExtension(const std::filesystem::path& source);

} // namespace vistrel

#pragma once

#include <filesystem>

namespace vistrel {

// For whoever draws a level: writes it as OUT.png and, with the targets ringed and the play area outlined, as
// OUT.targets.png, and prints what the checker finds. Tells whether the level passes.
bool PreviewLevel(const std::filesystem::path& level, std::filesystem::path output);

} // namespace vistrel

#pragma once

#include <filesystem>

namespace vistrel {

// Brings an output folder up to date with a content folder, and tells whether all went well.
// A source with a fault is reported and keeps its last good output; everything else is built all the same.
bool BuildContent(const std::filesystem::path& content, const std::filesystem::path& output);

} // namespace vistrel

#pragma once

#include <filesystem>

namespace vistrel::tools {

// Brings an output folder up to date with a content folder, and tells whether all went well.
// A source with a fault is reported and keeps its last good output; everything else is built all the same.
// With a cache folder, what any run has built from the same sources is taken from there.
bool BuildContent(const std::filesystem::path& content, const std::filesystem::path& output,
                  const std::filesystem::path& cache);

} // namespace vistrel::tools

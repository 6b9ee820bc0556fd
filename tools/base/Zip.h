#pragma once

#include <string>
#include <vector>

namespace vistrel::tools {

struct ZipEntry {
    std::string name;
    std::string bytes;
};

// The same entries always give the same bytes.
std::string PackZip(const std::vector<ZipEntry>& entries);

} // namespace vistrel::tools

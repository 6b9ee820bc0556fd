#pragma once

#include <map>
#include <string>

namespace vistrel::tools {

// For each folder of the builder's code, a text that changes whenever that code or the code that it uses changes.
// Versions.cmake generates it.
const std::map<std::string, std::string>& CodeVersions();

} // namespace vistrel::tools

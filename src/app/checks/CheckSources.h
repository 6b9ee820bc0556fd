#pragma once

#include <string>
#include <vector>

namespace vistrel {

// Compares the built content with the sources in that repository folder, and gives a line for each text key, field or
// node name that code asks for in vain, and for each level picture that no table lists. Nothing when there are no
// sources.
std::vector<std::string> CheckSources(const std::string& repository);

} // namespace vistrel

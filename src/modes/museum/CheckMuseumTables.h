#pragma once

#include <string>
#include <vector>

namespace vistrel {

// Checks the museum's tables, in every variant.
void CheckMuseumTables(std::vector<std::string>& problems);

} // namespace vistrel

#pragma once

#include <string>
#include <vector>

namespace vistrel {

// Appends a line for each text, picture or row that is named by the tables of props, tasks, notifications and the
// survey, and does not exist.
void CheckPlayerTables(std::vector<std::string>& problems);

} // namespace vistrel

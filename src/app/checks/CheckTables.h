#pragma once

#include <string>
#include <vector>

namespace vistrel {

// Looks through the shipped tables for mistakes that a player would run into, and gives a line for each.
std::vector<std::string> CheckTables();

} // namespace vistrel

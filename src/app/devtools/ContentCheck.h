#pragma once

#include <string>
#include <vector>

namespace vistrel {

// The mistakes in the built tables and templates, a line each. Pictures and texts are checked by the content builder.
std::vector<std::string> CheckContent();

} // namespace vistrel

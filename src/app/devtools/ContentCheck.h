#pragma once

#include <string>
#include <vector>

namespace vistrel {

// The mistakes in the built tables and templates, and in what the sources name, a line each. Pictures and texts are
// checked by the content builder.
std::vector<std::string> CheckContent();

} // namespace vistrel

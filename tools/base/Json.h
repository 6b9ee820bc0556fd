#pragma once

#include "engine/data/Json.h"

#include <filesystem>

namespace vistrel::tools {

// Comments are allowed. Throws a ContentError that names the line of a fault.
Json ReadJson(const std::filesystem::path& file);

} // namespace vistrel::tools

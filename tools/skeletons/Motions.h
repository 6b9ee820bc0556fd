#pragma once

#include "base/Sentences.h"
#include "engine/data/Json.h"

#include <span>

namespace vistrel::tools {

// Turns the key frames of a skeleton's script into the "animations" of its data. `shared` is the folder of the scripts
// that "use" names.
Json ReadMotions(std::span<const Sentence> script, const std::vector<std::string>& partNames,
                 const std::filesystem::path& shared);

} // namespace vistrel::tools

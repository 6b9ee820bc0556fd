#pragma once

#include "levels/Measures.h"

#include <string>

namespace vistrel::tools {

// The measures, and one "file:line: ..." text for each thing that is unfair to a player or too easy for the level.
struct LevelFindings : LevelMeasures {
    std::vector<std::string> faults;
};

// For a picture of one pixel a unit.
LevelFindings CheckLevel(const LevelPicture& picture);

} // namespace vistrel::tools

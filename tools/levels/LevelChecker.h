#pragma once

#include "picture/Geometry.h"

#include <string>
#include <vector>

namespace vistrel {

class LevelPicture;
struct Sheet;

// How findable one target is.
struct TargetMeasures {
    const Sheet* sheet = nullptr;
    Box units;           // around its solid pixels
    double covered = 0;  // the share of it that is hidden by what is in front
    double contrast = 0; // the share of what shows that differs clearly from the surroundings
    bool refused = false;
};

// What the checker found: its measures, and one "file:line: ..." text for each thing that would be unfair to a player.
struct LevelFindings {
    std::vector<TargetMeasures> targets;
    int objectCount = 0;
    std::vector<std::string> faults;
};

LevelFindings CheckLevel(const LevelPicture& picture);

} // namespace vistrel

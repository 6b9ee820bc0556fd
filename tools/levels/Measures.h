#pragma once

#include "picture/Geometry.h"

#include <vector>

namespace vistrel::tools {

class LevelPicture;
struct Sheet;
struct XmlNode;

// How findable one target is.
struct TargetMeasures {
    const Sheet* sheet = nullptr;
    Box box;                        // around its solid pixels, or around those that differ clearly between two copies
    int area = 0;                   // of what shows, or differs clearly
    int areaWithoutRedAndGreen = 0; // what differs clearly also to those who see the two alike
    double covered = 0;             // the share of it that is hidden by what is in front
    double contrast = 0;     // the share of what shows, or of its outline, that differs clearly from the surroundings
    int neighbours = 0;      // things of like size right beside it
    double relativeSize = 1; // against the median of the nearest things
    bool refused = false;
};

// Something in the play area that the eye takes for one object.
struct Thing {
    const XmlNode* element = nullptr;
    Box box;
};

struct LevelMeasures {
    std::vector<TargetMeasures> targets; // in the order of the bar
    std::vector<Thing> things;
};

// For a picture of one pixel a unit.
LevelMeasures MeasureLevel(const LevelPicture& picture);

} // namespace vistrel::tools

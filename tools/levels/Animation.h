#pragma once

#include "modes/scenes/format/Kinds.h"
#include "picture/Geometry.h"

#include <optional>
#include <string>
#include <vector>

namespace vistrel::tools {

// One endless motion of a part of a level picture, as a "data-animate" attribute tells it.
// Offsets are in units and y grows downward, angles are degrees clockwise: as everywhere in an SVG file.
struct Animation {
    using Kind = scenes::AnimType;

    Kind kind = Kind::Move;
    double from = 0;
    double to = 0;
    std::vector<Point> offsets;
    std::vector<std::string> frames;
    double seconds = 0;
    double wait = 0;
    double rest = 0;
    int ease = 1;
    bool yoyo = false;
    bool smooth = false;
    bool closed = false;

    bool IsFullTurn() const {
        return kind == Kind::Rotate && std::abs(to - from) == 360 && !yoyo && ease == 1 && wait == 0 && rest == 0;
    }
};

// The game's number for an ease such as "OutQuad".
std::optional<int> FindEase(const std::string& name);

// Throws std::invalid_argument, which says what is wrong.
std::vector<Animation> ParseAnimations(const std::string& text);

// All the pixels that a box may touch while it is animated about a pivot.
Box SweptBounds(Box box, Point pivot, const std::vector<Animation>& animations, double pixelsPerUnit);

} // namespace vistrel::tools

#pragma once

#include "engine/base/Math.h"

#include <vector>

namespace vistrel {

// Level files store these numbers. Unset means the default, OutQuad.
enum class Ease {
    // clang-format off
    Unset, Linear,
    InSine, OutSine, InOutSine,          InQuad, OutQuad, InOutQuad,    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,       InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,          InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,          InBounce, OutBounce, InOutBounce,
    Flash, InFlash, OutFlash, InOutFlash,
    // clang-format on
};

// Exactly 0 at 0 and 1 at 1. An unknown number counts as Unset.
float Evaluate(Ease ease, float t);

// A smooth curve through points (time, value) that are sorted by time. It never swings beyond two neighbouring points,
// so every peak is one that somebody put there.
struct Curve {
    std::vector<Vec2> points;

    float Evaluate(float t) const;
};

enum class PathType { Linear, CatmullRom };

// A line through points, straight or rounded, travelled at an even speed.
class Path {
public:
    Path(std::vector<Vec2> waypoints, PathType type, bool closed);

    Vec2 At(float t) const;
    // How many waypoints after the first have been reached at t.
    int WaypointsReached(float t) const;

private:
    std::vector<Vec2> points;
    std::vector<float> distances;
    int stepsPerWaypoint;
};

} // namespace vistrel

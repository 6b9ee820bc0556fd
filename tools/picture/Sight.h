#pragma once

#include "picture/Image.h"

namespace vistrel::tools {

// A colour in CIELAB, where distance is about the difference that the eye sees, and 2 the least that can be told apart.
struct Lab {
    double lightness = 0;
    double a = 0;
    double b = 0;
};

constexpr double ClearDifference = 22;

Lab ToLab(Pixel pixel);
double Distance(Pixel first, Pixel second);
// To the one man in twelve who sees red and green alike.
double DistanceWithoutRedAndGreen(Pixel first, Pixel second);

} // namespace vistrel::tools

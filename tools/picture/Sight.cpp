#include "picture/Sight.h"

#include <array>

namespace vistrel::tools {
namespace {

using Light = std::array<double, 3>; // red, green and blue, 0 to 1
using Matrix = std::array<Light, 3>;

// Machado, Oliveira and Fernandes (2009).
constexpr Matrix WithoutRedCones{
    {{0.152286, 1.052583, -0.204868}, {0.114503, 0.786281, 0.099216}, {-0.003882, -0.048116, 1.051998}}};
constexpr Matrix WithoutGreenCones{
    {{0.367322, 0.860646, -0.227968}, {0.280085, 0.672501, 0.047413}, {-0.011820, 0.042940, 0.968881}}};

Light ToLight(Pixel pixel) {
    const auto linear = [](uint8_t value) { return std::pow(value / 255.0, 2.2); };
    return {linear(pixel.red), linear(pixel.green), linear(pixel.blue)};
}

Light Seen(const Matrix& eye, const Light& light) {
    Light seen;
    for (int row = 0; row < 3; ++row)
        seen[row] = std::clamp(eye[row][0] * light[0] + eye[row][1] * light[1] + eye[row][2] * light[2], 0.0, 1.0);
    return seen;
}

Lab ToLab(const Light& light) {
    const auto perceived = [](double value) {
        return value > 0.008856 ? std::cbrt(value) : 7.787 * value + 16.0 / 116;
    };
    const auto& [red, green, blue] = light;
    const double x = perceived(0.4339 * red + 0.3762 * green + 0.1899 * blue);
    const double y = perceived(0.2126 * red + 0.7152 * green + 0.0722 * blue);
    const double z = perceived(0.0177 * red + 0.1095 * green + 0.8728 * blue);
    return {116 * y - 16, 500 * (x - y), 200 * (y - z)};
}

double Distance(const Lab& first, const Lab& second) {
    return std::hypot(first.lightness - second.lightness, first.a - second.a, first.b - second.b);
}

} // namespace

Lab ToLab(Pixel pixel) {
    return ToLab(ToLight(pixel));
}

double Distance(Pixel first, Pixel second) {
    return Distance(ToLab(first), ToLab(second));
}

double DistanceWithoutRedAndGreen(Pixel first, Pixel second) {
    const auto distance = [&](const Matrix& eye) {
        return Distance(ToLab(Seen(eye, ToLight(first))), ToLab(Seen(eye, ToLight(second))));
    };
    return std::min(distance(WithoutRedCones), distance(WithoutGreenCones));
}

} // namespace vistrel::tools

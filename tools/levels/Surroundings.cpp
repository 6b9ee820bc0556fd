#include "levels/Surroundings.h"

#include "picture/ImageFiles.h"

namespace vistrel::tools {
namespace {

constexpr int Side = 200;       // of each of the three copies
constexpr double Deviation = 8; // of the blur
constexpr double Brightness = 0.58;

uint8_t Darkened(uint8_t value) {
    return static_cast<uint8_t>(Round(value * Brightness));
}

} // namespace

ZipEntry MakeSurroundings(const std::string& mainName, const Image& drawing) {
    const Image small = drawing.Resized(Side, Side);
    Image row({0, 0, 3 * Side, Side});
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            const auto [blue, green, red, alpha] = small.At(x, y);
            const Pixel dark{Darkened(blue), Darkened(green), Darkened(red), 255};
            row.At(Side - 1 - x, y) = row.At(Side + x, y) = row.At(3 * Side - 1 - x, y) = dark;
        }
    return {mainName + "-around.jpg", EncodeJpeg(row.Blurred(Deviation))};
}

} // namespace vistrel::tools

#pragma once

#include "picture/Geometry.h"

#include <cstdint>
#include <span>
#include <vector>

namespace vistrel::tools {

// Premultiplied by alpha, in the byte order that cairo and FreeType use.
struct alignas(4) Pixel {
    uint8_t blue = 0;
    uint8_t green = 0;
    uint8_t red = 0;
    uint8_t alpha = 0;

    // By more than rounding.
    bool DiffersFrom(Pixel other) const {
        return std::max({std::abs(blue - other.blue), std::abs(green - other.green), std::abs(red - other.red),
                         std::abs(alpha - other.alpha)}) > 3;
    }
};

// Pixels that know where they lie: an image covers a box of a larger picture and is addressed in that picture's
// coordinates, so that parts can be cut out and laid back without any bookkeeping.
class Image {
public:
    Image() = default;
    explicit Image(Box box, Pixel fill = {});

    const Box& Bounds() const { return box; }
    int Width() const { return box.Width(); }
    int Height() const { return box.Height(); }
    bool IsEmpty() const { return box.IsEmpty(); }

    Pixel& At(int x, int y) { return pixels[Index(x, y)]; }
    const Pixel& At(int x, int y) const { return pixels[Index(x, y)]; }
    uint8_t AlphaAt(int x, int y) const { return box.Contains(x, y) ? At(x, y).alpha : 0; }
    std::span<Pixel> Pixels() { return pixels; }
    Pixel* Data() { return pixels.data(); }
    const Pixel* Data() const { return pixels.data(); }

    void MoveTo(int left, int top);
    void Draw(const Image& front);

    // The smallest box around the pixels that are at least so opaque.
    Box InkBounds(uint8_t minAlpha = 1) const;

    // What the image does not cover of the area is transparent.
    Image Cropped(Box area) const;

    // Without its empty surroundings, but for one clear pixel that keeps the outline smooth when it is scaled.
    Image Trimmed() const;

    // The result lies at the origin.
    Image Resized(int width, int height) const;

    // What shows, as large as fits a square at the origin, and centred in it.
    Image Fitted(int side) const;

    // As large as before.
    Image Blurred(double deviation) const;

    // The blurred silhouette in one colour; it reaches beyond the image.
    Image Shadow(double deviation, Pixel colour) const;

private:
    size_t Index(int x, int y) const { return static_cast<size_t>(y - box.top) * box.Width() + (x - box.left); }

    Box box;
    std::vector<Pixel> pixels;
};

} // namespace vistrel::tools

#include "picture/Image.h"

#include <cstring>
#include <numbers>

namespace vistrel::tools {
namespace {

// The weights with which neighbouring source pixels, from `first` on, make up one pixel of the result.
struct Taps {
    int first = 0;
    std::vector<float> weights;
};

double Lanczos(double distance) {
    const double angle = std::numbers::pi * distance;
    return std::abs(distance) < 1e-6 ? 1 : 3 * std::sin(angle) * std::sin(angle / 3) / (angle * angle);
}

template <class Kernel> Taps MakeTaps(double centre, double reach, int sourceSize, Kernel kernel) {
    Taps taps{std::max(0, static_cast<int>(std::ceil(centre - reach)))};
    double sum = 0;
    for (int i = taps.first; i < sourceSize && i <= centre + reach; ++i)
        sum += taps.weights.emplace_back(static_cast<float>(kernel(i - centre)));
    for (float& weight : taps.weights)
        weight /= static_cast<float>(sum);
    return taps;
}

std::vector<Taps> ResizeTaps(int sourceSize, int size) {
    const double step = static_cast<double>(sourceSize) / size;
    const double stretch = std::max(1.0, step);
    std::vector<Taps> all;
    for (int i = 0; i < size; ++i)
        all.push_back(MakeTaps((i + 0.5) * step - 0.5, 3 * stretch, sourceSize,
                               [&](double distance) { return Lanczos(distance / stretch); }));
    return all;
}

std::vector<Taps> BlurTaps(int size, double deviation) {
    std::vector<Taps> all;
    for (int i = 0; i < size; ++i)
        all.push_back(MakeTaps(i, 3 * deviation, size, [&](double distance) {
            return std::exp(-distance * distance / (2 * deviation * deviation));
        }));
    return all;
}

// Filters along the rows and swaps the axes, so that two passes filter both ways.
Image FilterAndTranspose(const Image& source, const std::vector<Taps>& columns) {
    Image result({0, 0, source.Height(), static_cast<int>(columns.size())});
    for (int y = 0; y < source.Height(); ++y) {
        const Pixel* row = source.Data() + static_cast<size_t>(y) * source.Width();
        for (int x = 0; x < result.Height(); ++x) {
            float blue = 0, green = 0, red = 0, alpha = 0;
            const Pixel* pixel = row + columns[x].first;
            for (const float weight : columns[x].weights) {
                blue += weight * pixel->blue;
                green += weight * pixel->green;
                red += weight * pixel->red;
                alpha += weight * pixel->alpha;
                ++pixel;
            }
            const auto toByte = [](float value, float limit) {
                return static_cast<uint8_t>(std::clamp(value + 0.5f, 0.0f, limit));
            };
            const uint8_t opacity = toByte(alpha, 255);
            result.At(y, x) = {toByte(blue, opacity), toByte(green, opacity), toByte(red, opacity), opacity};
        }
    }
    return result;
}

uint8_t Multiply(int a, int b) {
    return static_cast<uint8_t>((a * b + 127) / 255);
}

Pixel Scaled(Pixel pixel, int by) {
    return {Multiply(pixel.blue, by), Multiply(pixel.green, by), Multiply(pixel.red, by), Multiply(pixel.alpha, by)};
}

} // namespace

Image::Image(Box box, Pixel fill) : box(box), pixels(static_cast<size_t>(box.Width()) * box.Height()) {
    // Row by row: the vector's own fill goes byte by byte, and took a quarter of a level's time.
    if (fill.alpha == 0 || box.IsEmpty())
        return;
    std::fill_n(pixels.begin(), Width(), fill);
    for (int y = box.top + 1; y < box.bottom; ++y)
        std::copy_n(Data(), Width(), &At(box.left, y));
}

void Image::MoveTo(int left, int top) {
    box = box.Moved(left - box.left, top - box.top);
}

void Image::Draw(const Image& front) {
    const Box common = box.Intersection(front.box);
    for (int y = common.top; y < common.bottom; ++y) {
        const Pixel* over = &front.At(common.left, y);
        Pixel* under = &At(common.left, y);
        for (int count = common.Width(); count > 0; --count, ++over, ++under) {
            if (over->alpha == 255) {
                *under = *over;
            } else if (over->alpha > 0) {
                *under = Scaled(*under, 255 - over->alpha);
                under->blue += over->blue;
                under->green += over->green;
                under->red += over->red;
                under->alpha += over->alpha;
            }
        }
    }
}

Box Image::InkBounds(uint8_t minAlpha) const {
    Box ink;
    for (int y = box.top; y < box.bottom; ++y) {
        const Pixel* row = &At(box.left, y);
        int first = 0;
        int end = Width();
        // Most rows of a sheet are empty, and comparing memory is far quicker than looking at each pixel.
        if (end > 0 && row->alpha == 0 && std::memcmp(row, row + 1, (end - 1) * sizeof(Pixel)) == 0)
            continue;
        while (first < end && row[first].alpha < minAlpha)
            ++first;
        while (first < end && row[end - 1].alpha < minAlpha)
            --end;
        ink = ink.Union({box.left + first, y, box.left + end, y + 1});
    }
    return ink.IsEmpty() ? Box{} : ink;
}

Image Image::Cropped(Box area) const {
    Image part(area);
    const Box common = box.Intersection(area);
    for (int y = common.top; y < common.bottom; ++y)
        std::copy_n(&At(common.left, y), common.Width(), &part.At(common.left, y));
    return part;
}

Image Image::Trimmed() const {
    const Box ink = InkBounds();
    return ink.IsEmpty() ? Image() : Cropped(ink.Grown(1));
}

Image Image::Resized(int width, int height) const {
    return FilterAndTranspose(FilterAndTranspose(*this, ResizeTaps(Width(), width)), ResizeTaps(Height(), height));
}

Image Image::Fitted(int side) const {
    const Box ink = InkBounds().Grown(1);
    const int longer = std::max(ink.Width(), ink.Height());
    const Box square =
        Box{0, 0, longer, longer}.Moved(ink.left - (longer - ink.Width()) / 2, ink.top - (longer - ink.Height()) / 2);
    return Cropped(square).Resized(side, side);
}

Image Image::Blurred(double deviation) const {
    Image blurred =
        FilterAndTranspose(FilterAndTranspose(*this, BlurTaps(Width(), deviation)), BlurTaps(Height(), deviation));
    blurred.MoveTo(box.left, box.top);
    return blurred;
}

Image Image::Shadow(double deviation, Pixel colour) const {
    Image shadow = Cropped(box.Grown(static_cast<int>(std::ceil(2.5 * deviation)))).Blurred(deviation);
    for (Pixel& pixel : shadow.pixels)
        pixel = Scaled(colour, pixel.alpha);
    return shadow;
}

} // namespace vistrel::tools

/*
 * Recognises a filter that is a single sRGB colour matrix and applies it to an image pixel by
 * pixel, without a renderer. Read gives the 20 weights, and Apply needs nothing else.
 */
#include "picture/ColourMatrix.h"

#include "base/Strings.h"

namespace vistrel::tools {

std::optional<ColourMatrix> ColourMatrix::Read(const XmlNode* filter) {
    // Nodes without a name do not count as steps.
    const auto isElement = [](const XmlNode& node) { return !node.name.empty(); };
    if (!filter || filter->name != "filter" || std::ranges::count_if(filter->children, isElement) != 1)
        return std::nullopt;
    const XmlNode& step = *std::ranges::find_if(filter->children, isElement);
    const std::string space = "color-interpolation-filters";
    const auto numbers = ParseNumbers(step.Get("values"));
    ColourMatrix matrix;
    if (step.name != "feColorMatrix" || step.Get(space, filter->Get(space)) != "sRGB" || !numbers ||
        numbers->size() != matrix.values.size())
        return std::nullopt;
    std::ranges::copy(*numbers, matrix.values.begin());
    return matrix;
}

Image ColourMatrix::Apply(Image image) const {
    for (Pixel& pixel : image.Pixels()) {
        // Stays as it is, and must not reach the division by its alpha.
        if (pixel.alpha == 0)
            continue;
        const float opacity = pixel.alpha;
        // Pixels hold colour times alpha, while the matrix wants plain colour: red 64 at alpha 128
        // becomes 0.5.
        const float in[] = {pixel.red / opacity, pixel.green / opacity, pixel.blue / opacity, opacity / 255};
        const auto row = [&](int index) {
            const float* weights = &values[5 * index];
            // Five weights a row; the fifth is added as it is.
            const float sum = weights[0] * in[0] + weights[1] * in[1] + weights[2] * in[2] + weights[3] * in[3];
            return std::clamp(sum + weights[4], 0.0f, 1.0f);
        };
        const float alpha = row(3) * 255;
        // Multiplies by the new alpha again and rounds.
        const auto toByte = [&](float share) { return static_cast<uint8_t>(share * alpha + 0.5f); };
        pixel = {toByte(row(2)), toByte(row(1)), toByte(row(0)), toByte(1)};
    }
    return image;
}

} // namespace vistrel::tools

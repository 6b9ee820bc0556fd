#pragma once

#include "base/Xml.h"
#include "picture/Image.h"

#include <array>
#include <optional>

namespace vistrel::tools {

// A filter that only recolours, such as the light that tints an emoji into its scene.
struct ColourMatrix {
    std::array<float, 20> values{};

    // Nothing unless the element is a filter of one feColorMatrix that works in sRGB.
    static std::optional<ColourMatrix> Read(const XmlNode* filter);

    Image Apply(Image image) const;
};

} // namespace vistrel::tools

#pragma once

#include "engine/text/TextLayout.h"

namespace vistrel {

class DrawList;

struct TextPaint {
    Vec2 origin; // where the top left corner of the layout's box goes
    Color color;
    TextShadow shadow;
    TextOutline outline;
    std::optional<Rect> clip;
};

// Draws one text frame after frame. At rest its glyphs are made for exactly the pixels that they cover; while it is
// turned or its size changes, they are stretched from a few standard sizes, so that a tween does not flood the atlas.
class TextPainter {
public:
    void Draw(DrawList& list, const TextLayout& layout, const TextPaint& paint);

private:
    float lastPixelSize = 0;
    int64_t lastFrame = -2;
};

} // namespace vistrel

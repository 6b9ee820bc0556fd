#include "engine/text/TextPainter.h"

#include "engine/base/Time.h"
#include "engine/draw/DrawList.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"

namespace vistrel {
namespace {

// In pixels to the em. Beyond these, glyphs are stretched even at rest.
constexpr float smallestGlyph = 6;
constexpr float largestGlyph = 256;
// Small letters are unevenly spaced unless they can stand between pixels.
constexpr float largestShiftedGlyph = 40;
constexpr float standardSizesPerDoubling = 3;
constexpr float largestSpread = 0.25f; // in ems

float StandardSize(float pixels) {
    const float step = std::ceil(std::log2(std::max(pixels, smallestGlyph)) * standardSizesPerDoubling);
    return std::min(std::round(std::exp2(step / standardSizesPerDoubling)), largestGlyph);
}

int ToSteps(float pixels) {
    return static_cast<int>(std::lround(pixels * GlyphAtlas::steps));
}

bool IsUpright(const Affine& transform) {
    constexpr float slack = 0.001f;
    const float scale = transform.xAxis.x;
    return scale > 0 && std::abs(transform.xAxis.y) + std::abs(transform.yAxis.x) < scale * slack &&
           std::abs(transform.yAxis.y - scale) < scale * slack;
}

// Cuts a quad down to a rectangle; false when nothing is left.
bool Crop(Rect& quad, Rect& uv, const Rect& clip) {
    if (!quad.Overlaps(clip))
        return false;
    const Rect kept = quad.Intersection(clip);
    const Vec2 uvPerUnit{uv.Size().x / quad.Size().x, uv.Size().y / quad.Size().y};
    uv.min += Vec2{kept.min.x - quad.min.x, quad.max.y - kept.max.y} * uvPerUnit;
    uv.max = uv.min + kept.Size() * uvPerUnit;
    quad = kept;
    return true;
}

// One coat of paint over all glyphs of a text.
struct Coat {
    Vec2 offset;
    float spread = 0;
    std::optional<Color> color; // none: the letters themselves
};

struct Brush {
    void Paint(const TextLayout& layout, const Coat& coat) const {
        for (const TextLayout::Glyph& glyph : layout.Glyphs())
            if (!coat.color || !glyph.font->IsColored())
                Paint(glyph, coat);
    }

    void Paint(const TextLayout::Glyph& glyph, const Coat& coat) const {
        if (glyph.look.size <= 0)
            return;
        const float covered = glyph.look.size * pixelsPerUnit;
        const bool exact = atRest && covered >= smallestGlyph && covered <= largestGlyph;
        const float size = exact ? covered : StandardSize(covered);
        const float unitsPerPixel = glyph.look.size / size;
        const float spread = coat.spread / unitsPerPixel + (glyph.look.bold ? boldSpread * size : 0);

        GlyphAtlas::Key key{glyph.font, glyph.id, ToSteps(size), ToSteps(std::min(spread, largestSpread * size)), 0};
        Vec2 pen = paint.origin + glyph.position + coat.offset;
        if (exact)
            key.shift = SnapToPixel(pen, size <= largestShiftedGlyph && !glyph.font->IsColored());
        const GlyphAtlas::Entry& entry = GlyphAtlas::I().Find(key);
        Rect quad{pen + entry.bounds.min * unitsPerPixel, pen + entry.bounds.max * unitsPerPixel};
        Rect uv = entry.uv;
        if (entry.texture && (!paint.clip || Crop(quad, uv, *paint.clip)))
            list.AddQuad({entry.texture}, quad, uv, ColorOf(glyph, coat));
    }

    // Gives the part of a pixel that the glyph's picture must make up for. The text's origin is snapped first, so that
    // a moving text keeps its pictures and its spacing.
    int SnapToPixel(Vec2& pen, bool mayShift) const {
        const Vec2 origin = toPixels.Point(paint.origin);
        const Vec2 wanted = (pen - paint.origin) * pixelsPerUnit;
        const float x = mayShift ? static_cast<float>(ToSteps(wanted.x)) / GlyphAtlas::steps : std::round(wanted.x);
        const Vec2 snapped{std::round(origin.x) + std::floor(x), std::round(origin.y) + std::round(wanted.y)};
        pen = paint.origin + (snapped - origin) / pixelsPerUnit;
        return ToSteps(x - std::floor(x));
    }

    // The text's own alpha fades everything.
    Color ColorOf(const TextLayout::Glyph& glyph, const Coat& coat) const {
        const std::optional<Color> own = glyph.font->IsColored() ? Color::White() : glyph.look.color;
        const Color color = coat.color.value_or(own.value_or(paint.color.WithAlpha(1)));
        return color.WithAlpha(color.a * paint.color.a);
    }

    DrawList& list;
    const TextPaint& paint;
    Affine toPixels;
    float pixelsPerUnit;
    bool atRest;
};

} // namespace

void TextPainter::Draw(DrawList& list, const TextLayout& layout, const TextPaint& paint) {
    const float pixelsPerUnit = list.PixelsPerUnit();
    const float pixelSize = layout.FittedSize() * pixelsPerUnit;
    constexpr int mostFramesBetween = 2; // the engine may draw every other one
    const bool wasSeen = lastPixelSize > 0 && Time::Frame() - lastFrame <= mostFramesBetween;
    const bool resizing = wasSeen && std::abs(pixelSize - lastPixelSize) > pixelSize * 1e-5f;
    lastPixelSize = pixelSize;
    lastFrame = Time::Frame();
    if (!std::isfinite(pixelSize) || pixelSize < 1)
        return;

    const Brush brush{list, paint, list.Transform(), pixelsPerUnit, !resizing && IsUpright(list.Transform())};
    const float outlineWidth = paint.outline.color.a > 0 ? paint.outline.width : 0;
    if (paint.shadow.color.a > 0)
        brush.Paint(layout, {paint.shadow.offset, outlineWidth, paint.shadow.color});
    if (outlineWidth > 0)
        brush.Paint(layout, {{}, outlineWidth, paint.outline.color});
    brush.Paint(layout, {});
}

} // namespace vistrel

/*
 * Opens one face of a font file and draws its glyphs as pixel pictures. Open sets the file up
 * twice: for FreeType, which renders here, and for HarfBuzz, whose font object Shaper hands out
 * for shaping. Render then takes one of two ways: an outline is scaled, thickened if asked and
 * turned into coverage, while a colour bitmap comes in one fixed size and is resampled to the
 * wanted one. FreeType keeps the current size and the loaded glyph inside the face, so each render
 * replaces what the one before it loaded, although the methods are const.
 */
#include "engine/text/Font.h"

#include <freetype/freetype.h>
#include <freetype/ftglyph.h>
#include <freetype/ftstroke.h>
#include <hb.h>

namespace vistrel {
namespace {

// FreeType counts in 64ths of a pixel.
FT_Pos ToFixed(float pixels) {
    return std::lround(pixels * 64);
}

// Swaps the glyph for its outer border, a filled shape grown by that many pixels. When no stroker
// can be made or the stroking fails, the glyph stays as thin as it was.
void Spread(FT_Glyph& glyph, float pixels) {
    FT_Stroker stroker;
    if (FT_Stroker_New(glyph->library, &stroker))
        return;
    FT_Stroker_Set(stroker, ToFixed(pixels), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // `false` picks the outer border; `true` frees the old glyph once the new one has taken its
    // place.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

Pixels FromCoverage(const FT_Bitmap& bitmap) {
    Pixels pixels{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    pixels.rgba.assign(pixels.width * pixels.height * 4, 255);
    // Bitmap rows lie `pitch` bytes apart, which may be more than the width, while the result is
    // packed tightly. A glyph without ink, such as a space, gives an empty array.
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            pixels.rgba[(y * pixels.width + x) * 4 + 3] = bitmap.buffer[y * bitmap.pitch + x];
    return pixels;
}

// The weight of a sample at this distance: 1 at 0, and 0 at 1 and from 2 on. Halfway between two
// samples the four nearest weigh -0.0625, 0.5625, 0.5625 and -0.0625, together 1. The negative
// weights keep edges crisp but can push a sum out of 0 to 1, so ToStraightAlpha clamps.
float CatmullRom(float distance) {
    const float d = std::abs(distance);
    if (d < 1)
        return (1.5f * d - 2.5f) * d * d + 1;
    return d < 2 ? ((-0.5f * d + 2.5f) * d - 4) * d + 2 : 0;
}

// Colours with their alpha multiplied in, so that what is transparent adds nothing to an average.
struct Samples {
    int width;
    int height;
    std::vector<Color> colors;
};

Samples FromBgra(const FT_Bitmap& bitmap) {
    Samples samples{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)};
    for (int y = 0; y < samples.height; ++y)
        for (int x = 0; x < samples.width; ++x) {
            const uint8_t* bgra = bitmap.buffer + y * bitmap.pitch + x * 4;
            // FreeType's BGRA already has the alpha multiplied in, so only the order and the range
            // change.
            samples.colors.push_back({bgra[2] / 255.f, bgra[1] / 255.f, bgra[0] / 255.f, bgra[3] / 255.f});
        }
    return samples;
}

// Makes the rows that long and turns them into columns: done twice, it scales a picture.
Samples ScaleRowsToColumns(const Samples& source, int length) {
    Samples result{source.height, length, std::vector(source.height * length, Color::Clear())};
    const float step = static_cast<float>(source.width) / length;
    // When shrinking, the filter widens so that no source pixel is skipped: from 160 to 40 the
    // step is 4, and a target pixel away from the edges gathers 16 source pixels. When enlarging
    // it stays at its natural width.
    const float reach = std::max(step, 1.f);
    for (int to = 0; to < length; ++to) {
        const float center = (to + 0.5f) * step - 0.5f;
        const int first = std::max(0, static_cast<int>(std::ceil(center - 2 * reach)));
        const int last = std::min(source.width - 1, static_cast<int>(center + 2 * reach));
        for (int from = first; from <= last; ++from) {
            // Dividing by the reach keeps the sum of the weights near 1. Samples beyond the edge
            // are left out without making up for them, so the outside counts as transparent.
            const float weight = CatmullRom((from - center) / reach) / reach;
            for (int row = 0; row < source.height; ++row) {
                // Target pixel `to` of a source row lands in row `to` of the result, which is the
                // turn to columns.
                Color& sum = result.colors[to * result.width + row];
                sum = sum + source.colors[row * source.width + from] * weight;
            }
        }
    }
    return result;
}

Pixels ToStraightAlpha(const Samples& samples) {
    Pixels pixels{samples.width, samples.height};
    for (const Color& color : samples.colors) {
        // An alpha of zero, or below it through the negative weights, becomes clear instead of
        // being divided by.
        const Color straight = color.a > 0 ? (color * (1 / color.a)).WithAlpha(color.a) : Color::Clear();
        for (const float channel : {straight.r, straight.g, straight.b, straight.a})
            pixels.rgba.push_back(static_cast<uint8_t>(std::lround(Clamp01(channel) * 255)));
    }
    return pixels;
}

} // namespace

std::unique_ptr<Font> Font::Open(FT_Library library, const std::string& path, int faceIndex) {
    std::unique_ptr<Font> font(new Font);
    if (FT_New_Face(library, path.c_str(), faceIndex, &font->face))
        return nullptr;
    // A colour font is set to its first bitmap size here, and RenderColored scales from that. Any
    // other font must have outlines, as RenderOutline refuses bitmaps.
    if (font->IsColored() ? FT_Select_Size(font->face, 0) != 0 : !FT_IS_SCALABLE(font->face))
        return nullptr;

    hb_blob_t* file = hb_blob_create_from_file(path.c_str());
    hb_face_t* tables = hb_face_create(file, faceIndex);
    // No scale is set, so HarfBuzz gives its positions in font units; whoever shapes divides them
    // by UnitsPerEm.
    font->shaper = hb_font_create(tables);
    font->unitsPerEm = static_cast<float>(hb_face_get_upem(tables));
    // The shaper holds its own reference to the face, and the face one to the blob, so both live
    // on until the destructor.
    hb_face_destroy(tables);
    hb_blob_destroy(file);
    return font;
}

Font::~Font() {
    hb_font_destroy(shaper);
    FT_Done_Face(face);
}

bool Font::Has(char32_t codePoint) const {
    return FT_Get_Char_Index(face, codePoint) != 0;
}

bool Font::IsColored() const {
    // Both are needed: a font with colour but no fixed sizes is drawn from its outlines.
    return FT_HAS_COLOR(face) && FT_HAS_FIXED_SIZES(face);
}

GlyphPicture Font::Render(uint32_t glyph, float size, float spread, float shift) const {
    return IsColored() ? RenderColored(glyph, size) : RenderOutline(glyph, size, spread, shift);
}

// Not hinted, so that a glyph keeps its shape through all sizes.
GlyphPicture Font::RenderOutline(uint32_t glyph, float size, float spread, float shift) const {
    FT_Size_RequestRec request{FT_SIZE_REQUEST_TYPE_SCALES};
    // The scale itself is requested, from font units to 64ths of a pixel: 32 pixels on 2048 units
    // per em give 2048 / 2048 = 1.
    request.width = request.height = FT_DivFix(ToFixed(size), face->units_per_EM);
    FT_Glyph shape;
    if (FT_Request_Size(face, &request) || FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(face->glyph, &shape))
        return {};
    if (spread > 0)
        Spread(shape, spread);

    GlyphPicture picture;
    FT_Vector origin{ToFixed(shift), 0};
    // On success the bitmap replaces the outline in `shape` and the outline is freed; on failure
    // the outline stays and the picture is empty. Either way one FT_Done_Glyph is due.
    if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &origin, true)) {
        const auto* rendered = reinterpret_cast<FT_BitmapGlyph>(shape);
        picture = {FromCoverage(rendered->bitmap), rendered->left, rendered->top};
    }
    FT_Done_Glyph(shape);
    return picture;
}

GlyphPicture Font::RenderColored(uint32_t glyph, float size) const {
    const FT_GlyphSlot slot = face->glyph;
    if (FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) || slot->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return {};
    // With bitmaps of 128 pixels per em, a size of 32 gives 0.25, and a bitmap 136 wide becomes
    // 34.
    const float scale = size / face->size->metrics.y_ppem;
    const auto scaled = [&](int pixels) { return static_cast<int>(std::lround(pixels * scale)); };
    Samples samples = FromBgra(slot->bitmap);
    // At least one pixel, because ScaleRowsToColumns divides by the length.
    const int width = std::max(1, scaled(samples.width));
    const int height = std::max(1, scaled(samples.height));
    samples = ScaleRowsToColumns(ScaleRowsToColumns(samples, width), height);
    return {ToStraightAlpha(samples), scaled(slot->bitmap_left), scaled(slot->bitmap_top)};
}

} // namespace vistrel

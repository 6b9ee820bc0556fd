#pragma once

#include "engine/draw/Sprite.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

namespace vistrel {

// How much bold text is thickened on each side, in ems.
constexpr float boldSpread = 0.018f;

// A glyph's picture: white with its coverage as alpha, or in its own colours.
struct GlyphPicture {
    Pixels pixels;
    int left = 0; // of the top left corner, from the pen, with y up
    int top = 0;
};

// One face of a font file. The file is mapped, not read, so only the glyphs that are used take memory.
class Font {
public:
    // Null when the file is no usable font.
    static std::unique_ptr<Font> Open(FT_LibraryRec_* library, const std::string& path, int faceIndex);
    Font(const Font&) = delete;
    ~Font();

    bool Has(char32_t codePoint) const;
    bool IsColored() const;
    hb_font_t* Shaper() const { return shaper; }
    float UnitsPerEm() const { return unitsPerEm; }

    // All in pixels: the em, how far the outline is pushed outwards, and a shift to the right of less than one.
    GlyphPicture Render(uint32_t glyph, float size, float spread, float shift) const;

private:
    Font() = default;

    GlyphPicture RenderOutline(uint32_t glyph, float size, float spread, float shift) const;
    GlyphPicture RenderColored(uint32_t glyph, float size) const;

    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
    float unitsPerEm = 0;
};

} // namespace vistrel

#pragma once

#include "engine/text/TextStyle.h"

#include <vector>

namespace vistrel {

class Font;

// What rich text can change from letter to letter.
struct TextLook {
    float size = 0;
    std::optional<Color> color;
    bool bold = false;
};

// A text as glyphs, not yet broken into lines: in logical order, at its full size.
struct ShapedText {
    struct Glyph {
        uint32_t id = 0;
        Vec2 offset; // from where the left edge of its grapheme meets the baseline
    };

    // What a reader takes for one character. The first of a ligature has all of its glyphs and its whole advance.
    struct Grapheme {
        const Font* font = nullptr;
        TextLook look;
        int firstGlyph = 0;
        int glyphCount = 0;
        float advance = 0;
        uint8_t level = 0; // of bidirectional embedding: odd runs right to left
        bool isSpace = false;
        bool isNewline = false;
        bool mayStartLine = false;
    };

    std::vector<Grapheme> graphemes;
    std::vector<Glyph> glyphs;
    bool rightToLeft = false;
    // In ems, as its scripts need them: the distance of lines, and the height over the baseline that looks central.
    float lineHeight = 0;
    float middle = 0;
};

ShapedText Shape(std::string_view text, const TextStyle& style);

} // namespace vistrel

#pragma once

#include "engine/text/ShapedText.h"

namespace vistrel {

// A text set in a box: shaped, broken into lines, shrunk or cut to fit, ordered and aligned. It remembers its work,
// so that giving it the same text, style and box again costs next to nothing. Places count from the top left corner of
// the box, with y up as everywhere.
class TextLayout {
public:
    struct Glyph {
        const Font* font;
        uint32_t id;
        Vec2 position; // on the baseline
        TextLook look;
    };

    void SetText(std::string_view text, const TextStyle& style);

    // At the full size, whatever the box.
    float UnwrappedWidth() const { return unwrappedWidth; }
    float HeightAt(float width);

    // A side without length sets no limit. All that follows tells of the last arrangement.
    void Arrange(Vec2 box);

    // Line by line, from left to right.
    const std::vector<Glyph>& Glyphs() const { return glyphs; }
    // The middle of a caret before each grapheme and after the last one.
    const std::vector<Vec2>& Carets() const { return carets; }
    const Rect& Bounds() const { return bounds; }
    int LineCount() const { return lineCount; }
    float FittedSize() const { return style.size * scale; }
    bool IsTruncated() const { return truncated; }
    bool IsRightToLeft() const { return shaped.rightToLeft; }

private:
    struct Line;
    using Lines = std::vector<Line>;

    Line MakeLine(int begin, int end) const;
    Line NextLine(int begin, float width) const;
    Lines BreakLines(float width) const;
    float Pitch(const Line& above, const Line& below) const;
    float Height(const Lines& lines) const;
    bool Fits(const Lines& lines, Vec2 room) const;
    Lines Shrink(Vec2 limit);
    void Balance(Lines& lines, float width) const;
    void Truncate(Lines& lines, Vec2 room);
    void Place(const Lines& lines, Vec2 box);
    void PlaceLine(const Line& line, Vec2 left);
    float PlaceGrapheme(const ShapedText& from, int index, Vec2 left);

    std::string text;
    TextStyle style;
    std::optional<std::string> language; // none until there is a text
    ShapedText shaped;
    ShapedText ellipsis;
    float unwrappedWidth = 0;
    std::optional<Vec2> measured; // the last width asked about, and its height

    std::optional<Vec2> arrangedBox;
    std::vector<Glyph> glyphs;
    std::vector<Vec2> carets;
    Rect bounds;
    int lineCount = 0;
    float scale = 1;
    bool truncated = false;
};

} // namespace vistrel

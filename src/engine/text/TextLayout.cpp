#include "engine/text/TextLayout.h"

#include "engine/text/Fonts.h"

#include <unicode/ubidi.h>

#include <limits>
#include <utility>

namespace vistrel {
namespace {

constexpr float unlimited = std::numeric_limits<float>::infinity();
// A box that was made for a text must hold it in spite of rounding.
constexpr float tolerance = 0.05f;
constexpr float usualMinScale = 0.6f;
// Few steps mean few sizes in the atlas.
constexpr float shrinkStep = 0.04f;

float Limit(float side) {
    return side > 0 ? side + tolerance : unlimited;
}

// How much of the spare room goes to the left of a line.
float LeftShare(TextAlign align, bool rightToLeft) {
    if (align == TextAlign::Center)
        return 0.5f;
    return align == TextAlign::Right || (align == TextAlign::Start && rightToLeft) ? 1 : 0;
}

float TopShare(TextVAlign valign) {
    if (valign == TextVAlign::Middle)
        return 0.5f;
    return valign == TextVAlign::Bottom ? 1 : 0;
}

} // namespace

// Measured at the full size: shrinking the text is the same as giving it more room.
struct TextLayout::Line {
    int begin = 0;
    int inkEnd = 0; // the spaces from here on hang over the edge
    int end = 0;
    float width = 0;
    float size = 0; // of its largest letter
    bool splitsWord = false;
    bool hasEllipsis = false;
};

void TextLayout::SetText(std::string_view newText, const TextStyle& newStyle) {
    const std::string& newLanguage = Fonts::I().Language();
    if (text == newText && style == newStyle && language == newLanguage)
        return;
    text = newText;
    style = newStyle;
    language = newLanguage;
    shaped = Shape(text, style);
    measured.reset();
    arrangedBox.reset();
    unwrappedWidth = 0;
    for (const Line& line : BreakLines(unlimited))
        unwrappedWidth = std::max(unwrappedWidth, line.width);
}

float TextLayout::HeightAt(float width) {
    if (!measured || measured->x != width)
        measured = Vec2{width, Height(BreakLines(Limit(width)))};
    return measured->y;
}

void TextLayout::Arrange(Vec2 box) {
    if (arrangedBox == box)
        return;
    arrangedBox = box;
    scale = 1;
    truncated = false;
    const Vec2 limit{Limit(box.x), Limit(box.y)};
    Lines lines = style.fit ? Shrink(limit) : BreakLines(limit.x);
    if (style.fit)
        Truncate(lines, limit / scale);
    if (style.wrap && style.align == TextAlign::Center && !truncated && box.x > 0)
        Balance(lines, limit.x / scale);
    Place(lines, box);
}

TextLayout::Line TextLayout::MakeLine(int begin, int end) const {
    Line line{begin, end, end};
    while (line.inkEnd > begin && shaped.graphemes[line.inkEnd - 1].isSpace)
        --line.inkEnd;
    for (int i = begin; i < line.inkEnd; ++i) {
        line.width += shaped.graphemes[i].advance;
        line.size = std::max(line.size, shaped.graphemes[i].look.size);
    }
    if (line.inkEnd == begin)
        line.size = style.size;
    return line;
}

TextLayout::Line TextLayout::NextLine(int begin, float width) const {
    const int count = static_cast<int>(shaped.graphemes.size());
    int lastBreak = begin;
    int end = begin;
    for (float used = 0; end < count && !shaped.graphemes[end].isNewline; ++end) {
        const ShapedText::Grapheme& grapheme = shaped.graphemes[end];
        if (grapheme.mayStartLine)
            lastBreak = end;
        used += grapheme.advance;
        if (style.wrap && used > width && end > begin && !grapheme.isSpace && grapheme.advance > 0) {
            Line line = MakeLine(begin, lastBreak > begin ? lastBreak : end);
            line.splitsWord = lastBreak == begin;
            return line;
        }
    }
    return MakeLine(begin, end);
}

TextLayout::Lines TextLayout::BreakLines(float width) const {
    Lines lines{NextLine(0, width)};
    while (lines.back().end < std::ssize(shaped.graphemes)) {
        const int end = lines.back().end;
        lines.push_back(NextLine(shaped.graphemes[end].isNewline ? end + 1 : end, width));
    }
    return lines;
}

// From the middle of one line to the middle of the next.
float TextLayout::Pitch(const Line& above, const Line& below) const {
    return (above.size + below.size) / 2 * shaped.lineHeight * style.lineSpacing;
}

float TextLayout::Height(const Lines& lines) const {
    float height = (lines.front().size + lines.back().size) / 2 * shaped.lineHeight;
    for (size_t i = 1; i < lines.size(); ++i)
        height += Pitch(lines[i - 1], lines[i]);
    return height;
}

// The air above the first line and below the last may stick out.
bool TextLayout::Fits(const Lines& lines, Vec2 room) const {
    const float air = (lines.front().size + lines.back().size) / 2 * (shaped.lineHeight - 1);
    return Height(lines) - air <= room.y &&
           std::ranges::all_of(lines, [&](const Line& line) { return line.width <= room.x && !line.splitsWord; });
}

TextLayout::Lines TextLayout::Shrink(Vec2 limit) {
    const float minScale = style.minSize > 0 && style.size > 0 ? style.minSize / style.size : usualMinScale;
    while (true) {
        Lines lines = BreakLines(limit.x / scale);
        if (scale <= minScale || Fits(lines, limit / scale))
            return lines;
        scale = std::max(scale - shrinkStep, minScale);
    }
}

// Centred lines look best when they are about equally long: finds the narrowest width that needs no more of them.
void TextLayout::Balance(Lines& lines, float width) const {
    if (lines.size() < 2)
        return;
    for (float tooNarrow = width / 2; width - tooNarrow > width / 100;) {
        const float tried = (tooNarrow + width) / 2;
        Lines narrower = BreakLines(tried);
        if (narrower.size() == lines.size() && std::ranges::none_of(narrower, &Line::splitsWord)) {
            lines = std::move(narrower);
            width = tried;
        } else {
            tooNarrow = tried;
        }
    }
}

void TextLayout::Truncate(Lines& lines, Vec2 room) {
    size_t kept = 1;
    for (float lastMiddle = lines[0].size / 2; kept < lines.size(); ++kept) {
        lastMiddle += Pitch(lines[kept - 1], lines[kept]);
        if (lastMiddle + lines[kept].size / 2 > room.y)
            break;
    }
    const bool dropsText =
        std::any_of(lines.begin() + kept, lines.end(), [](const Line& line) { return line.inkEnd > line.begin; });
    lines.resize(kept);

    for (Line& line : lines) {
        if (line.width <= room.x && !(dropsText && &line == &lines.back()))
            continue;
        if (!std::exchange(truncated, true))
            ellipsis = Shape("…", style);
        const float ellipsisWidth = ellipsis.graphemes[0].advance;
        int end = line.begin;
        for (float used = ellipsisWidth; end < line.inkEnd && used + shaped.graphemes[end].advance <= room.x; ++end)
            used += shaped.graphemes[end].advance;
        line = MakeLine(line.begin, end);
        line.width += ellipsisWidth;
        line.hasEllipsis = true;
    }
}

void TextLayout::Place(const Lines& lines, Vec2 box) {
    glyphs.clear();
    carets.assign(shaped.graphemes.size() + 1, {});
    lineCount = static_cast<int>(lines.size());
    const float height = Height(lines) * scale;
    const float top = (height - box.y) * TopShare(style.valign);
    bounds = {{unlimited, top - height}, {-unlimited, top}};

    float middle = top - lines[0].size * shaped.lineHeight * scale / 2;
    for (size_t i = 0; i < lines.size(); ++i) {
        if (i > 0)
            middle -= Pitch(lines[i - 1], lines[i]) * scale;
        const float width = lines[i].width * scale;
        const float left = (box.x - width) * LeftShare(style.align, shaped.rightToLeft);
        PlaceLine(lines[i], {left, middle});
        bounds.min.x = std::min(bounds.min.x, left);
        bounds.max.x = std::max(bounds.max.x, left + width);
    }
}

// `left` is the middle of the line's left edge.
void TextLayout::PlaceLine(const Line& line, Vec2 left) {
    const bool rightToLeft = shaped.rightToLeft;
    std::vector<UBiDiLevel> levels;
    for (int i = line.begin; i < line.inkEnd; ++i)
        levels.push_back(shaped.graphemes[i].level);
    if (line.hasEllipsis)
        levels.push_back(rightToLeft);
    std::vector<int32_t> order(levels.size());
    ubidi_reorderVisual(levels.data(), static_cast<int>(levels.size()), order.data());

    Vec2 pen{left.x, left.y - line.size * shaped.middle * scale};
    for (const int inLine : order) {
        const int index = line.begin + inLine;
        const float before = pen.x;
        if (index == line.inkEnd) {
            pen.x += PlaceGrapheme(ellipsis, 0, pen);
        } else {
            pen.x += PlaceGrapheme(shaped, index, pen);
            carets[index + 1] = {levels[inLine] % 2 ? before : pen.x, left.y};
        }
    }

    carets[line.begin] = {rightToLeft ? pen.x : left.x, left.y};
    float hanging = rightToLeft ? left.x : pen.x;
    for (int i = line.inkEnd; i < line.end; ++i) {
        hanging += shaped.graphemes[i].advance * (rightToLeft ? -scale : scale);
        carets[i + 1] = {hanging, left.y};
    }
}

// Gives its width.
float TextLayout::PlaceGrapheme(const ShapedText& from, int index, Vec2 left) {
    const ShapedText::Grapheme& grapheme = from.graphemes[index];
    TextLook look = grapheme.look;
    look.size *= scale;
    for (int i = 0; i < grapheme.glyphCount && !grapheme.isSpace; ++i) {
        const ShapedText::Glyph& glyph = from.glyphs[grapheme.firstGlyph + i];
        glyphs.push_back({grapheme.font, glyph.id, left + glyph.offset * scale, look});
    }
    return grapheme.advance * scale;
}

} // namespace vistrel

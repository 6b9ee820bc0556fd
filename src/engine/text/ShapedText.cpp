/*
 * Turns a string into glyphs with positions, grouped by grapheme in the order of the text. Shape
 * makes a Shaper, whose constructor takes out the tags and finds the grapheme bounds. Run then
 * works in steps that build on each other: scripts, looks and fonts chosen by script, bidi levels,
 * line measures and at last the shaping of runs. HarfBuzz reports for each glyph the place in the
 * text that it came from, and through it the glyph finds its grapheme.
 */
#include "engine/text/ShapedText.h"

#include "engine/text/Font.h"
#include "engine/text/Fonts.h"
#include "engine/text/RichText.h"
#include "engine/text/Scripts.h"
#include "engine/text/Unicode.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

namespace vistrel {
namespace {

// The release function is part of the type, so a handle need not store a pointer to it.
template <class T, void (*release)(T*)>
using Handle = std::unique_ptr<T, std::integral_constant<void (*)(T*), release>>;

// Empty for digits, punctuation and all else that scripts share.
std::string_view ScriptOf(char32_t point) {
    UErrorCode status = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(point, &status);
    // Common and inherited are the two lowest script codes, and the invalid code lies below them.
    const bool shared = script <= USCRIPT_INHERITED || script == USCRIPT_UNKNOWN;
    return shared ? "" : uscript_getShortName(script);
}

bool IsRightToLeftLetter(char32_t point) {
    const UCharDirection direction = u_charDirection(point);
    // Arabic digits have a direction class of their own, so a text of digits alone does not count
    // as right to left.
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
}

bool IsRightToLeft(std::u16string_view letters, TextDirection direction) {
    if (direction != TextDirection::Auto)
        return direction == TextDirection::RightToLeft;
    // Without a right-to-left letter the text runs left to right, even when the language does not.
    if (std::ranges::none_of(unicode::CodePoints(letters), IsRightToLeftLetter))
        return false;
    // An Arabic sentence may well begin with a Latin name.
    return Fonts::I().IsLanguageRightToLeft() ||
           ubidi_getBaseDirection(letters.data(), static_cast<int>(letters.size())) == UBIDI_RTL;
}

// Finds the look, script, direction and font of each grapheme, then has HarfBuzz shape the runs in which they agree.
class Shaper {
public:
    // The members are set in the order of their declaration, each from the one before. The bounds
    // hold one place more than there are graphemes, the last being the length of the text.
    Shaper(std::string_view text, const TextStyle& style)
        : style(style), rich(RichText::Parse(text, style)), bounds(unicode::GraphemeBounds(rich.letters)),
          count(static_cast<int>(bounds.size()) - 1) {}

    // Works once per Shaper, as it moves the result out at the end.
    ShapedText Run() {
        result.graphemes.resize(count);
        result.rightToLeft = IsRightToLeft(rich.letters, style.direction);
        FindScripts();
        FindLooksAndFonts();
        FindLevels();
        FindLineMeasures();
        for (int begin = 0, end = 0; begin < count; begin = end) {
            // The first comparison is of a grapheme with itself, so a run has at least one and the
            // loop moves on.
            while (end < count && ShareRun(begin, end))
                ++end;
            ShapeRun(begin, end);
        }
        if (style.wrap)
            for (const int place : unicode::LineBreaks(rich.letters))
                if (const int index = GraphemeAt(place); index < count && bounds[index] == place)
                    result.graphemes[index].mayStartLine = true;
        return std::move(result);
    }

private:
    std::u16string_view Letters(int index) const {
        return std::u16string_view(rich.letters).substr(bounds[index], bounds[index + 1] - bounds[index]);
    }

    int GraphemeAt(int place) const {
        // Gives the grapheme that a place lies in, not just one that begins there: with bounds 0,
        // 1, 3, 4 the place 2 belongs to grapheme 1.
        return static_cast<int>(std::ranges::upper_bound(bounds, place) - bounds.begin()) - 1;
    }

    // What has no script of its own joins the letters before it, or at the beginning those after it.
    void FindScripts() {
        for (int i = 0; i < count; ++i)
            scripts.push_back(ScriptOf(unicode::CodePoints(Letters(i))[0]));
        const auto first = std::ranges::find_if_not(scripts, &std::string_view::empty);
        std::string_view current = first == scripts.end() ? plainScript.code : *first;
        // In "(abc 5" the bracket takes Latin from the "a" after it, and the space and the digit
        // take it from the letters before them.
        for (std::string_view& script : scripts)
            script = current = script.empty() ? current : script;
    }

    void FindLooksAndFonts() {
        size_t span = 0;
        for (int i = 0; i < count; ++i) {
            // Spans and graphemes both ascend, so one pass is enough. It must be a loop, as
            // several spans may begin at one place. A tag inside a grapheme takes effect with the
            // next one.
            while (span + 1 < rich.spans.size() && rich.spans[span + 1].begin <= bounds[i])
                ++span;
            ShapedText::Grapheme& grapheme = result.graphemes[i];
            const std::u16string_view letters = Letters(i);
            grapheme.look = rich.spans[span].look;
            grapheme.isNewline = letters[0] == '\n' || letters[0] == '\r';
            // No-break spaces are not whitespace to this ICU function, so they do not count here.
            grapheme.isSpace = letters.size() == 1 && u_isWhitespace(letters[0]);
            // Control characters, line ends among them, get no font and thus no glyphs; the tab is
            // the exception.
            if (u_charType(letters[0]) != U_CONTROL_CHAR || letters[0] == '\t')
                grapheme.font = Fonts::I().Choose(letters, scripts[i], style.font);
        }
        // The tab is shaped as a space. One unit replaces one, so the bounds and spans still fit.
        std::ranges::replace(rich.letters, u'\t', u' ');
    }

    void FindLevels() {
        UErrorCode status = U_ZERO_ERROR;
        const Handle<UBiDi, ubidi_close> bidi(ubidi_open());
        // The flag serves as the paragraph level: 0 for left to right, 1 for right to left. ICU
        // keeps a pointer to the letters instead of a copy, so they must not change until the
        // levels are read.
        ubidi_setPara(bidi.get(), rich.letters.data(), bounds.back(), result.rightToLeft, nullptr, &status);
        for (int i = 0; i < count; ++i)
            result.graphemes[i].level = ubidi_getLevelAt(bidi.get(), bounds[i]);
    }

    // The tallest script decides, so that a Latin word or a number never moves the line that it stands in.
    void FindLineMeasures() {
        const ScriptTraits* tallest = &TraitsOf(scripts.empty() ? "" : scripts[0]);
        // Height and middle come from the same script. With Latin at 1.25 and Arabic at 1.55 the
        // Arabic pair holds; among equals the first one stays.
        for (const std::string_view script : scripts)
            if (const ScriptTraits& traits = TraitsOf(script); traits.lineHeight > tallest->lineHeight)
                tallest = &traits;
        result.lineHeight = tallest->lineHeight;
        result.middle = tallest->middle;
    }

    bool ShareRun(int first, int second) const {
        const ShapedText::Grapheme &a = result.graphemes[first], &b = result.graphemes[second];
        // The look is left out on purpose: a change of colour or size within an Arabic word must
        // not break the joins of its letters. AddGlyph applies each grapheme's own size.
        return a.font == b.font && a.level == b.level && scripts[first] == scripts[second];
    }

    void ShapeRun(int begin, int end) {
        const ShapedText::Grapheme& first = result.graphemes[begin];
        if (!first.font)
            return;
        hb_buffer_t* run = buffer.get();
        hb_buffer_clear_contents(run);
        // HarfBuzz gets the whole text and the part to shape, so it sees the neighbours across the
        // run's ends. Clusters then count from the start of the text, as GraphemeAt expects.
        hb_buffer_add_utf16(run, reinterpret_cast<const uint16_t*>(rich.letters.data()), bounds.back(), bounds[begin],
                            bounds[end] - bounds[begin]);
        hb_buffer_set_flags(run, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
        // Odd levels run right to left. HarfBuzz then gives the glyphs in visual order, from left
        // to right, so that advances can be added up as they come.
        hb_buffer_set_direction(run, first.level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
        hb_buffer_set_script(run, hb_script_from_string(scripts[begin].data(), scripts[begin].size()));
        // Latin letters stay apart: a caret must get between them, and Turkish needs the dot of the i in "fi".
        const hb_feature_t noLigatures{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
        const bool isPlain = scripts[begin] == plainScript.code && !first.font->IsColored();
        // Other scripts and colour fonts keep their ligatures.
        hb_shape(first.font->Shaper(), run, &noLigatures, isPlain ? 1 : 0);

        unsigned glyphCount = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(run, &glyphCount);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(run, nullptr);
        // After shaping, `codepoint` holds the glyph's number in the font. Where several graphemes
        // merge into one glyph, it goes to the one its cluster names, and the others keep no glyph
        // and no width.
        for (unsigned i = 0; i < glyphCount; ++i)
            AddGlyph(result.graphemes[GraphemeAt(infos[i].cluster)], infos[i].codepoint, positions[i]);
    }

    void AddGlyph(ShapedText::Grapheme& grapheme, uint32_t id, const hb_glyph_position_t& position) {
        // From font units to pixels: at size 24 with 1000 units per em, an advance of 500 becomes
        // 12.
        const float scale = grapheme.look.size / grapheme.font->UnitsPerEm();
        // The first index and the count are enough, because the glyphs of one grapheme come one
        // after the other.
        if (grapheme.glyphCount++ == 0)
            grapheme.firstGlyph = static_cast<int>(result.glyphs.size());
        result.glyphs.push_back({id, {grapheme.advance + position.x_offset * scale, position.y_offset * scale}});
        grapheme.advance += position.x_advance * scale;
        // Once per grapheme, so that its marks do not widen it further: at size 24 this adds 0.432
        // pixels.
        if (grapheme.look.bold && grapheme.glyphCount == 1)
            grapheme.advance += boldSpread * grapheme.look.size;
    }

    // Only a reference, so the style must outlive the Shaper, which in Shape lasts for one
    // statement.
    const TextStyle& style;
    RichText rich;
    const std::vector<int> bounds;
    const int count;
    std::vector<std::string_view> scripts;
    // One buffer serves all runs and is cleared before each.
    const Handle<hb_buffer_t, hb_buffer_destroy> buffer{hb_buffer_create()};
    ShapedText result;
};

} // namespace

ShapedText Shape(std::string_view text, const TextStyle& style) {
    return Shaper(text, style).Run();
}

} // namespace vistrel

/*
 * Picks the font that shows a grapheme. Choose goes through candidate names, has Find open each
 * one and takes the first that covers the grapheme. Find keeps what it opened, failures included,
 * so each pair of name and face is tried once and stays until the destructor. The language decides
 * the face of the CJK font, so after a change another face is opened beside the earlier one.
 */
#include "engine/text/Fonts.h"

#include "engine/base/Log.h"
#include "engine/io/Resources.h"
#include "engine/text/Font.h"
#include "engine/text/Scripts.h"
#include "engine/text/Unicode.h"

#include <freetype/freetype.h>
#include <unicode/uchar.h>
#include <unicode/uloc.h>

namespace vistrel {
namespace {

constexpr std::string_view emojiFont = "Emoji";
constexpr std::string_view cjkFont = "CJK";
constexpr std::string_view fallbackFonts[] = {"Sans",   "Symbols", cjkFont,      emojiFont,
                                              "Arabic", "Thai",    "Devanagari", "Hebrew"};

// The faces of the CJK collection.
int CjkFace(std::string_view language) {
    enum { Japanese, Korean, Simplified, Traditional };
    if (language == "ja")
        return Japanese;
    if (language == "ko")
        return Korean;
    // The match is exact: whatever is not listed, "en" included, gets Simplified.
    return language == "zh_Hant" ? Traditional : Simplified;
}

// Needs at least one code point, as the first one decides.
bool WantsColor(std::u32string_view points) {
    constexpr char32_t asText = 0xFE0E, asEmoji = 0xFE0F;
    // Some of these count as text by default, but nobody who writes them means that.
    constexpr char32_t firstPictograph = 0x1F300;
    // The text sign wins over all else. Digits have the emoji property too, but they pass the test
    // below only with the emoji sign after them. Likewise U+2764, the heart, is text alone and an
    // emoji when U+FE0F follows.
    if (points.find(asText) != points.npos || !u_hasBinaryProperty(points[0], UCHAR_EMOJI))
        return false;
    return points.find(asEmoji) != points.npos || points[0] >= firstPictograph ||
           u_hasBinaryProperty(points[0], UCHAR_EMOJI_PRESENTATION);
}

bool Covers(const Font& font, std::u32string_view points) {
    // Characters that leave no mark need no glyph, or a joiner or variation sign would rule out a
    // font that has the visible part.
    return std::ranges::all_of(points, [&](char32_t point) {
        return font.Has(point) || u_isUWhiteSpace(point) || u_iscntrl(point) ||
               u_hasBinaryProperty(point, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    });
}

} // namespace

Fonts::Fonts() {
    FT_Init_FreeType(&library);
}

Fonts::~Fonts() {
    // The faces belong to the library, which destroys those still open when it goes, so the fonts
    // must be closed first.
    fonts.clear();
    FT_Done_FreeType(library);
}

void Fonts::SetLanguage(std::string code) {
    language = std::move(code);
}

bool Fonts::IsLanguageRightToLeft() const {
    return uloc_isRightToLeft(language.c_str());
}

const Font* Fonts::Find(std::string_view name) {
    const int face = name == cjkFont ? CjkFace(language) : 0;
    // The entry exists, as null, before the file is opened, and that is how a failure is
    // remembered.
    const auto [entry, isNew] = fonts.try_emplace({std::string(name), face});
    if (isNew) {
        const std::string path = Concat("Fonts/", name);
        const std::optional<std::string> file = Resources::I().FilePath(path);
        if (file)
            entry->second = Font::Open(library, *file, face);
        if (!entry->second)
            Log::Error("The font ", file.value_or(path), file ? " is broken" : " is missing", "; others stand in");
    }
    return entry->second.get();
}

const Font* Fonts::Choose(std::u16string_view grapheme, std::string_view script, std::string_view preferred) {
    const std::u32string points = unicode::CodePoints(grapheme);
    const Font* lastResort = nullptr; // shows its sign for a missing glyph
    const auto covering = [&](std::string_view name) {
        const Font* font = Find(name);
        // A colour font does not qualify, so the sign for a missing glyph comes from an outline
        // font.
        if (!lastResort && font && !font->IsColored())
            lastResort = font;
        return font && Covers(*font, points) ? font : nullptr;
    };

    const std::string_view scriptFont = TraitsOf(script).font;
    // A Latin font may have a few letters of other scripts, such as pi, which would stand out in their words.
    const bool isOtherLetter = script != plainScript.code && u_isalpha(points[0]);
    // Digits and punctuation are no letters and start with the preferred font, even amid Arabic. A
    // Greek pi starts with "Sans", because TraitsOf has no entry for its script and falls back to
    // the plain one.
    const std::string_view first = WantsColor(points) ? emojiFont : isOtherLetter ? scriptFont : preferred;
    for (const std::string_view name : {first, preferred, scriptFont})
        if (const Font* font = covering(name))
            return font;
    // The order of the list decides. Names tried above may come again, which costs a lookup but
    // opens nothing twice.
    for (const std::string_view name : fallbackFonts)
        if (const Font* font = covering(name))
            return font;
    return lastResort;
}

} // namespace vistrel

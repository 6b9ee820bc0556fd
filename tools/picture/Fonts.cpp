/*
 * Finds installed fonts through fontconfig and gives emoji as pictures from a colour font. Text is
 * shaped into glyphs by HarfBuzz, and only text that becomes a single glyph is loaded with
 * FreeType and kept. One EmojiFont serves all threads, with a lock around the face and the kept
 * pictures.
 */
#include "picture/Fonts.h"

#include <cstring>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>
#include <map>
#include <mutex>
#include <stdexcept>

namespace vistrel::tools {
namespace {

// Turns emoji, which may be sequences of several letters, into their pictures, and keeps those. For all threads.
class EmojiFont {
public:
    // Made at the first use. If the constructor throws, the next call tries again.
    static EmojiFont& Get() {
        static EmojiFont font;
        return font;
    }

    const Image* Find(const std::string& text) {
        const std::vector<unsigned> glyphs = Shape(text);
        // Several glyphs mean that the font has no single picture for the sequence; glyph 0 stands
        // for a missing letter.
        if (glyphs.size() != 1 || glyphs[0] == 0)
            return nullptr;
        const std::scoped_lock lock(mutex);
        // A glyph that fails to load is kept as an empty image, so it is not tried again. Map
        // entries do not move, so returned pointers stay valid as more are added.
        const auto [entry, isNew] = pictures.try_emplace(glyphs[0]);
        if (isNew)
            entry->second = Load(glyphs[0]);
        return entry->second.IsEmpty() ? nullptr : &entry->second;
    }

private:
    EmojiFont() {
        const auto file = FindFont("Noto Color Emoji");
        if (!file || FT_Init_FreeType(&library) || FT_New_Face(library, file->c_str(), 0, &face) ||
            FT_Select_Size(face, 0))
            throw std::runtime_error("the font Noto Color Emoji is not installed");
        hb_blob_t* bytes = hb_blob_create_from_file(file->c_str());
        hb_face_t* shapingFace = hb_face_create(bytes, 0);
        shaper = hb_font_create(shapingFace);
        // Only gives up this reference; the shaper keeps its own.
        hb_face_destroy(shapingFace);
        hb_blob_destroy(bytes);
    }

    ~EmojiFont() {
        hb_font_destroy(shaper);
        // Closes the face as well.
        FT_Done_FreeType(library);
    }

    std::vector<unsigned> Shape(const std::string& text) const {
        hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_add_utf8(buffer, text.c_str(), -1, 0, -1);
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        // Drops invisible letters such as variation selectors, which could otherwise count as a
        // second glyph.
        hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
        hb_shape(shaper, buffer, nullptr, 0);
        unsigned count = 0;
        const hb_glyph_info_t* shaped = hb_buffer_get_glyph_infos(buffer, &count);
        std::vector<unsigned> glyphs;
        for (unsigned i = 0; i < count; ++i)
            glyphs.push_back(shaped[i].codepoint);
        hb_buffer_destroy(buffer);
        return glyphs;
    }

    Image Load(unsigned glyph) {
        if (FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) || face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
            return {};
        const FT_Bitmap& bitmap = face->glyph->bitmap;
        Image image({0, 0, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)});
        // Row by row, since the pitch may be more than the width. The copy is needed because the
        // next load reuses the face's bitmap.
        for (int y = 0; y < image.Height(); ++y)
            std::memcpy(&image.At(0, y), bitmap.buffer + y * bitmap.pitch, bitmap.width * sizeof(Pixel));
        return image;
    }

    FT_Library library = nullptr;
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    std::mutex mutex;
    std::map<unsigned, Image> pictures;
};

} // namespace

std::optional<std::filesystem::path> FindFont(const std::string& name) {
    FcPattern* pattern = FcNameParse(reinterpret_cast<const FcChar8*>(name.c_str()));
    if (!pattern)
        return std::nullopt;
    FcObjectSet* wanted = FcObjectSetBuild(FC_FILE, nullptr);
    // Lists only fonts that match the name, where a best match could be a substitute.
    FcFontSet* fonts = FcFontList(nullptr, pattern, wanted);

    // The first by name, since the order of the list differs between machines.
    std::optional<std::filesystem::path> first;
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcChar8* text = nullptr;
        if (FcPatternGetString(fonts->fonts[i], FC_FILE, 0, &text) != FcResultMatch)
            continue;
        const std::filesystem::path file = reinterpret_cast<const char*>(text);
        if (!first || file < *first)
            first = file;
    }
    FcFontSetDestroy(fonts);
    FcObjectSetDestroy(wanted);
    FcPatternDestroy(pattern);
    return first;
}

const Image* FindColourGlyph(const std::string& text) {
    // The font also holds the digits, as parts of key caps.
    return text.size() > 1 ? EmojiFont::Get().Find(text) : nullptr;
}

// Emoji below that range are not found, such as U+2764, which begins with E2.
bool HasEmoji(const std::string& text) {
    // In UTF-8 this is how the letters from U+1F000 to U+1FFFF begin.
    return text.find("\xF0\x9F") != text.npos;
}

} // namespace vistrel::tools

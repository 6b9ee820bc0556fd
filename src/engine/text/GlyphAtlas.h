#pragma once

#include "engine/base/Single.h"
#include "engine/draw/Sprite.h"

#include <unordered_map>

namespace vistrel {

class Font;

// The pictures of the glyphs in use, packed in rows on shared pages. Once it has outgrown its limit it starts afresh
// with the next frame, so what it hands out holds for one frame only.
class GlyphAtlas : public Single<GlyphAtlas> {
public:
    static constexpr int pageSide = 1024;
    static constexpr size_t pageLimit = 4;
    // Measures in a key count in these parts of a pixel.
    static constexpr int steps = 4;

    struct Key {
        const Font* font;
        uint32_t glyph;
        int size;
        int spread;
        int shift;

        bool operator==(const Key&) const = default;
    };

    struct Entry {
        const Texture* texture = nullptr; // none: nothing to draw
        Rect bounds;                      // in pixels from the pen, y up
        Rect uv;
    };

    const Entry& Find(const Key& key);

    size_t PageCount() const { return pages.size(); }
    size_t GlyphCount() const { return entries.size(); }

private:
    struct Hash {
        size_t operator()(const Key& key) const;
    };

    struct Row {
        Texture* page;
        int top;
        int height;
        int used = 0;
    };

    Entry Add(const Key& key);
    Row& RowFor(int width, int height);

    std::unordered_map<Key, Entry, Hash> entries;
    std::vector<TexturePtr> pages;
    std::vector<Row> rows;
    int64_t lastFrame = 0;
};

} // namespace vistrel

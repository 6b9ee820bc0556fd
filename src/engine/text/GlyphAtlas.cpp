/*
 * Renders each glyph once and packs it into shared textures. Find looks a key up and on a miss
 * calls Add, which draws the glyph, frames it, uploads it to the row that RowFor gives and works
 * out its quad and texture area. Entries and rows point to the pages, so all three are emptied
 * together, and only at the first Find of a frame.
 */
#include "engine/text/GlyphAtlas.h"

#include "engine/base/Time.h"
#include "engine/text/Font.h"

namespace vistrel {
namespace {

// Rows come in few heights, so that glyphs of similar sizes share them.
constexpr int rowStep = 8;

// A transparent frame in the colours of the edge keeps a stretched glyph smooth and free of its neighbours.
Pixels Framed(const Pixels& inner) {
    Pixels framed{inner.width + 2, inner.height + 2};
    framed.rgba.resize(framed.width * framed.height * 4);
    uint8_t* to = framed.rgba.data();
    for (int y = -1; y <= inner.height; ++y)
        for (int x = -1; x <= inner.width; ++x, to += 4) {
            // Clamping repeats the nearest edge pixel in the frame. The picture must not be empty,
            // which Add sees to.
            const int nearestX = std::clamp(x, 0, inner.width - 1);
            const int nearestY = std::clamp(y, 0, inner.height - 1);
            std::copy_n(&inner.rgba[(nearestY * inner.width + nearestX) * 4], 4, to);
            if (x != nearestX || y != nearestY)
                to[3] = 0;
        }
    return framed;
}

Vec2 ToVec2(int x, int y) {
    return {static_cast<float>(x), static_cast<float>(y)};
}

} // namespace

size_t GlyphAtlas::Hash::operator()(const Key& key) const {
    size_t hash = std::hash<const Font*>()(key.font);
    for (const size_t part : {static_cast<int>(key.glyph), key.size, key.spread, key.shift})
        hash = hash * 1'000'003 + part;
    return hash;
}

const GlyphAtlas::Entry& GlyphAtlas::Find(const Key& key) {
    // The exchange must stand first, so that `lastFrame` keeps up while the pages are few.
    // Otherwise outgrowing the limit in mid-frame would empty the atlas under entries already
    // handed out in that frame.
    if (std::exchange(lastFrame, Time::Frame()) != Time::Frame() && pages.size() > pageLimit) {
        entries.clear();
        rows.clear();
        pages.clear();
    }
    const auto [entry, isNew] = entries.try_emplace(key);
    // A glyph with nothing to draw is stored as an empty entry, so a space is not rendered again
    // each time.
    if (isNew)
        entry->second = Add(key);
    return entry->second;
}

GlyphAtlas::Entry GlyphAtlas::Add(const Key& key) {
    constexpr float step = 1.f / steps;
    const GlyphPicture picture = key.font->Render(key.glyph, key.size * step, key.spread * step, key.shift * step);
    // The margin leaves room for the frame and the rounding: a height of 1016 becomes 1018 with
    // its frame and 1024 as a row, just a page.
    if (picture.pixels.rgba.empty() || std::max(picture.pixels.width, picture.pixels.height) > pageSide - rowStep)
        return {};

    const Pixels framed = Framed(picture.pixels);
    Row& row = RowFor(framed.width, framed.height);
    row.page->Update(row.used, row.top, framed);
    const Vec2 corner = ToVec2(row.used, row.top);
    row.used += framed.width;

    // The quad ends in the middle of the frame, where sampling cannot reach a neighbour.
    const Vec2 size = ToVec2(framed.width, framed.height);
    // The frame adds one pixel on each side: a picture with its top at 10 and a height of 12 ends
    // at -2, and framed at 10 + 1 - 14 = -3.
    const Vec2 bottomLeft = ToVec2(picture.left - 1, picture.top + 1 - framed.height);
    const Insets half{0.5f, 0.5f, 0.5f, 0.5f};
    const Rect area = Rect{corner, corner + size}.Shrunk(half);
    return {row.page, Rect{bottomLeft, bottomLeft + size}.Shrunk(half), {area.min / pageSide, area.max / pageSide}};
}

GlyphAtlas::Row& GlyphAtlas::RowFor(int width, int height) {
    // Rounds up to the next step: 18 becomes 24.
    height = (height + rowStep - 1) / rowStep * rowStep;
    for (Row& row : rows)
        if (row.height == height && row.used + width <= pageSide)
            return row;

    // New rows go below the last one, on the last page, while older rows still take glyphs of
    // their height. Without rows the top counts as a full page, which makes the first page.
    int top = rows.empty() ? pageSide : rows.back().top + rows.back().height;
    if (top + height > pageSide) {
        Pixels blank{pageSide, pageSide, std::vector<uint8_t>(pageSide * pageSide * 4)};
        pages.push_back(std::make_shared<Texture>(std::move(blank), "glyphs"));
        top = 0;
    }
    return rows.emplace_back(pages.back().get(), top, height);
}

} // namespace vistrel

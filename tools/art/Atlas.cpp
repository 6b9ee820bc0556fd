/*
 * Renders SVG files as sprites, packs them into shared pages and writes the pages as PNG with a
 * JSON description. The sprites are drawn, checked and sorted by name first. Packing is then tried
 * at several page widths, and a last run at the chosen width leaves each picture with its page
 * number and its place there; only after that are pixels copied. Packing moves the pictures but
 * never reorders their vector, so sprites and packed pictures can be matched by index.
 */
#include "art/Atlas.h"

#include "base/Json.h"
#include "base/Strings.h"
#include "picture/ImageFiles.h"
#include "picture/Svg.h"

#include <array>
#include <map>

namespace vistrel::tools {
namespace {

constexpr int Extrusion = 2;
// A cell is the sprite with its extrusion on both sides: 2044 + 2 * 2 = 2048, exactly a usual
// page.
constexpr int MaxSpriteSize = UsualPageSize - 2 * Extrusion;
constexpr int MaxIconSize = 400;

struct Sprite {
    std::string name;
    Image image;
    std::array<int, 4> border{}; // left, top, right, bottom
};

// A backdrop may run off its edges, and a clip path says that the cut is meant.
void RequireWholeGlyphs(const Svg& svg) {
    if (svg.Bounds().LongerSide() > MaxIconSize)
        return;
    for (const Svg::Object& object : svg.Objects()) {
        bool isClipped = false;
        // A clip path on any node from the object's group up to the root excuses the object.
        for (const XmlNode* node = object.group; node; node = svg.Parent(*node))
            isClipped |= node->Has("clip-path");
        const Box box = object.SolidBounds();
        // Growing the bounds by 1 tolerates an overhang of one pixel. An intersection that differs
        // from the box means that part of it lies outside.
        if (!isClipped && !object.isDefinition && svg.Bounds().Grown(1).Intersection(box) != box)
            throw svg.Error(*object.group, object.emoji + " leaves the sprite: it reaches from " +
                                               std::to_string(box.left) + " " + std::to_string(box.top) + " to " +
                                               std::to_string(box.right) + " " + std::to_string(box.bottom));
    }
}

Sprite DrawSvgSprite(const fs::path& file) {
    const Svg svg(file, 1, Svg::Shadows::Off);
    const Box& box = svg.Bounds();
    if (std::max(box.Width(), box.Height()) > MaxSpriteSize)
        throw svg.Error(svg.Root(), "a sprite measures at most " + std::to_string(MaxSpriteSize) + " pixels");

    RequireWholeGlyphs(svg);
    const auto border = ParseNumbers(svg.Root().Get("data-border", "0 0 0 0"));
    // The count is tested first because the minimum and the at() calls rely on it. Opposite
    // borders may meet but not overlap: "8 0 8 0" fits a width of 16, but not 15.
    if (!border || border->size() != 4 || std::ranges::min(*border) < 0 ||
        border->at(0) + border->at(2) > box.Width() || border->at(1) + border->at(3) > box.Height())
        throw svg.Error(svg.Root(), "data-border must be \"left top right bottom\" and fit inside the sprite");
    Sprite sprite{file.stem(), svg.Render()};
    std::ranges::transform(*border, sprite.border.begin(), Round);
    return sprite;
}

std::vector<Sprite> DrawSprites(const std::vector<fs::path>& sources) {
    std::vector<Sprite> sprites;
    std::ranges::transform(sources, std::back_inserter(sprites), DrawSvgSprite);
    std::ranges::stable_sort(sprites, {}, &Sprite::name);
    return sprites;
}

// A page that is being filled from the top.
class Skyline {
public:
    // The entry at 0 is the empty page. The one at the right edge holds the page's height and is
    // never a place to start, since a cell there would leave the page.
    Skyline(int width, int height) : steps{{0, 0}, {width, height}} {}

    // Takes the highest place that is free for the cell. None when the page is full.
    std::optional<Box> Take(int width, int height) {
        std::optional<Box> best;
        // Only the left ends of steps are tried. A cell rests on the deepest step beneath it, and
        // among equally high places the leftmost wins, because a later one must be strictly
        // higher.
        for (auto first = steps.begin(); first->first + width <= steps.rbegin()->first; ++first) {
            int top = 0;
            for (auto step = first; step->first < first->first + width; ++step)
                top = std::max(top, step->second);
            if (top + height <= steps.rbegin()->second && (!best || top < best->top))
                best = Box{first->first, top, first->first + width, top + height};
        }
        if (best) {
            // The depth at the right edge is read before its key is created, as an assignment
            // evaluates its right side first. On a page of 100 by 100, a cell of 30 by 20 leaves
            // {0:20, 30:0, 100:100}. One of 80 by 10 then rests at 20 and leaves {0:30, 80:0,
            // 100:100}; the gap above it, from 30 to 80, is given up.
            steps[best->right] = std::prev(steps.upper_bound(best->right))->second;
            steps.erase(steps.find(best->left), steps.find(best->right));
            steps[best->left] = best->bottom;
        }
        return best;
    }

private:
    std::map<int, int> steps; // from each x on, how far down the page is taken; the last is the page's size
};

// Places the sprites, the tallest first, each on the first page with room. Gives the pages' bounds.
std::vector<Box> Pack(std::vector<PackedPicture>& sprites, int pageWidth, int pageHeight) {
    std::vector<Skyline> skylines;
    std::vector<Box> pages;
    // References are sorted, not the pictures, so the caller's vector keeps its order.
    std::vector<std::reference_wrapper<PackedPicture>> order(sprites.begin(), sprites.end());
    std::ranges::stable_sort(order, std::greater{}, [](const PackedPicture& sprite) { return sprite.image.Height(); });
    for (PackedPicture& sprite : order) {
        const Box cell = sprite.image.Bounds().Grown(Extrusion);
        // Every sprite tries the earlier pages again, so small ones use the room that tall ones
        // left. The loop ends because an empty page takes any cell that fits it; a cell larger
        // than the page would open pages for ever.
        for (size_t page = 0;; ++page) {
            if (page == pages.size()) {
                pages.emplace_back();
                skylines.emplace_back(pageWidth, pageHeight);
            }
            if (const std::optional<Box> place = skylines[page].Take(cell.Width(), cell.Height())) {
                sprite.page = static_cast<int>(page);
                sprite.image.MoveTo(place->left + Extrusion, place->top + Extrusion);
                pages[page] = pages[page].Union(*place);
                break;
            }
        }
    }
    return pages;
}

// The width that needs the fewest pages, and then the fewest pixels.
int ChoosePageWidth(std::vector<PackedPicture>& sprites, int pageSize) {
    // Pages of 2048 are tried at 2048, 1920, 1792 and so on. A page size below 16 would make the
    // step 0.
    const int step = pageSize / 16;
    int widest = 1;
    for (const PackedPicture& sprite : sprites)
        widest = std::max(widest, sprite.image.Width() + 2 * Extrusion);
    std::map<std::pair<size_t, int64_t>, int> widthsByCost;
    for (int width = pageSize; width >= widest; width -= step) {
        const std::vector<Box> pages = Pack(sprites, width, pageSize);
        int64_t area = 0;
        for (const Box& page : pages)
            area += page.Width() * page.Height();
        // The pair compares the page count before the area. emplace keeps the first entry for a
        // cost, so the wider page wins a tie.
        widthsByCost.emplace(std::pair(pages.size(), area), width);
        if (pages.size() > 1)
            break; // narrower pages only make more of them
    }
    // The map is filled only if the widest cell fits the page size, which this line relies on.
    return widthsByCost.begin()->second;
}

// Repeats the outermost pixels around the sprite, so that filtering never reaches a neighbour.
void DrawExtruded(Image& page, const Image& sprite) {
    const Box& box = sprite.Bounds();
    // Both images are addressed in page coordinates, as the sprite has been moved to its place.
    // For a sprite from x 2 to 12, columns 0 and 1 repeat column 2, and columns 12 and 13 repeat
    // column 11.
    for (int y = box.top - Extrusion; y < box.bottom + Extrusion; ++y)
        for (int x = box.left - Extrusion; x < box.right + Extrusion; ++x)
            page.At(x, y) = sprite.At(std::clamp(x, box.left, box.right - 1), std::clamp(y, box.top, box.bottom - 1));
}

Json Describe(const Sprite& sprite, const PackedPicture& packed) {
    const auto [left, top, right, bottom] = sprite.border;
    const Box& box = packed.image.Bounds();
    return Json::Object({{"name", sprite.name},
                         {"page", packed.page},
                         {"x", box.left},
                         {"y", box.top},
                         {"width", box.Width()},
                         {"height", box.Height()},
                         {"border", Json::Array({left, top, right, bottom})}});
}

} // namespace

std::vector<Image> PackPictures(std::vector<PackedPicture>& pictures, int pageSize) {
    for (const PackedPicture& picture : pictures)
        if (std::max(picture.image.Width(), picture.image.Height()) > MaxSpriteSize)
            throw std::length_error("a picture measures at most " + std::to_string(MaxSpriteSize) + " pixels");
    // Choosing the width moves the pictures too, but the outer Pack runs last, so its places are
    // the ones that stay.
    std::vector<Image> pages;
    for (const Box& bounds : Pack(pictures, ChoosePageWidth(pictures, pageSize), pageSize))
        pages.emplace_back(bounds);
    for (const PackedPicture& picture : pictures)
        DrawExtruded(pages[picture.page], picture.image);
    return pages;
}

void BuildAtlas(const std::vector<fs::path>& sources, const fs::path& name, Outputs& outputs) {
    const std::vector<Sprite> sprites = DrawSprites(sources);
    std::vector<PackedPicture> packed;
    for (const Sprite& sprite : sprites)
        packed.push_back({sprite.image});
    const std::vector<Image> pages = PackPictures(packed);

    Json spriteList = Json::Array();
    for (size_t index = 0; index < sprites.size(); ++index)
        spriteList.Push(Describe(sprites[index], packed[index]));
    Json pageList = Json::Array();
    for (size_t index = 0; index < pages.size(); ++index) {
        const fs::path file = name.string() + "." + std::to_string(index) + ".png";
        outputs.Write(file, EncodePng(pages[index]));
        // A sprite's page number is an index into this list, so the order must match that of the
        // pages.
        pageList.Push(file.filename().string());
    }
    outputs.Write(name.string() + ".atlas", Json::Object({{"pages", pageList}, {"sprites", spriteList}}).Dump());
}

} // namespace vistrel::tools

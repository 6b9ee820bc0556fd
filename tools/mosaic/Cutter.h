#pragma once

#include "base/Zip.h"
#include "engine/data/Json.h"
#include "mosaic/Drawing.h"

#include <deque>

namespace vistrel::tools {

// A picture at a place.
struct Stamp {
    int picture = 0;
    int order = 0;            // the game's sorting order
    cairo_matrix_t toUnits{}; // from the picture's own pixels
    const XmlNode* source = nullptr;
    double foot = 0;
};

// Cuts a huge drawing into what the game's Mosaic shows: stamps of shared pictures, over a coarse ground with sharp
// patches. Call AddScenery last, since the patches take what is left of the budget.
class Cutter {
public:
    enum class Sharing {
        BySize, // one picture serves sizes up to a factor of two apart
        Always,
    };
    enum class Kind {
        Sprite,
        Apart,    // a sprite that stays off the large page
        Patch,    // opaque
        Page,     // opaque, and on a page of its own
        Unstored, // only for checks and previews
    };

    size_t pixelBudget = 23'000'000;
    // Around each picture on its page.
    static constexpr int Gutter = 2;
    double groundDensity = 1.28;

    explicit Cutter(const Drawing& drawing) : drawing(drawing) {}

    // A stamp for each element. Each look is drawn once, with so many pixels for a unit where it is largest.
    std::vector<Stamp> Cut(std::span<const Element> elements, double density, Sharing sharing);
    int AddPicture(Image image, const XmlNode* source, Kind kind = Kind::Sprite);
    // Keeps the sprites that `add` brings off the scenery's large page: the game copies a page to show it in grey.
    void AddApart(const std::function<void()>& add);
    // The ground and the stamps of these elements.
    void AddScenery(std::span<const Element> elements, double density);

    const Image& Picture(int number) const { return pictures[number].image; }
    // Back to front. The ground's have order 0 and no source.
    const std::vector<Stamp>& Scenery() const { return scenery; }
    Box Bounds(const Stamp& stamp) const;
    int OrderOf(Layer layer, double foot) const;

    // The share of a stamp that neither the scenery nor the others cover.
    double VisibleShare(const Stamp& stamp, std::span<const Stamp> others = {}) const;
    bool Covers(const Stamp& stamp, Point point) const;
    // What the game shows of an area, in units, with further stamps among those given.
    Image Compose(std::span<const Stamp> base, std::span<const Stamp> further, Box area, double pixelsPerUnit) const;

    // Faults of the whole: none, or that the budget is exceeded.
    std::vector<std::string> Faults() const;
    // How the budget is spent, in a few lines.
    std::string Account() const;

    // Adds the pages to a bundle, and gives the description that Mosaic::Parse reads, with their names in "pages".
    Json Pack(std::vector<ZipEntry>& bundle) const;

private:
    struct Stored {
        Image image;
        const XmlNode* source;
        Kind kind;
        std::vector<Box> strips; // what is stored of it; all of it, unless it is a large piece of scenery

        size_t PixelCount() const;
    };

    void AddGround(std::span<const Element> elements);
    size_t CountPixels(std::optional<Kind> kind = {}) const;

    const Drawing& drawing;
    std::deque<Stored> pictures;
    std::vector<Stamp> scenery;
    size_t softTiles = 0; // that would have needed a patch
    bool hasSoftEdge = false;
};

// Draws on an image with cairo, in the image's own coordinates.
void Paint(Image& image, const std::function<void(cairo_t*)>& paint);

} // namespace vistrel::tools

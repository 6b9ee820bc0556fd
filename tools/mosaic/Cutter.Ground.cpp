// The ground is kept at a quarter of its resolution. Where that, enlarged again, differs from the sharp picture, a
// patch of the sharp picture is laid over it.

#include "mosaic/Cutter.h"

#include <array>

namespace vistrel::tools {
namespace {

constexpr int Coarseness = 4;
constexpr int TileSide = 32;
// Limits a patch to 15 x 32 = 480 pixels in width, well below what AddPicture accepts.
constexpr int MaxTilesInPatch = 15;
// In levels of a colour channel.
constexpr int UnseenError = 5;
// Once the budget pushes the tolerance above this, Faults reports the ground as too soft.
constexpr int GlaringError = 40;

using Channels = std::array<int, 3>;

// Alpha is left out, since AddGround lays white under everything.
Channels ChannelsOf(Pixel pixel) {
    return {pixel.blue, pixel.green, pixel.red};
}

// Averages each block of 4 x 4 pixels. A side that is not a multiple of 4 would lose its last
// pixels, which is why AddGround rounds the sides.
Image Coarsened(const Image& sharp) {
    Image coarse({0, 0, sharp.Width() / Coarseness, sharp.Height() / Coarseness});
    for (int y = 0; y < coarse.Height(); ++y) {
        for (int x = 0; x < coarse.Width(); ++x) {
            Channels sum{};
            for (int part = 0; part < Coarseness * Coarseness; ++part) {
                const Pixel pixel = sharp.At(x * Coarseness + part % Coarseness, y * Coarseness + part / Coarseness);
                sum = {sum[0] + pixel.blue, sum[1] + pixel.green, sum[2] + pixel.red};
            }
            const auto mean = [](int total) {
                return static_cast<uint8_t>(Round(1.0 * total / Coarseness / Coarseness));
            };
            coarse.At(x, y) = {mean(sum[0]), mean(sum[1]), mean(sum[2]), 255};
        }
    }
    return coarse;
}

// The two coarse pixels that linear filtering mixes for a sharp one.
struct Mix {
    // Positions are counted in half sharp pixels, which makes the centres whole numbers; two
    // neighbouring coarse centres lie this far apart.
    static constexpr int Whole = 2 * Coarseness;

    Mix(int sharp, int coarseCount) {
        // The centre of sharp pixel 6 is at 13 and that of coarse pixel 0 at 4, so place is 9:
        // first is 1 and weight is 1, which mixes 7 parts of coarse pixel 1 with 1 part of pixel
        // 2. Before the first centre and after the last, the edge pixel stands alone.
        const int place = std::max(2 * sharp + 1 - Coarseness, 0);
        first = place / Whole;
        second = std::min(first + 1, coarseCount - 1);
        weight = place % Whole;
    }

    // The sum is left undivided, at 8 times the mean. After one pass down and one across it is 64
    // times, which TileErrors divides out once, so that rounding happens once.
    Channels Of(const Channels& a, const Channels& b) const {
        const int rest = Whole - weight;
        return {a[0] * rest + b[0] * weight, a[1] * rest + b[1] * weight, a[2] * rest + b[2] * weight};
    }

    int first, second, weight;
};

// For each tile, row by row, the most that a pixel is off without a patch.
std::vector<int> TileErrors(const Image& sharp, const Image& coarse, int columns, int rows) {
    std::vector<int> errors(columns * rows);
    std::vector<Channels> line(coarse.Width());
    for (int y = 0; y < sharp.Height(); ++y) {
        const Mix down(y, coarse.Height());
        // Mixes the two coarse rows once for each sharp row, so the loop below has to mix across
        // only.
        for (int x = 0; x < coarse.Width(); ++x)
            line[x] = down.Of(ChannelsOf(coarse.At(x, down.first)), ChannelsOf(coarse.At(x, down.second)));
        const Pixel* row = &sharp.At(0, y);
        for (int x = 0; x < sharp.Width(); ++x) {
            const Mix across(x, coarse.Width());
            const Channels soft = across.Of(line[across.first], line[across.second]), wanted = ChannelsOf(row[x]);
            // The pixel at (70, 40) counts for column 2 of row 1.
            int& error = errors[y / TileSide * columns + x / TileSide];
            for (size_t channel = 0; channel < soft.size(); ++channel)
                error = std::max(error, std::abs(soft[channel] / (Mix::Whole * Mix::Whole) - wanted[channel]));
        }
    }
    return errors;
}

} // namespace

void Cutter::AddGround(std::span<const Element> elements) {
    // Rounds to whole coarse pixels: 1023 sharp pixels become 256 coarse ones, and so 1024.
    const auto side = [this](double units) { return Round(units * groundDensity / Coarseness) * Coarseness; };
    const Box whole{0, 0, side(drawing.Size().x), side(drawing.Size().y)};
    XmlNode look = Drawing::Join(elements);
    // As the first child, the white lies under the rest and leaves no pixel transparent.
    look.children.push_front(
        {.name = "rect", .attributes = {{"width", "99999"}, {"height", "99999"}, {"fill", "#fff"}}});
    const Image sharp = drawing.Frame(look, groundDensity, whole)->Render();
    const Image coarse = Coarsened(sharp);
    const auto lay = [&](Image image, Kind kind, double unitsPerPixel) {
        // Order 0 is below any that OrderOf gives, so the ground comes first when AddScenery
        // sorts.
        scenery.push_back({AddPicture(std::move(image), nullptr, kind), 0, {unitsPerPixel, 0, 0, unitsPerPixel, 0, 0}});
    };
    // Laid before the patches, because stamps of equal order stay in this sequence, and before
    // CountPixels, so that its own cost is taken off the budget.
    lay(coarse, Kind::Page, Coarseness / groundDensity);

    const int columns = (whole.Width() + TileSide - 1) / TileSide, rows = (whole.Height() + TileSide - 1) / TileSide;
    const std::vector<int> errors = TileErrors(sharp, coarse, columns, rows);
    constexpr int Cell = TileSide + 2 * Gutter;
    // The min keeps the unsigned difference from wrapping round when the budget is already spent.
    // Each tile is charged with a gutter of its own, though a run shares one, so the patches cost
    // no more than reckoned.
    const size_t affordable = (pixelBudget - std::min(CountPixels(), pixelBudget)) / (Cell * Cell);
    const auto countAbove = [&](int least) -> size_t {
        return std::ranges::count_if(errors, [&](int error) { return error > least; });
    };
    int tolerated = UnseenError;
    // Ends at 255 at the latest: no error is larger, so no tile is counted any more.
    while (countAbove(tolerated) > affordable)
        ++tolerated;
    softTiles = countAbove(UnseenError) - countAbove(tolerated);
    hasSoftEdge = tolerated > GlaringError;

    for (int row = 0; row < rows; ++row) {
        // A run ends before the first tolerable tile, or after 15. If tiles 3 to 19 are above the
        // limit, the patches are 3 to 17 and 18 to 19. Where first itself is tolerable, the patch
        // is empty and the max moves on by one tile.
        for (int first = 0, end = 0; first < columns; first = end = std::max(end, first + 1)) {
            while (end < std::min(columns, first + MaxTilesInPatch) && errors[row * columns + end] > tolerated)
                ++end;
            // The last tiles may reach past the picture, hence the intersection below.
            const Box patch{first * TileSide, row * TileSide, end * TileSide, (row + 1) * TileSide};
            if (!patch.IsEmpty())
                lay(sharp.Cropped(patch.Intersection(whole)), Kind::Patch, 1 / groundDensity);
        }
    }
}

} // namespace vistrel::tools

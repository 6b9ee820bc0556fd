/*
 * Turns drawn elements into pictures and stamps, and these into the pages and the index of a
 * bundle. AddPicture numbers the pictures by their index in one growing list, and stamps and Pack
 * refer to them by that number. AddScenery cuts what stands on the map first, then spends what is
 * left of the pixel budget on the ground. Bounds, Covers, VisibleShare and Compose work on stamps,
 * whose toUnits turns a picture's pixels into map units. Pack describes the pictures and the
 * scenery as they are when it is called, so it comes after whatever adds to them.
 */
#include "mosaic/Cutter.h"

#include "art/Atlas.h"
#include "base/Strings.h"
#include "picture/ImageFiles.h"

namespace vistrel::tools {
namespace {

// Room for all stamps: they are drawn from back to front, and each change of page between two costs a draw call.
constexpr int PageSize = 4864;
// In pixels, not units: at a density of 2, a picture may be 1022 units long.
constexpr int MaxPictureSide = 2044;
constexpr int StripHeight = 60;
// From about half opaque on, a pixel counts as solid in Covers.
constexpr uint8_t SolidAlpha = 128;
// The same as in the game's Mosaic::OrderAt.
constexpr int LowestStandingOrder = 2;
// Things are spread from 2 to here by their foot; the front layer lies above them, and the other
// layers below at 1.
constexpr int HighestStandingOrder = 990;
constexpr int FrontOrder = 995;

// A house seen at a slant fills little more than half of its box. In strips, it takes less and packs better.
std::vector<Box> CutIntoStrips(const Image& image) {
    const Box& box = image.Bounds();
    // Under 120 pixels in either direction, a picture stays whole.
    if (box.Height() < 2 * StripHeight || box.Width() < 2 * StripHeight)
        return {box};
    std::vector<Box> strips;
    // A picture 150 high gives strips of 60, 60 and 30. Each keeps its height but is narrowed to
    // its ink, with a pixel to spare on either side where the box allows it, and a strip without
    // ink is dropped.
    for (int top = box.top; top < box.bottom; top += StripHeight) {
        const Box row = Box{box.left, top, box.right, top + StripHeight}.Intersection(box);
        if (const Box ink = image.Cropped(row).InkBounds(); !ink.IsEmpty())
            strips.push_back(Box{ink.left - 1, row.top, ink.right + 1, row.bottom}.Intersection(box));
    }
    return strips;
}

// Cuts off after two decimals and does not round: 12,345,678 becomes 12.34.
std::string Millions(size_t pixels) {
    return Concat(pixels / 1'000'000, ".", pixels / 100'000 % 10, pixels / 10'000 % 10);
}

// Wraps the image's own memory without a copy, so the image must outlive the surface, and what is
// drawn on the surface lands in the image. The const_cast serves Compose, which merely reads its
// pictures this way. The caller destroys the surface.
cairo_surface_t* SurfaceOf(const Image& image) {
    return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(const_cast<Pixel*>(image.Data())),
                                               CAIRO_FORMAT_ARGB32, image.Width(), image.Height(),
                                               image.Width() * sizeof(Pixel));
}

} // namespace

void Paint(Image& image, const std::function<void(cairo_t*)>& paint) {
    cairo_surface_t* surface = SurfaceOf(image);
    cairo_t* canvas = cairo_create(surface);
    // Lets paint use the image's own coordinates, even when its bounds do not begin at (0, 0).
    cairo_translate(canvas, -image.Bounds().left, -image.Bounds().top);
    paint(canvas);
    cairo_destroy(canvas);
    cairo_surface_destroy(surface);
}

// Each strip is charged with a gutter on all four sides: with a gutter of g, 100 x 60 pixels cost
// (100 + 2g) x (60 + 2g). More strips thus save ink but cost gutters.
size_t Cutter::Stored::PixelCount() const {
    size_t count = 0;
    for (const Box& strip : strips)
        count += static_cast<size_t>(strip.Grown(Gutter).Width()) * strip.Grown(Gutter).Height();
    return count;
}

// Finds the pictures that add brings in by their numbers, and turns the sprites among them into
// Apart; pages and patches keep their kind. Pack handles Apart in a round of its own, so they
// share no page with other sprites.
void Cutter::AddApart(const std::function<void()>& add) {
    const size_t first = pictures.size();
    add();
    for (size_t number = first; number < pictures.size(); ++number)
        if (pictures[number].kind == Kind::Sprite)
            pictures[number].kind = Kind::Apart;
}

// Stores the picture as a single strip, which AddScenery may replace later, and returns its
// number. Without a source, errors point to the drawing's root.
int Cutter::AddPicture(Image image, const XmlNode* source, Kind kind) {
    const XmlNode& blamed = source ? *source : drawing.Root();
    if (image.IsEmpty())
        throw drawing.Error(blamed, "it draws nothing");
    if (image.Bounds().LongerSide() > MaxPictureSide)
        throw drawing.Error(blamed, "it is too large for one stamp: split it, or put it in the ground");
    // Read here because the image is moved from in the next statement.
    const Box whole = image.Bounds();
    pictures.push_back({std::move(image), source, kind, {whole}});
    return static_cast<int>(pictures.size()) - 1;
}

// The foot's share of the map's height is spread over 988 steps: halfway down gives 2 + 494 = 496.
// A foot above or below the map is clamped, so a thing stays within 2 to 990.
int Cutter::OrderOf(Layer layer, double foot) const {
    if (layer != Layer::Things)
        return layer == Layer::Front ? FrontOrder : LowestStandingOrder - 1;
    return LowestStandingOrder + static_cast<int>(std::clamp(foot / drawing.Size().y, 0.0, 1.0) *
                                                  (HighestStandingOrder - LowestStandingOrder));
}

// Works in three passes: the largest scale of each look, then groups of similar size, then
// pictures and stamps. Looks are the same when they are written as the same text.
std::vector<Stamp> Cutter::Cut(std::span<const Element> elements, double density, Sharing sharing) {
    struct Look {
        double scale = 0;
        int picture = -1;
    };
    std::map<std::string, double> largest;
    // Pointers into a std::map stay valid while it grows, so the address of a look's largest scale
    // can stand for the look itself in the next pass.
    std::vector<const double*> largestOf;
    for (const Element& element : elements) {
        std::string key;
        element.look.Write(key);
        double& scale = largest[key];
        scale = std::max(scale, element.Scale());
        largestOf.push_back(&scale);
    }
    std::map<std::pair<const double*, int>, Look> looks;
    std::vector<Look*> lookOf;
    for (const Element& element : elements) {
        // lookOf has an entry for each element done so far, so its size is the index of this one.
        // The last pass uses stamps in the same way.
        const double* scale = largestOf[lookOf.size()];
        // The game has one smaller copy of a picture at most, so a much smaller stamp would shimmer.
        const int halvings = sharing == Sharing::BySize ? static_cast<int>(std::log2(*scale / element.Scale())) : 0;
        Look& look = *lookOf.emplace_back(&looks[{scale, halvings}]);
        look.scale = std::max(look.scale, element.Scale());
    }

    std::vector<Stamp> stamps;
    for (const Element& element : elements) {
        Look& look = *lookOf[stamps.size()];
        const double pixelsPerUnit = density * look.scale;
        // Rendered for the first stamp that needs it. By now look.scale is the largest of its
        // group, so no stamp enlarges the picture beyond the density.
        if (look.picture < 0)
            look.picture =
                AddPicture(drawing.Frame(element.look, pixelsPerUnit)->Render().Trimmed(), &element.Source());
        Stamp& stamp = stamps.emplace_back(Stamp{look.picture, 0, element.toUnits, &element.Source()});
        // Takes effect before the element's own transform: pixels become units of the look, and
        // those become map units.
        cairo_matrix_scale(&stamp.toUnits, 1 / pixelsPerUnit, 1 / pixelsPerUnit);
        // Bounds needs the stored picture and the finished matrix, so this comes after both. z
        // moves a thing forward or back as if its foot stood elsewhere: on a map 4000 high, foot
        // 1000 with z 200 gives order 2 + 296 = 298.
        stamp.foot = element.layer == Layer::Things ? element.foot.value_or(Bounds(stamp).bottom) + element.z : 0;
        stamp.order = OrderOf(element.layer, stamp.foot);
    }
    return stamps;
}

void Cutter::AddScenery(std::span<const Element> elements, double density) {
    std::vector<Element> ground, others;
    for (const Element& element : elements)
        (element.layer == Layer::Ground ? ground : others).push_back(element);
    const size_t first = pictures.size();
    scenery = Cut(others, density, Sharing::BySize);
    for (size_t number = first; number < pictures.size(); ++number)
        pictures[number].strips = CutIntoStrips(pictures[number].image);
    // Comes after the cutting into strips, because it spends on patches what CountPixels leaves of
    // the budget, and the strips change that count.
    AddGround(ground);
    // Several feet can fall into one order, so the foot decides within it. Being stable, the sort
    // keeps the ground's coarse picture below its patches.
    std::ranges::stable_sort(scenery, {}, [](const Stamp& stamp) { return std::pair(stamp.order, stamp.foot); });
}

// Carries over all four corners, since a rotation or a mirroring can make any of them the
// outermost.
Box Cutter::Bounds(const Stamp& stamp) const {
    const Box& box = Picture(stamp.picture).Bounds();
    Box bounds;
    for (const int x : {box.left, box.right})
        for (const int y : {box.top, box.bottom})
            bounds = bounds.Union(Box::Around(Transformed(stamp.toUnits, {1.0 * x, 1.0 * y})));
    return bounds;
}

// Takes the point back into the picture's pixels and looks at the alpha there, so holes and faint
// edges do not cover.
bool Cutter::Covers(const Stamp& stamp, Point point) const {
    const Box pixel = Box::Around(Transformed(Inverted(stamp.toUnits), point));
    return Picture(stamp.picture).AlphaAt(pixel.left, pixel.top) >= SolidAlpha;
}

// Samples the stamp every 2 units and compares its solid points with those that nothing above it
// covers: with 400 solid and 100 covered, the share is 0.75. A stamp without a solid point yields
// 0.
double Cutter::VisibleShare(const Stamp& stamp, std::span<const Stamp> others) const {
    const Box box = Bounds(stamp);
    std::vector<Stamp> covers;
    for (const std::span<const Stamp> list : {std::span<const Stamp>(scenery), others})
        std::ranges::copy_if(list, std::back_inserter(covers), [&](const Stamp& other) {
            // Equal orders do not count as covering, which also rules out the stamp itself when it
            // is in a list.
            return other.order > stamp.order && Bounds(other).Overlaps(box);
        });
    int solid = 0, seen = 0;
    for (double y = box.top; y < box.bottom; y += 2)
        for (double x = box.left; x < box.right; x += 2)
            if (Covers(stamp, {x, y})) {
                ++solid;
                seen += std::ranges::none_of(covers, [&](const Stamp& cover) { return Covers(cover, {x, y}); });
            }
    return solid == 0 ? 0 : 1.0 * seen / solid;
}

Image Cutter::Compose(std::span<const Stamp> base, std::span<const Stamp> further, Box area,
                      double pixelsPerUnit) const {
    std::vector<Stamp> stamps;
    for (const std::span<const Stamp> list : {base, further})
        std::ranges::copy_if(list, std::back_inserter(stamps),
                             [&](const Stamp& stamp) { return Bounds(stamp).Overlaps(area); });
    // Goes by order alone, so among equals base stays below further and each list keeps its
    // sequence. The scenery is already sorted by foot.
    std::ranges::stable_sort(stamps, {}, &Stamp::order);

    Image image({0, 0, Round(area.Width() * pixelsPerUnit), Round(area.Height() * pixelsPerUnit)},
                {255, 255, 255, 255});
    Paint(image, [&](cairo_t* canvas) {
        cairo_scale(canvas, pixelsPerUnit, pixelsPerUnit);
        cairo_translate(canvas, -area.left, -area.top);
        // As on the graphics card, so that patches join without a seam.
        cairo_set_antialias(canvas, CAIRO_ANTIALIAS_NONE);
        for (const Stamp& stamp : stamps) {
            const Image& picture = Picture(stamp.picture);
            const Box& box = picture.Bounds();
            cairo_surface_t* surface = SurfaceOf(picture);
            cairo_save(canvas);
            // Has to precede the source, which cairo ties to the transform in force when it is
            // set. Save and restore keep one stamp's transform from adding to the next.
            cairo_transform(canvas, &stamp.toUnits);
            cairo_set_source_surface(canvas, surface, box.left, box.top);
            // Repeats the edge pixels outwards, so that filtering at the rim mixes in no
            // transparency. The rectangle keeps the repeated part itself from being painted.
            cairo_pattern_set_extend(cairo_get_source(canvas), CAIRO_EXTEND_PAD);
            cairo_rectangle(canvas, box.left, box.top, box.Width(), box.Height());
            cairo_fill(canvas);
            cairo_restore(canvas);
            cairo_surface_destroy(surface);
        }
    });
    return image;
}

// With a kind, counts that one; without, whatever is not Unstored, which is the sum held against
// the budget.
size_t Cutter::CountPixels(std::optional<Kind> kind) const {
    size_t count = 0;
    for (const Stored& picture : pictures)
        if (kind ? picture.kind == kind : picture.kind != Kind::Unstored)
            count += picture.PixelCount();
    return count;
}

// Gives one fault at most, and the soft edge goes before the exceeded budget. Spending the budget
// exactly is allowed. The error is built for its text and not thrown.
std::vector<std::string> Cutter::Faults() const {
    if (CountPixels() <= pixelBudget && !hasSoftEdge)
        return {};
    const std::string fault = hasSoftEdge ? "too little of the budget is left to keep the ground's edges sharp"
                                          : "the stamps exceed the budget";
    return {drawing.Error(drawing.Root(), fault + "; use fewer looks, or lower data-density (see --preview)").what()};
}

std::string Cutter::Account() const {
    // Sums up the sprites by href, or by line where there is none. Apart sprites are in the total
    // below, but not in this list.
    std::map<std::string, std::pair<size_t, int>> pieces;
    for (const Stored& picture : pictures)
        if (picture.kind == Kind::Sprite && picture.source) {
            auto& [pixels, looks] = pieces[picture.source->Get("href", Concat("line ", picture.source->line))];
            pixels += picture.PixelCount();
            ++looks;
        }
    std::vector<std::pair<std::string, std::pair<size_t, int>>> dearest(pieces.begin(), pieces.end());
    // By pixels and then by looks, largest first, so that the resize keeps the ten dearest.
    std::ranges::sort(dearest, std::greater{}, [](const auto& piece) { return piece.second; });
    dearest.resize(std::min<size_t>(dearest.size(), 10));

    std::string text = Concat(Millions(CountPixels()), " of ", Millions(pixelBudget), " million pixels: sprites ",
                              Millions(CountPixels(Kind::Sprite) + CountPixels(Kind::Apart)), ", backgrounds ",
                              Millions(CountPixels(Kind::Page)), ", patches ", Millions(CountPixels(Kind::Patch)), "; ",
                              softTiles, " tiles of the ground stay soft; ", scenery.size(), " stamps\n");
    for (const auto& [name, cost] : dearest)
        text += Concat("  ", Millions(cost.first), " ", name, " in ", cost.second, " looks\n");
    return text;
}

Json Cutter::Pack(std::vector<ZipEntry>& bundle) const {
    // A picture's first strip keeps its number, and the others come after all pictures.
    std::vector<std::vector<size_t>> numbersOf;
    // With three pictures of 3, 1 and 1 strips, the first gets 0, 3 and 4, the others 1 and 2, and
    // count ends at 5, the length of pictureList.
    size_t count = pictures.size();
    for (const Stored& picture : pictures)
        for (auto& numbers = numbersOf.emplace_back(1, numbersOf.size()); numbers.size() < picture.strips.size();)
            numbers.push_back(count++);

    Json::Array pageList, pictureList(count), stampList;
    const auto addPage = [&](const Image& page, Kind kind) {
        const std::string name = Concat("page", pageList.size());
        // A thorough PNG would take a third of the map's time, and save little.
        const bool isOpaque = kind == Kind::Patch || kind == Kind::Page;
        // JPEG has no alpha channel, so the sprites of both kinds go into PNG.
        bundle.push_back(!isOpaque ? ZipEntry{name + ".png", EncodeDraftPng(page)}
                                   : ZipEntry{name + ".jpg", EncodeJpeg(page)});
        pageList.push_back(name);
    };
    for (const Kind kind : {Kind::Sprite, Kind::Apart, Kind::Patch, Kind::Page}) {
        std::vector<PackedPicture> packed;
        std::vector<size_t> numbers;
        for (size_t number = 0; number < pictures.size(); ++number) {
            const Stored& picture = pictures[number];
            if (picture.kind != kind)
                continue;
            // Such a picture is a page by itself, from (0, 0) on. Its page number is read before
            // addPage lengthens the list.
            if (kind == Kind::Page) {
                pictureList[number] = Json::Array{pageList.size(), 0, 0, picture.image.Width(), picture.image.Height()};
                addPage(picture.image, kind);
                continue;
            }
            for (const Box& strip : picture.strips)
                packed.push_back({picture.image.Cropped(strip)});
            // Kept in step with packed, strip by strip, so that one index serves both below.
            numbers.insert(numbers.end(), numbersOf[number].begin(), numbersOf[number].end());
        }
        // PackPictures counts its pages from 0 in each round: after three pages of sprites, page 0
        // of the next kind is page 3.
        const size_t firstPage = pageList.size();
        for (const Image& page : PackPictures(packed, PageSize))
            addPage(page, kind);
        // After packing, the bounds of each image say where it lies on its page, and no longer
        // where it lay in its picture.
        for (size_t index = 0; index < packed.size(); ++index) {
            const Box& box = packed[index].image.Bounds();
            pictureList[numbers[index]] =
                Json::Array{firstPage + packed[index].page, box.left, box.top, box.Width(), box.Height()};
        }
    }

    for (const Stamp& stamp : scenery) {
        const cairo_matrix_t& m = stamp.toUnits;
        Json::Array numbers{stamp.order};
        // Turns the y axis to point upwards: y becomes height - y, which negates the y terms, and
        // on a map 1000 high an offset of 300 becomes 700. The picture's own pixels still count
        // downwards.
        for (const double value : {m.xx, -m.yx, m.xy, -m.yy, m.x0, drawing.Size().y - m.y0})
            numbers.push_back(static_cast<float>(value));
        // Each strip adds its number and its corner within the whole picture, so one matrix serves
        // them all. A stamp with two strips has 1 + 6 + 6 = 13 numbers.
        for (size_t index = 0; const Box& strip : pictures[stamp.picture].strips)
            numbers.insert(numbers.end(), {numbersOf[stamp.picture][index++], strip.left, strip.top});
        stampList.push_back(std::move(numbers));
    }
    return Json::Object({{"size", Json::Array{drawing.Size().x, drawing.Size().y}},
                         {"pages", std::move(pageList)},
                         {"pictures", std::move(pictureList)},
                         {"stamps", std::move(stampList)}});
}

} // namespace vistrel::tools

/*
 * Turns a JSON description into a looping film of a magnifier moving over a picture. The
 * description is read and checked first, then the picture is rendered once at lens magnification
 * and shrunk to make the background. Each frame copies that background and draws the lens at a
 * position computed from the frame number alone, so no state passes between frames.
 */
#include "video/VideoBuilder.h"

#include "base/ContentError.h"
#include "base/Json.h"
#include "picture/Svg.h"
#include "video/Mp4Writer.h"

#include <numbers>

namespace vistrel::tools {
namespace {

constexpr int side = 640; // of the film, in pixels
constexpr int framesPerSecond = 24;
constexpr int framesPerStop = 40;
constexpr double travelShare = 0.55; // of the time for a stop; the lens rests for the remainder
constexpr int zoom = 2;
constexpr double lensRadius = 84;

struct Tour {
    fs::path picture;
    Box area; // the square of the picture that is filmed, in its units
    std::vector<Point> stops;
};

// Items that are not integers are skipped, so with a count of 3 the list [0, 0, "x"] yields two
// numbers and throws.
std::vector<double> Numbers(const fs::path& description, const Json& list, size_t count) {
    std::vector<double> numbers;
    for (const Json& item : list.Items())
        if (item.IsInteger())
            numbers.push_back(item.AsInt());
    if (numbers.size() != count)
        throw ContentError(description, 0, "expected " + std::to_string(count) + " whole numbers: " + list.Dump());
    return numbers;
}

Tour ReadTour(const fs::path& description) {
    const Json json = ReadJson(description);
    const std::vector<double> area = Numbers(description, json["area"], 3);
    // The picture path is relative to the description's folder. The area is given as left, top and
    // side length, so [10, 20, 300] becomes a box from (10, 20) to (310, 320).
    Tour tour{(description.parent_path() / json["picture"].AsString()).lexically_normal(),
              {int(area[0]), int(area[1]), int(area[0] + area[2]), int(area[1] + area[2])}};
    for (const Json& stop : json["stops"].Items()) {
        const std::vector<double> place = Numbers(description, stop, 2);
        tour.stops.push_back({place[0], place[1]});
    }
    // LensAt takes a remainder by the number of stops and divides by the area's width, so neither
    // may be zero.
    if (tour.stops.empty() || tour.area.IsEmpty())
        throw ContentError(description, 0, "needs an area with a size, and at least one stop");
    return tour;
}

// In the film's pixels.
Point LensAt(const Tour& tour, int frame) {
    const Point from = tour.stops[frame / framesPerStop];
    // The last stop leads back to the first, which closes the loop. With a single stop both ends
    // coincide and the lens stays still.
    const Point to = tour.stops[(frame / framesPerStop + 1) % tour.stops.size()];
    // The rest comes first: frames 0 to 18 of a stop give 0, and frame 29 gives 1 - 0.275 / 0.55 =
    // 0.5, half way.
    const double travelled = std::max(0.0, 1 - (1 - double(frame % framesPerStop) / framesPerStop) / travelShare);
    const double eased = (1 - std::cos(travelled * std::numbers::pi)) / 2;
    const double scale = double(side) / tour.area.Width();
    return {(std::lerp(from.x, to.x, eased) - tour.area.left) * scale,
            (std::lerp(from.y, to.y, eased) - tour.area.top) * scale};
}

// The surface draws straight into the image's own pixels, so the image must outlive it.
cairo_surface_t* SurfaceOf(Image& image) {
    return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(image.Data()), CAIRO_FORMAT_ARGB32,
                                               image.Width(), image.Height(), image.Width() * sizeof(Pixel));
}

void DrawLens(Image& frame, Image& enlarged, Point at) {
    cairo_surface_t* target = SurfaceOf(frame);
    cairo_surface_t* source = SurfaceOf(enlarged);
    cairo_t* pen = cairo_create(target);
    const auto stroke = [pen](double width, double red, double green, double blue) {
        cairo_set_line_width(pen, width);
        cairo_set_source_rgb(pen, red, green, blue);
        cairo_stroke_preserve(pen);
    };
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    cairo_move_to(pen, at.x, at.y);
    cairo_rel_line_to(pen, lensRadius * 1.5, lensRadius * 1.5);
    stroke(30, 0.29, 0.17, 0.1);
    stroke(20, 0.66, 0.43, 0.24);

    // The strokes preserve their path, so the handle must be cleared before the circle is begun.
    cairo_new_path(pen);
    cairo_arc(pen, at.x, at.y, lensRadius, 0, 2 * std::numbers::pi);
    // This offset keeps the magnified point under the lens centre: for a lens at (100, 50) the
    // source shifts by (-100, -50), bringing its pixel (200, 100) there.
    cairo_set_source_surface(pen, source, at.x * (1 - zoom), at.y * (1 - zoom));
    cairo_fill_preserve(pen);
    stroke(17, 0.6, 0.36, 0.07);
    stroke(11, 1, 0.82, 0.3);

    cairo_destroy(pen);
    cairo_surface_destroy(source);
    cairo_surface_destroy(target);
}

} // namespace

fs::path PictureOfVideo(const fs::path& description) {
    try {
        return ReadTour(description).picture;
    } catch (const ContentError&) {
        return description; // its job will say what is wrong
    }
}

void BuildVideo(const fs::path& description, const fs::path& file, Outputs& outputs) {
    const Tour tour = ReadTour(description);
    const double pixelsPerUnit = double(side * zoom) / tour.area.Width();
    const Box corner = Box::Around({tour.area.left * pixelsPerUnit, tour.area.top * pixelsPerUnit});
    // Right and bottom are counted from the corner, which keeps the crop at exactly 1280 pixels a
    // side.
    Image enlarged = Svg(tour.picture, pixelsPerUnit, Svg::Shadows::Off)
                         .Render()
                         .Cropped({corner.left, corner.top, corner.left + side * zoom, corner.top + side * zoom});
    const Image scene = enlarged.Resized(side, side);

    WriteMp4(outputs.Claim(file), framesPerSecond, framesPerStop * tour.stops.size(), [&](int number) {
        Image frame = scene;
        DrawLens(frame, enlarged, LensAt(tour, number));
        return frame;
    });
}

} // namespace vistrel::tools

/*
 * Turns an SVG transform list into one cairo matrix: ParseTransform cuts the text into calls and
 * multiplies the matrices that Step makes of them, and a single unreadable call leaves no result.
 */
#include "picture/Transform.h"

#include "base/Strings.h"

#include <cmath>
#include <numbers>

namespace vistrel::tools {
namespace {

std::optional<cairo_matrix_t> Step(const std::string& name, std::vector<double> values) {
    const size_t count = values.size();
    // Values not given become 0, so translate(5) keeps y and rotate(30) turns about the origin.
    // The count from before still rejects a wrong number of values.
    values.resize(6);
    const double angle = values[0] * std::numbers::pi / 180;
    if (name == "matrix" && count == 6)
        return cairo_matrix_t{values[0], values[1], values[2], values[3], values[4], values[5]};
    if (name == "translate" && (count == 1 || count == 2))
        return cairo_matrix_t{1, 0, 0, 1, values[0], values[1]};
    // The last value given is the y factor: scale(2) doubles both axes.
    if (name == "scale" && (count == 1 || count == 2))
        return cairo_matrix_t{values[0], 0, 0, values[count - 1], 0, 0};
    if (name == "skewX" && count == 1)
        return cairo_matrix_t{1, 0, std::tan(angle), 1, 0, 0};
    if (name == "skewY" && count == 1)
        return cairo_matrix_t{1, std::tan(angle), 0, 1, 0, 0};
    if (name == "rotate" && (count == 1 || count == 3)) {
        // Read backwards: the centre moves to the origin, the turn follows, and the centre moves
        // back.
        cairo_matrix_t turn{1, 0, 0, 1, values[1], values[2]};
        cairo_matrix_rotate(&turn, angle);
        cairo_matrix_translate(&turn, -values[1], -values[2]);
        return turn;
    }
    return std::nullopt;
}

} // namespace

std::optional<cairo_matrix_t> ParseTransform(std::string_view text) {
    cairo_matrix_t whole{1, 0, 0, 1, 0, 0};
    for (const std::string& call : SplitAtAny(text, ")")) {
        const auto halves = SplitAtAny(std::string_view(call).substr(call.starts_with(',')), "(");
        const auto values = halves.size() == 2 ? ParseNumbers(halves[1]) : std::nullopt;
        const auto step = values ? Step(halves[0], *values) : std::nullopt;
        if (!step)
            return std::nullopt;
        // Later calls apply first: "translate(10) scale(2)" takes x = 1 to 2, then to 12.
        cairo_matrix_multiply(&whole, &*step, &whole);
    }
    return whole;
}

} // namespace vistrel::tools

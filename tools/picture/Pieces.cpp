#include "picture/Pieces.h"

#include "base/Strings.h"

namespace vistrel::tools {
namespace {

using Choice = std::function<bool(const XmlNode&)>;

bool HoldsChosen(const XmlNode& node, const Choice& isChosen) {
    return std::ranges::any_of(node.children, [&](const XmlNode& child) {
        return Svg::IsDrawn(child) && (isChosen(child) || HoldsChosen(child, isChosen));
    });
}

void AddChildren(const XmlNode& node, const Choice& isChosen, std::vector<Piece>& pieces) {
    for (const XmlNode& child : node.children) {
        if (!Svg::IsDrawn(child))
            continue;
        if (isChosen(child)) {
            pieces.push_back({&child, {}});
        } else if (HoldsChosen(child, isChosen)) {
            AddChildren(child, isChosen, pieces);
        } else {
            if (pieces.empty() || pieces.back().chosen)
                pieces.emplace_back();
            pieces.back().between.push_back(&child);
        }
    }
}

} // namespace

std::vector<Piece> SplitIntoPieces(const XmlNode& node, const Choice& isChosen) {
    if (!HoldsChosen(node, isChosen))
        return {{nullptr, {&node}}};
    std::vector<Piece> pieces;
    AddChildren(node, isChosen, pieces);
    return pieces;
}

Point ReadPoint(const Svg& svg, const XmlNode& node, const std::string& attribute) {
    const auto numbers = ParseNumbers(node.Get(attribute));
    if (!numbers || numbers->size() != 2)
        throw svg.Error(node, attribute + " must be \"x y\"");
    Point point{numbers->at(0), numbers->at(1)};
    const cairo_matrix_t toUnits = svg.ToUnits(node);
    cairo_matrix_transform_point(&toUnits, &point.x, &point.y);
    return point;
}

} // namespace vistrel::tools

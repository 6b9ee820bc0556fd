#pragma once

#include "picture/Svg.h"

namespace vistrel::tools {

// One element that was asked for, or all that is drawn between two of them.
struct Piece {
    const XmlNode* chosen = nullptr;
    std::vector<const XmlNode*> between;
};

// What an element draws, back to front, with the chosen elements within it set apart. It does not look inside those.
std::vector<Piece> SplitIntoPieces(const XmlNode& node, const std::function<bool(const XmlNode&)>& isChosen);

// An attribute "x y" in the element's own coordinates, as a point of the view box.
Point ReadPoint(const Svg& svg, const XmlNode& node, const std::string& attribute);

} // namespace vistrel::tools

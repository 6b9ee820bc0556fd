#pragma once

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"

namespace vistrel {

// The node that would take a tap there; null where there is none, or off the screen.
inline Node* FrontAt(Vec2 screenPixel) {
    const std::vector<Node*> hits = Input::I().RayCast(screenPixel);
    return hits.empty() || !Rect{{}, Screen::I().pixelSize}.Contains(screenPixel) ? nullptr : hits.front();
}

// Whether a tap there would go to the node, or to one below it in the tree.
inline bool TapReaches(Vec2 screenPixel, const Node& node) {
    const Node* front = FrontAt(screenPixel);
    return front && front->IsWithin(node);
}

} // namespace vistrel

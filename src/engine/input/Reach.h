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

// What `find` gives for that point, or else for one that it misses by no more than a hand trembles.
template <class Find> auto FindNear(Vec2 screenPixel, const Find& find) {
    for (const float x : {0, -1, 1})
        for (const float y : {0, -1, 1})
            if (const auto found = find(screenPixel + Vec2{x, y} * Input::DragThreshold()))
                return found;
    return decltype(find(screenPixel))();
}

} // namespace vistrel

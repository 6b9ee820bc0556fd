#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// Something in a level that a hint can point at. It has a centre and a tap rectangle: those of its node, unless it
// names others.
class ItemBase : public Component {
public:
    virtual Vec2 GetCenterWorldPosition() const;
    // In the space of the nearest node above it that is tagged "Root": the picture.
    virtual Vec2 GetCenterAnchorPosition() const;
    Node& GetRaycastRect() const { return raycastRect ? *raycastRect : GetNode(); }

protected:
    // `site` is the sprite's top left corner, y up, from that of a picture of `srcRectSize`.
    void PlaceAtSite(Vec2 spriteSize, Vec2 site, Vec2 srcRectSize, Vec2 scaling);

    Node* centerTf = nullptr;
    Node* raycastRect = nullptr;
};

} // namespace vistrel

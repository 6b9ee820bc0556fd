#pragma once

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

namespace vistrel {

// A sprite in the world, at its own size around its node's pivot; the node's size does not matter. Cameras draw
// sprites by their sorting order, and those of one order as they stand in the tree.
class SpriteRenderer : public Graphic {
public:
    SpriteRenderer() : Graphic(Role::SpriteRenderer) {}

    SpritePtr sprite;
    float pixelsPerUnit = 100;
    int sortingOrder = 0;
    bool grey = false;
    bool additive = false;

    Rect LocalRect() const override;
    Rect WorldBounds() const { return GetNode().World().Bounds(LocalRect()); }
    void Draw(DrawList& list) override;

    template <class F> friend void Describe(F& f, SpriteRenderer& r) {
        Describe(f, static_cast<Graphic&>(r));
        f("sprite", r.sprite);
        f("pixelsPerUnit", r.pixelsPerUnit);
        f("sortingOrder", r.sortingOrder);
        f("grey", r.grey);
        f("additive", r.additive);
    }
};

} // namespace vistrel

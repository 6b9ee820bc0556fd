#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// A rectangle in the world that can be asked for by point. It counts while it is enabled on an active node.
class BoxCollider : public Component {
public:
    // In the node's own units. Without a size, it is the rectangle of the node's sprite or skeleton.
    std::optional<Vec2> size;
    Vec2 offset; // of its middle, from the sprite's

    Rect LocalRect() const;
    Rect WorldBounds() const { return GetNode().World().Bounds(LocalRect()); }
    bool Contains(Vec2 world) const;

    // On the layers of the mask, topmost first: by the sorting order of their nodes' sprites, then by nearness.
    static std::vector<BoxCollider*> AllAt(Vec2 world, int layerMask = ~0);
    // Null when there is none.
    static BoxCollider* TopAt(Vec2 world, int layerMask = ~0);

    void OnEnable() override;
    void OnDisable() override;

    template <class F> friend void Describe(F& f, BoxCollider& r) {
        f("size", r.size);
        f("offset", r.offset);
    }
};

} // namespace vistrel

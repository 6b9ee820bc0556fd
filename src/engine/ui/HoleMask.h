#pragma once

#include "engine/ui/Graphic.h"

namespace vistrel {

// Covers its rectangle with its colour, but for a hole with rounded corners. It takes every tap, over the hole too,
// except those inside the target's rectangle.
class HoleMask : public Graphic {
public:
    HoleMask() { takesTaps = true; }

    // In the node's own units. The half size includes the corners: a circle has its radius in all three.
    Vec2 center;
    Vec2 halfSize;
    float radius = 0;
    float softness = 0;   // the width of the edge; it is never less than a pixel
    bool reverse = false; // only the hole is coloured
    // Lets taps through. The tap padding of a graphic on it counts.
    Ref<Node> target;

    void Draw(DrawList& list) override;
    bool Flips() const override { return true; }
    bool IsHit(Vec2 local) const override;

    template <class F> friend void Describe(F& f, HoleMask& r) {
        Describe(f, static_cast<Graphic&>(r));
        f("center", r.center);
        f("halfSize", r.halfSize);
        f("radius", r.radius);
        f("softness", r.softness);
        f("reverse", r.reverse);
    }
};

} // namespace vistrel

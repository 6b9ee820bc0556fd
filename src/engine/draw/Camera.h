#pragma once

#include "engine/base/Single.h"
#include "engine/scene/Node.h"

namespace vistrel {

// Looks at the world from its node's position, upright and over the whole screen. It shows the graphics outside of
// canvases that are on its layers, and the canvases that name it. The interface needs none: Screen is its camera.
class Camera : public Component {
public:
    float halfHeight = 5; // in world units
    int depth = -1;       // deeper ones are drawn first; the interface is at 0
    int layerMask = ~0;   // bit n stands for layer n
    std::optional<Color> background;

    // The running ones.
    static const std::vector<Camera*>& All();

    bool Shows(int layer) const { return (layerMask >> (layer & 31)) & 1; }
    Affine WorldToPixel() const;
    Vec2 ToPixel(Vec2 world) const { return WorldToPixel().Point(world); }
    Vec2 ToWorld(Vec2 screenPixel) const { return WorldToPixel().Inverse().Point(screenPixel); }
    // What it sees, in world units.
    Rect WorldBounds() const;

    void OnEnable() override;
    void OnDisable() override;

    template <class F> friend void Describe(F& f, Camera& r) {
        f("halfHeight", r.halfHeight);
        f("depth", r.depth);
        f("layerMask", r.layerMask);
        f("background", r.background);
    }
};

// By that camera, or by the interface's when there is none.
Affine WorldToPixel(const Camera* camera);

} // namespace vistrel

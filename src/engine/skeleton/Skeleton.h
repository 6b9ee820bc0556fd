#pragma once

#include "engine/skeleton/SkeletonPlayer.h"
#include "engine/ui/SpriteRenderer.h"

namespace vistrel {

// A skeleton that is drawn with the origin of its drawing at its node's pivot; the node's size does not matter. On a
// canvas it is drawn like an image, and in the world by its sorting order, like a sprite.
class Skeleton : public SpriteRenderer, public SkeletonPlayer {
public:
    // A unit of the drawing is a unit of the node. In the world, or under a node that is scaled by 100, set it to 100.
    Skeleton() { pixelsPerUnit = 1; }

    // What a template's skeleton plays from the start.
    std::string startAnimation;

    void Wake() override;
    void Update() override;
    void Draw(DrawList& list) override;
    // Around the rest pose.
    Rect LocalRect() const override { return RestBounds(1 / pixelsPerUnit); }

    // Where a part's joint is now, in the node's space: to hang something on a hand.
    std::optional<Vec2> JointPosition(std::string_view part) { return Joint(part, 1 / pixelsPerUnit); }

    template <class F> friend void Describe(F& f, Skeleton& r) {
        Describe(f, static_cast<SpriteRenderer&>(r));
        f("skeleton", r.data);
        f("animation", r.startAnimation);
        f("timeScale", r.timeScale);
        f("flipX", r.flipX);
        f("flipY", r.flipY);
    }
};

} // namespace vistrel

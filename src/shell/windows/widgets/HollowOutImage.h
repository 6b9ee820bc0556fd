#pragma once

#include "engine/ui/HoleMask.h"

namespace vistrel {

// The mask of tutorials and of the magnifier: a hole that grows or shrinks onto something. Taps inside the target's
// rectangle reach what is below; all others are taken, and so are all when there is no target.
class HollowOutImage : public HoleMask {
public:
    // A rectangle grown by a radius: a circle has no corner size, a plain rectangle no radius.
    struct Hole {
        float radius = 0;
        Vec2 cornerSize; // half sizes
    };

    // The origin is in the node's own units. A newer call takes the hole over, but the older one's action still runs
    // at its time. Without a duration, the hole is set and the action is run at once.
    void SetTarget(Vec2 origin, Hole from, Hole to, float duration, Node* targetRect, Action onComplete = {});
    void SetTarget(Vec2 origin, float startRadius, float endRadius, float duration, Node* targetRect,
                   Action onComplete = {}) {
        SetTarget(origin, Hole{startRadius}, Hole{endRadius}, duration, targetRect, std::move(onComplete));
    }

    // Keeps the hole on that node, and as large beside it when a new window size shows that larger. Null lets go.
    void Follow(Node* node);

    void LateUpdate() override;

private:
    void SetHole(Hole hole);
    Rect PlaceOf(const Node& node) const { return GetNode().World().Inverse().Bounds(node.WorldBounds()); }

    Tween change;
    Hole last; // of the change
    Ref<Node> followed;
    Vec2 followedSize;
    Vec2 fittedSize;
};

} // namespace vistrel

#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel {

// Fades its node and all below it, and can switch their taps off. Transparent things still take taps.
class CanvasGroup : public Component {
public:
    CanvasGroup() : Component(Role::CanvasGroup) {}

    float alpha = 1;
    bool interactable = true; // when off, controls still stop taps but do not answer them
    bool blocksTaps = true;   // when off, taps fall through

    // Whether no group on the node or above it forbids it.
    static bool IsInteractable(const Node& node);

    template <class F> friend void Describe(F& f, CanvasGroup& r) {
        f("alpha", r.alpha);
        f("interactable", r.interactable);
        f("blocksTaps", r.blocksTaps);
    }
};

namespace tween {

// Owned by the group's node.
Tween Fade(CanvasGroup& group, float alpha, float seconds);

} // namespace tween

} // namespace vistrel

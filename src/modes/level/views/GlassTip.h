#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

class Node;

// A ring that draws itself around a place, fades, and begins again.
class GlassTip : public Component {
public:
    bool onUsed = false;

    // At that position in the target, but as a child of the target's parent; with `special`, of its grandparent.
    void Show(Vec2 position, Node& targetParent, bool special);
    void Hide();

    // Spares: nothing in the game calls these.

    // It is free at once, and disappears after that many seconds.
    void FadeHide(float timer);

private:
    Tween seq;
    Tween t;
};

} // namespace vistrel

#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// The ring that stays on a difference once it is found.
class SuccessedTip : public Component {
public:
    bool onUsed = false;

    // At that position in the target, but in front of the target's siblings. Without a target, on the canvas.
    void Show(Vec2 position, Node* target);

    // Spares: nothing in the game calls these.

    // Also ends the tweens that its node owns.
    void Hide();
};

} // namespace vistrel

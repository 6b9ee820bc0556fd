#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

namespace vistrel {

// The mark of a miss in the modes against the clock: it pops up, drifts off and blocks nothing. The hub keeps one of
// each look.
class FailTip : public Component {
public:
    // Without a parent, on the canvas.
    void Show(Vec2 screenPixel, Node* targetParent);

private:
    Tween fail;
};

} // namespace vistrel

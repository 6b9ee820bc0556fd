#pragma once

#include "engine/motion/Tween.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {

// One of the markers that count a level's repairs. It belongs to no particular pair.
class FixGameQuestion : public ItemBase {
public:
    bool isCompeleted = false;
    bool isForbid = false;

    bool IsFree() const { return !isCompeleted && !isForbid; }
    // The action runs only after an animation.
    void Show(bool animate, Action onFinish = {});
    void Forbid(bool animate);

private:
    void TurnInto(Node& image, float shrinkSeconds, Action onFinish);

    Tween se;
};

// The ring that closes around a repair, and goes again.
class FixGameSuccessTip : public Component {
public:
    bool onUsed = false;

    void Show(const Node& clip);
    void LateUpdate() override;

private:
    Ref<const Node> target;
    Tween seq;
};

} // namespace vistrel

#pragma once

#include "engine/motion/Tween.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {

// Spares: nothing in the game uses it.

// A marker that pulses on something in a level, to remind the player of it.
class RemindItem : public Component {
public:
    Ref<ItemBase> targetItem;

    bool OnUsed() const { return pulse.IsActive(); }
    // Does nothing without a target.
    void StartRemind(ItemBase* target);
    void StopRemind();
    // Stops after that many seconds. A second call does not put the end off.
    void FadeOutRemind(float delay);

private:
    Tween pulse;
    Tween t;
};

} // namespace vistrel

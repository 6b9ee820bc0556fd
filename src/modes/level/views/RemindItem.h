#pragma once

#include "engine/motion/Tween.h"
#include "modes/level/views/ItemBase.h"

namespace vistrel {

// A marker that pulses on something in a level, to remind the player of it.
class RemindItem : public Component {
public:
    Ref<ItemBase> targetItem;

    void StopRemind();

private:
    Tween pulse;
    Tween t;

public:
    // Spares: nothing in the game calls these.
    bool OnUsed() const { return pulse.IsActive(); }
    // Does nothing without a target.
    void StartRemind(ItemBase* target);
    // Stops after that many seconds. A second call does not put the end off.
    void FadeOutRemind(float delay);
};

} // namespace vistrel

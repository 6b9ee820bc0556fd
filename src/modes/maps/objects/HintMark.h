#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"

namespace vistrel::maps {

// The ring of a magnifier: it is drawn in eight steps, and then pulses. Its node has a RadialSprite.
class HintMark : public Component {
public:
    static constexpr const char* nodeName = "play_ic_correct";

    // `scale` is the one that it pulses from.
    void Show(bool flag, Vec2 scale = {1, 1});

private:
    Routine ShowHintAnimated();

    Tween pulse;
};

} // namespace vistrel::maps

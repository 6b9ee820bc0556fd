#pragma once

#include "engine/base/Math.h"

#include <vector>

namespace vistrel {

// Makes fingers of a mouse and some keys, and feeds them to Input. Alone, the mouse is finger 0.
class MouseFingers {
public:
    // What the keys that are down ask for.
    struct Keys {
        int sideBySide = 1;         // how many fingers come down with the button and move as one
        bool mirrorsScreen = false; // a second one mirrors the mouse about the middle of the screen
        bool mirrorsHere = false;   // or about where the mouse was when this key went down
        bool leavesFingers = false; // they stay down when the button is let go, until this key is
    };

    void SetKeys(Keys newKeys);
    void Press(Vec2 screenPixel);
    void Move(Vec2 screenPixel);
    void Release(Vec2 screenPixel);

private:
    // It is at offset + factor * mouse.
    struct Finger {
        int id;
        Vec2 offset;
        float factor;

        Vec2 At(Vec2 mouse) const { return offset + mouse * factor; }
    };

    Keys keys;
    Vec2 pointer;
    Vec2 mirrorPoint;
    std::vector<Finger> moving;
    std::vector<Finger> resting;
};

} // namespace vistrel

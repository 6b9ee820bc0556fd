#pragma once

#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"

namespace vistrel {

// How every mode celebrates a find: a sound and a burst of stars where it was, then a star that flies to its entry and
// bursts there. Positions are in world units. Record the find before: whoever leaves misses the rest.
struct Celebration {
    // More than one place when the find consists of several things.
    static void Found(const std::vector<Vec2>& places);

    struct Flight {
        Vec2 from;
        Vec2 to;
        Owner owner; // of the action
        Action onLanded;
        SpritePtr picture = nullptr; // flies in place of the star, and shrinks from that size
        Vec2 pictureSize = {};
    };
    static void Fly(Flight flight);
    // What every flight ends with.
    static void Land(Vec2 entry);
};

} // namespace vistrel

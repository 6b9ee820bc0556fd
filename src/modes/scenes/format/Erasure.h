#pragma once

#include "modes/scenes/format/Kinds.h"

namespace vistrel::scenes {

// What counts as a stroke of rubbing.
struct Erasure {
    ErasureDir dir = ErasureDir::None;
    float disLimit = 50;
    float offTime = 0.02f; // seconds between samples

    void Keys(auto& f) {
        f("dir", dir);
        f("disLimit", disLimit);
        f("offTime", offTime);
    }
};

} // namespace vistrel::scenes

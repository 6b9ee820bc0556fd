#pragma once

#include "engine/base/Math.h"

namespace vistrel::scenes {

struct TheScrollInfo {
    Vec2 size;
    float moveSpeed = 0; // at the edge, in whole ranges a second
    Vec2 currentPos;     // 0 to 1
    bool active = false;

    void Keys(auto& f) {
        f.Optional("size", size);
        f("moveSpeed", moveSpeed);
        f.Optional("currentPos", currentPos);
        f("active", active);
    }
};

} // namespace vistrel::scenes

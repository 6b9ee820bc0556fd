#pragma once

#include "Bench.h"
#include "engine/draw/DrawList.h"
#include "engine/scene/Node.h"

#include <chrono>

namespace vistrel {

// Makes each frame's triangles, as a game on a screen does, and times the frames.
class Watcher : public Component {
public:
    void LateUpdate() override {
        FillDrawList(list);
        const auto now = std::chrono::steady_clock::now();
        longestSeconds = std::max(longestSeconds, std::chrono::duration<double>(now - last).count());
        last = now;
    }

    void Reset() {
        longestSeconds = 0;
        last = std::chrono::steady_clock::now();
    }

    DrawList list;
    double longestSeconds = 0;

private:
    std::chrono::steady_clock::time_point last;
};

} // namespace vistrel

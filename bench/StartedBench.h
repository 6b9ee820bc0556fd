#pragma once

#include "Bench.h"
#include "engine/script/Pilot.h"

namespace vistrel {

// A game at its menu, past the lesson that begins there. It saves as in a window. The benchmark is its pilot.
class StartedBench : public BenchApp, public Pilot {
public:
    explicit StartedBench(std::optional<Vec2> windowSize = {});
};

} // namespace vistrel

#pragma once

#include "engine/base/Math.h"
#include "engine/base/Single.h"

#include <cstdint>

namespace vistrel {

// The one source of chance. With a seed, a run repeats itself on every machine.
class Random : public Single<Random> {
public:
    Random();

    static void Seed(uint64_t seed) { I().state = seed; }

    // From min up to, but without, max; min when there is nothing between them.
    static int Range(int min, int max);
    static float Range(float min, float max);
    // In [0, 1).
    static float Value();
    static Vec2 OnUnitCircle();
    static Vec2 InsideUnitCircle();

private:
    uint64_t Next();

    uint64_t state;
};
extern template class Single<Random>;

} // namespace vistrel

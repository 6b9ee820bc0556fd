#include "engine/base/Random.h"

#include <random>

namespace vistrel {

template class Single<Random>;

Random::Random() : state(uint64_t{std::random_device()()} << 32 | std::random_device()()) {}

// SplitMix64: the standard distributions differ between libraries, so we draw by hand.
uint64_t Random::Next() {
    uint64_t bits = state += 0x9E3779B97F4A7C15;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
    return bits ^ bits >> 31;
}

int Random::Range(int min, int max) {
    if (max <= min)
        return min;
    const uint64_t count = int64_t{max} - min;
    return static_cast<int>(min + static_cast<int64_t>(I().Next() % count));
}

float Random::Range(float min, float max) {
    return min + (max - min) * Value();
}

float Random::Value() {
    return (I().Next() >> 40) * 0x1p-24f;
}

Vec2 Random::OnUnitCircle() {
    const float angle = Range(0.f, 2 * Pi);
    return {std::cos(angle), std::sin(angle)};
}

Vec2 Random::InsideUnitCircle() {
    const float radius = std::sqrt(Value());
    return OnUnitCircle() * radius;
}

} // namespace vistrel

#pragma once

#include <algorithm>

namespace vistrel {

// For a count that was read from a save: more than any player reaches, and safe to add up.
inline void KeepCountInRange(int& count) {
    count = std::clamp(count, 0, 10'000'000);
}

} // namespace vistrel

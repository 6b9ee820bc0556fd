#pragma once

#include "core/base/KeyValueUtils.h"

#include <algorithm>
#include <limits>

namespace vistrel {

// A sum that stops at the ends of int's range.
inline int SaturatedSum(int64_t a, int64_t b) {
    return static_cast<int>(
        std::clamp<int64_t>(a + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

// Adds to a number in the preference store, and answers the sum.
inline int AddToCount(std::string_view key, int64_t amount) {
    const int sum = SaturatedSum(KeyValueUtils::GetInt(key), amount);
    KeyValueUtils::SetInt(key, sum);
    return sum;
}

} // namespace vistrel

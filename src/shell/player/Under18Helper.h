#pragma once

#include "core/base/OnlineParams.h"

namespace vistrel {

// The levels that are banned for players under 18.
struct Under18Helper {
    // In any order.
    static bool IsSameBannedList(const BannedList& local, const BannedList& online);
    // As it was last received; empty until then.
    static std::vector<int> GetDecodeBannedList();
};

} // namespace vistrel

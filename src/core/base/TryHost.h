#pragma once

#include "engine/base/Log.h"

#include <exception>

namespace vistrel {

// Runs something that needs the host and that play can do without: a failure is only a warning, and gives the result's
// default.
template <class F> auto TryHost(std::string_view what, F&& step) -> decltype(step()) {
    try {
        return step();
    } catch (const std::exception& failure) {
        Log::Warning("The host failed at ", what, ": ", failure.what());
        return decltype(step())();
    }
}

} // namespace vistrel

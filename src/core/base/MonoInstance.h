#pragma once

#include "core/base/ZuSingleton.h"
#include "engine/motion/Routine.h"

namespace vistrel {

// The hidden host of routines that belong to no window.
class MonoInstance : public ZuSingleton<MonoInstance> {
public:
    static MonoInstance& Mono() { return I(); }
};

} // namespace vistrel

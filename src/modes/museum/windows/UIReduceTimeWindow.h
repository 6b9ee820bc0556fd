#pragma once

// A window that shortens the countdown of any feature, for a timer or a video. The feature opens it under a name of
// its choice, and listens for the event of that name.

#include "core/base/Events.h"
#include "shell/windows/WindowData.h"

namespace vistrel::museum {

struct ReduceTimeContextData : BaseWindowContextData {
    std::string Name;
    int RemainTime = 0; // seconds
};

} // namespace vistrel::museum

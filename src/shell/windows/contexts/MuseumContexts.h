#pragma once

#include "core/config/RaceRecords.h"
#include "shell/windows/WindowData.h"

namespace vistrel {

struct AcquireAppearanceContextData : BaseWindowContextData {
    std::vector<Gift> gifts;
    Action closeCallback;
};

} // namespace vistrel

#pragma once

#include "core/config/RaceRecords.h"
#include "windows/WindowData.h"

namespace vistrel {

struct AcquireAppearanceContextData : BaseWindowContextData {
    std::vector<Gift> gifts;
    Action closeCallback;
};

} // namespace vistrel

#pragma once

#include "core/config/RaceRecords.h"
#include "shell/windows/WindowData.h"

namespace vistrel {

struct UnlockLevelByMuseumContextData : BaseWindowContextData {
    enum Type { LimitTimeLevels = 1, DecodeLevels = 2, DecodeLevel = 3 };

    int type = DecodeLevels;
    int index = 0; // of a limited-time level in the decode panel; else the id of a decode level
};

struct AcquireAppearanceContextData : BaseWindowContextData {
    std::vector<Gift> gifts;
    Action closeCallback;
};

} // namespace vistrel

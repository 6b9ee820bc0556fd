#pragma once

#include "windows/WindowData.h"

namespace vistrel {

struct PurchaseWindowContextData : BaseWindowContextData {
    enum Type { AdRemoval = 1, InfiniteGlass = 2, Both = 3 };

    int type = AdRemoval;
    Action OnCloseCallback;
};

struct ADShortTermGoalWindowContextData : BaseWindowContextData {
    int type = 1; // 1: after an interstitial; 2: after a video
};

} // namespace vistrel

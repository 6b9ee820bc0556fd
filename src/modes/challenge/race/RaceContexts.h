#pragma once

#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::challenge {

struct PromotionContextData : BaseWindowContextData {
    int maxCount = 0; // the differences of the round
    Action OnCloseCallback;
};

struct PVPErrorContextData : BaseWindowContextData {
    int remianCount = 0; // chances
};

// All of it has been saved already.
struct PVPGameSuccessContextData : BaseWindowContextData {
    int starCount = 0;
    int score = 0;
    int rankBefore = 1;
    int rankAfter = 1;
    CallbackContextData callback; // again; nothing; back to the menu
};

} // namespace vistrel::challenge

#pragma once

#include "shell/windows/WindowData.h"

namespace vistrel {

struct AccountConfirmWindowContextData : BaseWindowContextData {
    static constexpr int download = 1;
    static constexpr int upload = 2;

    int type = 0;
    Action confirmAction; // runs after the window has gone
};

struct FacebookWindowContextData : BaseWindowContextData {
    int type = 0; // 1 and 2 offer to stay away for the rest of the day
};

} // namespace vistrel

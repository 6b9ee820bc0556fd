#pragma once

#include "shell/player/TaskHelper.h"
#include "shell/windows/WindowData.h"

namespace vistrel {

struct TaskTipContextData : BaseWindowContextData {
    vistrel::TaskTipEvent TaskTipEvent;
    Action OnCloseCallback;
};

} // namespace vistrel

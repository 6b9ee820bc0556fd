#pragma once

#include "player/TaskHelper.h"
#include "windows/WindowData.h"

namespace vistrel {

struct TaskTipContextData : BaseWindowContextData {
    vistrel::TaskTipEvent TaskTipEvent;
    Action OnCloseCallback;
};

} // namespace vistrel

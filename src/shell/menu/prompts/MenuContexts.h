#pragma once

#include "shell/windows/WindowData.h"

namespace vistrel {

struct GameTypeConfirmWindowContextData : BaseWindowContextData {
    int gameType = 0; // a GameType: decode or find hidden
};

struct MuseumTipContextData : BaseWindowContextData {
    Action onCloseCallback; // runs for either answer
};

} // namespace vistrel

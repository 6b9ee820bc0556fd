#pragma once

#include "core/base/MMEventManager.h"

namespace vistrel {

// An ordinary decode level has been passed for the first time, by finding. The museum's pets may unlock with it.
struct DecodePassedEvent {
    static void Trigger(int levelID) { MMEventManager::TriggerEvent(DecodePassedEvent{levelID}); }

    int levelID = 0;
};

} // namespace vistrel

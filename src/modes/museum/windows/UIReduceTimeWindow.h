#pragma once

// A window that shortens the countdown of any feature, for a timer or a video. The feature opens it under a name of
// its choice, and listens for the event of that name.

#include "core/base/MMEventManager.h"
#include "shell/windows/WindowData.h"

namespace vistrel::museum {

struct ReduceTimeContextData : BaseWindowContextData {
    std::string Name;
    int RemainTime = 0; // seconds
};

struct ReduceTimeEvent {
    static constexpr int all = -1;

    static void Trigger(std::string name, int seconds) {
        MMEventManager::TriggerEvent(ReduceTimeEvent{std::move(name), seconds});
    }

    std::string Name;
    int ReduceTime = 0; // seconds, or `all`
};

} // namespace vistrel::museum

#pragma once

#include "core/base/MMEventManager.h"

namespace vistrel {

// The player's name or picture has changed, or the player has signed in or out.
struct ProfileChangedEvent {
    static void Trigger() { MMEventManager::TriggerEvent(ProfileChangedEvent{}); }
};

// A cloud save has been merged into the local saves. Whoever holds something that was derived from them derives it
// anew.
struct CloudSaveAppliedEvent {
    static void Trigger() { MMEventManager::TriggerEvent(CloudSaveAppliedEvent{}); }
};

} // namespace vistrel

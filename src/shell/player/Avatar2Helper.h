#pragma once

#include "core/base/MMEventManager.h"

namespace vistrel {

// The shifts of the second staff system: a hire works, rests, and can then be hired again.
struct Avatar2Helper {
    enum class State { Idle = 0, Working = 1, Resting = 2, Permanent = 3 };

    static constexpr const char* AvatarStateChangedEvent = "AvatarStateChangedEvent";
    static constexpr const char* HasCanHireNormalAvatar = "HasCanHireNormalAvatar";

    static State GetAvatarState(int id);
    // The state begins now.
    static void SetAvatarState(int id, State state);
    static bool IsAtWork(int id);
    // Everybody has stayed for good.
    static bool IsAllAvatarUnlocked();

    // Ends the shifts and rests whose time is over, and announces it.
    static void CheckAllAvatarState();
    // Announces whether somebody can be hired for free.
    static void CheckHaveCanHireNormalAvatar();
};

struct Avatar2StateChangeEvent {
    static void Trigger(std::string eventType, bool have) {
        MMEventManager::TriggerEvent(Avatar2StateChangeEvent{std::move(eventType), have});
    }

    std::string EventType;
    bool have = false;
};

} // namespace vistrel

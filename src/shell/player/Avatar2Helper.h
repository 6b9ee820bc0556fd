#pragma once

#include "core/base/MMEventManager.h"

namespace vistrel {

struct Avatar2Config;

// The shifts of the second staff system: a hire works, rests, and can then be hired again.
struct Avatar2Helper {
    enum class State { Idle = 0, Working = 1, Resting = 2, Permanent = 3 };

    static constexpr const char* AvatarStateChangedEvent = "AvatarStateChangedEvent";
    static constexpr const char* HasCanHireNormalAvatar = "HasCanHireNormalAvatar";

    // The system opens with the second floor.
    static bool CheckAvatar2Unlock();

    static State GetAvatarState(int id);
    // The state begins now.
    static void SetAvatarState(int id, State state);
    static bool IsAtWork(int id);
    // Until a state of that length is over; negative after that.
    static int64_t GetLastSeconds(int id, int seconds);
    // How often that member has been hired.
    static int GetAvatarADCount(int id);
    // Begins a shift, or with the last hire the stay for good, and announces it. Only for one who is idle.
    static void Hire(const Avatar2Config& member);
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

#pragma once

#include <condition_variable>
#include <mutex>

namespace vistrel {

// The way of the host's threads to an object that goes with the game. The host may call at any moment, so the door
// itself is static.
template <class T> class HostDoor {
public:
    void Open(T& newTarget) {
        const std::lock_guard lock(mutex);
        target = &newTarget;
    }

    // Lets nobody in any more, and waits until all have left.
    void Close() {
        std::unique_lock lock(mutex);
        target = nullptr;
        left.wait(lock, [this] { return inside == 0; });
    }

    // Without a target nothing is called.
    template <class Call> void Enter(const Call& call) {
        if (T* entered = Count(1)) {
            call(*entered);
            Count(-1);
        }
    }

private:
    T* Count(int change) {
        const std::lock_guard lock(mutex);
        if (change > 0 && !target)
            return nullptr;
        inside += change;
        if (inside == 0)
            left.notify_all();
        return target;
    }

    std::mutex mutex;
    std::condition_variable left;
    T* target = nullptr;
    int inside = 0;
};

} // namespace vistrel

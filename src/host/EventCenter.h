#pragma once

#include "engine/base/Ref.h"
#include "host/MessageCallback.h"

#include <mutex>

namespace vistrel {

// Spares: nothing in the game uses these.

// The host's news that the application came to the front or left it; reached as VexelAgent::Events(). Handlers run on
// the host's thread: one that touches the game posts its work to the main thread, and is removed before its owner goes.
class EventCenter final : public Object, public IMessageCallback {
public:
    // Open to every thread.
    class Event {
    public:
        void Add(Owner owner, Action handler);
        void Remove(const Owner& owner);

    private:
        friend class EventCenter;
        void Call();

        std::mutex mutex;
        std::vector<std::pair<Owner, Action>> handlers;
    };

    EventCenter();
    ~EventCenter() override;

    void CallApplicationBecomeActive() { ApplicationBecomeActive.Call(); }
    void CallApplicationEnterBackground() { ApplicationEnterBackground.Call(); }
    void OnMessageReceived(const Message& msg) override;
    // The same news from a window system in place of the host.
    void OnApplicationFocus(bool hasFocus);

    Event ApplicationBecomeActive;
    Event ApplicationEnterBackground;
};

} // namespace vistrel

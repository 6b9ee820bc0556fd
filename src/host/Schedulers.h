#pragma once

#include "host/Message.h"

namespace vistrel {

// Carries work from the host's threads over to another one. Any thread may call.
class IScheduler {
public:
    virtual bool EqSchedulerThread() const = 0;
    virtual void IntoMessageQueue(MessageReceiver receiver, Message message) = 0;
    virtual void IntoQueue(Action task) = 0;

protected:
    ~IScheduler() = default;
};

// The two ways onto the main thread. Ask for them on the main thread.
class Schedulers {
public:
    static constexpr int messagesPerFrame = 3;

    // For replies: all that waits runs at the start of the next frame.
    static IScheduler* MainNet();
    // For messages: a burst is spread over frames. It refuses tasks.
    static IScheduler* MainFramelet();
};

} // namespace vistrel

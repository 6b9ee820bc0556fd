#pragma once

namespace vistrel {

struct Message;

// Who receives messages, from the host or from the game itself; see host/MessageFlow.h.
class IMessageCallback {
public:
    virtual void OnMessageReceived(const Message& msg) = 0;

protected:
    ~IMessageCallback() = default;
};

} // namespace vistrel

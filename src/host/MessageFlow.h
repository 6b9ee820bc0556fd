#pragma once

#include "host/Schedulers.h"

namespace vistrel {

// Who receives which messages, from the host or from the game itself:
//
//     MessageFlow::Register(1004, this, Schedulers::MainFramelet());
//
// A receiver is an Object that implements IMessageCallback, and its registrations end with it. One without a scheduler
// is called on the host's thread, and must unregister before it goes. A message that nobody wants is dropped.
class MessageFlow {
public:
    // Registering again for the same key changes nothing.
    static void Register(int key, MessageReceiver callBack, IScheduler* scheduler = nullptr);

    // To the game's own receivers, not to the host. From the main thread they are called before this returns.
    static void SendMessage(int key, int state);
    static void SendMessage(int key, int state, OptionalTextView text);
    static void SendMessage(int key, int state, Bytes data);
    static void SendMessage(int key, int state, uint8_t type, std::optional<Bytes> data);

    // Spares: nothing in the game calls these.
    static void UnRegister(const IMessageCallback* callBack);
    static void UnRegister(int key, const IMessageCallback* callBack);
    static void UnRegister(int key);
    static void SendNativeMessage(int key, int state, const INativeDataWriter& record);
};

} // namespace vistrel

#pragma once

#include "engine/base/Ref.h"
#include "host/MessageCallback.h"
#include "host/NativeData.h"

namespace vistrel {

// What the host and the game tell each other: a key, a state whose meaning the key defines, and perhaps a payload.
struct Message {
    static constexpr uint8_t TypeString = 1;
    static constexpr uint8_t TypeBytes = 2;
    static constexpr uint8_t TypeNothing = 3;
    static constexpr uint8_t TypeNativeData = 4;

    Message(int key, int state, uint8_t type = TypeNothing, std::optional<Bytes> data = {})
        : Key(key), State(state), DataType(type), RawData(std::move(data)) {}
    // Copies the host's buffer. No address or a negative size gives no data.
    Message(int key, int state, uint8_t type, const void* data, int byteSize);

    // T is std::string or Bytes. None without a payload; throws std::invalid_argument when it is of another kind.
    template <class T> std::optional<T> CovertData() const;

    int Key;
    int State;
    uint8_t DataType;
    std::optional<Bytes> RawData;

    // Spares: nothing in the game calls these.
    template <class T> std::optional<T> CovertNativeData() const {
        RequireNativeData();
        return RawData ? std::optional(FromPayload<T>(*RawData)) : std::nullopt;
    }
    std::string ToString() const;

private:
    void RequireNativeData() const;
};

// A message callback together with its life. It is made from `this` of an Object that implements the interface.
struct MessageReceiver {
    template <std::derived_from<IMessageCallback> T>
    MessageReceiver(T* object) : callback(object), life(object ? Owner(object) : Owner::None()) {}

    void Deliver(const Message& message) const {
        if (life.IsAlive())
            callback->OnMessageReceived(message);
    }

    IMessageCallback* callback;
    Owner life;
};

} // namespace vistrel

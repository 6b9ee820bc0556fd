/*
 * Keeps the receivers of each message key in one table and carries messages to them. A message
 * enters from the host through the callback given to the bridge, or from the game through
 * SendMessage, and both ways end in the same Deliver, which calls a receiver at once or hands it
 * to its scheduler. One mutex guards the table and is held only while it is changed or copied.
 * Sending and unregistering do nothing while there is no table.
 */
#include "host/MessageFlow.h"

#include "engine/base/Log.h"
#include "host/HostDoor.h"
#include "host/NativeBridge.h"

#include <algorithm>
#include <map>
#include <mutex>

namespace vistrel {
namespace {

// The receivers by key. While it exists, the host has its way in.
class Registry : public Single<Registry> {
public:
    Registry() {
        Schedulers::MainNet(); // made first, so that the schedulers outlive the entries that point at them
        door.Open(*this);
        // Comes last, since the host may call from here on and the door must be open by then.
        NativeBridge::I().SetMessageProxy(&MessageCallbackProxy);
    }
    // A destructor that throws ends the program, and calling a missing entry point throws, hence
    // both checks before the host is told to drop the callback.
    ~Registry() {
        if (NativeBridge::Exists() && NativeBridge::I().SetMessageProxy.Exists())
            NativeBridge::I().SetMessageProxy(nullptr);
        door.Close();
    }

    void Add(int key, MessageReceiver receiver, IScheduler* scheduler) {
        const std::lock_guard lock(mutex);
        std::vector<Entry>& entries = byKey[key];
        // Also because a new receiver may lie at the address of one that has gone.
        std::erase_if(entries, [](const Entry& entry) { return !entry.receiver.life.IsAlive(); });
        // Receivers are compared by address alone, so registering again with another scheduler
        // keeps the first scheduler.
        if (std::ranges::none_of(entries, Holds(receiver.callback)))
            entries.push_back({std::move(receiver), scheduler});
    }

    // From one key, or from all.
    void Remove(const IMessageCallback* callback, std::optional<int> onlyKey) {
        // Without onlyKey, value_or compares the key with itself, so every list is searched.
        // Emptied lists go in a second pass, because erasing from the map inside the loop would
        // invalidate its iterator.
        const std::lock_guard lock(mutex);
        for (auto& [key, entries] : byKey)
            if (key == onlyKey.value_or(key))
                std::erase_if(entries, Holds(callback));
        std::erase_if(byKey, [](const auto& item) { return item.second.empty(); });
    }

    void RemoveKey(int key) {
        const std::lock_guard lock(mutex);
        byKey.erase(key);
    }

    // No lock is held while a receiver runs. One that throws ends the delivery.
    void Deliver(const Message& message) {
        // Works on a copy, so a receiver may register or unregister during its call without a
        // deadlock or a broken loop. The copy also lets the receiver be moved into the queue.
        for (Entry& entry : Snapshot(message.Key)) {
            if (!entry.scheduler || entry.scheduler->EqSchedulerThread())
                entry.receiver.Deliver(message);
            else
                entry.scheduler->IntoMessageQueue(std::move(entry.receiver), message);
        }
    }

private:
    struct Entry {
        MessageReceiver receiver;
        IScheduler* scheduler;
    };

    struct Holds {
        bool operator()(const Entry& entry) const { return entry.receiver.callback == callback; }

        const IMessageCallback* callback;
    };

    // An exception must not travel into the host.
    static void MessageCallbackProxy(int32_t key, int32_t state, const void* data, int32_t size, uint8_t type) {
        door.Enter([&](Registry& registry) {
            Guard("a host message", [&] { registry.Deliver(Message(key, state, type, data, size)); });
        });
    }

    std::vector<Entry> Snapshot(int key) {
        const std::lock_guard lock(mutex);
        // Uses find because operator[] would add an empty list for each unknown key.
        const auto found = byKey.find(key);
        return found == byKey.end() ? std::vector<Entry>() : found->second;
    }

    // Static because the host's callback carries no pointer to the registry, and the proxy must
    // reach it from a plain function.
    static inline HostDoor<Registry> door;

    std::mutex mutex;
    std::map<int, std::vector<Entry>> byKey;
};

} // namespace

void MessageFlow::Register(int key, MessageReceiver callBack, IScheduler* scheduler) {
    if (!callBack.callback)
        throw std::invalid_argument(Concat("CallBack is null. key: ", key));
    Registry::I().Add(key, std::move(callBack), scheduler);
}

void MessageFlow::SendMessage(int key, int state) {
    SendMessage(key, state, Message::TypeNothing, std::nullopt);
}

void MessageFlow::SendMessage(int key, int state, OptionalTextView text) {
    // An absent text gives no payload, while an empty one gives a payload of zero bytes, so
    // receivers can tell them apart.
    SendMessage(key, state, Message::TypeString,
                text ? std::optional(Bytes(text->begin(), text->end())) : std::nullopt);
}

void MessageFlow::SendMessage(int key, int state, Bytes data) {
    SendMessage(key, state, Message::TypeBytes, std::move(data));
}

void MessageFlow::SendMessage(int key, int state, uint8_t type, std::optional<Bytes> data) {
    if (Registry::Exists())
        Registry::I().Deliver(Message(key, state, type, std::move(data)));
}

// Spares: nothing in the game calls these.
void MessageFlow::UnRegister(const IMessageCallback* callBack) {
    if (Registry::Exists())
        Registry::I().Remove(callBack, std::nullopt);
}

void MessageFlow::UnRegister(int key, const IMessageCallback* callBack) {
    if (Registry::Exists())
        Registry::I().Remove(callBack, key);
}

void MessageFlow::UnRegister(int key) {
    if (Registry::Exists())
        Registry::I().RemoveKey(key);
}

void MessageFlow::SendNativeMessage(int key, int state, const INativeDataWriter& record) {
    SendMessage(key, state, Message::TypeNativeData, ToPayload(record));
}

} // namespace vistrel

/*
 * Keeps a list of listeners for each event type and calls them in turn when a record of that type
 * is triggered. The header's templates reduce listener and record to void pointers, and the
 * type_info picks the list, so both are cast back to the right type. Listeners may join, leave or
 * trigger again from within a call. No lock guards the lists, so all use belongs on one thread.
 */
#include "core/base/MMEventManager.h"

#include "engine/base/Log.h"
#include "engine/base/Single.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace vistrel {
namespace {

// Those of one event.
struct Subscribers {
    struct Entry {
        bool IsLive() const { return listener && owner.IsAlive(); }

        void* listener;
        Owner owner;
    };

    void Tidy() {
        // Erasing would shift the entries under the index of a running Trigger, so it waits until
        // the outermost one is done.
        if (triggers == 0)
            std::erase_if(list, [](const Entry& entry) { return !entry.IsLive(); });
    }

    std::vector<Entry> list;
    // One that leaves and joins again is not called twice. Kept here, so that a trigger need not allocate.
    std::vector<void*> called;
    int triggers = 0;
};

struct Subscriptions : Single<Subscriptions> {
    static Subscribers& To(const std::type_info& event) { return I().ofEvents[event]; }

    // A listener may add the first subscriber of another event during a trigger. The map may then
    // rehash, but references to its elements stay valid, and Trigger relies on that.
    std::unordered_map<std::type_index, Subscribers> ofEvents;
};

} // namespace

void MMEventManager::Add(const std::type_info& event, void* listener, Owner owner) {
    if (!IsSubscribed(event, listener))
        Subscriptions::To(event).list.push_back({listener, std::move(owner)});
}

void MMEventManager::Remove(const std::type_info& event, const void* listener) {
    Subscribers& subscribers = Subscriptions::To(event);
    for (Subscribers::Entry& entry : subscribers.list)
        if (entry.listener == listener)
            entry.listener = nullptr;
    subscribers.Tidy();
}

bool MMEventManager::IsSubscribed(const std::type_info& event, const void* listener) {
    return std::ranges::any_of(Subscriptions::To(event).list, [&](const Subscribers::Entry& entry) {
        return entry.IsLive() && entry.listener == listener;
    });
}

void MMEventManager::Trigger(const std::type_info& event, const void* record, void (*call)(void*, const void*)) {
    Subscribers& subscribers = Subscriptions::To(event);
    std::vector<void*>& called = subscribers.called;
    // Nested triggers of one event share the list of those called. If the second listener triggers
    // again, the inner run starts at mark 2, calls both for its own record and cuts the list back
    // to 2.
    const size_t ofOuterTriggers = called.size();
    ++subscribers.triggers;
    // By index, with the size read anew each time, since a listener that joins may reallocate the
    // list.
    for (size_t i = 0; i < subscribers.list.size(); ++i) {
        void* listener = subscribers.list[i].listener;
        if (!subscribers.list[i].IsLive() || std::count(called.begin() + ofOuterTriggers, called.end(), listener) > 0)
            continue;
        called.push_back(listener);
        Guard("an event listener", [&] { call(listener, record); });
    }
    called.resize(ofOuterTriggers);
    --subscribers.triggers;
    subscribers.Tidy();
}

} // namespace vistrel

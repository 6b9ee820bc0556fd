#pragma once

#include "engine/base/Log.h"
#include "engine/base/Single.h"

#include <algorithm>
#include <vector>

namespace vistrel {

template <class Event> class MMEventListener {
public:
    virtual void OnMMEvent(const Event& event) = 0;

protected:
    ~MMEventListener() = default;
};

// The event bus: components talk sideways through small records. A trigger calls every listener of the record's type
// before it returns, in the order of registration: each one that is still registered, once, late joiners included.
// Listeners are Objects, and one that has gone is dropped.
class MMEventManager {
public:
    template <class Event, class Listener> static void AddListener(Listener* listener) {
        if (!SubscriptionExists<Event>(listener))
            Subscribers<Event>::I().list.push_back({listener, Owner(listener)});
    }

    template <class Event> static void RemoveListener(MMEventListener<Event>* listener) {
        for (auto& entry : Subscribers<Event>::I().list)
            if (entry.listener == listener)
                entry.listener = nullptr;
        Subscribers<Event>::I().Tidy();
    }

    template <class Event> static bool SubscriptionExists(MMEventListener<Event>* listener) {
        return std::ranges::any_of(Subscribers<Event>::I().list,
                                   [&](const auto& entry) { return entry.IsLive() && entry.listener == listener; });
    }

    template <class Event> static void TriggerEvent(Event event) {
        auto& subscribers = Subscribers<Event>::I();
        auto& called = subscribers.called;
        const size_t ofOuterTriggers = called.size();
        ++subscribers.triggers;
        for (size_t i = 0; i < subscribers.list.size(); ++i) {
            MMEventListener<Event>* listener = subscribers.list[i].listener;
            if (!subscribers.list[i].IsLive() ||
                std::count(called.begin() + ofOuterTriggers, called.end(), listener) > 0)
                continue;
            called.push_back(listener);
            Guard("an event listener", [&] { listener->OnMMEvent(event); });
        }
        called.resize(ofOuterTriggers);
        --subscribers.triggers;
        subscribers.Tidy();
    }

private:
    template <class Event> struct Subscribers : Single<Subscribers<Event>> {
        struct Entry {
            bool IsLive() const { return listener && owner.IsAlive(); }

            MMEventListener<Event>* listener;
            Owner owner;
        };

        void Tidy() {
            if (triggers == 0)
                std::erase_if(list, [](const Entry& entry) { return !entry.IsLive(); });
        }

        std::vector<Entry> list;
        // One that leaves and joins again is not called twice. Kept here, so that a trigger need not allocate.
        std::vector<MMEventListener<Event>*> called;
        int triggers = 0;
    };
};

// How listeners register: EventRegister::MMEventStartListening<PropChangeEvent>(this).
struct EventRegister {
    template <class Event, class Listener> static void MMEventStartListening(Listener* listener) {
        MMEventManager::AddListener<Event>(listener);
    }

    template <class Event> static void MMEventStopListening(MMEventListener<Event>* listener) {
        MMEventManager::RemoveListener<Event>(listener);
    }
};

} // namespace vistrel

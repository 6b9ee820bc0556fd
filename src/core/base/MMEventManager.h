#pragma once

#include "engine/base/Ref.h"

#include <typeinfo>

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
        Add(typeid(Event), static_cast<MMEventListener<Event>*>(listener), Owner(listener));
    }

    template <class Event> static void RemoveListener(MMEventListener<Event>* listener) {
        Remove(typeid(Event), listener);
    }

    template <class Event> static void TriggerEvent(Event event) {
        Trigger(typeid(Event), &event, [](void* listener, const void* record) {
            static_cast<MMEventListener<Event>*>(listener)->OnMMEvent(*static_cast<const Event*>(record));
        });
    }

    // Spares: nothing in the game calls these.
    template <class Event> static bool SubscriptionExists(MMEventListener<Event>* listener) {
        return IsSubscribed(typeid(Event), listener);
    }

private:
    // What is the same for all events, so that the many files that trigger one compile little. `listener` points to an
    // MMEventListener of the event beside it.
    static void Add(const std::type_info& event, void* listener, Owner owner);
    static void Remove(const std::type_info& event, const void* listener);
    static bool IsSubscribed(const std::type_info& event, const void* listener);
    static void Trigger(const std::type_info& event, const void* record,
                        void (*call)(void* listener, const void* record));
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

#pragma once

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

#include <vector>

namespace vistrel {

// What signals of all kinds share, so that it is compiled once.
class SignalBase {
public:
    void Remove(const Owner& owner);
    void Clear();

protected:
    struct Listener {
        Owner owner;
        bool removed = false;

        bool IsListening() const { return !removed && owner.IsAlive(); }
    };
    using Listeners = std::vector<std::shared_ptr<Listener>>;

    void Add(std::shared_ptr<Listener> listener);

    Listeners listeners;
};

// A list of listeners, called in the order of their arrival. Each ends with its owner. A listener may add and remove
// listeners or destroy the signal; one that throws is logged, and the others are still called.
template <class... Arguments> class Signal : public SignalBase {
public:
    void Add(Owner owner, std::function<void(Arguments...)> callback);
    void Emit(Arguments... arguments) const;

private:
    struct Callback : Listener {
        std::function<void(Arguments...)> call;
    };
};

template <class... Arguments> void Signal<Arguments...>::Add(Owner owner, std::function<void(Arguments...)> callback) {
    SignalBase::Add(std::make_shared<Callback>(Listener{std::move(owner)}, std::move(callback)));
}

template <class... Arguments> void Signal<Arguments...>::Emit(Arguments... arguments) const {
    for (const auto& listener : Listeners(listeners))
        if (listener->IsListening())
            Guard("a listener", [&] { static_cast<const Callback&>(*listener).call(arguments...); });
}

// Most signals have no arguments.
extern template class Signal<>;

} // namespace vistrel

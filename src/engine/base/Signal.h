#pragma once

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

#include <vector>

namespace vistrel {

// A list of listeners, called in the order of their arrival. Each ends with its owner. A listener may add and remove
// listeners or destroy the signal; one that throws is logged, and the others are still called.
template <class... Arguments> class Signal {
public:
    void Add(Owner owner, std::function<void(Arguments...)> callback) {
        std::erase_if(listeners, [](const auto& listener) { return !listener->owner.IsAlive(); });
        listeners.push_back(std::make_shared<Listener>(std::move(owner), std::move(callback)));
    }

    void Remove(const Owner& owner) {
        std::erase_if(listeners, [&](const auto& listener) { return listener->removed = listener->owner == owner; });
    }

    void Clear() {
        for (const auto& listener : std::exchange(listeners, {}))
            listener->removed = true;
    }

    void Emit(Arguments... arguments) const {
        for (const auto& listener : std::vector(listeners))
            if (!listener->removed && listener->owner.IsAlive())
                Guard("a listener", [&] { listener->callback(arguments...); });
    }

private:
    struct Listener {
        Owner owner;
        std::function<void(Arguments...)> callback;
        bool removed = false;
    };

    std::vector<std::shared_ptr<Listener>> listeners;
};

} // namespace vistrel

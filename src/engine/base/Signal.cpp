#include "engine/base/Signal.h"

namespace vistrel {

template class Signal<>;

void SignalBase::Add(std::shared_ptr<Listener> listener) {
    std::erase_if(listeners, [](const auto& old) { return !old->owner.IsAlive(); });
    listeners.push_back(std::move(listener));
}

void SignalBase::Remove(const Owner& owner) {
    std::erase_if(listeners, [&](const auto& listener) { return listener->removed = listener->owner == owner; });
}

void SignalBase::Clear() {
    for (const auto& listener : std::exchange(listeners, {}))
        listener->removed = true;
}

} // namespace vistrel

#pragma once

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

#include <algorithm>
#include <vector>

namespace vistrel::cases {

// Listeners that are called in the order of their arrival. One that is there already is not added again, and each ends
// with its owner.
template <class T> class ListenerList {
public:
    // False when it is there already.
    bool Add(T* listener, Owner owner) {
        std::erase_if(entries, [](const Entry& entry) { return !entry.owner.IsAlive(); });
        if (std::ranges::count(entries, listener, &Entry::listener) > 0)
            return false;
        entries.push_back({listener, std::move(owner)});
        return true;
    }

    // False when it is not there.
    bool Remove(const T* listener) {
        return std::erase_if(entries, [&](const Entry& entry) { return entry.listener == listener; }) > 0;
    }

    void Clear() { entries.clear(); }

    template <class Call> void ForEach(Call call) const {
        for (const Entry& entry : std::vector<Entry>(entries))
            if (entry.owner.IsAlive())
                Guard("a listener", [&] { call(*entry.listener); });
    }

private:
    struct Entry {
        T* listener;
        Owner owner;
    };

    std::vector<Entry> entries;
};

} // namespace vistrel::cases

#pragma once

#include <algorithm>
#include <list>

namespace vistrel::museum {

// Keeps the few values that were asked for last.
template <class Key, class Value> class LRUCache {
public:
    explicit LRUCache(size_t capacity) : capacity(capacity) {}

    template <class Make> Value Get(const Key& key, Make make) {
        if (const auto found = std::ranges::find(entries, key, &Entry::first); found != entries.end())
            entries.splice(entries.begin(), entries, found);
        else
            entries.emplace_front(key, make());
        if (entries.size() > capacity)
            entries.pop_back();
        return entries.front().second;
    }

    void Clear() { entries.clear(); }

private:
    using Entry = std::pair<Key, Value>;

    size_t capacity;
    std::list<Entry> entries;
};

} // namespace vistrel::museum

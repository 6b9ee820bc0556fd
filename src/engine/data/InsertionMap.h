#pragma once

#include "engine/data/Record.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace vistrel {

// A small map that keeps its entries in the order in which they were added, in memory and in its JSON. It answers as
// std::map does, but adding or erasing moves the entries, as in a vector.
template <class Key, class Value> class InsertionMap : private std::vector<std::pair<Key, Value>> {
    using Entries = std::vector<std::pair<Key, Value>>;

public:
    using Entries::begin, Entries::end, Entries::size, Entries::empty, Entries::clear, Entries::erase;
    using typename Entries::const_iterator, typename Entries::iterator, typename Entries::value_type;

    InsertionMap() = default;
    InsertionMap(std::initializer_list<value_type> entries) : Entries(entries) {}
    // Of several entries with one key the first counts. A file may bring far too many to search them all for each.
    template <class Iterator> InsertionMap(Iterator first, Iterator last) {
        for (std::set<Key> keys; first != last; ++first)
            if (keys.insert(first->first).second)
                Entries::push_back(*first);
    }

    iterator find(const Key& key) { return std::ranges::find(begin(), end(), key, &value_type::first); }
    const_iterator find(const Key& key) const { return std::ranges::find(begin(), end(), key, &value_type::first); }
    bool contains(const Key& key) const { return find(key) != end(); }
    Value& at(const Key& key) { return const_cast<Value&>(std::as_const(*this).at(key)); }
    const Value& at(const Key& key) const {
        return contains(key) ? find(key)->second : throw std::out_of_range(Concat("there is no entry ", key));
    }
    Value& operator[](const Key& key) { return emplace(key, {}).first->second; }

    std::pair<iterator, bool> emplace(const Key& key, Value value) {
        if (const iterator found = find(key); found != end())
            return {found, false};
        return {Entries::emplace(end(), key, std::move(value)), true};
    }
    size_t erase(const Key& key) {
        return std::erase_if(static_cast<Entries&>(*this), [&](const value_type& entry) { return entry.first == key; });
    }
};

template <class Key, class Value> constexpr bool detail::isMap<InsertionMap<Key, Value>> = true;

} // namespace vistrel

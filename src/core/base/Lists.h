#pragma once

// For the short lists that saves keep in place of sets.

#include <algorithm>
#include <type_traits>
#include <vector>

namespace vistrel {

template <class T> bool Holds(const std::vector<T>& list, const std::type_identity_t<T>& item) {
    return std::ranges::find(list, item) != list.end();
}

// False when it was there already.
template <class T> bool AddOnce(std::vector<T>& list, const std::type_identity_t<T>& item) {
    const bool isNew = !Holds(list, item);
    if (isNew)
        list.push_back(item);
    return isNew;
}

} // namespace vistrel

#pragma once

#include <functional>
#include <vector>

namespace vistrel {

// The first row of a table for which the test holds, or null.
template <class Rows, class Test> auto FindRow(Rows& rows, Test test) -> decltype(rows.data()) {
    for (auto& row : rows)
        if (std::invoke(test, row))
            return &row;
    return nullptr;
}

// The first row whose field has that value, or null.
template <class Rows, class Field, class Value> auto* FindRow(Rows& rows, Field field, const Value& value) {
    return FindRow(rows, [&](const auto& row) { return row.*field == value; });
}

// The levels of all chapters as one list.
template <class Chapter> auto AllLevels(const std::vector<Chapter>& chapters) {
    decltype(Chapter::levels) levels;
    for (const Chapter& chapter : chapters)
        levels.insert(levels.end(), chapter.levels.begin(), chapter.levels.end());
    return levels;
}

} // namespace vistrel

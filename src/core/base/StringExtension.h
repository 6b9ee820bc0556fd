#pragma once

#include "core/base/GameType.h"

#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

// An asset name such as "12_harbour" is known by its head, "12": the rest may change without harm to saved progress.
struct StringExtension {
    static std::string Head(std::string_view name);
    // Puts the classic puzzles ("CP12") behind the numbered levels.
    static std::string HeadForSort(std::string_view name, GameType gameType);
    static bool EqualsFirst(std::string_view a, std::string_view b, std::string_view separators = "_");
    // The values that are not among the unwanted ones.
    static std::vector<int> Filter(std::vector<int> values, const std::vector<int>& unwanted);
};

} // namespace vistrel

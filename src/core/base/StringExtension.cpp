#include "core/base/StringExtension.h"

#include "engine/base/Strings.h"

#include <algorithm>

namespace vistrel {

std::string StringExtension::Head(std::string_view name) {
    return std::string(name.substr(0, name.find('_')));
}

std::string StringExtension::HeadForSort(std::string_view name, GameType gameType) {
    return gameType == GameType::ClassicPuzzle ? ReplaceAll(Head(name), "CP", "10") : Head(name);
}

bool StringExtension::EqualsFirst(std::string_view a, std::string_view b, std::string_view separators) {
    return a.substr(0, a.find_first_of(separators)) == b.substr(0, b.find_first_of(separators));
}

std::vector<int> StringExtension::Filter(std::vector<int> values, const std::vector<int>& unwanted) {
    std::erase_if(values, [&](int value) { return std::ranges::count(unwanted, value) > 0; });
    return values;
}

} // namespace vistrel

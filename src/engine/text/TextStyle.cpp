#include "engine/text/TextStyle.h"

#include "engine/data/Record.h"

namespace vistrel {

bool ReadJson(const Json& json, TextAlign& value) {
    constexpr std::string_view names[] = {"left", "center", "right", "start"};
    return ReadChoice(json, names, value);
}

bool ReadJson(const Json& json, TextVAlign& value) {
    constexpr std::string_view names[] = {"top", "middle", "bottom"};
    return ReadChoice(json, names, value);
}

bool ReadJson(const Json& json, TextDirection& value) {
    constexpr std::string_view names[] = {"auto", "ltr", "rtl"};
    return ReadChoice(json, names, value);
}

} // namespace vistrel

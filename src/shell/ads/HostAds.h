#pragma once

// The host's own house ads for a list of levels, which it names by a tag. Parsing gives none, and a warning, for a
// broken text; an image that is neither an https address nor a plain file name is emptied.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vistrel {

struct ADData {
    int position = 0;
    std::string name;
    std::string pkg;
    std::string image;
};

// All cards of a list: host message 1001.
struct MsgAd {
    std::string tag;
    std::vector<ADData> adList;

    static std::optional<MsgAd> Parse(std::string_view text);
    std::string ToText() const;
};

// One card: host message 1002, whose state is the slot. Without `adInfo` the card is hidden.
struct MsgAdUpdate {
    std::string tag;
    std::optional<ADData> adInfo;

    static std::optional<MsgAdUpdate> Parse(std::string_view text);
};

} // namespace vistrel

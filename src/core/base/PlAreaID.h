#pragma once

#include <string_view>

namespace vistrel {

// Where in the game the player is, as analytics and ads know it: one area for each mode and festival.
enum class PlAreaID {
    Non = 0,
    Decode = 1,
    FindHide = 2,
    FindObject = 3,
    FindDifferent = 4,
    FindCrazy = 5,
    PVP = 6,
    LimitTime = 7,
    Art = 8,
    Detective = 9,
    Hallows_2021 = 11,
    Christmas_2021 = 12,
    FixGame = 13,
    TurnTable = 14,
    FindLarge = 15,
    FindLargeMid = 16,
    BlackWhite = 17,
    AIFind = 18,
    Del2 = 19,
};

struct AreaInfo {
    std::string_view name;
    std::string_view music; // empty: what plays goes on
    int adScene = 0;        // the host's number for interstitials
};

// All empty for a number beyond the areas.
const AreaInfo& GetAreaInfo(PlAreaID area);

} // namespace vistrel

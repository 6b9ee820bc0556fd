/*
 * Finds the name, music and ad scene of an area in a constant table. The references it returns
 * stay valid for the whole run.
 */
#include "core/base/PlAreaID.h"

namespace vistrel {

const AreaInfo& GetAreaInfo(PlAreaID area) {
    static constexpr AreaInfo unknown;
    // The position of a row is the number of its area, so the unused 10 needs a row too. The last
    // column is independent of it: Detective is row 9 with scene 15.
    static constexpr AreaInfo areas[] = {
        {"Non", "bgm", 0},
        {"Decode", "bgm", 1},
        {"FindHide", "bgm", 2},
        {"FindObject", "bgm", 3},
        {"FindDifferent", "bgm", 4},
        {"FindCrazy", "bgm", 5},
        {"PVP", "bgm", 6},
        {"LimitTime", "bgm", 7},
        {"Art", "museum_bgm2", 8},
        {"Detective", "bgm_detective", 15},
        {"", "", 9}, // no mode has this number, but the host keeps a scene for it
        {"Hallows_2021", "bgm", 10},
        {"Christmas_2021", "bgm_christmas", 11},
        {"FixGame", "", 12},
        {"TurnTable", "", 13},
        {"FindLarge", "", 16},
        {"FindLargeMid", "", 14},
        {"BlackWhite", "", 17},
        {"AIFind", "", 18},
        {"Del2", "bgm", 19},
    };
    // A negative number turns into a huge one here, so a single comparison catches both ends.
    const auto index = static_cast<size_t>(area);
    return index < std::size(areas) ? areas[index] : unknown;
}

} // namespace vistrel

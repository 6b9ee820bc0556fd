#pragma once

namespace vistrel {

// Which window plays a level. Tables, saves and reports hold these numbers.
enum class GameType {
    None = 0,
    Decode = 1,
    FindHide = 2,
    FindObj = 3,
    Different = 4,
    Infinite = 5,
    PvpDifferent = 6,
    LimitTime = 7,
    ClassicPuzzle = 10,
    FixGame = 11,
    BigMap = 12,
};

} // namespace vistrel

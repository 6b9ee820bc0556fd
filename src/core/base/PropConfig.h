#pragma once

#include "core/base/BigNum.h"

#include <string>

namespace vistrel {

// The props that the code knows by name.
struct PropID {
    static constexpr int Timer = 43001;
    static constexpr int Glass = 43002;
    static constexpr int PetCoin = 43003;
    static constexpr int MuseumCoin = 43004;
    static constexpr int MuseumIncomeSeconds = 43007;
    static constexpr int GlassFragment = 43008;
    static constexpr int TimerFragment = 43009;
    static constexpr int FirstLevelPiece = 43010;
    static constexpr int TaskGlassFragment = 43023;
    static constexpr int TaskTimerFragment = 43024;
    static constexpr int Scanner = 43025;
};

// A row of the table of everything that the player can own an amount of.
struct PropConfig {
    static constexpr int petType = 2;
    static constexpr int levelPieceType = 12;
    static constexpr int badgeType = 13;

    int id = 0;
    std::string nameTextId;
    int propType = 0;
    bool isHugeNumber = false; // its amount is a BigNum
    bool isPiece = false;
    std::string propIcon;     // sprite names: on its tile,
    std::string propBareIcon; // and without
    int composeNum = 0;       // how many pieces make a whole
    std::string linkLevelId;  // the level that a set of level pieces opens
    int petId = 0;
};

// One item of the reward window.
struct AcquirePropInfo {
    int id = 0;
    bool isBigNum = false;
    int num = 0;
    BigNum bigNum;
};

} // namespace vistrel

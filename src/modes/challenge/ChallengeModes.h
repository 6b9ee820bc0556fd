#pragma once

#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {

// Each of its three levels has a window of its own.
inline constexpr LevelMode limitTimeMode{
    .name = "LimitTime",
    .gameType = GameType::LimitTime,
    .area = PlAreaID::LimitTime,
    .window = WindowID_LimitTimeMode,
    .titleKey = "Challenge",
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_limitTime; },
};

inline constexpr LevelMode infiniteMode{
    .name = "Infinite",
    .gameType = GameType::Infinite,
    .area = PlAreaID::FindCrazy,
    .window = WindowID_FifthMode,
};

inline constexpr LevelMode raceMode{
    .name = "PvpDifferent",
    .gameType = GameType::PvpDifferent,
    .area = PlAreaID::PVP,
    .window = WindowID_PVPDifferentMode,
    .bundleHead = "pvpdifferentlevel_",
};

} // namespace vistrel::challenge

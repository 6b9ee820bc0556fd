#pragma once

#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

inline constexpr LevelMode fixGameMode{
    .name = "FixGame",
    .gameType = GameType::FixGame,
    .area = PlAreaID::FixGame,
    .window = WindowID_FixGameMode,
    .titleKey = "Mode_FixGame",
    .bundleHead = "fixgame_",
    .previewHead = "fixgameshowing_",
    .sceneHead = "fixGame_",
    .table = LevelStore::Path_FixGameConfig,
    .levels = [] { return LevelStore::I().fixGame.levels; },
    .progress = []() -> ModeProgress& { return LevelStore::I().fixGame.progress; },
    .unlockNextLevel = [] { LevelStore::I().fixGame.UnlockNextLevel(false); },
    .unlockVideo = AdDefine::AD_AcquireFreeLevel_FixGame,
};

} // namespace vistrel

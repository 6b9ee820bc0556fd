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
    .table = LevelTables::Path_FixGameConfig,
    .levels = [] { return LevelStore::I().fixGameConfig; },
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_fixGame; },
    .unlockNextLevel = [](bool autoSave) { LevelStore::I().CheckUnlockNextLevel_FixGame(autoSave); },
    .makesPlayerLevel = true,
    .unlockVideo = AdDefine::AD_AcquireFreeLevel_FixGame,
    .skipTextKey = "FixGame_tips_1",
};

} // namespace vistrel

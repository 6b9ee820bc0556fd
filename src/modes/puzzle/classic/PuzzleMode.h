#pragma once

#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

// Its levels stand in the list of decode, and are saved there.
inline constexpr LevelMode classicPuzzleMode{
    .name = "ClassicPuzzle",
    .gameType = GameType::ClassicPuzzle,
    .area = PlAreaID::Decode,
    .window = WindowID_ClassicPuzzleGameMode,
    .bundleHead = "classicpuzzle_",
    .previewHead = "classicpuzzleshowing_",
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_decode; },
    .unlockNextLevel = [] { LevelStore::I().CheckUnlockNextLevel_Decode(false); },
    .makesPlayerLevel = false, // for the second time
    .isOpenedByLists = true,
    .unlockVideo = AdDefine::AD_UnlockDecodeLevel,
};

} // namespace vistrel

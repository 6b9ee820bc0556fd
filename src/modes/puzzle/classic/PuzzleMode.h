#pragma once

#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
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
    .unlockNextLevel = [](bool autoSave) { LevelStore::I().CheckUnlockNextLevel_Decode(autoSave); },
    .isOpenedByLists = true,
};

} // namespace vistrel

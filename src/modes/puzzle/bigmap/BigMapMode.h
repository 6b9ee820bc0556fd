#pragma once

#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

inline constexpr LevelMode bigMapMode{
    .name = "BigMap",
    .gameType = GameType::BigMap,
    .area = PlAreaID::FindObject,
    .window = WindowID_BigMapMode,
    .titleKey = "ClassicMap_Title",
    .bundleHead = "bigmap_",
    .previewHead = "bigmap_",
    .sceneHead = "bigmapdata_",
    .levels = [] { return LevelStore::I().bigMapConfig; },
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_BigMap; },
    .unlockNextLevel = [] { LevelStore::I().CheckUnlockNextLevel_BigMap(false); },
};

} // namespace vistrel

#pragma once

#include "core/base/Search.h"
#include "core/config/LevelMode.h"
#include "core/config/LevelStore.h"
#include "shell/ads/AdDefine.h"
#include "shell/player/TaskConfig.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

inline constexpr LevelMode findObjMode{
    .name = "FindObj",
    .gameType = GameType::FindObj,
    .area = PlAreaID::FindObject,
    .window = WindowID_SixthMode,
    .titleKey = "Mode4",
    .bundleHead = "findobjlevel_",
    .previewHead = "findobjshowing_",
    .levels = [] { return LevelStore::I().findObjConfig; },
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_findObj; },
    .unlockNextLevel = [] { LevelStore::I().CheckUnlockNextLevel_FindObj(false); },
    .makesPlayerLevel = false,
    .isOpenedByLists = true,
    .unlockVideo = AdDefine::AD_UnlockObjLevel,
};

inline constexpr LevelMode findHideMode{
    .name = "FindHide",
    .gameType = GameType::FindHide,
    .area = PlAreaID::FindHide,
    .window = WindowID_FourthMode,
    .titleKey = "Mode1",
    .bundleHead = "findhidelevel_",
    .previewHead = "findhideshowing_",
    .levels = [] { return AllLevels(LevelStore::I().findHideConfig); },
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_findHide; },
    .unlockNextLevel = [] { LevelStore::I().CheckUnlockNextLevel_FindHide(false); },
    .isOpenedByLists = true,
    .unlockVideo = AdDefine::AD_UnlockHideLevel,
    .unlockTask = TaskTarget::FindHideOpened,
};

inline constexpr LevelMode differentMode{
    .name = "Different",
    .gameType = GameType::Different,
    .area = PlAreaID::FindDifferent,
    .window = WindowID_EighthMode,
    .titleKey = "Mode2",
    .bundleHead = "differentlevel_",
    .previewHead = "differentshowing_",
    .levels = [] { return LevelStore::I().differentConfig; },
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_different; },
    .unlockNextLevel = [] { LevelStore::I().CheckUnlockNextLevel_Different(false); },
    .isOpenedByLists = true,
    .unlockVideo = AdDefine::AD_UnlockDifferentLevel,
};

inline constexpr LevelMode decodeMode{
    .name = "Decode",
    .gameType = GameType::Decode,
    .area = PlAreaID::Decode,
    .window = WindowID_SeventhMode,
    .titleKey = "Mode3",
    .bundleHead = "decodelevel_",
    .previewHead = "decodeshowing_",
    .sceneHead = "deceodedata_",
    .levels = [] { return AllLevels(LevelStore::I().decodeConfig); },
    .progress = []() -> ModeProgress& { return LevelStore::I().levelInfos_decode; },
    .unlockNextLevel = [] { LevelStore::I().CheckUnlockNextLevel_Decode(false); },
    .isOpenedByLists = true,
    .unlockVideo = AdDefine::AD_UnlockDecodeLevel,
};

// Both festivals share a save. Their levels are played in the windows of decode and of the puzzle.
inline constexpr LevelMode festivalMode{
    .name = "Festival",
    .progress = []() -> ModeProgress& { return LevelStore::I().festivalInfos; },
    .unlockVideo = AdDefine::AD_UnlockDecodeLevel,
};

} // namespace vistrel

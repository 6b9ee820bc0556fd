#include "modes/level/DecodeSequence.h"

#include "core/config/LevelStore.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

bool IsFestival(const LevelContextData& level) {
    return level.modeType == FestivalChapterConfig::halloween || level.modeType == FestivalChapterConfig::christmas;
}

LevelSave SaveOf(const LevelContextData& level) {
    LevelStore& store = LevelStore::I();
    const auto& saves = IsFestival(level) ? store.festivalInfos : store.levelInfos_decode;
    const auto unlockNextLevel =
        level.modeType == FestivalChapterConfig::halloween   ? &LevelStore::CheckUnlockNextLevel_Halloween
        : level.modeType == FestivalChapterConfig::christmas ? &LevelStore::CheckUnlockNextLevel_Christmas
                                                             : &LevelStore::CheckUnlockNextLevel_Decode;
    return {saves.Find(level.assetName), [&saves] { saves.Write(); },
            [&store, unlockNextLevel] { (store.*unlockNextLevel)(false); }};
}

DecodeStep DecodeStep::After(const LevelContextData& level) {
    const LevelStore& store = LevelStore::I();
    const int nextID = level.levelID + 1;
    const bool isHalloween = level.modeType == FestivalChapterConfig::halloween;
    bool isFestival = IsFestival(level);
    const NormalLevelConfig* next = !isFestival   ? store.GetWebAssetConfig_Decode(nextID)
                                    : isHalloween ? store.GetWebAssetConfig_Halloween(nextID)
                                                  : store.GetWebAssetConfig_Christmas(nextID);
    DecodeStep step;
    int modeType = level.modeType;
    // After a festival's last level, the player is led back to the ordinary ones.
    if (isFestival && !next) {
        const LevelStore::DecodeEntry open = store.GetFirstUnPassedDecodeLevelInfo();
        next = open ? store.GetWebAssetConfig_Decode(open->levelName) : nullptr;
        modeType = 0;
        isFestival = false;
        step.endsAtMenu = true;
    }

    const auto& saves = isFestival ? store.festivalInfos : store.levelInfos_decode;
    const LevelStore::DecodeEntry info = next ? saves.Find(next->assetName) : nullptr;
    if (!info || !info->unlockLevel || (info->gameType > GameType::Decode && !IsPuzzle(info->gameType)))
        return step;
    step.level = LevelContextData{.levelID = next->levelID, .assetName = next->assetName, .modeType = modeType};
    if (!isFestival)
        step.level->chapterID = store.GetWebAssetConfig_DecodeChapter(next->assetName);
    if (IsPuzzle(info->gameType))
        step.window = WindowID_ClassicPuzzleGameMode;
    return step;
}

void DecodeStep::Take(const Action& returnToList) const {
    if (level) {
        UICenterMasterManager::I().HideAllShownWindow(true);
        UICenterMasterManager::I().ShowWindow(window, *level);
    } else if (endsAtMenu) {
        GameCenterController::I().ReturnToMenuWindow();
    } else {
        returnToList();
    }
}

} // namespace vistrel

#include "modes/level/DecodeSequence.h"

#include "core/base/ABTests.h"
#include "core/config/ConfigurationManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

DecodeStep DecodeStep::After(const LevelContextData& level) {
    const ConfigurationManager& config = ConfigurationManager::I();
    const int nextID = level.levelID + 1;
    const bool isHalloween = level.modeType == FestivalChapterConfig::halloween;
    bool isFestival = isHalloween || level.modeType == FestivalChapterConfig::christmas;
    const NormalLevelConfig* next = !isFestival   ? config.GetWebAssetConfig_Decode(nextID)
                                    : isHalloween ? config.GetWebAssetConfig_Halloween(nextID)
                                                  : config.GetWebAssetConfig_Christmas(nextID);
    DecodeStep step;
    int modeType = level.modeType;
    // After a festival's last level, the player is led back to the ordinary ones.
    if (isFestival && !next && ABTest_018::ContainGotoNextUnpassLevel()) {
        const LevelStore::DecodeEntry open = config.GetFirstUnPassedDecodeLevelInfo();
        next = open ? config.GetWebAssetConfig_Decode(open->levelName) : nullptr;
        modeType = 0;
        isFestival = false;
        step.endsAtMenu = true;
    } else if (isFestival && !next) {
        step.endsAtMenu = ABTest_018::ContainGotoMenu();
    }

    const auto& saves = isFestival ? config.festivalInfos : config.levelInfos_decode;
    const LevelStore::DecodeEntry info = next ? saves.Find(next->assetName) : nullptr;
    if (!info || !info->unlockLevel || (info->gameType > GameType::Decode && !IsPuzzle(info->gameType)))
        return step;
    step.level = LevelContextData{.levelID = next->levelID, .assetName = next->assetName, .modeType = modeType};
    if (!isFestival)
        step.level->chapterID = config.GetWebAssetConfig_DecodeChapter(next->assetName);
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

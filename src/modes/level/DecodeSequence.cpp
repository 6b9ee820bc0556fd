#include "modes/level/DecodeSequence.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/config/ConfigurationManager.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

bool IsFestival(const LevelContextData& level) {
    return level.modeType == FestivalChapterConfig::halloween || level.modeType == FestivalChapterConfig::christmas;
}

} // namespace

int NumberAfter(const LevelContextData& level) {
    for (const DecodeChapterConfig& chapter : ConfigurationManager::I().decodeConfig) {
        if (IsFestival(level) || !FindRow(chapter.levels, &NormalLevelConfig::levelID, level.levelID))
            continue;
        const auto isLater = [&](const NormalLevelConfig& other) { return other.levelID > level.levelID; };
        if (const NormalLevelConfig* next = FindRow(chapter.levels, isLater))
            return next->levelID;
    }
    return level.levelID + 1;
}

DecodeStep DecodeStep::After(const LevelContextData& level) {
    const ConfigurationManager& config = ConfigurationManager::I();
    const int nextID = NumberAfter(level);
    const bool isHalloween = level.modeType == FestivalChapterConfig::halloween;
    bool isFestival = IsFestival(level);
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

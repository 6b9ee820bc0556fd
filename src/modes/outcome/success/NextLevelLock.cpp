#include "modes/outcome/success/NextLevelLock.h"

#include "core/base/ABTests.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr int firstLockedChapter = 3;

// Null for an area that is no festival.
const std::vector<NormalLevelConfig>* FestivalLevels(PlAreaID area) {
    if (area == PlAreaID::Hallows_2021)
        return &ConfigurationManager::I().halloweenLevelConfig;
    return area == PlAreaID::Christmas_2021 ? &ConfigurationManager::I().christmasLevelConfig : nullptr;
}

const NormalLevelConfig* FindLevel(PlAreaID area, int levelID) {
    const ConfigurationManager& config = ConfigurationManager::I();
    switch (area) {
    case PlAreaID::Hallows_2021:
        return config.GetWebAssetConfig_Halloween(levelID);
    case PlAreaID::Christmas_2021:
        return config.GetWebAssetConfig_Christmas(levelID);
    case PlAreaID::Decode:
        return config.GetWebAssetConfig_Decode(levelID);
    default:
        return nullptr;
    }
}

} // namespace

bool NextLevelLock::IsLocked() const {
    const NormalLevelConfig* level = FindLevel(area, nextLevelID);
    if (!level || !ABTest_012::ContainDecodeThirdChUnlcok_3())
        return false;

    const ConfigurationManager& config = ConfigurationManager::I();
    LevelStore::DecodeEntry info;
    if (FestivalLevels(area))
        info = config.GetWebLevelInfo_FestivalForName(level->assetName);
    else if (SystemDefine::I().CurrentGameType == GameType::Decode &&
             config.GetWebAssetConfig_DecodeChapter(level->assetName) >= firstLockedChapter)
        info = config.GetWebLevelInfo_DecodeForName(level->assetName);
    return info && !info->unlockLevel;
}

bool NextLevelLock::EndsFestival() const {
    const std::vector<NormalLevelConfig>* levels = FestivalLevels(area);
    return levels && !levels->empty() && levels->back().levelID < nextLevelID;
}

std::string NextLevelLock::AssetName() const {
    const NormalLevelConfig* level = FindLevel(area, nextLevelID);
    return level ? level->assetName : "";
}

std::string NextLevelLock::Title() const {
    const NormalLevelConfig* level = FindLevel(area, nextLevelID);
    return level ? Concat(nextLevelID, ". ", GameUtility::GetText(level->levelName)) : "";
}

void NextLevelLock::UnlockNextLevel() const {
    const NormalLevelConfig* level = FindLevel(area, nextLevelID);
    if (level && FestivalLevels(area))
        ConfigurationManager::I().UnlockLevel_Festival(level->assetName, true);
    else if (level)
        ConfigurationManager::I().UnlockLevel_Decode(level->assetName, true);
}

} // namespace vistrel

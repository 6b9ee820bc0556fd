#include "modes/outcome/success/NextLevelLock.h"

#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {
namespace {

constexpr int firstLockedChapter = 3;

// Null for an area that is no festival.
const std::vector<NormalLevelConfig>* FestivalLevels(PlAreaID area) {
    if (area == PlAreaID::Hallows_2021)
        return &LevelStore::I().halloweenLevelConfig;
    return area == PlAreaID::Christmas_2021 ? &LevelStore::I().christmasLevelConfig : nullptr;
}

const NormalLevelConfig* FindLevel(PlAreaID area, int levelID) {
    const LevelStore& store = LevelStore::I();
    switch (area) {
    case PlAreaID::Hallows_2021:
        return store.GetWebAssetConfig_Halloween(levelID);
    case PlAreaID::Christmas_2021:
        return store.GetWebAssetConfig_Christmas(levelID);
    case PlAreaID::Decode:
        return store.GetWebAssetConfig_Decode(levelID);
    default:
        return nullptr;
    }
}

} // namespace

bool NextLevelLock::IsLocked() const {
    const NormalLevelConfig* level = FindLevel(area, nextLevelID);
    if (!level)
        return false;

    const LevelStore& store = LevelStore::I();
    LevelStore::DecodeEntry info;
    if (FestivalLevels(area))
        info = store.GetWebLevelInfo_FestivalForName(level->assetName);
    else if (SystemDefine::I().CurrentGameType == GameType::Decode &&
             store.GetWebAssetConfig_DecodeChapter(level->assetName) >= firstLockedChapter)
        info = store.GetWebLevelInfo_DecodeForName(level->assetName);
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
    return level ? Concat(nextLevelID, ".", GameUtility::GetText(level->levelName)) : "";
}

void NextLevelLock::UnlockNextLevel() const {
    const NormalLevelConfig* level = FindLevel(area, nextLevelID);
    if (level && FestivalLevels(area))
        LevelStore::I().UnlockLevel_Festival(level->assetName, true);
    else if (level)
        LevelStore::I().UnlockLevel_Decode(level->assetName, true);
}

} // namespace vistrel

#include "modes/finding/festivals/Festival.h"

#include "core/base/KeyValueUtils.h"
#include "core/config/FestivalHelper.h"
#include "core/config/LevelStore.h"
#include "core/content/ResourcesUtils.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

const Festival Festival::halloween{.modeType = FestivalChapterConfig::halloween,
                                   .name = "halloween",
                                   .window = WindowID_HalloweenThemeWindow,
                                   .videoId = AdDefine::AD_Halloween,
                                   .titleKey = "Halloween_tips_6",
                                   .freeKey = FestivalHelper::HalloweenFreeKey,
                                   .countdownCompleteKey = "HalloweenCoutDownComplete",
                                   .watchedKey = "HalloweenWatchedADKey"};

const Festival Festival::christmas{.modeType = FestivalChapterConfig::christmas,
                                   .name = "christmas",
                                   .window = WindowID_ChristmasThemeWindow,
                                   .videoId = AdDefine::AD_Christmas,
                                   .titleKey = "Christmas_tips_10",
                                   .freeKey = FestivalHelper::ChristmasFreeKey,
                                   .countdownCompleteKey = "ChristmasCoutDownComplete",
                                   .watchedKey = FestivalHelper::WatchedADKey};

const Festival* Festival::OfModeType(int modeType) {
    return modeType == halloween.modeType ? &halloween : modeType == christmas.modeType ? &christmas : nullptr;
}

const std::vector<NormalLevelConfig>& Festival::Table() const {
    return IsChristmas() ? LevelStore::I().christmasLevelConfig : LevelStore::I().halloweenLevelConfig;
}

std::vector<LevelItemData> Festival::ReadLevels() const {
    std::vector<LevelItemData> levels;
    for (const NormalLevelConfig& row : Table()) {
        const bool isScene = row.gameType == GameType::Decode;
        if (!isScene && row.gameType != GameType::ClassicPuzzle)
            continue;
        LevelItemData& level = levels.emplace_back();
        level.ResetConfig(0, isScene ? ResourcesUtils::GroupType_Decode : ResourcesUtils::GroupType_ClassicPuzzle, row);
        level.modeType = modeType;
        if (const auto info = LevelStore::I().GetWebLevelInfo_FestivalForName(row.assetName))
            level.ChangeInfo(info->unlockLevel, info->passLevel, info->starCount, GameUtility::GetText(row.levelName),
                             info->packageAcquired, false);
    }
    return levels;
}

void Festival::Visit() const {
    if (IsChristmas()) {
        FestivalHelper::SetFirstEnterChristmasWindowTime();
        FestivalHelper::CheckChristmasUnlock();
    }
    // Halloween is free from the first visit on.
    if (!IsChristmas() && KeyValueUtils::GetInt(countdownCompleteKey) != 1)
        CompleteCountdown();
}

void Festival::CheckUnlockNextLevel() const {
    LevelStore& store = LevelStore::I();
    if (!IsChristmas())
        return store.CheckUnlockNextLevel_Halloween(true);
    store.CheckUnlockNextLevel_Christmas(true);
    FestivalHelper::OpenDueChristmasLevels();
}

int64_t Festival::SecondsUntilFree() const {
    return IsChristmas() ? FestivalHelper::CheckChristmasUnlock() : 0;
}

void Festival::CompleteCountdown() const {
    KeyValueUtils::SetInt(freeKey, 1);
    KeyValueUtils::SetInt(countdownCompleteKey, 1);
    for (const NormalLevelConfig& row : Table())
        if (row.levelID == 1 || KeyValueUtils::GetInt(watchedKey) == 1)
            LevelStore::I().UnlockLevel_Festival(row.assetName, true);
}

std::optional<int64_t> Festival::SecondsUntilOpen(const LevelItemData& level) const {
    if (!IsChristmas() || KeyValueUtils::GetInt(freeKey) != 1 || level.m_Unlock || !level.m_Free ||
        FestivalHelper::IsUpdatedBeforeChristmas())
        return {};
    return FestivalHelper::SecondsUntilChristmasLevel(level.m_LevelID);
}

void Festival::PayVideo(int levelID) const {
    for (const NormalLevelConfig& row : Table())
        if (row.levelID == levelID)
            LevelStore::I().UnlockLevel_Festival(row.assetName, true);
    if (!KeyValueUtils::HasKey(watchedKey))
        KeyValueUtils::SetInt(watchedKey, 1);
    if (std::ranges::all_of(ReadLevels(), &LevelItemData::m_Unlock)) {
        KeyValueUtils::SetInt(freeKey, 1);
        KeyValueUtils::SetInt(countdownCompleteKey, 1);
    }
}

} // namespace vistrel

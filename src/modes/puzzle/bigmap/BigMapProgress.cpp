#include "modes/puzzle/bigmap/BigMapProgress.h"

#include "core/base/ABTests.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "core/config/LevelStore.h"
#include "engine/data/Files.h"
#include "modes/level/StarRule.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TurnTableHelper.h"

namespace vistrel {

BigMapProgress::BigMapProgress(const std::string& assetName)
    : assetName(assetName), _bigMapInfo(LevelStore::I().GetWebLevelInfo_BigMapForName(assetName)),
      isKept(_bigMapInfo != nullptr) {
    if (!isKept) {
        Log::Warning("The map ", assetName, " has no saved progress");
        _bigMapInfo = std::make_shared<NormalLevelInfo>();
    }
    if (const BigMapPassCondition* row = FindRow(LevelStore::I().bigMapPassLevelConfig, &BigMapPassCondition::levelID,
                                                 StringExtension::Head(assetName)))
        _passConfig = *row;
}

std::string BigMapProgress::ScenePath() const {
    return isKept && files::IsPlainName(assetName) ? PathUtilsEx::MapDir() + "/bigmapdata_" + assetName : "";
}

void BigMapProgress::Write() const {
    if (isKept)
        LevelStore::I().WriteBigMapInfo();
}

void BigMapProgress::Restart() {
    _bigMapInfo->foundClips.clear();
}

void BigMapProgress::Begin(std::vector<int> ids) {
    goalIds = std::move(ids);
    CheckLevel();
    Write();
}

bool BigMapProgress::TakeFirstEntry() {
    if (std::exchange(_bigMapInfo->sendAdjust_enter, true))
        return false;
    Write();
    return true;
}

bool BigMapProgress::IsFound(int id) const {
    return std::ranges::count(_bigMapInfo->foundClips, id) > 0;
}

// A save may hold ids that a newer edition of the map no longer has.
int BigMapProgress::FoundCount() const {
    return std::ranges::count_if(goalIds, [this](int id) { return IsFound(id); });
}

void BigMapProgress::RecordFind(int id) {
    _bigMapInfo->foundClips.push_back(id);
    CheckLevel();
    Write();
}

int BigMapProgress::Level() const {
    const int found = FoundCount();
    const int all = _passConfig.fourValue < 0 ? GoalCount() : _passConfig.fourValue;
    const int thresholds[] = {_passConfig.oneValue, _passConfig.twoValue, _passConfig.threeValue, all};
    int level = _bigMapInfo->passLevel ? completed : 0;
    while (level < completed && found >= thresholds[level])
        ++level;
    return level;
}

int BigMapProgress::TargetOf(int level) const {
    const int last = _passConfig.fourValue >= 1 ? _passConfig.fourValue : GoalCount();
    const int targets[] = {_passConfig.oneValue, _passConfig.twoValue, _passConfig.threeValue, last, GoalCount()};
    return targets[level];
}

void BigMapProgress::CheckLevel() {
    if (Level() < completed)
        return;
    const int stars = ABTest_025::NeedGetAll() ? StarRule::maxStars : ABTest_025::GetStar(FoundCount());
    const int gained = stars - std::exchange(_bigMapInfo->starCount, stars);
    TurnTableHelper::AddStars(gained);
    if (!std::exchange(_bigMapInfo->passLevel, true) && isKept) {
        PlayerDataHelper::AddBigMapCompleteNum();
        LevelStore::I().CheckUnlockNextLevel_BigMap(true);
    }
}

} // namespace vistrel

#include "modes/puzzle/bigmap/BigMapProgress.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "modes/level/StarRule.h"
#include "modes/puzzle/bigmap/BigMapMode.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel {

BigMapProgress::BigMapProgress(const std::string& assetName)
    : SceneProgress(bigMapMode, assetName, bigMapMode.SaveOf(assetName)) {
    if (const BigMapPassCondition* row = FindRow(LevelStore::I().bigMapPassLevelConfig, &BigMapPassCondition::levelID,
                                                 StringExtension::Head(assetName)))
        _passConfig = *row;
}

void BigMapProgress::Begin(std::vector<int> ids) {
    goalIds = std::move(ids);
    CheckLevel();
    Write();
}

bool BigMapProgress::TakeFirstEntry() {
    if (std::exchange(save.info->sendAdjust_enter, true))
        return false;
    Write();
    return true;
}

// A save may hold ids that a newer edition of the map no longer has.
int BigMapProgress::FoundCount() const {
    return std::ranges::count_if(goalIds, [this](int id) { return IsFound(id); });
}

void BigMapProgress::RecordFind(int id) {
    save.info->foundClips.push_back(id);
    CheckLevel();
    Write();
}

int BigMapProgress::Level() const {
    const int found = FoundCount();
    const int all = _passConfig.fourValue < 0 ? GoalCount() : _passConfig.fourValue;
    const int thresholds[] = {_passConfig.oneValue, _passConfig.twoValue, _passConfig.threeValue, all};
    int level = save.info->passLevel ? completed : 0;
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
    int stars = ABTest_025::GetStar(FoundCount());
    if constexpr (ABTest_025::NeedGetAll())
        stars = StarRule::maxStars;
    AwardStars(stars);
    if (!std::exchange(save.info->passLevel, true) && isKept) {
        PlayerDataHelper::AddBigMapCompleteNum();
        save.unlockNextLevel();
    }
}

} // namespace vistrel

#include "modes/puzzle/fixgame/FixGameProgress.h"

#include "core/base/Lists.h"
#include "engine/base/Random.h"
#include "modes/puzzle/fixgame/FixGameMode.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel {

FixGameProgress::FixGameProgress(const std::string& assetName)
    : HintedProgress(fixGameMode, assetName, fixGameMode.SaveOf(assetName)) {}

StarRule FixGameProgress::Rule() const {
    return {.maxClipCount = static_cast<int>(targetDic.size()), .oneStarRemianCount = 3, .twoStarRemianCount = 1};
}

void FixGameProgress::AddGoal(int id, const std::string& name) {
    const auto pair = std::ranges::find(targetDic, name, &Pair::name);
    if (pair == targetDic.end())
        targetDic.push_back({name, {id}});
    else
        pair->ids.push_back(id);
}

void FixGameProgress::Begin() {
    save.info->sendAdjust_enter = true;
    SetStarImage();
    Write();
}

const FixGameProgress::Pair* FixGameProgress::PairOf(int id) const {
    const auto found = std::ranges::find_if(targetDic, [id](const Pair& pair) { return Holds(pair.ids, id); });
    return found == targetDic.end() ? nullptr : &*found;
}

bool FixGameProgress::IsFound(const Pair& pair) const {
    return std::ranges::any_of(pair.ids, [this](int id) { return SceneProgress::IsFound(id); });
}

int FixGameProgress::FoundCount() const {
    return std::ranges::count_if(targetDic, [this](const Pair& pair) { return IsFound(pair); });
}

void FixGameProgress::RecordFind(int id, const std::string& spriteName) {
    save.info->foundClips.push_back(id);
    AddOnce(save.info->foundClipsCache, id);
    ReportFind(spriteName);
    SetStarImage();
    if (!save.info->passLevel && FoundCount() >= Rule().GetClipCountByStar(1))
        Pass();
    Write();
}

// The saved stars are those of the current run, so a restart takes them back.
void FixGameProgress::SetStarImage() {
    const int stars = FoundCount() > 0 ? Rule().StarsFor(FoundCount()) : 0;
    PlayerDataHelper::AddStars(stars - std::exchange(save.info->starCount, stars));
}

void FixGameProgress::Skip() {
    Pass();
    Write();
}

std::string FixGameProgress::GetRandomTipTag() const {
    const auto rank = [this](const Pair& pair) { return std::pair(IsFound(pair), IsTipUnlocked(pair.name)); };
    const Pair& best = *std::ranges::min_element(targetDic, {}, rank);
    if (!IsFound(best) || !IsTipUnlocked(best.name))
        return best.name;
    const std::vector<std::string>& paid = Entry().unlockTips;
    return paid[Random::Range(0, static_cast<int>(paid.size()))];
}

} // namespace vistrel

#include "modes/puzzle/fixgame/FixGameProgress.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "host/VexelAgent.h"
#include "shell/player/TurnTableHelper.h"

namespace vistrel {

FixGameProgress::FixGameProgress(const std::string& assetName)
    : assetName(assetName), info(LevelStore::I().GetWebLevelInfo_FixGameForName(assetName)), isKept(info != nullptr) {
    if (!isKept) {
        Log::Warning("The level ", assetName, " has no saved progress");
        info = std::make_shared<DecodeLevelInfo>();
    }
}

std::string FixGameProgress::ScenePath() const {
    return isKept && files::IsPlainName(assetName) ? PathUtilsEx::MapDir() + "/fixGame_" + assetName : "";
}

void FixGameProgress::Write() const {
    if (isKept)
        LevelStore::I().WriteFixGameInfo();
}

StarRule FixGameProgress::Rule() const {
    return {.maxClipCount = static_cast<int>(targetDic.size()), .oneStarRemianCount = 3, .twoStarRemianCount = 1};
}

void FixGameProgress::Restart() {
    info->foundClips.clear();
    KeyValueUtils::SetInt(OrderKey(), 0);
    FreeAll();
}

void FixGameProgress::AddGoal(int id, const std::string& name) {
    const auto pair = std::ranges::find(targetDic, name, &Pair::name);
    if (pair == targetDic.end())
        targetDic.push_back({name, {id}});
    else
        pair->ids.push_back(id);
}

void FixGameProgress::Begin() {
    info->sendAdjust_enter = true;
    SetStarImage();
    Write();
}

// Repairs

const FixGameProgress::Pair* FixGameProgress::PairOf(int id) const {
    const auto found =
        std::ranges::find_if(targetDic, [id](const Pair& pair) { return std::ranges::count(pair.ids, id) > 0; });
    return found == targetDic.end() ? nullptr : &*found;
}

bool FixGameProgress::IsFound(const Pair& pair) const {
    return std::ranges::find_first_of(pair.ids, info->foundClips) != pair.ids.end();
}

int FixGameProgress::FoundCount() const {
    return std::ranges::count_if(targetDic, [this](const Pair& pair) { return IsFound(pair); });
}

void FixGameProgress::RecordFind(int id, const std::string& spriteName) {
    info->foundClips.push_back(id);
    AddOnce(info->foundClipsCache, id);
    const int order = KeyValueUtils::GetInt(OrderKey()) + 1;
    KeyValueUtils::SetInt(OrderKey(), order);
    PlReportHelper::LevelStepReport(IsTipUnlocked(spriteName) ? PlReportHelper::Tools : PlReportHelper::Normal,
                                    spriteName, order);
    SetStarImage();
    if (!info->passLevel && FoundCount() >= Rule().GetClipCountByStar(1))
        Pass();
    Write();
}

// The saved stars are those of the current run, so a restart takes them back.
void FixGameProgress::SetStarImage() {
    const int stars = FoundCount() > 0 ? Rule().StarsFor(FoundCount()) : 0;
    const int gained = stars - std::exchange(info->starCount, stars);
    TurnTableHelper::AddStars(gained);
}

void FixGameProgress::Pass() {
    info->passLevel = true;
    VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
    LevelStore::I().CheckUnlockNextLevel_FixGame(false);
}

void FixGameProgress::Skip() {
    Pass();
    Write();
}

// Hints

std::string FixGameProgress::GetRandomTipTag() const {
    const auto rank = [this](const Pair& pair) { return std::pair(IsFound(pair), IsTipUnlocked(pair.name)); };
    const Pair& best = *std::ranges::min_element(targetDic, {}, rank);
    if (!IsFound(best))
        return best.name;
    const std::vector<std::string>& paid = info->unlockTips;
    return paid.empty() ? "" : paid[Random::Range(0, static_cast<int>(paid.size()))];
}

bool FixGameProgress::IsTipUnlocked(const std::string& name) const {
    return std::ranges::count(info->unlockTips, name) > 0;
}

void FixGameProgress::UnlockTip(const std::string& name) {
    info->unlockTips.push_back(name);
    Write();
}

// Forbidden goals

bool FixGameProgress::IsForbidden(int id) const {
    return std::ranges::count(info->forbidItem, id) > 0;
}

void FixGameProgress::Forbid(int id) {
    info->forbidItem.push_back(id);
    Write();
}

void FixGameProgress::FreeAll() {
    info->forbidItem.clear();
    Write();
}

} // namespace vistrel

#include "modes/scenes/goals/SceneProgress.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Files.h"
#include "host/VexelAgent.h"
#include "shell/player/PlayerDataHelper.h"

namespace vistrel::scenes {

SceneProgress::SceneProgress(const LevelMode& mode, const std::string& assetName, const LevelSave& known)
    : mode(mode), assetName(assetName), save(known.ToPlay(assetName)), isKept(known.info != nullptr) {}

bool SceneProgress::IsFound(int id) const {
    return Holds(save.info->foundClips, id);
}

std::string SceneProgress::ScenePath() const {
    return isKept && files::IsPlainName(assetName) ? Concat(PathUtilsEx::MapDir(), '/', mode.sceneHead, assetName) : "";
}

void SceneProgress::Restart() {
    save.info->foundClips.clear();
    Write();
}

int SceneProgress::AwardStars(int stars) {
    const int gained = std::max(0, stars - save.info->starCount);
    save.info->starCount += gained;
    PlayerDataHelper::AddStars(gained);
    return gained;
}

void SceneProgress::Pass() {
    hasPassed = save.info->passLevel = true;
    VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
    save.unlockNextLevel();
}

// Hints and forbidden goals

void HintedProgress::Restart() {
    Entry().forbidItem.clear();
    KeyValueUtils::SetInt(OrderKey(), 0);
    SceneProgress::Restart();
}

bool HintedProgress::IsTipUnlocked(const std::string& name) const {
    return Holds(Entry().unlockTips, name);
}

void HintedProgress::UnlockTip(const std::string& name) {
    if (AddOnce(Entry().unlockTips, name))
        Write();
}

bool HintedProgress::IsForbidden(int id) const {
    return Holds(Entry().forbidItem, id);
}

void HintedProgress::Forbid(int id) {
    if (AddOnce(Entry().forbidItem, id))
        Write();
}

void HintedProgress::FreeAll() {
    Entry().forbidItem.clear();
    Write();
}

std::string HintedProgress::OrderKey() const {
    return Concat(mode.name, "_GoalItemOrder_", assetName);
}

void HintedProgress::ReportFind(const std::string& name) const {
    const int order = KeyValueUtils::GetInt(OrderKey()) + 1;
    KeyValueUtils::SetInt(OrderKey(), order);
    PlReportHelper::LevelStepReport(IsTipUnlocked(name) ? PlReportHelper::Tools : PlReportHelper::Normal, name, order);
}

} // namespace vistrel::scenes

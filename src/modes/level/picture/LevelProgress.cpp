#include "modes/level/picture/LevelProgress.h"

#include "core/base/Lists.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "host/VexelAgent.h"
#include "modes/level/picture/PictureTraits.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

LevelProgress::LevelProgress(const PictureTraits& traits, const LevelContextData& level, StarRule rule,
                             const std::vector<int>& targetIDs)
    : traits(traits), chapterID(level.chapterID), levelID(level.levelID), rule(rule),
      save((traits.saveOf ? traits.saveOf(level) : traits.mode.SaveOf(level.assetName)).ToPlay(level.assetName)) {
    std::vector<int> found;
    for (const int id : save.info->foundClips)
        if (!level.restart && Holds(targetIDs, id) && !Holds(found, id))
            found.push_back(id);
    save.info->foundClips = std::move(found);
    save.info->sendAdjust_enter = true;
    starsAtOpening = save.info->starCount;
    Settle();
}

void LevelProgress::RecordFind(int id) {
    if (IsFound(id))
        return;
    if (!Holds(save.info->foundClipsCache, id)) {
        save.info->foundClipsCache.push_back(id);
        if (traits.countsForTasks)
            TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound);
    }
    save.info->foundClips.push_back(id);
    Settle();
}

void LevelProgress::Settle() {
    AwardStars(rule.StarsFor(FoundCount()));
    if (!save.info->passLevel && FoundCount() >= rule.GetClipCountByStar(1))
        Pass();
    save.write();
}

void LevelProgress::AwardStars(int stars) {
    const int gained = stars - save.info->starCount;
    if (gained <= 0)
        return;
    save.info->starCount = stars;
    TaskHelper::UpdateTaskProcess(traits.threeStarTask);
    if (traits.countsForTasks)
        TaskHelper::UpdateTaskProcess(TaskTarget::StarsGained, Concat(gained));
    PlayerDataHelper::AddStars(gained);
}

void LevelProgress::Pass() {
    save.info->passLevel = true;
    traits.countPass();
    TaskHelper::UpdateTaskProcess(traits.passTask);
    VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
    if (!traits.milestones.empty())
        AdjustHelper::SendOccasion(Concat(traits.milestones, ".", levelID));
    if (traits.reportPass)
        traits.reportPass(chapterID, levelID);
    save.unlockNextLevel();
}

bool LevelProgress::IsFound(int id) const {
    return Holds(save.info->foundClips, id);
}

int LevelProgress::FoundCount() const {
    return static_cast<int>(save.info->foundClips.size());
}

bool LevelProgress::IsPassed() const {
    return save.info->passLevel;
}

int LevelProgress::SavedStars() const {
    return save.info->starCount;
}

bool LevelProgress::GetInteractable() const {
    return save.info->starCount > 1 || FoundCount() >= rule.GetClipCountByStar(1);
}

} // namespace vistrel

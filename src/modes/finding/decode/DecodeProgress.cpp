#include "modes/finding/decode/DecodeProgress.h"

#include "core/base/DecodePassedEvent.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/SystemDefine.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/FirebaseTapper.h"
#include "modes/finding/FindingModes.h"
#include "modes/level/DecodeSequence.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"

#include <set>

namespace vistrel {
namespace {

constexpr std::pair<int, const char*> milestoneEvents[] = {
    {1, FirebaseTapper::Decode_1},   {5, FirebaseTapper::Decode_5},   {10, FirebaseTapper::Decode_10},
    {13, FirebaseTapper::Decode_13}, {15, FirebaseTapper::Decode_15}, {20, FirebaseTapper::Decode_20},
};

} // namespace

DecodeProgress::DecodeProgress(const LevelContextData& level)
    : HintedProgress(decodeMode, level.assetName, SaveOf(level)), level(level), isFestival(IsFestival(level)) {}

void DecodeProgress::Begin(StarRule starRule) {
    rule = starRule;
    save.info->sendAdjust_enter |= !isFestival;
    AwardStars(rule.StarsFor(FoundCount()));
    Write();
}

// Finds

bool DecodeProgress::IsNameFound(const std::string& clipName) const {
    return std::ranges::any_of(goalNames,
                               [&](const auto& goal) { return goal.second == clipName && IsFound(goal.first); });
}

int DecodeProgress::FoundCount() const {
    std::set<std::string_view> names;
    for (const auto& [id, name] : goalNames)
        if (IsFound(id))
            names.insert(name);
    return static_cast<int>(names.size());
}

void DecodeProgress::RecordFind(int id) {
    const bool counts = !IsNameFound(goalNames.at(id));
    AddOnce(save.info->foundClips, id);
    const bool isFirstEver = AddOnce(save.info->foundClipsCache, id);
    if (counts)
        CountFind(id, isFirstEver);
    Write();
}

void DecodeProgress::CountFind(int id, bool isFirstEver) {
    const std::string& name = goalNames.at(id);
    ReportFind(name);

    const int stars = rule.StarsFor(FoundCount());
    if (!isFestival) {
        const std::string inChapter = Concat(level.chapterID, ",1");
        if (isFirstEver) {
            TaskHelper::UpdateTaskProcess(TaskTarget::DecodeChapterNewGoal, inChapter);
            TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound);
        }
        TaskHelper::UpdateTaskProcess(TaskTarget::DecodeChapterFind, inChapter);
        if (stars == StarRule::maxStars && save.info->starCount < stars)
            KeyValueUtils::SetString(SystemDefine::DecodeClearOnce, "value");
    }
    // The tasks that count stars read them from the save.
    AwardStars(stars);
    if (save.info->passLevel || FoundCount() < rule.GetClipCountByStar(1))
        return;
    Pass();
    if (isFestival)
        return;
    for (const int task : {TaskTarget::DecodeChapterStars, TaskTarget::DecodeLevel, TaskTarget::DecodePassed})
        TaskHelper::UpdateTaskProcess(task);
    CheckAdjustCode();
    PlayerDataHelper::AddDecodeCompleteNum();
    DecodePassedEvent::Trigger(level.levelID);
}

void DecodeProgress::AwardStars(int stars) {
    if (const int gained = SceneProgress::AwardStars(stars); gained > 0 && !isFestival) {
        TaskHelper::UpdateTaskProcess(TaskTarget::StarsGained, Concat(gained));
        TaskHelper::UpdateTaskProcess(TaskTarget::DecodeThreeStars);
    }
}

// Passing

void DecodeProgress::Skip() {
    Pass();
    Write();
    CheckAdjustCode();
}

void DecodeProgress::GiveFullMarks() {
    Entry().forbidItem.clear();
    save.info->starCount = StarRule::maxStars;
    save.info->passLevel = true;
    Write();
}

void DecodeProgress::CheckAdjustCode() const {
    AdjustHelper::SendOccasion(Concat("decode.", level.levelID));
    for (const auto& [levelID, event] : milestoneEvents)
        if (levelID == level.levelID)
            FirebaseTapper::FirebaseReport(event);
    AdjustHelper::SendFinishDecodeLevelReport(level.levelID);
}

// Spares: nothing in the game calls these.
void DecodeProgress::AdjustDecodeVideoCode(const std::string& code) {
    const std::string key = SystemDefine::DecodeVideoCountSaveKey + code;
    if (code.empty() || KeyValueUtils::HasKey(key))
        return;
    KeyValueUtils::SetString(key, "value");
    AdjustHelper::SendMessage(code);
}

} // namespace vistrel

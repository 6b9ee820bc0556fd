#include "modes/finding/decode/DecodeProgress.h"

#include "core/base/DecodePassedEvent.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/PathUtilsEx.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/FirebaseTapper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Files.h"
#include "host/VexelAgent.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/player/TurnTableHelper.h"

#include <set>

namespace vistrel {
namespace {

constexpr std::pair<int, const char*> milestoneEvents[] = {
    {1, FirebaseTapper::Decode_1},   {5, FirebaseTapper::Decode_5},   {10, FirebaseTapper::Decode_10},
    {13, FirebaseTapper::Decode_13}, {15, FirebaseTapper::Decode_15}, {20, FirebaseTapper::Decode_20},
};

} // namespace

DecodeProgress::DecodeProgress(const LevelContextData& level)
    : level(level), isFestival(IsFestival(level)),
      info(isFestival ? LevelStore::I().GetWebLevelInfo_FestivalForName(level.assetName)
                      : LevelStore::I().GetWebLevelInfo_DecodeForName(level.assetName)),
      isKept(info != nullptr) {
    if (!isKept) {
        Log::Warning("The level ", level.assetName, " has no saved progress");
        info = std::make_shared<DecodeLevelInfo>();
    }
}

bool DecodeProgress::IsFestival(const LevelContextData& level) {
    return level.modeType == FestivalChapterConfig::halloween || level.modeType == FestivalChapterConfig::christmas;
}

// Empty, so that the scene is not saved, where its finds would not be.
std::string DecodeProgress::ScenePath() const {
    return isKept && files::IsPlainName(level.assetName) ? PathUtilsEx::MapDir() + "/deceodedata_" + level.assetName
                                                         : "";
}

std::string DecodeProgress::OrderKey() const {
    return "Decode_GoalItemOrder_" + level.assetName;
}

void DecodeProgress::Write() const {
    if (isKept && isFestival)
        LevelStore::I().WriteFestivalInfo();
    else if (isKept)
        LevelStore::I().WriteDecodeInfo();
}

void DecodeProgress::Restart() {
    info->foundClips.clear();
    info->forbidItem.clear();
    KeyValueUtils::SetInt(OrderKey(), 0);
    Write();
}

void DecodeProgress::Begin(StarRule starRule) {
    rule = starRule;
    info->sendAdjust_enter |= !isFestival;
    AwardStars(rule.StarsFor(FoundCount()));
    Write();
}

// Finds

bool DecodeProgress::IsFound(int id) const {
    return Holds(info->foundClips, id);
}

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
    AddOnce(info->foundClips, id);
    const bool isFirstEver = AddOnce(info->foundClipsCache, id);
    if (counts)
        CountFind(id, isFirstEver);
    Write();
}

void DecodeProgress::CountFind(int id, bool isFirstEver) {
    const std::string& name = goalNames.at(id);
    const int order = KeyValueUtils::GetInt(OrderKey()) + 1;
    KeyValueUtils::SetInt(OrderKey(), order);
    PlReportHelper::LevelStepReport(IsTipUnlocked(name) ? PlReportHelper::Tools : PlReportHelper::Normal, name, order);

    const int stars = rule.StarsFor(FoundCount());
    if (!isFestival) {
        const std::string inChapter = Concat(level.chapterID, ",1");
        if (isFirstEver) {
            TaskHelper::UpdateTaskProcess(TaskTarget::DecodeChapterNewGoal, inChapter);
            TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound);
        }
        TaskHelper::UpdateTaskProcess(TaskTarget::DecodeChapterFind, inChapter);
        if (stars == StarRule::maxStars && info->starCount < stars)
            KeyValueUtils::SetString(SystemDefine::DecodeClearOnce, "value");
    }
    // The tasks that count stars read them from the save.
    AwardStars(stars);
    if (info->passLevel || FoundCount() < rule.GetClipCountByStar(1))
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
    const int gained = stars - info->starCount;
    if (gained <= 0)
        return;
    info->starCount = stars;
    TurnTableHelper::AddStars(gained);
    if (!isFestival) {
        TaskHelper::UpdateTaskProcess(TaskTarget::StarsGained, Concat(gained));
        TaskHelper::UpdateTaskProcess(TaskTarget::DecodeThreeStars, Concat(stars));
    }
}

// Passing

void DecodeProgress::Pass() {
    info->passLevel = true;
    VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
    LevelStore& store = LevelStore::I();
    if (level.modeType == FestivalChapterConfig::christmas)
        store.CheckUnlockNextLevel_Christmas(false);
    else if (level.modeType == FestivalChapterConfig::halloween)
        store.CheckUnlockNextLevel_Halloween(false);
    else
        store.CheckUnlockNextLevel_Decode(false);
}

void DecodeProgress::Skip() {
    Pass();
    Write();
    CheckAdjustCode();
}

void DecodeProgress::GiveFullMarks() {
    info->forbidItem.clear();
    info->starCount = StarRule::maxStars;
    info->passLevel = true;
    Write();
}

void DecodeProgress::CheckAdjustCode() const {
    AdjustHelper::SendOccasion(Concat("decode.", level.levelID));
    for (const auto& [levelID, event] : milestoneEvents)
        if (levelID == level.levelID)
            FirebaseTapper::FirebaseReport(event);
    AdjustHelper::SendFinishDecodeLevelReport(level.levelID);
}

void DecodeProgress::AdjustDecodeVideoCode(const std::string& code) {
    const std::string key = SystemDefine::DecodeVideoCountSaveKey + code;
    if (code.empty() || KeyValueUtils::HasKey(key))
        return;
    KeyValueUtils::SetString(key, "value");
    AdjustHelper::SendMessage(code);
}

// Hints and forbidden goals

bool DecodeProgress::IsTipUnlocked(const std::string& clipName) const {
    return Holds(info->unlockTips, clipName);
}

void DecodeProgress::UnlockTip(const std::string& clipName) {
    if (AddOnce(info->unlockTips, clipName))
        Write();
}

bool DecodeProgress::IsForbidden(int id) const {
    return Holds(info->forbidItem, id);
}

void DecodeProgress::Forbid(int id) {
    if (AddOnce(info->forbidItem, id))
        Write();
}

void DecodeProgress::FreeAll() {
    info->forbidItem.clear();
    Write();
}

} // namespace vistrel

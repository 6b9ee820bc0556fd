#include "modes/challenge/race/PVPAIHelper.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/config/PlayerStore.h"
#include "core/config/RaceStore.h"
#include "core/content/SpriteManager.h"
#include "engine/base/Random.h"

#include <climits>

namespace vistrel::challenge {
namespace {

constexpr const char* pvplevelidStr = "pvplevelid";
constexpr const char* flag_ContinuousFailuresAmount = "ContinuousFailuresAmount";

constexpr int WinCount = 2; // up to this level the opponents dawdle over a round's last find
constexpr float dawdleFactor = 10;
constexpr float headStartSeconds = 5;
constexpr int ContinuousFailures = 2;
constexpr float FailMultipleTime = 2;
constexpr int RankAddtionScore[] = {500, 333, 250, 0};
constexpr int PerFoundItemAddtionScore[] = {66, 100, 135};

// A picture may have fewer differences than its row of the table plans for.
void AddSteps(std::vector<DifferentAIClip>& steps, const PVPAIHelper::Stage& stage, int base, float stretch) {
    int found = 0;
    for (const TimeOffsetGroup& group : stage.times->Group)
        for (int i = 0; i < group.Group && found < stage.targetCount; ++i)
            steps.push_back(
                {Random::Range(static_cast<float>(group.minTime), static_cast<float>(group.maxTime)) * stretch,
                 base + ++found});
}

std::vector<std::vector<DifferentAIClip>> DrawSchedules(std::span<const PVPAIHelper::Stage> stages, float stretch) {
    std::vector<std::vector<DifferentAIClip>> rounds;
    int base = 0;
    for (const PVPAIHelper::Stage& stage : stages) {
        if (stage.round >= std::ssize(rounds)) {
            rounds.resize(stage.round + 1);
            base = 0;
        }
        AddSteps(rounds[stage.round], stage, base, stretch);
        base += stage.targetCount;
    }
    for (std::vector<DifferentAIClip>& steps : rounds)
        if (!steps.empty() && PVPAIHelper::GetLevelID() <= WinCount)
            steps.back().time *= dawdleFactor;
    if (!rounds.empty() && !rounds[0].empty())
        rounds[0][0].time += headStartSeconds;
    return rounds;
}

} // namespace

std::string AIPerson::Name() const {
    return IsPlayer() ? PlayerStore::I().props.currentName : aiCore.aiName;
}

SpritePtr AIPerson::Head() const {
    return IsPlayer() ? SpriteManager::I().GetHead(PlayerStore::I().props.currentHeadIndex)
                      : SpriteManager::I().GetHead(aiCore.head);
}

AIPerson* PVPAIHelper::GetAIPerson(int id) {
    return FindRow(activedAIPersons, &AIPerson::id, id);
}

int PVPAIHelper::GetFoundItemCount(int id) {
    const AIPerson* person = GetAIPerson(id);
    return person ? person->foundItemCount : 0;
}

void PVPAIHelper::SetFoundItemCount(int id, int count) {
    if (AIPerson* person = GetAIPerson(id))
        person->foundItemCount = count;
}

void PVPAIHelper::ClearAllFoundItemCount() {
    for (AIPerson& person : activedAIPersons)
        person.foundItemCount = 0;
}

void PVPAIHelper::CreateNewAIPersons(int aiCount) {
    activedAIPersons.assign(1, AIPerson());
    eliminatedAIPerson.reset();
    for (int id = 1; id <= std::min(aiCount, mostOpponents); ++id)
        activedAIPersons.push_back(
            {.id = id,
             .aiCore = {RaceStore::I().GetRandomName(),
                        Format("ic_avatar_{0}", Random::Range(1, SpriteManager::I().HeadCount() + 1))}});
}

void PVPAIHelper::SetClipToAIPersons(std::span<const Stage> stages, float difficultyCoe) {
    const bool showsMercy = GetContinuousFailuresAmount() >= ContinuousFailures;
    if (showsMercy)
        ClearContinuousFailuresAmount();
    for (AIPerson& person : activedAIPersons)
        if (!person.IsPlayer())
            person.aiCore.clips = DrawSchedules(stages, difficultyCoe * (showsMercy ? FailMultipleTime : 1));
}

void PVPAIHelper::DecideRound(int round) {
    std::ranges::sort(activedAIPersons, {}, [](const AIPerson& p) { return std::pair(-p.foundItemCount, p.id); });
    eliminatedAIPerson = std::move(activedAIPersons.back());
    activedAIPersons.pop_back();
    for (size_t place = 0; place < activedAIPersons.size(); ++place) {
        AIPerson& person = activedAIPersons[place];
        person.star -= place > 0;
        person.score += RankAddtionScore[place] +
                        person.foundItemCount * PerFoundItemAddtionScore[std::min(round, mostOpponents - 1)];
    }
}

int PVPAIHelper::GetLevelID() {
    return KeyValueUtils::GetInt(pvplevelidStr);
}

void PVPAIHelper::SetLevelID(int id) {
    KeyValueUtils::SetInt(pvplevelidStr, id >= 0 ? id : std::min(GetLevelID(), INT_MAX - 1) + 1);
}

int PVPAIHelper::GetContinuousFailuresAmount() {
    return KeyValueUtils::GetInt(flag_ContinuousFailuresAmount);
}

void PVPAIHelper::AddContinuousFailuresAmount() {
    KeyValueUtils::SetInt(flag_ContinuousFailuresAmount, GetContinuousFailuresAmount() + 1);
}

void PVPAIHelper::ClearContinuousFailuresAmount() {
    KeyValueUtils::DeleteKey(flag_ContinuousFailuresAmount);
}

} // namespace vistrel::challenge

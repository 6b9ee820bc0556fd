#include "modes/challenge/ranking/PVPDataHelper.h"

#include "core/base/KeyValueUtils.h"
#include "shell/player/TaskHelper.h"

namespace vistrel::challenge {
namespace {

struct ScoreKeys {
    const char* week;
    const char* total;

    const char* operator()(bool weekScore) const { return weekScore ? week : total; }
};

constexpr ScoreKeys race{"flag_weekScore_different", "flag_totalScore_different"};
constexpr ScoreKeys endless{"flag_weekScore_challenge", "flag_totalScore_challenge"};
constexpr ScoreKeys duel{"flag_weekScore_pvpchallenge", "flag_totalScore_pvpchallenge"};
constexpr const char* rankKey = "flag_weekRankScore_different";

void AddTo(const char* key, int addition) {
    KeyValueUtils::SetInt(key, PVPDataHelper::CappedSum(KeyValueUtils::GetInt(key), addition));
}

} // namespace

int PVPDataHelper::CappedSum(int score, int addition) {
    return static_cast<int>(std::clamp<int64_t>(int64_t{score} + addition, 0, maxScore));
}

int PVPDataHelper::GetDifferentScore(bool weekScore) {
    return KeyValueUtils::GetInt(race(weekScore));
}

void PVPDataHelper::AddDifferentScore(int addScore, bool success) {
    AddTo(race.week, addScore);
    if (success)
        AddTo(race.total, 1);
}

int PVPDataHelper::GetDifferentWeekRankScore() {
    return KeyValueUtils::GetInt(rankKey);
}

void PVPDataHelper::SetDifferentWeekRankScore(int targetScore) {
    KeyValueUtils::SetInt(rankKey, targetScore);
}

void PVPDataHelper::AddDifferentWeekRankScore(int addScore) {
    AddTo(rankKey, addScore);
}

void PVPDataHelper::RefreshRankScore() {
    SetDifferentWeekRankScore(GetDifferentScore(true));
}

int PVPDataHelper::GetChallengeScore(bool weekScore) {
    return KeyValueUtils::GetInt(endless(weekScore));
}

void PVPDataHelper::SetChallengeScore(int targetScore, bool force) {
    if (force || targetScore > GetChallengeScore(true))
        KeyValueUtils::SetInt(endless.week, targetScore);
    if (targetScore > GetChallengeScore(false)) {
        KeyValueUtils::SetInt(endless.total, targetScore);
        TaskHelper::UpdateTaskProcess(TaskTarget::EndlessRecord);
    }
}

void PVPDataHelper::ClearAllScore() {
    for (const char* key : {race.week, race.total, endless.week, duel.week, duel.total})
        KeyValueUtils::SetInt(key, 0);
}

// Spares: nothing in the game calls these.
void PVPDataHelper::SetDifferentScore(bool weekScore, int targetScore) {
    KeyValueUtils::SetInt(race(weekScore), targetScore);
}

int PVPDataHelper::GetPVPChallengeScore(bool weekScore) {
    return KeyValueUtils::GetInt(duel(weekScore));
}

void PVPDataHelper::SetPVPChallengeScore(bool weekScore, int targetScore) {
    KeyValueUtils::SetInt(duel(weekScore), targetScore);
}

void PVPDataHelper::AddPVPChallengeScore(bool weekScore, int addScore) {
    AddTo(duel(weekScore), addScore);
}

void PVPDataHelper::ClearSavedData() {
    for (const char* key : {race.week, race.total, rankKey, endless.week, endless.total, duel.week, duel.total})
        KeyValueUtils::DeleteKey(key);
}

} // namespace vistrel::challenge

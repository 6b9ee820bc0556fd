#include "modes/challenge/ranking/RankHelper.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/config/PlayerStore.h"
#include "core/config/RaceStore.h"
#include "core/time/PersistentDate.h"
#include "core/time/TimeUtility.h"
#include "core/time/TrustedClock.h"
#include "engine/base/Random.h"
#include "modes/challenge/race/PVPAIHelper.h"
#include "modes/challenge/ranking/PVPDataHelper.h"

namespace vistrel::challenge {
namespace {

constexpr const char* seasonEndKey = "Flag_RefreshRankTime";
constexpr const char* clearingKey = "Flag_SeasonClering";
constexpr const char* lastGrowthKey = "Flag_LastFreshDate";

constexpr int daysPerWeek = 7;
constexpr int noon = 12;
constexpr int veteranLevel = 20;

int DaysSinceWednesday(DateTime date) {
    const DateTime someWednesday(1970, 1, 7);
    return (date.CalendarDaysSince(someWednesday) % daysPerWeek + daysPerWeek) % daysPerWeek;
}

// The robots grow at noon.
int DaysDue(DateTime last, DateTime now) {
    const int days = now.CalendarDaysSince(last);
    const int wholeDays = days - (last.AddDays(days) > now);
    return std::clamp(wholeDays - (last.Hour() >= noon) + (now.Hour() >= noon), 0, daysPerWeek);
}

const std::vector<RankAIRuleGroup>& Rules() {
    const RaceStore& store = RaceStore::I();
    return PVPAIHelper::GetLevelID() < veteranLevel ? store.rankAIRule1_different : store.rankAIRule2_different;
}

void Grow(RankInfo& robot, const RankAIRuleGroup& rule, int days, int playerScore, bool mayFollow) {
    const bool follows = mayFollow && rule.followMin > 0 && rule.followMax > 0;
    const float dailyGap = std::max(0, playerScore - robot.score) / days;
    for (int day = 0; day < days; ++day) {
        int gain = 0;
        if (follows)
            gain = Random::Range(static_cast<float>(rule.followMin), static_cast<float>(rule.followMax)) * dailyGap;
        else if (playerScore < rule.accelerateLimit)
            gain = Random::Range(rule.natureMin, rule.natureMax);
        else
            gain = Random::Range(rule.accelerateMin, rule.accelerateMax);
        robot.score = PVPDataHelper::CappedSum(robot.score, gain);
    }
}

} // namespace

RankHelper::RankHelper() {
    EventRegister::MMEventStartListening<ProfileChangedEvent>(this);
    EventRegister::MMEventStartListening<CloudSaveAppliedEvent>(this);
}

// The list

void RankHelper::CreatNewRankInfos_Different() {
    RaceStore& store = RaceStore::I();
    store.SetRankInfos_Different(store.CreateRobots(Rules()));
}

RankInfo RankHelper::GetCurrentSelfRankInfo_Different() {
    const Props& profile = PlayerStore::I().props;
    return {.name = profile.currentName,
            .headIndex = profile.currentHeadIndex,
            .score = PVPDataHelper::GetDifferentWeekRankScore()};
}

const std::vector<RankInfo>& RankHelper::GetCompletelyRankInfos_Different(bool forceRefresh) {
    if (forceRefresh)
        RefreshCompletelyRankInfos_Different();
    return completelyRankInfos_Different;
}

// The player stands behind robots with the same score, so that a season's start hands out no gifts.
void RankHelper::RefreshCompletelyRankInfos_Different() {
    std::vector<RankInfo>& list = completelyRankInfos_Different;
    list = RaceStore::I().rankInfos.different.value_or(std::vector<RankInfo>());
    std::ranges::stable_sort(list, std::greater{}, &RankInfo::score);
    const RankInfo self = GetCurrentSelfRankInfo_Different();
    const auto place = std::ranges::upper_bound(list, self.score, std::greater{}, &RankInfo::score);
    currentRankIndex_different = static_cast<int>(place - list.begin()) + 1;
    list.insert(place, self);
}

// The season

double RankHelper::GetWeekRemainTime() {
    // A season that has yet to begin was saved by a clock that stood ahead.
    if (TimeUtility::IsBeyondAllZones(PersistentDate::LoadDatetime(seasonEndKey).AddDays(-daysPerWeek)))
        SaveNextWednesdayDate();
    return TimeUtility::ToTimestamp(PersistentDate::LoadDatetime(seasonEndKey)) - TimeUtility::TickCount();
}

bool RankHelper::IsSeasonClearing() {
    return KeyValueUtils::HasKey(clearingKey);
}

void RankHelper::SetSeasonClearing(bool isin) {
    if (isin)
        KeyValueUtils::SetFlag(clearingKey);
    else
        KeyValueUtils::DeleteKey(clearingKey);
}

void RankHelper::SaveNextWednesdayDate() {
    const DateTime now = TimeUtility::Now();
    PersistentDate::SaveDatetime(seasonEndKey, now.Date().AddDays(daysPerWeek - DaysSinceWednesday(now)));
}

int RankHelper::GetLastWednesdayDate(DateTime date) {
    const int days = DaysSinceWednesday(date);
    return days == 0 && date.Hour() < noon ? daysPerWeek : days;
}

// Scores and the robots' lead cannot be taken back, so both wait while the date may still prove wrong.
void RankHelper::Check_OpenGame() {
    RefreshCompletelyRankInfos_Different();
    if (GetWeekRemainTime() > 0 || TrustedClock::I().IsGuess())
        return;
    PVPDataHelper::ClearAllScore();
    SetSeasonClearing(true);
    SaveNextWednesdayDate();
}

void RankHelper::Check_OpenRankingList() {
    Check_OpenGame();
    if (const int days = NeedRefreshRankingList(); days > 0) {
        if (IsSeasonClearing()) {
            PVPDataHelper::RefreshRankScore();
            CreatNewRankInfos_Different();
        }
        RefreshRankingList(days);
        SaveRefreshRankingListDate();
        SetSeasonClearing(false);
    } else if (const DateTime now = TimeUtility::Now();
               IsSeasonClearing() && !TrustedClock::I().IsGuess() && GetLastWednesdayDate(now) == daysPerWeek &&
               PersistentDate::LoadPastDatetime(lastGrowthKey) < now.AddDays(-daysPerWeek)) {
        // Until the new robots come, the ended season can be looked at.
        RefreshRankingList(daysPerWeek);
        SaveRefreshRankingListDate();
    }
    RefreshCompletelyRankInfos_Different();
}

// The robots' growth

int RankHelper::NeedRefreshRankingList() {
    if (TrustedClock::I().IsGuess())
        return 0;
    return DaysDue(IsSeasonClearing() ? PersistentDate::LoadDatetime(seasonEndKey).AddDays(-daysPerWeek)
                                      : PersistentDate::LoadPastDatetime(lastGrowthKey),
                   TimeUtility::Now());
}

void RankHelper::RefreshRankingList(int count) {
    RaceStore& store = RaceStore::I();
    if (count < 1 || !store.rankInfos.different)
        return;
    const int playerScore = PVPDataHelper::GetDifferentWeekRankScore();
    const bool leads = completelyRankInfos_Different.empty() || playerScore >= completelyRankInfos_Different[0].score;
    for (RankInfo& robot : *store.rankInfos.different)
        if (const RankAIRuleGroup* rule = FindRow(Rules(), &RankAIRuleGroup::id, robot.groupID))
            Grow(robot, *rule, count, playerScore, leads && !IsSeasonClearing());
    store.WriteRankInfos();
}

void RankHelper::SaveRefreshRankingListDate() {
    PersistentDate::SaveDatetime(lastGrowthKey);
}

} // namespace vistrel::challenge

#pragma once

#include "core/base/DateTime.h"
#include "core/base/MMEventManager.h"
#include "core/config/RaceRecords.h"
#include "engine/base/Single.h"
#include "shell/hub/AccountEvents.h"

namespace vistrel::challenge {

// The weekly ranking of the race: the player among robots that are made up here and gain points each noon. A season
// ends as a Wednesday begins. It is then "clearing" until the ranking is next opened with a noon to catch up on.
class RankHelper : public Single<RankHelper>,
                   public Object,
                   public MMEventListener<ProfileChangedEvent>,
                   public MMEventListener<CloudSaveAppliedEvent> {
public:
    static constexpr int maxRankCount = 50;

    RankHelper();

    // From 1, as of the last refresh.
    int currentRankIndex_different = 1;

    // The best first.
    const std::vector<RankInfo>& GetCompletelyRankInfos_Different(bool forceRefresh);
    void RefreshCompletelyRankInfos_Different();
    static RankInfo GetCurrentSelfRankInfo_Different();
    static void CreatNewRankInfos_Different();

    // Ends a season whose time is up.
    void Check_OpenGame();
    // Brings the robots up to date, and begins a new season when one is due.
    void Check_OpenRankingList();
    // In seconds.
    static double GetWeekRemainTime();
    static bool IsSeasonClearing();
    static void SetSeasonClearing(bool isin);
    static void SaveNextWednesdayDate();
    // Days since the season of that moment began; a Wednesday morning still belongs to the old one.
    static int GetLastWednesdayDate(DateTime date);

    // The days of growth that are due, a week at most.
    int NeedRefreshRankingList();
    void RefreshRankingList(int count);
    static void SaveRefreshRankingListDate();

    void OnMMEvent(const ProfileChangedEvent&) override { RefreshCompletelyRankInfos_Different(); }
    void OnMMEvent(const CloudSaveAppliedEvent&) override { RefreshCompletelyRankInfos_Different(); }

private:
    std::vector<RankInfo> completelyRankInfos_Different;
};

} // namespace vistrel::challenge

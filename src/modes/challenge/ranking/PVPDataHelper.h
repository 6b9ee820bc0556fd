#pragma once

namespace vistrel::challenge {

// The scores of this week and of all time: of the race ("different"), of the endless mode ("challenge"), and of a third
// mode that is only stored. The race's all-time figure counts wins, not points.
struct PVPDataHelper {
    static constexpr int maxScore = 999'999'999;

    static int CappedSum(int score, int addition);

    static int GetDifferentScore(bool weekScore);
    static void AddDifferentScore(int addScore, bool success);

    // The race score that the weekly ranking goes by, which stands still between two seasons.
    static int GetDifferentWeekRankScore();
    static void SetDifferentWeekRankScore(int targetScore);
    static void AddDifferentWeekRankScore(int addScore);
    static void RefreshRankScore();

    static int GetChallengeScore(bool weekScore);
    // Keeps the best. With `force` it becomes the week's score in any case.
    static void SetChallengeScore(int targetScore, bool force);

    // At a season's end. The ranking's score and the best endless score of all time stay.
    static void ClearAllScore();

    // Spares: nothing in the game calls these.
    static void SetDifferentScore(bool weekScore, int targetScore);
    static int GetPVPChallengeScore(bool weekScore);
    static void SetPVPChallengeScore(bool weekScore, int targetScore);
    static void AddPVPChallengeScore(bool weekScore, int addScore);
    static void ClearSavedData();
};

} // namespace vistrel::challenge

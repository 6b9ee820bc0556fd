#pragma once

#include "core/time/TimeUtility.h"
#include "engine/base/Math.h"

#include <map>
#include <set>
#include <span>
#include <vector>

namespace vistrel::museum {

enum class TableType { Table = 0, Frame = 1 };

// The numbers and small helpers that the parts of the museum share.
struct MuseumCommon {
    static constexpr int DecorationLevel = 50;
    static constexpr int COIN_MAX = 5; // lying before one stand
    static constexpr float COIN_RANDOM_Y = 30;
    static constexpr float COIN_FLOW_OFFX = 0.04f;
    static constexpr int TUT_FirstCoin = 60;
    static constexpr int OFFLINE_HOUR = 2;
    static constexpr int OFFLINE_TS_LIMIT = 60; // seconds away that are paid without a word
    static constexpr float OFFLINE_RATE = 0.6f;
    static constexpr double OFFLINE_MULTI = 3;
    static constexpr const char* TEXT_COL_RED = "{0}<color=#FF001F>{1}</color>";
    static constexpr Vec2 floorSize{1080, 1120};

    // For the dates in the saves, which all say since when. One that was never set, or lies ahead because the clock has
    // been corrected, becomes now when it is read.
    static int64_t ReadDate(std::optional<std::string>& saved);
    static void StampDate(std::optional<std::string>& saved, int64_t seconds = TimeUtility::TickCount());
    // The staff's free recruit has been taken, and their videos have been renewed for today, which is a calendar day.
    static void SetFreeDT();
    static void SetAdRefreshDT();

    // The whole part of a hundred times the share, of which the binary fraction of 0.29 loses nothing.
    static int Percent(double share) { return static_cast<int>(share * 100 + 1e-4); }
    // "01:02:05" and "02:05".
    static std::string SetTimeText(int64_t seconds);
    static std::string SetTimeTextNoHour(int64_t seconds);

    // From firstNum up to, but without, dataCount; not lastNum, if there is another.
    static int RandomNum(int lastNum, int dataCount, int firstNum);
    // The same, but none of those taken, which it joins. -1 when all are.
    static int RandomNum(std::set<int>& taken, int dataCount, int firstNum);
    // That many different numbers below dataCount, or all of them, in a random order.
    static std::vector<int> RandomNum(int wantNum, int dataCount);
    // The first one when none has a weight, and -1 for an empty pool.
    static int GetRandomByWeight(std::span<const int> ids, std::span<const int> weights,
                                 std::span<const float> weightFactor = {});
    static std::vector<Vec2> BezierCurveWithThree(Vec2 p1, Vec2 p2, Vec2 p3, int count);

    // For a SampleContext, which may be asked for before the game has started.
    static void ReadTablesIfMissing();

    static int AcquirePetCount();
    static void AddAcquirePetCount();

    // Spares: nothing in the game calls these.
    static int GetRandomSeed();
    // Largest first.
    static std::vector<std::pair<int, int>> SortByValue(const std::map<int, int>& values);
};

} // namespace vistrel::museum

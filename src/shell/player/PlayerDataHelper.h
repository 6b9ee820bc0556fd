#pragma once

#include <string_view>

namespace vistrel {

// The lifetime counters. Their numbers are part of the save.
enum class PlayerRecord {
    VideoTotal = 100,
    VideoToday = 101,
    CompleteTotal = 200,
    DecodeComplete = 201,
    FindHideComplete = 202,
    FindObjComplete = 203,
    DifferentComplete = 204,
    BigMapComplete = 205,
    GlassUsed = 301,
    CheckIn = 302,
    OnlineDay = 303,
    MuseumLvUp = 304,
    MuseumTask = 305,
    DelHeart = 401,
};

// What the player has done so far: levels, videos, purchases and days.
struct PlayerDataHelper {
    static constexpr const char* NEW_START_GAME_TIME = "New_Start_Game_Time";

    static int GetRecord(PlayerRecord record);
    // Answers the new total.
    static int AddRecord(PlayerRecord record, int count = 1);

    static void AddVideoCount();
    static int GetVideoTotalCount() { return GetRecord(PlayerRecord::VideoTotal); }
    static int GetVideoTodayCount();

    static void AddDecodeCompleteNum() { AddCompleteNum(PlayerRecord::DecodeComplete); }
    static void AddFindHideCompleteNum() { AddCompleteNum(PlayerRecord::FindHideComplete); }
    static void AddFindObjCompleteNum() { AddCompleteNum(PlayerRecord::FindObjComplete); }
    static void AddDifferentCompleteNum() { AddCompleteNum(PlayerRecord::DifferentComplete); }
    static void AddBigMapCompleteNum() { AddCompleteNum(PlayerRecord::BigMapComplete); }

    // For new stars, once they are in the save: the wheel and the tasks hear of them.
    static void AddStars(int gained);

    static int AddMuseumLvUpCount(int count) { return AddRecord(PlayerRecord::MuseumLvUp, count); }
    static void AddDelHeartCount(int num) { AddRecord(PlayerRecord::DelHeart, num); }

    static void AddPurchaseCount(std::string_view id);
    static int GetPurchaseTotalCount();
    static float GetPurchaseTotalValue();

    static void SetFirstInGameDay();
    // In calendar days: 0 on the first day, and while that is not known.
    static int DaysSinceFirstGameDay();
    // Counts today as a day of play, once, and tells the host.
    static void OnlineDayCheckin();

private:
    static void AddCompleteNum(PlayerRecord mode);
};

} // namespace vistrel

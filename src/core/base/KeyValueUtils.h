#pragma once

#include <string>
#include <string_view>

namespace vistrel {

// The game's way to the preference store, and the keys that several subsystems share.
struct KeyValueUtils {
    static bool HasKey(std::string_view key);
    // Sets a key that is only ever tested with HasKey.
    static void SetFlag(std::string_view key) { SetString(key, "value"); }

    static void SetString(std::string_view key, std::string_view value);
    static std::string GetString(std::string_view key, std::string_view fallback = {});
    static void SetInt(std::string_view key, int value);
    // For what changes by itself all the time, such as the seconds of play.
    static void SetCounter(std::string_view key, int value);
    static int GetInt(std::string_view key, int fallback = 0);
    static void SetFloat(std::string_view key, float value);
    static float GetFloat(std::string_view key, float fallback = 0);

    static void DeleteKey(std::string_view key);
    // For what was paid for: the frame does not end before its saves are on the disk.
    static void Save();

    static constexpr const char* TURN_TABLE_START_DAY = "Turn_Table_Start_Day";
    static constexpr const char* TURN_TABLE_END_DAY = "Turn_Table_End_Day";
    static constexpr const char* TURN_TABLE_STAR_COUNT = "Turn_Table_Star_Count";
    static constexpr const char* TURN_TABLE_TURN_COUNT = "Turn_Table_Turn_Count";
    static constexpr const char* TURN_TABLE_CONFIG = "Turn_Table_Config";
    static constexpr const char* COMMUNITY_WECHET_SHOW = "Community_Wechet_Show";
    static constexpr const char* HIDE_MORE_GAME = "Hide_More_Game";
    static constexpr const char* HIDE_TIMEOUT_CERTIFICATIONBTN = "Hide_Timeout_CertificationBtn";
    static constexpr const char* HIDE_CERTIFICATION_CLOSEBTN = "Hide_Certification_CloseBtn";
    static constexpr const char* MUSEUM_TIME_SAVE_KEY = "Museum_Time_Save_Key";

    // Spares: nothing in the game calls these.
    static void DeleteAll();
};

} // namespace vistrel

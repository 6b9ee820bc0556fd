#pragma once

#include <string>
#include <vector>

namespace vistrel {

// How a tap on the ad-removal button ended.
struct TakeoutADBtnTapper {
    int result = 0;
    int button = 0;
};

// Sends analytics events to the host, which passes them on to Firebase.
struct FirebaseTapper {
    static void FirebaseReport(const std::string& eventName);
    static void FirebaseReport(const std::string& eventName, const std::string& key, const std::string& value);
    // With a repeated key or too few values it logs an error and sends nothing.
    static void FirebaseReport(const std::string& eventName, const std::vector<std::string>& keys,
                               const std::vector<std::string>& values);
    static void FireBaseReport(const std::string& eventName, const std::string& result, const std::string& button);
    static void SendTakeoutADBtnTapper(TakeoutADBtnTapper tapper);

    static constexpr const char* TakeOutADTapperID = "app_adfree";
    static constexpr const char* Decode_1 = "find_01";
    static constexpr const char* Decode_5 = "find_05";
    static constexpr const char* Decode_10 = "find_10";
    static constexpr const char* Decode_13 = "find_13";
    static constexpr const char* Decode_15 = "find_15";
    static constexpr const char* Decode_20 = "find_20";
    static constexpr const char* FindHide_1 = "hidden_01";
    static constexpr const char* FindHide_5 = "hidden_05";
    static constexpr const char* FindHide_10 = "hidden_10";
    static constexpr const char* SETTING_COMMUNITY = "community_conversion";
    static constexpr const char* COMMUNITY_FACEBOOK = "facebook";
    static constexpr const char* COMMUNITY_COMMUNITY = "community";
    static constexpr const char* COMMUNITY_QQ = "qq";
    static constexpr const char* COMMUNITY_WECHAT = "wechat";
};

} // namespace vistrel

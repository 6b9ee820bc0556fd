#pragma once

#include <map>
#include <string>

namespace vistrel {

// A product's price as the store shows it.
struct PriceConfig {
    std::string sku;
    std::string price;
};
template <class F> void Describe(F& f, PriceConfig& r) {
    f("sku", r.sku);
    f("price", r.price);
}

struct ScanGetGoalItemNum {
    int maxNum = 0;
    int minNum = 0;
};
template <class F> void Describe(F& f, ScanGetGoalItemNum& r) {
    f("maxNum", r.maxNum);
    f("minNum", r.minNum);
}

// Which buttons the settings window shows.
struct SettingState {
    bool comment = true;
    bool share = true;
    bool oppo = false;
    bool restore = false;
    bool conversion = false;
    bool feedback = true;
    bool loginAndroid = false;
    bool community = false;
    bool certification = false;
    bool logout = false;
};
template <class F> void Describe(F& f, SettingState& r) {
    f("comment", r.comment);
    f("share", r.share);
    f("oppo", r.oppo);
    f("restore", r.restore);
    f("conversion", r.conversion);
    f("feedback", r.feedback);
    f("loginAndroid", r.loginAndroid);
    f("community", r.community);
    f("certification", r.certification);
    f("logout", r.logout);
}

// An analytics event for the host's Umeng reporting.
struct UmengAdjustModel {
    std::string event;
    std::map<std::string, std::string> data;
};
template <class F> void Describe(F& f, UmengAdjustModel& r) {
    f("event", r.event);
    f("data", r.data);
}

} // namespace vistrel

#pragma once

// The records of the values that the host holds for the game and that can be changed from afar.

#include <map>
#include <string>
#include <vector>

namespace vistrel {

// The prizes of the wheel from a number of spins on.
struct TurnTableConfig {
    int ID = 0;
    int operate = 0; // that number
    std::vector<int> items_Ids;
    std::vector<int> weights;
    std::vector<int> num;
};

template <class F> void Describe(F& f, TurnTableConfig& r) {
    f("ID", r.ID);
    f("operate", r.operate);
    f("items_Ids", r.items_Ids);
    f("weights", r.weights);
    f("num", r.num);
}

struct TurnTableInfo {
    bool vaild = false;
    int version = 0;
    bool reStart = false; // those who have had an earlier version get this one too
    int inGameDay = 0;    // for players of at least that many days,
    int ADCount = 0;      // who have watched that many videos
    int firstADTime = 0;
    int eventTime = 0; // in days
    std::vector<TurnTableConfig> configs;
};

template <class F> void Describe(F& f, TurnTableInfo& r) {
    f("vaild", r.vaild);
    f("version", r.version);
    f("reStart", r.reStart);
    f("inGameDay", r.inGameDay);
    f("ADCount", r.ADCount);
    f("firstADTime", r.firstADTime);
    f("eventTime", r.eventTime);
    f("configs", r.configs);
}

struct QuestionnaireInfo {
    std::string id;
    int showType = 0;
    bool switch_on = false;
    int offset = 0;
    std::map<std::string, std::string> url; // by language
};

template <class F> void Describe(F& f, QuestionnaireInfo& r) {
    f("id", r.id);
    f("showType", r.showType);
    f("switch_on", r.switch_on);
    f("offset", r.offset);
    f("url", r.url);
}

// The levels that are not for players under 18.
struct BannedList {
    static constexpr const char* SaveKey = "BannedListSaveKey";

    std::vector<int> decode;
    std::vector<int> detective;
};

template <class F> void Describe(F& f, BannedList& r) {
    f("decode", r.decode);
    f("detective", r.detective);
}

// The switch of one kind of notification.
struct NotifyParam {
    static constexpr const char* SaveKey = "NofityData_Online_SaveKey"; // of the list of all

    std::string eventID;
    bool vaild = true;
};

template <class F> void Describe(F& f, NotifyParam& r) {
    f("eventID", r.eventID);
    f("vaild", r.vaild);
}

} // namespace vistrel

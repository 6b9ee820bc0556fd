#pragma once

// The rows of the museum's own tables. An amount of coins is the digits of a BigNum.

#include <string>
#include <vector>

namespace vistrel {

// A stand is a table or a picture frame. Its id counts within its floor, and its key within the museum.
struct StandID {
    static constexpr int firstTable = 101;
    static constexpr int firstFrame = 201;
    static constexpr int keysPerFloor = 1000;

    static int Key(int floorID, int id) { return floorID * keysPerFloor + id; }
    static int FloorOf(int key) { return key / keysPerFloor; }
    static int IdOf(int key) { return key % keysPerFloor; }
};

// A floor.
struct WebMuseumConfig {
    int id = 0;
    bool unlock = false;
    std::string cost;
    int time = 0; // seconds to build it
    int frameNumber = 0;
    int tableNumber = 0;
    std::string floorname_id;
};
template <class F> void Describe(F& f, WebMuseumConfig& r) {
    f("id", r.id);
    f("unlock", r.unlock);
    f("cost", r.cost);
    f("time", r.time);
    f("frameNumber", r.frameNumber);
    f("tableNumber", r.tableNumber);
    f("floorname_id", r.floorname_id);
}

// An exhibit.
struct WebMuseumThingsConfig {
    static constexpr int painting = 0;
    static constexpr int curio = 1;

    int id = 0;
    int type = 0;
    std::string name;    // its sprite
    std::string name_id; // what wins it: a decode level's head, then "_painting" or "_" and a clip's id
    int page = 0;        // the background of a curio's card
    std::string itemname_id;
    std::string itemdes_id;
};
template <class F> void Describe(F& f, WebMuseumThingsConfig& r) {
    f("id", r.id);
    f("type", r.type);
    f("name", r.name);
    f("name_id", r.name_id);
    f("page", r.page);
    f("itemname_id", r.itemname_id);
    f("itemdes_id", r.itemdes_id);
}

// The price and the name of a stand.
struct WebMuseumTableUnlockConfig {
    int id = 0; // the stand's key
    int type = 0;
    std::string cost;
    int nameNum = 0;
    std::string textID;
};
template <class F> void Describe(F& f, WebMuseumTableUnlockConfig& r) {
    f("id", r.id);
    f("type", r.type);
    f("cost", r.cost);
    f("nameNum", r.nameNum);
    f("textID", r.textID);
}

// One level of one stand.
struct WebMuseumBasicOutputConfig {
    int id = 0; // the stand's key
    int stage = 0;
    int level = 0;
    int minLevel = 0; // these two bound the stage's progress bar
    int maxLevel = 0;
    std::string outputGold;    // a second
    std::string upConsumption; // the price of the next level
    double peopleNum = 0;
};
template <class F> void Describe(F& f, WebMuseumBasicOutputConfig& r) {
    f("id", r.id);
    f("stage", r.stage);
    f("level", r.level);
    f("minLevel", r.minLevel);
    f("maxLevel", r.maxLevel);
    f("outputGold", r.outputGold);
    f("upConsumption", r.upConsumption);
    f("peopleNum", r.peopleNum);
}

// A collection set.
struct GroupInfo {
    int group_id = 0;
    double multiply = 0; // its bonus on all income
    std::string text_id;
    std::vector<int> item;
};
template <class F> void Describe(F& f, GroupInfo& r) {
    f("group_id", r.group_id);
    f("multiply", r.multiply);
    f("text_id", r.text_id);
    f("item", r.item);
}

// A book of sets.
struct WebMuseumThingsGroupConfig {
    int id = 0;
    std::vector<GroupInfo> infos;
};
template <class F> void Describe(F& f, WebMuseumThingsGroupConfig& r) {
    f("id", r.id);
    f("infos", r.infos);
}

struct MuseumAppearanceConfig {
    int id = 0;
    int app_type = 0; // 0 for frames, 1 for tables
    int use_type = 0; // 1: it comes with a level
    int original_stage = 0;
    std::vector<int> condition; // kind and value
};
template <class F> void Describe(F& f, MuseumAppearanceConfig& r) {
    f("id", r.id);
    f("app_type", r.app_type);
    f("use_type", r.use_type);
    f("original_stage", r.original_stage);
    f("condition", r.condition);
}

struct VisitorConfig {
    int id = 0;
    std::string name;
    double aniSpeed = 0;
    double minSpeed = 0;
    double maxSpeed = 0;
};
template <class F> void Describe(F& f, VisitorConfig& r) {
    f("id", r.id);
    f("name", r.name);
    f("aniSpeed", r.aniSpeed);
    f("minSpeed", r.minSpeed);
    f("maxSpeed", r.maxSpeed);
}

enum class MuseumTriggerType { avatar = 1, live = 2, lvup = 3, unlock = 4, starBuff = 5 };
enum class MuseumEventType { rich = 1, star = 2, thief = 3 };

struct MuseumEventConfig {
    int id = 0;
    MuseumTriggerType trigger_type = {};
    MuseumEventType event_type = {};
    int time = 0;
    std::vector<int> trigger_value;
    std::vector<int> event_value;
    std::string animatorKey;
    double aniSpeed = 0;
    double moveSpeed = 200;
    std::vector<double> anniDurs;

    // What the two lists hold depends on the kind of event, as the table's first lines say. Of a visitor:
    int LeastPause() const { return trigger_value.at(0); }
    int MostPause() const { return trigger_value.at(1); }
    int VisitorPool() const { return trigger_value.at(2); }
    // Of who asks for help, and the first two also of the balloon:
    int LeastFloor() const { return trigger_value.at(0); }
    int Chance() const { return trigger_value.at(1); }
    int HelpPause() const { return trigger_value.at(2); }
    int HelpPool() const { return trigger_value.at(3); }
    // Of the star and the two bonuses:
    int Percent() const { return event_value.at(0); }
    int IncomeFactor() const { return Percent() / 100 + 1; }
    int Duration() const { return event_value.at(1); }
    int Minutes() const { return Duration() / 60; }
    // What the rich man, the poor man and the balloon bring, and a thief takes, in seconds of the museum's income:
    int Coins() const { return event_value.at(0); }
    int ThiefsReward() const { return event_value.at(1); }
    int RichTaps() const { return event_value.at(1); }
    int ThiefTaps() const { return event_value.at(2); }
    // Of the dog:
    int Levels() const { return event_value.at(0); }
};
template <class F> void Describe(F& f, MuseumEventConfig& r) {
    f("id", r.id);
    f("trigger_type", r.trigger_type);
    f("event_type", r.event_type);
    f("time", r.time);
    f("trigger_value", r.trigger_value);
    f("event_value", r.event_value);
    f("animatorKey", r.animatorKey);
    f("aniSpeed", r.aniSpeed);
    f("moveSpeed", r.moveSpeed);
    f("anniDurs", r.anniDurs);
}

struct MuseumEventPoolConfig {
    int id = 0;
    std::vector<int> event_Ids;
    std::vector<int> weights;
};
template <class F> void Describe(F& f, MuseumEventPoolConfig& r) {
    f("id", r.id);
    f("event_Ids", r.event_Ids);
    f("weights", r.weights);
}

struct MuseumTaskCondition {
    int type = 0;  // a stand's key or a floor's id
    int value = 0; // the level to reach, else 1
};
template <class F> void Describe(F& f, MuseumTaskCondition& r) {
    f("type", r.type);
    f("value", r.value);
}

struct MuseumTaskReward {
    int propID = 0;
    int num = 0;
};
template <class F> void Describe(F& f, MuseumTaskReward& r) {
    f("propID", r.propID);
    f("num", r.num);
}

struct MuseumTaskConfig {
    static constexpr const char* unlockTable = "unlockTable";
    static constexpr const char* tableLevel = "tableLevel";
    static constexpr const char* unlockFloor = "unlockFloor";
    static constexpr const char* avatarRecruit = "avatarRecruit";
    static constexpr const char* gashapon = "gashapon";
    static constexpr const char* strokeCat = "strokeCat";

    int id = 0;
    std::string taskName;
    std::string taskType;
    std::vector<MuseumTaskCondition> typeValue;
    MuseumTaskReward reward;
};
template <class F> void Describe(F& f, MuseumTaskConfig& r) {
    f("id", r.id);
    f("taskName", r.taskName);
    f("taskType", r.taskType);
    f("typeValue", r.typeValue);
    f("reward", r.reward);
}

} // namespace vistrel

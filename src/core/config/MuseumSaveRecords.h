#pragma once

// What is saved of the museum. Dates are texts of PersistentDate, and absent until they are first set.

#include "core/base/BigNum.h"
#include "core/config/MuseumRecords.h"
#include "core/config/SavedCount.h"
#include "engine/data/InsertionMap.h"

#include <cstdint>
#include <optional>

namespace vistrel {

struct MuseumAvatarSaveData {
    InsertionMap<int, int> avatarPairs; // the level of each staff member
    std::optional<std::string> freeGetDT;
    int adGetCount = 0;
    int allGetCount = 0;
    std::optional<std::string> adRefreshDT;
    int AdFreshDays = 0;
};
template <class F> void Describe(F& f, MuseumAvatarSaveData& r) {
    f("avatarPairs", r.avatarPairs);
    f("freeGetDT", r.freeGetDT);
    f("adGetCount", r.adGetCount);
    f("allGetCount", r.allGetCount);
    f("adRefreshDT", r.adRefreshDT);
    f("AdFreshDays", r.AdFreshDays);
}

void KeepInRange(MuseumAvatarSaveData& r);

struct SeatProfitData {
    InsertionMap<int, BigNum> coinProfitPair; // the coins that lie on the floor
    BigNum curProfitPool;
    BigNum speed;
    std::optional<std::string> dt;
};
template <class F> void Describe(F& f, SeatProfitData& r) {
    f("coinProfitPair", r.coinProfitPair);
    f("curProfitPool", r.curProfitPool);
    f("speed", r.speed);
    f("dt", r.dt);
}

struct FloorProfitData {
    double thief = 0;
    double star = 0;
    double popularity = 0;
    double avaProfitBuff = 0;
    double thingBuff = 0;
    InsertionMap<int, SeatProfitData> seatProfitDatas;
    InsertionMap<int, std::vector<double>> spCoinPos;
    InsertionMap<int, BigNum> spCoinBigNum;
};
template <class F> void Describe(F& f, FloorProfitData& r) {
    f("thief", r.thief);
    f("star", r.star);
    f("popularity", r.popularity);
    f("avaProfitBuff", r.avaProfitBuff);
    f("thingBuff", r.thingBuff);
    f("seatProfitDatas", r.seatProfitDatas);
    f("spCoinPos", r.spCoinPos);
    f("spCoinBigNum", r.spCoinBigNum);
}

struct MuseumProfitSaveData {
    double eventBuff = 0;
    BigNum UserProfit = 20; // only kept: the balance is a prop
    InsertionMap<int, FloorProfitData> floorProfitDatas;
    std::optional<std::string> offlineDT;
};
template <class F> void Describe(F& f, MuseumProfitSaveData& r) {
    f("eventBuff", r.eventBuff);
    f("UserProfit", r.UserProfit);
    f("floorProfitDatas", r.floorProfitDatas);
    f("offlineDT", r.offlineDT);
}

// An exhibit.
struct MuseumThingsInfo {
    int id = 0;
    int floorID = 0; // these two are 0 while it is not placed
    int tableID = 0;
    std::string name;
    std::string name_id;
    int type = 0;
    bool isPlace = false;
    bool unlock = false;
    bool isCurrent = false;
    int page = 0;
};
template <class F> void Describe(F& f, MuseumThingsInfo& r) {
    f("id", r.id);
    f("floorID", r.floorID);
    f("tableID", r.tableID);
    f("name", r.name);
    f("name_id", r.name_id);
    f("type", r.type);
    f("isPlace", r.isPlace);
    f("unlock", r.unlock);
    f("isCurrent", r.isCurrent);
    f("page", r.page);
}

struct MuseumThingsInfos {
    std::vector<MuseumThingsInfo> infos;
};
template <class F> void Describe(F& f, MuseumThingsInfos& r) {
    f("infos", r.infos);
}

// A table or a frame.
struct TableInfo {
    int id = 0;
    int floorID = 0;
    int stage = 0;
    int level = 0;
    bool unlock = false;
    bool isPlace = false;
    std::optional<MuseumThingsInfo> thingsInfo;
    bool decoration = false; // its stage is a chosen appearance
};
template <class F> void Describe(F& f, TableInfo& r) {
    f("id", r.id);
    f("floorID", r.floorID);
    f("stage", r.stage);
    f("level", r.level);
    f("unlock", r.unlock);
    f("isPlace", r.isPlace);
    f("thingsInfo", r.thingsInfo);
    f("decoration", r.decoration);
}

struct FloorInfo {
    int id = 0;
    bool unlock = false;
    bool showTime = false; // it is being built
    int64_t time = 0;
    int frameNumber = 0;
    int tableNumber = 0;
    int admin_ID = 0; // its supervisor, or 0
    std::vector<TableInfo> frameInfos;
    std::vector<TableInfo> tableInfos;
    std::vector<int> decorationPinot;
};
template <class F> void Describe(F& f, FloorInfo& r) {
    f("id", r.id);
    f("unlock", r.unlock);
    f("showTime", r.showTime);
    f("time", r.time);
    f("frameNumber", r.frameNumber);
    f("tableNumber", r.tableNumber);
    f("admin_ID", r.admin_ID);
    f("frameInfos", r.frameInfos);
    f("tableInfos", r.tableInfos);
    f("decorationPinot", r.decorationPinot);
}

struct FloorInfos {
    std::vector<int> assignedAdmin;
    std::vector<FloorInfo> infos;
};
template <class F> void Describe(F& f, FloorInfos& r) {
    f("assignedAdmin", r.assignedAdmin);
    f("infos", r.infos);
}

void KeepInRange(FloorInfos& r);

// The completed sets.
struct GroupInfos {
    std::vector<GroupInfo> infos;
};
template <class F> void Describe(F& f, GroupInfos& r) {
    f("infos", r.infos);
}

struct MuseumEventData {
    int eventID = 0;
    int nextPoolId = 0;
    std::optional<std::string> lastDT;
    int state = 0;
    int nextTimeCold = 0;
    bool active = false;
    bool isShow = false;
    bool readyHide = false;
    bool isTutorial = false;
};
template <class F> void Describe(F& f, MuseumEventData& r) {
    f("eventID", r.eventID);
    f("nextPoolId", r.nextPoolId);
    f("lastDT", r.lastDT);
    f("state", r.state);
    f("nextTimeCold", r.nextTimeCold);
    f("active", r.active);
    f("isShow", r.isShow);
    f("readyHide", r.readyHide);
    f("isTutorial", r.isTutorial);
}

struct MuseumEventSaveData {
    bool eventTutorial = false;
    bool richTut = false;
    bool thiefTut = false;
    double EventRate2 = 0;
    double EventRate5 = 0;
    InsertionMap<int, MuseumEventData> eventDataPairs;
    int curEventID_3 = 0;
    int curEventID_1 = 0;
    bool hasEvent1 = false;
    bool hasEvent3 = false;
    bool hasStarBuff = false;
};
template <class F> void Describe(F& f, MuseumEventSaveData& r) {
    f("eventTutorial", r.eventTutorial);
    f("richTut", r.richTut);
    f("thiefTut", r.thiefTut);
    f("EventRate2", r.EventRate2);
    f("EventRate5", r.EventRate5);
    f("eventDataPairs", r.eventDataPairs);
    f("curEventID_3", r.curEventID_3);
    f("curEventID_1", r.curEventID_1);
    f("hasEvent1", r.hasEvent1);
    f("hasEvent3", r.hasEvent3);
    f("hasStarBuff", r.hasStarBuff);
}

struct MuseumAppearanceSaveData {
    InsertionMap<int, std::optional<MuseumAppearanceConfig>> appearanceData; // the owned ones
};
template <class F> void Describe(F& f, MuseumAppearanceSaveData& r) {
    f("appearanceData", r.appearanceData);
}

struct MuseumTaskSaveData {
    int id = 0;
    bool finished = false;
    bool canComplete = false;
};
template <class F> void Describe(F& f, MuseumTaskSaveData& r) {
    f("id", r.id);
    f("finished", r.finished);
    f("canComplete", r.canComplete);
}

struct MuseumTaskSaveInfo {
    int currentIndex = 0;
    std::vector<MuseumTaskSaveData> infos;
};
template <class F> void Describe(F& f, MuseumTaskSaveInfo& r) {
    f("currentIndex", r.currentIndex);
    f("infos", r.infos);
}

void KeepInRange(MuseumTaskSaveInfo& r);

struct Pet2_PetSaveData {
    int id = 0;
    bool unlock = false;
    int cLevel = 0;
    int cExp = 0;
};
template <class F> void Describe(F& f, Pet2_PetSaveData& r) {
    f("id", r.id);
    f("unlock", r.unlock);
    f("cLevel", r.cLevel);
    f("cExp", r.cExp);
}

void KeepInRange(std::vector<Pet2_PetSaveData>& pets);

} // namespace vistrel

#pragma once

#include "core/config/SavedCount.h"

#include <optional>
#include <string>
#include <vector>

namespace vistrel {

// A library of race pictures.
struct RandomLibSet {
    int randomLibID = 0;
    std::vector<int> sublevelGroup;
};
template <class F> void Describe(F& f, RandomLibSet& r) {
    f("randomLibID", r.randomLibID);
    f("sublevelGroup", r.sublevelGroup);
}

// A race level.
struct LevelSet {
    int levelID = 0;
    int turnNum = 0;                           // opponents
    std::vector<std::vector<int>> randomLibID; // for each round, a library for each picture
    double difficultyCoe = 0;
};
template <class F> void Describe(F& f, LevelSet& r) {
    f("levelID", r.levelID);
    f("turnNum", r.turnNum);
    f("randomLibID", r.randomLibID);
    f("difficultyCoe", r.difficultyCoe);
}

// How long an opponent takes for each of the next `Group` targets.
struct TimeOffsetGroup {
    int Group = 0;
    int minTime = 0;
    int maxTime = 0;
};
template <class F> void Describe(F& f, TimeOffsetGroup& r) {
    f("Group", r.Group);
    f("minTime", r.minTime);
    f("maxTime", r.maxTime);
}

// A race picture.
struct SublevelSet {
    int SublevelId = 0;
    std::string SublevelName;
    int TargetNum = 0;
    std::vector<TimeOffsetGroup> Group;
};
template <class F> void Describe(F& f, SublevelSet& r) {
    f("SublevelId", r.SublevelId);
    f("SublevelName", r.SublevelName);
    f("TargetNum", r.TargetNum);
    f("Group", r.Group);
}

// The pictures that were chosen for a round.
struct LevelSetInfo {
    int round = 0;
    std::vector<int> ids;
    std::vector<std::string> names;
};

// The pictures of a library that have been shown since it last ran out.
struct PVPLibCache {
    int libID = 0;
    std::vector<int> libGroups;
};
template <class F> void Describe(F& f, PVPLibCache& r) {
    f("libID", r.libID);
    f("libGroups", r.libGroups);
}

// How a group of the ranking's robots gains points.
struct RankAIRuleGroup {
    int id = 0;
    int robotNum = 0;
    int natureMin = 0;
    int natureMax = 0;
    int accelerateLimit = 0;
    int accelerateMin = 0;
    int accelerateMax = 0;
    double followMin = 0;
    double followMax = 0;
};
template <class F> void Describe(F& f, RankAIRuleGroup& r) {
    f("id", r.id);
    f("robotNum", r.robotNum);
    f("natureMin", r.natureMin);
    f("natureMax", r.natureMax);
    f("accelerateLimit", r.accelerateLimit);
    f("accelerateMin", r.accelerateMin);
    f("accelerateMax", r.accelerateMax);
    f("followMin", r.followMin);
    f("followMax", r.followMax);
}

struct RankInfo {
    int groupID = 0;
    std::string name;
    int headIndex = 0;
    int score = 0;
};
template <class F> void Describe(F& f, RankInfo& r) {
    f("groupID", r.groupID);
    f("name", r.name);
    f("headIndex", r.headIndex);
    f("score", r.score);
}

struct RankInfos {
    std::optional<std::vector<RankInfo>> different;
    std::optional<std::vector<RankInfo>> challenge;
    std::optional<std::vector<RankInfo>> pvpchallenge;
};
template <class F> void Describe(F& f, RankInfos& r) {
    f("different", r.different);
    f("challenge", r.challenge);
    f("pvpchallenge", r.pvpchallenge);
}

inline void KeepInRange(RankInfos& r) {
    for (auto* ranking : {&r.different, &r.challenge, &r.pvpchallenge})
        if (*ranking)
            for (RankInfo& robot : **ranking)
                KeepCountInRange(robot.score);
}

struct Gift {
    bool once = false;
    int type = 0;
    int count = 0;
    std::string iconName;
    std::string iconName2;
    std::string nameKey;
};
template <class F> void Describe(F& f, Gift& r) {
    f("once", r.once);
    f("type", r.type);
    f("count", r.count);
    f("iconName", r.iconName);
    f("iconName2", r.iconName2);
    f("nameKey", r.nameKey);
}

// What a span of places in the weekly ranking wins.
struct RankGiftCfg {
    int id = 0;
    int minRankIndex = 0;
    int maxRankIndex = 0;
    std::vector<Gift> gifts;
};
template <class F> void Describe(F& f, RankGiftCfg& r) {
    f("id", r.id);
    f("minRankIndex", r.minRankIndex);
    f("maxRankIndex", r.maxRankIndex);
    f("gifts", r.gifts);
}

} // namespace vistrel

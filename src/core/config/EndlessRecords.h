#pragma once

#include <string>
#include <vector>

namespace vistrel {

struct SpriteRefreshConfig {
    int menuID = 0;
    int levelID = 0;
    int totalCount = 0;
    int maxRefreshCount = 0;
    int onceRefreshCount = 0;
    int totalTime = 0;
    int firstStar = 0;
    int secondStar = 0;
    int thirdStar = 0;
};
template <class F> void Describe(F& f, SpriteRefreshConfig& r) {
    f("menuID", r.menuID);
    f("levelID", r.levelID);
    f("totalCount", r.totalCount);
    f("maxRefreshCount", r.maxRefreshCount);
    f("onceRefreshCount", r.onceRefreshCount);
    f("totalTime", r.totalTime);
    f("firstStar", r.firstStar);
    f("secondStar", r.secondStar);
    f("thirdStar", r.thirdStar);
}

// A round of the endless mode.
struct SpriteRefreshConfig_infinite {
    int id = 0;
    int taskTotalCount = 0;
    int maxRefreshCount = 0;
    int onceRefreshCount = 0;
    int bonusTime = 0;
    int includeSourceCount = 0;
    int taskScore = 0;
    double rankIndex = 0;
    bool needRefresh = false;
};
template <class F> void Describe(F& f, SpriteRefreshConfig_infinite& r) {
    f("id", r.id);
    f("taskTotalCount", r.taskTotalCount);
    f("maxRefreshCount", r.maxRefreshCount);
    f("onceRefreshCount", r.onceRefreshCount);
    f("bonusTime", r.bonusTime);
    f("includeSourceCount", r.includeSourceCount);
    f("taskScore", r.taskScore);
    f("rankIndex", r.rankIndex);
    f("needRefresh", r.needRefresh);
}

// A thing that the endless mode can put on the table.
struct SpawnItemConfig {
    std::string itemname;
    int needrefresh = 0;
    std::vector<int> tag;

    // Spares: nothing in the game calls these.
    bool NeedRefresh() const { return needrefresh > 0; }
};

// A name in every language, in the order of the table's columns.
struct MultiName {
    std::string zhs, en, zht, jp, ko, ar, de, es, fr, idn, it, pt, ru, th, vi, ms, pl;
};

} // namespace vistrel

#pragma once

#include "engine/base/Strings.h"

#include <string>
#include <vector>

namespace vistrel {

// How many targets may remain for one, two and three stars.
struct PassLevelCondition {
    std::string levelID; // the head of the asset name
    int oneValue = 5;
    int twoValue = 3;
    int threeValue = 0;
};
template <class F> void Describe(F& f, PassLevelCondition& r) {
    f("levelID", r.levelID);
    f("oneValue", r.oneValue);
    f("twoValue", r.twoValue);
    f("threeValue", r.threeValue);
}

struct ModePassLevels {
    std::string chapterID = "1";
    std::vector<PassLevelCondition> levels;
};
template <class F> void Describe(F& f, ModePassLevels& r) {
    f("chapterID", r.chapterID);
    f("levels", r.levels);
}

struct PassLevelConfig {
    std::vector<ModePassLevels> decode;
    std::vector<ModePassLevels> findObj;
    std::vector<ModePassLevels> findHide;
    std::vector<ModePassLevels> different;
};
template <class F> void Describe(F& f, PassLevelConfig& r) {
    f("decode", r.decode);
    f("findObj", r.findObj);
    f("findHide", r.findHide);
    f("different", r.different);
}

struct BigMapPassCondition {
    std::string levelID;
    int oneValue = 5;
    int twoValue = 5;
    int threeValue = 5;
    int fourValue = 0;
};
template <class F> void Describe(F& f, BigMapPassCondition& r) {
    f("levelID", r.levelID);
    f("oneValue", r.oneValue);
    f("twoValue", r.twoValue);
    f("threeValue", r.threeValue);
    f("fourValue", r.fourValue);
}

// A player level, reached by stars and rewarded with a head.
struct LevelBonusCfg {
    int levelID = 0;
    int maxCount = 0;
    std::string levelname;
    int bonusIndex = 0;

    std::string ProgressText(int stars) const { return Format("{0}/{1}", stars, maxCount); }
};
template <class F> void Describe(F& f, LevelBonusCfg& r) {
    f("levelID", r.levelID);
    f("maxCount", r.maxCount);
    f("levelname", r.levelname);
    f("bonusIndex", r.bonusIndex);
}

struct PropCount {
    int glass = 0;
    int timer = 0;
    int bomb = 0;
};
template <class F> void Describe(F& f, PropCount& r) {
    f("glass", r.glass);
    f("timer", r.timer);
    f("bomb", r.bomb);
}

struct DialClipConfig {
    int id = 0;
    double minAngle = 5;
    double maxAngle = 3;
    double probability = 0;
    PropCount prop;
};
template <class F> void Describe(F& f, DialClipConfig& r) {
    f("id", r.id);
    f("minAngle", r.minAngle);
    f("maxAngle", r.maxAngle);
    f("probability", r.probability);
    f("prop", r.prop);
}

struct LocalPriceConfig {
    // Without the currency sign.
    float Amount() const {
        const size_t firstDigit = std::min(price.find_first_of("0123456789"), price.size());
        return static_cast<float>(ParseDouble(price.substr(firstDigit)).value_or(0));
    }

    std::string id;
    std::string price;
};
template <class F> void Describe(F& f, LocalPriceConfig& r) {
    f("id", r.id);
    f("price", r.price);
}

} // namespace vistrel

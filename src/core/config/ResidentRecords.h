#pragma once

// The rows of the tables of the museum's staff ("avatars") and pets. Each has a first and a second system, and an
// experiment decides which one a player has.

#include <string>
#include <vector>

namespace vistrel {

enum class MuseumAvatarQuality { normal = 0, superior = 1, epic = 2 };
enum class AvatarSkillType { money = 1, visitor = 2, safe = 3, star = 4 };

struct AvatarConfig {
    int ID = 0;
    MuseumAvatarQuality quality = {};
    std::string iconName;
    std::string portraitName;
    std::string nameKey;
    std::string animatorKey;
    double moveDur = 0;
    double moveTimeCold = 0;
    double actionTimeCold = 0;
    double actionDur = 0;
};
template <class F> void Describe(F& f, AvatarConfig& r) {
    f("ID", r.ID);
    f("quality", r.quality);
    f("iconName", r.iconName);
    f("portraitName", r.portraitName);
    f("nameKey", r.nameKey);
    f("animatorKey", r.animatorKey);
    f("moveDur", r.moveDur);
    f("moveTimeCold", r.moveTimeCold);
    f("actionTimeCold", r.actionTimeCold);
    f("actionDur", r.actionDur);
}

struct AvatarSkillTypeConfig {
    AvatarSkillType type_ID = {};
    std::string iconName;
    std::string detail_1_key;
    std::string detail_2_key;
};
template <class F> void Describe(F& f, AvatarSkillTypeConfig& r) {
    f("type_ID", r.type_ID);
    f("iconName", r.iconName);
    f("detail_1_key", r.detail_1_key);
    f("detail_2_key", r.detail_2_key);
}

// One level of a staff member. The lists have an entry for each skill slot, which is negative for "none".
struct AvatarDataConfig {
    int level = 0;
    std::vector<int> skills;
    std::vector<int> limit; // the level at which the slot gets its target skill
    std::vector<int> targetSkills;
};
template <class F> void Describe(F& f, AvatarDataConfig& r) {
    f("level", r.level);
    f("skills", r.skills);
    f("limit", r.limit);
    f("targetSkills", r.targetSkills);
}

struct AvatarDataConfigs {
    int id = 0;
    int overflow = 0;                    // seconds of income, for being drawn at the highest level
    std::vector<AvatarDataConfig> infos; // by level, from 0
};
template <class F> void Describe(F& f, AvatarDataConfigs& r) {
    f("id", r.id);
    f("overflow", r.overflow);
    f("infos", r.infos);
}

struct AvatarSkillDataConfig {
    int skill_ID = 0;
    AvatarSkillType skillType = {};
    double value = 0;
};
template <class F> void Describe(F& f, AvatarSkillDataConfig& r) {
    f("skill_ID", r.skill_ID);
    f("skillType", r.skillType);
    f("value", r.value);
}

struct AvatarPool {
    int ID = 0;
    std::vector<int> avatar_Ids;
    std::vector<int> weights;
};
template <class F> void Describe(F& f, AvatarPool& r) {
    f("ID", r.ID);
    f("avatar_Ids", r.avatar_Ids);
    f("weights", r.weights);
}

// After so many floors or so many recruits, the pool `tarID` follows.
struct AvatarPoolLimit {
    int ID = 0;
    int floor = 0;
    int operate = 0;
    int tarID = 0;
};
template <class F> void Describe(F& f, AvatarPoolLimit& r) {
    f("ID", r.ID);
    f("floor", r.floor);
    f("operate", r.operate);
    f("tarID", r.tarID);
}

struct Avatar2Config {
    int id = 0;
    std::vector<int> skills;
    int workTime = 0;
    int restTime = 0;
    int adMax = 0; // after so many hires it stays for good
};
template <class F> void Describe(F& f, Avatar2Config& r) {
    f("id", r.id);
    f("skills", r.skills);
    f("workTime", r.workTime);
    f("restTime", r.restTime);
    f("adMax", r.adMax);
}

struct MuseumPetDataConfig {
    int id = 0;
    int quality = 0;  // 1 to 3
    int overflow = 0; // seconds of income, for releasing it
    int showWeights = 0;
    std::string iconName;
    std::string portraitName;
    std::string nameKey;
    std::string animatorKey;
    double aniSpeed = 0;
    double minSpeed = 0;
    double maxSpeed = 0;
    double actionDur = 0;
    double actionMoveSpeed = 0;
};
template <class F> void Describe(F& f, MuseumPetDataConfig& r) {
    f("id", r.id);
    f("quality", r.quality);
    f("overflow", r.overflow);
    f("showWeights", r.showWeights);
    f("iconName", r.iconName);
    f("portraitName", r.portraitName);
    f("nameKey", r.nameKey);
    f("animatorKey", r.animatorKey);
    f("aniSpeed", r.aniSpeed);
    f("minSpeed", r.minSpeed);
    f("maxSpeed", r.maxSpeed);
    f("actionDur", r.actionDur);
    f("actionMoveSpeed", r.actionMoveSpeed);
}

struct MuseumPetPoolDataConfig {
    int ID = 0;
    std::vector<int> PetIds;
    std::vector<int> weights;
    int SkipCondition = 0; // after so many draws, the pool `TarID` follows
    int TarID = 0;
};
template <class F> void Describe(F& f, MuseumPetPoolDataConfig& r) {
    f("ID", r.ID);
    f("PetIds", r.PetIds);
    f("weights", r.weights);
    f("SkipCondition", r.SkipCondition);
    f("TarID", r.TarID);
}

struct MuseumPetMoodConfig {
    int number = 0; // for up to so many pets
    int naturalReduce = 0;
    int onlineCD = 0;
    std::vector<int> onlineReduce;
};
template <class F> void Describe(F& f, MuseumPetMoodConfig& r) {
    f("number", r.number);
    f("naturalReduce", r.naturalReduce);
    f("onlineCD", r.onlineCD);
    f("onlineReduce", r.onlineReduce);
}

struct MuseumPetDialogConfig {
    int id = 0; // a mood
    std::vector<std::string> text;
};
template <class F> void Describe(F& f, MuseumPetDialogConfig& r) {
    f("id", r.id);
    f("text", r.text);
}

struct Pet2_PetLevelInfo {
    int level = 0;
    int expNeed = 0;
    std::string headIcon;
    std::string img;
    std::string animation;
    std::string desKey;
    double coinMultiple = 0;
};
template <class F> void Describe(F& f, Pet2_PetLevelInfo& r) {
    f("level", r.level);
    f("expNeed", r.expNeed);
    f("headIcon", r.headIcon);
    f("img", r.img);
    f("animation", r.animation);
    f("desKey", r.desKey);
    f("coinMultiple", r.coinMultiple);
}

struct Pet2_PetConfig {
    int id = 0;
    std::string nameKey;
    int petType = 0;
    int unlockType = 0; // 0: by the highest floor; 1: by passed decode levels
    int unlockValue = 0;
    int foodType = 0;
    std::vector<Pet2_PetLevelInfo> infos;
};
template <class F> void Describe(F& f, Pet2_PetConfig& r) {
    f("id", r.id);
    f("nameKey", r.nameKey);
    f("petType", r.petType);
    f("unlockType", r.unlockType);
    f("unlockValue", r.unlockValue);
    f("foodType", r.foodType);
    f("infos", r.infos);
}

struct Pet2_FoodConfig {
    int id = 0; // of its prop too
    int type = 0;
    int level = 0;
    std::string nameKey;
    std::string desKey;
    std::string icon;
    int exp = 0;
    int expFavor = 0;
};
template <class F> void Describe(F& f, Pet2_FoodConfig& r) {
    f("id", r.id);
    f("type", r.type);
    f("level", r.level);
    f("nameKey", r.nameKey);
    f("desKey", r.desKey);
    f("icon", r.icon);
    f("exp", r.exp);
    f("expFavor", r.expFavor);
}

struct Pet2_GashaponConfig {
    int id = 0;
    int operate = 0; // after so many draws, the pool `tarId` follows
    int tarId = 0;
    std::vector<int> foodId;
    std::vector<int> foodWeight;
};
template <class F> void Describe(F& f, Pet2_GashaponConfig& r) {
    f("id", r.id);
    f("operate", r.operate);
    f("tarId", r.tarId);
    f("foodId", r.foodId);
    f("foodWeight", r.foodWeight);
}

} // namespace vistrel

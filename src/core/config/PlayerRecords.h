#pragma once

#include "core/config/SavedCount.h"

#include <string>
#include <vector>

namespace vistrel {

struct PetItemModel {
    int index = 0; // its own running number
    int petID = 0;
};
template <class F> void Describe(F& f, PetItemModel& r) {
    f("index", r.index);
    f("petID", r.petID);
}

// Who the player is, which modes are open, and what has already been handed out or reported.
struct Props {
    int glassCount = 1; // these two are moved into the booster store once
    int timerCount = 1;
    int historyScore = 0;
    std::vector<std::string> preAcquire_findhide;
    std::vector<std::string> acquiredFreeLevel;
    std::vector<std::string> preAcquire_decode;
    std::vector<std::string> acquired_decode;
    std::vector<std::string> umengadjust_gametime;
    std::vector<int> unlcokHeads = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    std::vector<int> subLevelIdCache;
    std::vector<int> rankGiftCache;
    std::vector<int> umengadjust_pvp;
    std::vector<PetItemModel> petItems;
    std::vector<std::string> getPropsKeys;
    int language = -1; // none chosen
    int bombADCount = 0;
    int currentHeadIndex = 0;
    std::string currentName;
    int pvpStarCount = 0;
    bool unlockMuseum = false;
    bool unlockFindHide = false;
    bool unlockFindObj = false;
    bool unlockDifferent = false;
    bool unlockBigMap = false;
    bool unlockBlackWhite = false;
    bool unlockAIFind = false;
    bool unlockPvP = false;
    bool unlockDecode = true;
    bool unlockDetective = false;
    std::string accountName; // of the last one that was signed in; see PlayerStore::ShownName
};
template <class F> void Describe(F& f, Props& r) {
    f("glassCount", r.glassCount);
    f("timerCount", r.timerCount);
    f("historyScore", r.historyScore);
    f("preAcquire_findhide", r.preAcquire_findhide);
    f("acquiredFreeLevel", r.acquiredFreeLevel);
    f("preAcquire_decode", r.preAcquire_decode);
    f("acquired_decode", r.acquired_decode);
    f("umengadjust_gametime", r.umengadjust_gametime);
    f("unlcokHeads", r.unlcokHeads);
    f("subLevelIdCache", r.subLevelIdCache);
    f("rankGiftCache", r.rankGiftCache);
    f("umengadjust_pvp", r.umengadjust_pvp);
    f("petItems", r.petItems);
    f("getPropsKeys", r.getPropsKeys);
    f("language", r.language);
    f("bombADCount", r.bombADCount);
    f("currentHeadIndex", r.currentHeadIndex);
    f("currentName", r.currentName);
    f("pvpStarCount", r.pvpStarCount);
    f("unlockMuseum", r.unlockMuseum);
    f("unlockFindHide", r.unlockFindHide);
    f("unlockFindObj", r.unlockFindObj);
    f("unlockDifferent", r.unlockDifferent);
    f("unlockBigMap", r.unlockBigMap);
    f("unlockBlackWhite", r.unlockBlackWhite);
    f("unlockAIFind", r.unlockAIFind);
    f("unlockPvP", r.unlockPvP);
    f("unlockDecode", r.unlockDecode);
    f("unlockDetective", r.unlockDetective);
    f("accountName", r.accountName);
}

inline void KeepInRange(Props& r) {
    constexpr size_t mostPets = 1000; // each costs a video, and all are shown in one list
    for (int* count : {&r.glassCount, &r.timerCount, &r.pvpStarCount})
        KeepCountInRange(*count);
    r.petItems.resize(std::min(r.petItems.size(), mostPets));
    for (PetItemModel& pet : r.petItems)
        KeepCountInRange(pet.index);
}

struct AudioInfo {
    bool muteMusic = false;
    bool muteSound = false;
    bool muteShake = true;
};
template <class F> void Describe(F& f, AudioInfo& r) {
    f("muteMusic", r.muteMusic);
    f("muteSound", r.muteSound);
    f("muteShake", r.muteShake);
}

} // namespace vistrel

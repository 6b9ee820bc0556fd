#pragma once

#include "core/base/BigNum.h"
#include "core/config/MuseumSaveRecords.h"
#include "core/config/ResidentRecords.h"

namespace vistrel::museum {

// The rules of the second pet system: a fixed roster of pets that are unlocked by progress, and grow on the food that
// the capsule machine gives. The day's counts are renewed when they are first read on a new day.
struct Pet2Helper {
    enum UnlockType { ByFloor = 0, ByDecodeLevels = 1 };

    struct Meal {
        int exp = 0;
        bool hasLevelledUp = false;
    };

    struct LevelUpReward {
        // What a level is worth at the museum's present income.
        static LevelUpReward Current();
        void Pay() const;

        BigNum coinNum;
        int glassNum = 1;
    };

    // Whether the system has opened.
    static bool CheckPet2Unlock();
    // Unlocks every pet whose condition is met, if the player has this system.
    static void CheckPetUnlock();
    static std::string GetPetUnlockTip(const Pet2_PetConfig& pet);

    // Counts the meal, gives its experience, and pays for a level that it brings. The caller takes the food from the
    // stock. None when the day's meals are used up, or the pet is locked or fully grown.
    static std::optional<Meal> Feed(int petID, const Pet2_FoodConfig& food);
    static bool IsFullyGrown(int petID);
    // One level at most.
    static bool CheckPetLevelUp(int petID, bool autoSave);
    static void CheckPetMaxLevel(Pet2_PetSaveData& pet);

    // Of all pets together.
    static int GetPetFeedMaxCount();
    static int GetPetFeedDailyCount();
    static int ChangePetFeedDailyCount(int num);

    static int GetGashaponFreeCount();
    static int MinusGashaponFreeCount(int num);
    static int GetCurrentGashaponID();
    static int AddGashaponCount(int poolID);
    // True when the pool has given its share, and the next one has become current.
    static bool ChangeGashaponPools(const Pet2_GashaponConfig& pool);

    // For the windows' samples: a player of the first system has none of these tables, and gets locked pets.
    static void ReadTablesForSample();

    static std::string GetPetDetailQualityBGName(int petType);
    static std::string GetPetBagQualityBGName(int petType);
    static std::string GetFoodSpriteName(int foodType);

    // Spares: nothing in the game calls these.
    static void CheckAllPetLevelUp(bool autoSave);
    static void AddPetFeedMaxCount(int add);
};

} // namespace vistrel::museum

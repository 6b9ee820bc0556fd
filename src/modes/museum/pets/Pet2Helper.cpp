#include "modes/museum/pets/Pet2Helper.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/config/ReadTable.h"
#include "modes/museum/income/ProfitManager.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::museum {
namespace {

constexpr const char* feedLimitKey = "Pet2DailyFeedMaxCountKey";
constexpr const char* currentPoolKey = "Pet2_CurrentGashaponID";
constexpr int usualFeedLimit = 16;
constexpr int levelUpIncomeSeconds = 60;

// A preference that goes back to one value every day.
struct DailyCount {
    int Get() const { return CheckInUtils::HasDailyBonus(dayKey) ? Set(eachMorning) : KeyValueUtils::GetInt(key); }

    int Set(int count) const {
        KeyValueUtils::SetInt(key, count);
        CheckInUtils::SaveGetDailyBonusDay(dayKey);
        return count;
    }

    const char* key;
    const char* dayKey;
    int eachMorning;
};

constexpr DailyCount feedsUsed{"Pet2DailyFeedCountKey", "Pet2DailyFeedTimeKey", 0};
constexpr DailyCount freeDrawsLeft{"PetFoodGetCountKey", "PetFoodGetRefreshDayKey", 5};

std::string DrawCountKey(int poolID) {
    return Concat("Pet2_GashaponGetCount", poolID);
}

bool IsEarned(const Pet2_PetConfig& pet) {
    if (pet.unlockType == Pet2Helper::ByDecodeLevels)
        return LevelStore::I().GetMaxLevel_Decode(false) >= pet.unlockValue;
    return pet.unlockType == Pet2Helper::ByFloor && MuseumStore::I().GetMaxUnlockFloorID() >= pet.unlockValue;
}

int TopLevel(int petID) {
    const auto levels = MuseumStore::I().GetPet2_PetLevelInfosByID(petID);
    return levels.empty() ? 0 : levels.back().level;
}

bool TryToGrow(Pet2_PetSaveData& pet) {
    const Pet2_PetLevelInfo* level = MuseumStore::I().GetPet2_PetLevelInfo(pet.id, pet.cLevel);
    if (!level || level->expNeed < 1 || pet.cExp < level->expNeed)
        return false;
    ++pet.cLevel;
    pet.cExp -= level->expNeed;
    return true;
}

} // namespace

Pet2Helper::LevelUpReward Pet2Helper::LevelUpReward::Current() {
    return {.coinNum = ProfitManager::AllFloorsProfitWithTime(levelUpIncomeSeconds)};
}

void Pet2Helper::LevelUpReward::Pay() const {
    PropsHelper::ChangeProp_Glass(glassNum);
    ProfitManager::I().AddCoin(coinNum);
}

// Unlocking

bool Pet2Helper::CheckPet2Unlock() {
    return MuseumStore::I().GetFloorUnlockTableNum(1) > 2;
}

void Pet2Helper::CheckPetUnlock() {
    if (!ABTest_022::ContainNewPet())
        return;
    bool hasChanged = false;
    for (const Pet2_PetConfig& row : MuseumStore::I().pet2_PetConfigs) {
        Pet2_PetSaveData* pet = MuseumStore::I().GetPet2_PetSaveDataByID(row.id);
        if (!pet || pet->unlock || !IsEarned(row))
            continue;
        pet->unlock = hasChanged = true;
        pet->cLevel = 1;
    }
    if (hasChanged)
        MuseumStore::I().WriteMuseumPet2_PetData();
}

std::string Pet2Helper::GetPetUnlockTip(const Pet2_PetConfig& pet) {
    if (pet.unlockType == ByDecodeLevels)
        return GameUtility::GetFormattedText("Pet2_UI_DesDecrypt", pet.unlockValue);
    return pet.unlockType == ByFloor ? GameUtility::GetFormattedText("Pet2_UI_DesUnlock", pet.unlockValue) : "";
}

// Growing

std::optional<Pet2Helper::Meal> Pet2Helper::Feed(int petID, const Pet2_FoodConfig& food) {
    Pet2_PetSaveData* pet = MuseumStore::I().GetPet2_PetSaveDataByID(petID);
    if (!pet || !pet->unlock || IsFullyGrown(petID) || GetPetFeedDailyCount() >= GetPetFeedMaxCount())
        return std::nullopt;
    ChangePetFeedDailyCount(1);
    const int exp = food.type == MuseumStore::I().GetPet2_PetConfigByID(petID)->foodType ? food.expFavor : food.exp;
    pet->cExp += exp;
    const bool hasLevelledUp = CheckPetLevelUp(petID, true);
    if (hasLevelledUp)
        LevelUpReward::Current().Pay();
    return Meal{exp, hasLevelledUp};
}

bool Pet2Helper::IsFullyGrown(int petID) {
    const Pet2_PetSaveData* pet = MuseumStore::I().GetPet2_PetSaveDataByID(petID);
    return pet && pet->cLevel >= TopLevel(petID);
}

bool Pet2Helper::CheckPetLevelUp(int petID, bool autoSave) {
    Pet2_PetSaveData* pet = MuseumStore::I().GetPet2_PetSaveDataByID(petID);
    if (!pet)
        return false;
    const bool hasGrown = TryToGrow(*pet);
    CheckPetMaxLevel(*pet);
    if (autoSave)
        MuseumStore::I().WriteMuseumPet2_PetData();
    return hasGrown;
}

void Pet2Helper::CheckPetMaxLevel(Pet2_PetSaveData& pet) {
    if (const int top = TopLevel(pet.id); top > 0 && pet.cLevel >= top) {
        pet.cLevel = top;
        pet.cExp = 0;
    }
}

// Meals

int Pet2Helper::GetPetFeedMaxCount() {
    if (KeyValueUtils::GetInt(feedLimitKey) == 0)
        KeyValueUtils::SetInt(feedLimitKey, usualFeedLimit);
    return KeyValueUtils::GetInt(feedLimitKey);
}

int Pet2Helper::GetPetFeedDailyCount() {
    return feedsUsed.Get();
}

int Pet2Helper::ChangePetFeedDailyCount(int num) {
    return feedsUsed.Set(std::min(GetPetFeedMaxCount(), feedsUsed.Get() + num));
}

// The capsule machine

int Pet2Helper::GetGashaponFreeCount() {
    return freeDrawsLeft.Get();
}

int Pet2Helper::MinusGashaponFreeCount(int num) {
    return freeDrawsLeft.Set(std::max(0, freeDrawsLeft.Get() - num));
}

int Pet2Helper::GetCurrentGashaponID() {
    const auto& pools = MuseumStore::I().pet2_GashaponConfigs;
    // The saved pool may also have left the table.
    if (!pools.empty() && !MuseumStore::I().GetPet2_GashaponConfigByID(KeyValueUtils::GetInt(currentPoolKey)))
        KeyValueUtils::SetInt(currentPoolKey, pools.front().id);
    return KeyValueUtils::GetInt(currentPoolKey);
}

int Pet2Helper::AddGashaponCount(int poolID) {
    const int count = KeyValueUtils::GetInt(DrawCountKey(poolID)) + 1;
    KeyValueUtils::SetInt(DrawCountKey(poolID), count);
    return count;
}

bool Pet2Helper::ChangeGashaponPools(const Pet2_GashaponConfig& pool) {
    if (KeyValueUtils::GetInt(DrawCountKey(pool.id)) < pool.operate)
        return false;
    KeyValueUtils::SetInt(DrawCountKey(pool.id), 0);
    if (!MuseumStore::I().GetPet2_GashaponConfigByID(pool.tarId)) {
        Log::Error("The food pool ", pool.id, " leads to ", pool.tarId, ", which does not exist");
        return false;
    }
    KeyValueUtils::SetInt(currentPoolKey, pool.tarId);
    return true;
}

// For the windows

void Pet2Helper::ReadTablesForSample() {
    if (!MuseumStore::I().pet2_PetConfigs.empty())
        return;
    RereadTable(MuseumTables::Path_Pet2PetConfig, MuseumStore::I().pet2_PetConfigs);
    RereadTable(MuseumTables::Path_Pet2FoodConfig, MuseumStore::I().pet2_FoodConfigs);
    for (const Pet2_PetConfig& pet : MuseumStore::I().pet2_PetConfigs)
        MuseumStore::I().pet2_PetSaveData.push_back({.id = pet.id});
}

std::string Pet2Helper::GetPetDetailQualityBGName(int petType) {
    return Concat("pet2_detail_", petType);
}

std::string Pet2Helper::GetPetBagQualityBGName(int petType) {
    return Concat("pet2_bag_", petType);
}

std::string Pet2Helper::GetFoodSpriteName(int foodType) {
    return Concat("bg_food_", foodType);
}

// Spares: nothing in the game calls these.
void Pet2Helper::CheckAllPetLevelUp(bool autoSave) {
    for (Pet2_PetSaveData& pet : MuseumStore::I().pet2_PetSaveData)
        if (pet.unlock)
            TryToGrow(pet);
    if (autoSave)
        MuseumStore::I().WriteMuseumPet2_PetData();
}

void Pet2Helper::AddPetFeedMaxCount(int add) {
    KeyValueUtils::SetInt(feedLimitKey, GetPetFeedMaxCount() + add);
}

} // namespace vistrel::museum

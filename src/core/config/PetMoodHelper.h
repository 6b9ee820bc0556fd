#pragma once

#include "core/base/KeyValueUtils.h"
#include "core/base/MMEventManager.h"
#include "core/config/PlayerRecords.h"
#include "engine/base/Strings.h"

namespace vistrel {

// A pet's mood is a preference from 0 to 500. The second pet system knows a pet by its id alone.
struct PetMoodHelper {
    // From this mood on a pet walks the floors.
    static constexpr int happyMood = 100;
    static constexpr int MaxMood = 500;

    // From 0 to 1, for a heart or a bar.
    static float Share(int mood) { return static_cast<float>(mood) / MaxMood; }

    static std::string KeyOf(const PetItemModel& model) { return Concat(KeyOf(model.petID), '_', model.index); }
    static std::string KeyOf(int petID) { return Concat("PetMoodSaveKey_", petID); }

    static int GetPetMood(const PetItemModel& model) { return KeyValueUtils::GetInt(KeyOf(model)); }
    static void SavePetMood(const PetItemModel& model, int mood) { KeyValueUtils::SetInt(KeyOf(model), mood); }
    static int GetPet2Mood(int petID) { return KeyValueUtils::GetInt(KeyOf(petID)); }
    // Of the pet with that key, up to the top. With `force` the amount is stored as it is.
    static void AddMood(const std::string& key, int addMood, bool force = false) {
        KeyValueUtils::SetInt(key, force ? addMood : std::min(KeyValueUtils::GetInt(key) + addMood, MaxMood));
    }

    // Spares: nothing in the game calls these.
    static void SavePet2Mood(int petID, int mood) { KeyValueUtils::SetInt(KeyOf(petID), mood); }
};

// The mood of a pet is at 0: the pet of that id, or in the first pet system of that index.
struct PetMoodEmptyEvent {
    static void Trigger(int index) { MMEventManager::TriggerEvent(PetMoodEmptyEvent{index}); }

    int Index = 0;
};

} // namespace vistrel

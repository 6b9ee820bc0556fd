#pragma once

#include "modes/museum/MuseumUpkeep.h"

namespace vistrel {

// Hands the player's pets and staff to the upkeep.
class MuseumResidents : public ZuSingleton<MuseumResidents>, public IMuseumResidents {
public:
    void Wake() override;

    bool HasPets() const override;
    bool HasSecondPets() const override;
    MoodRule GetMoodRule() const override;
    int64_t GetLastReduceMoodTime() override;
    // One step, however long the player was away.
    void NaturalReduceMood(int hours) override;
    bool HaveEmptyMoodPet() override;
    std::optional<int> PickPetToFastReduce(std::optional<int> lastPet) override;
    void MinusPetMood(int pet, int amount) override;
    void CheckAllAvatarState() override;

    // Spares: nothing in the game calls these.

    // NaturalReduceMood and HaveEmptyMoodPet for the unlocked pets of the second system only.
    static void NaturalReducePet2Mood(int hours);
    static bool HaveEmptyMoodPet2();
};

} // namespace vistrel

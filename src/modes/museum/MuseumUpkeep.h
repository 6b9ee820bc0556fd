#pragma once

#include "core/base/DateTime.h"
#include "core/base/MMEventManager.h"
#include "core/base/ZuSingleton.h"

#include <optional>

namespace vistrel {

// A pet's mood has fallen: the pet of that id, or in the first pet system of that index. -1 stands for all.
struct ReducePetMoodEvent {
    static void Trigger(int index) { MMEventManager::TriggerEvent(ReducePetMoodEvent{index}); }

    int Index = 0;
};

// The museum's pets and staff, as far as the passing of time concerns them. The pets are those of the pet system in
// force, named as in ReducePetMoodEvent.
class IMuseumResidents {
public:
    struct MoodRule {
        int onlineCD = 0;              // seconds until it is another pet's turn
        std::vector<int> onlineReduce; // every so many seconds, by so much
    };

    virtual bool HasPets() const = 0;
    virtual bool HasSecondPets() const { return false; }
    virtual MoodRule GetMoodRule() const = 0;
    virtual int64_t GetLastReduceMoodTime() = 0; // in seconds since 1970
    virtual void NaturalReduceMood(int hours) = 0;
    virtual bool HaveEmptyMoodPet() = 0;
    virtual std::optional<int> PickPetToFastReduce(std::optional<int> lastPet) = 0;
    virtual void MinusPetMood(int pet, int amount) = 0;
    virtual void CheckAllAvatarState() = 0;

protected:
    ~IMuseumResidents() = default;
};

// Lets the pets' moods fall and the staff change shifts, wherever in the game the player is. It idles until it has
// been given the residents.
class MuseumUpkeep : public ZuSingleton<MuseumUpkeep> {
public:
    void SetResidents(Owner owner, IMuseumResidents& newResidents);

    void Update() override;

private:
    void LetMoodsFallNaturally();
    void BeginFastFall();
    void LetOneMoodFallFast();
    void CheckStaff();

    IMuseumResidents* residents = nullptr;
    Owner residentsOwner = Owner::None();

    // These two start nearly due.
    float petMoodCheckTimer = 58;
    float avatarCheckTimer = 12;

    std::optional<IMuseumResidents::MoodRule> rule;
    std::optional<int> currentPet;
    bool isSecondPet = false;
    float reduceTimer = 0;
    float pickTimer = 0;
};

} // namespace vistrel

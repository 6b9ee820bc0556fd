#include "modes/museum/MuseumResidents.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "core/config/ConfigurationManager.h"
#include "core/config/MuseumStore.h"
#include "core/config/Pets.h"
#include "core/config/PlayerStore.h"
#include "core/time/PersistentDate.h"
#include "engine/base/Random.h"
#include "shell/player/Avatar2Helper.h"

namespace vistrel {
namespace {

constexpr const char* naturalFallTimeKey = "PetMoodNaturalReduceTimeKey";
constexpr int allPets = -1;
constexpr int mostRandomPicks = 3;

// Until a pet of the second system is unlocked, those of the first go on living under the new option too.
bool AreSecondPetsInForce() {
    return MuseumStore::I().GetPet2_UnlockPetNum() > 0 && ABTest_022::ContainNewPet();
}

std::vector<Pet> AllPets() {
    return AreSecondPetsInForce() ? Pet::OfSecondSystem() : Pet::OfFirstSystem();
}

void LowerMood(const Pet& pet, int amount) {
    const int mood = std::max(pet.Mood() - amount, 0);
    KeyValueUtils::SetInt(pet.moodKey, mood);
    if (mood == 0)
        PetMoodEmptyEvent::Trigger(pet.number);
}

// The first system tries its luck a few times, and when it runs out of candidates takes `fallback`.
std::optional<int> PickAtRandom(std::vector<Pet> candidates, int fallback) {
    for (int pick = 0; pick < mostRandomPicks; ++pick) {
        if (candidates.empty())
            return fallback;
        const auto pet = candidates.begin() + Random::Range(0, static_cast<int>(candidates.size()));
        if (pet->HasMood())
            return pet->number;
        candidates.erase(pet);
    }
    return std::nullopt;
}

std::vector<Pet> UnlockedSecondPets() {
    std::vector<Pet> pets = Pet::OfSecondSystem();
    std::erase_if(pets, [](const Pet& pet) { return !pet.isOwned; });
    return pets;
}

void TakeNaturalStep(const std::vector<Pet>& pets) {
    PersistentDate::SaveDatetime(naturalFallTimeKey);
    const MuseumPetMoodConfig* rule = ConfigurationManager::I().GetPetMoodConfig();
    const int amount = rule ? rule->naturalReduce : 0;
    for (const Pet& pet : pets)
        LowerMood(pet, amount);
    ReducePetMoodEvent::Trigger(allPets);
}

bool AnnounceFirstEmpty(const std::vector<Pet>& pets) {
    const Pet* empty = FindRow(pets, [](const Pet& pet) { return pet.Mood() < 1; });
    if (empty)
        PetMoodEmptyEvent::Trigger(empty->number);
    return empty;
}

} // namespace

void MuseumResidents::Wake() {
    ZuSingleton::Wake();
    MuseumUpkeep::I().SetResidents(this, *this);
}

bool MuseumResidents::HasPets() const {
    return !PlayerStore::I().props.petItems.empty() || AreSecondPetsInForce();
}

bool MuseumResidents::HasSecondPets() const {
    return AreSecondPetsInForce();
}

IMuseumResidents::MoodRule MuseumResidents::GetMoodRule() const {
    const MuseumPetMoodConfig* rule = ConfigurationManager::I().GetPetMoodConfig();
    return rule ? MoodRule{rule->onlineCD, rule->onlineReduce} : MoodRule{};
}

int64_t MuseumResidents::GetLastReduceMoodTime() {
    if (!KeyValueUtils::HasKey(naturalFallTimeKey))
        PersistentDate::SaveDatetime(naturalFallTimeKey);
    return PersistentDate::LoadPastTimestamp(naturalFallTimeKey);
}

void MuseumResidents::NaturalReduceMood(int) {
    TakeNaturalStep(AllPets());
}

bool MuseumResidents::HaveEmptyMoodPet() {
    return AnnounceFirstEmpty(AllPets());
}

std::optional<int> MuseumResidents::PickPetToFastReduce(std::optional<int> lastPet) {
    std::vector<Pet> pets = AllPets();
    if (std::ranges::none_of(pets, &Pet::HasMood))
        return std::nullopt;
    const int first = pets.front().number;
    std::erase_if(pets, [&](const Pet& pet) { return pet.number == lastPet; });
    if (!AreSecondPetsInForce())
        return PickAtRandom(std::move(pets), first);
    const Pet* pet = FindRow(pets, &Pet::HasMood);
    return pet ? std::optional(pet->number) : std::nullopt;
}

// The pet may have been released since it was picked.
void MuseumResidents::MinusPetMood(int pet, int amount) {
    const std::vector<Pet> pets = AllPets();
    if (const Pet* owned = FindRow(pets, &Pet::number, pet))
        LowerMood(*owned, amount);
}

void MuseumResidents::CheckAllAvatarState() {
    Avatar2Helper::CheckAllAvatarState();
}

// Spares: nothing in the game calls these.
void MuseumResidents::NaturalReducePet2Mood(int) {
    TakeNaturalStep(UnlockedSecondPets());
}

bool MuseumResidents::HaveEmptyMoodPet2() {
    return AnnounceFirstEmpty(UnlockedSecondPets());
}

} // namespace vistrel

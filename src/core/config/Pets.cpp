#include "core/config/Pets.h"

#include "core/base/ABTests.h"
#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"

namespace vistrel {

Pet::Pet(const PetItemModel& pet) : id(pet.petID), number(pet.index), moodKey(PetMoodHelper::KeyOf(pet)) {}

Pet::Pet(const Pet2_PetSaveData& pet)
    : id(pet.id), number(pet.id), moodKey(PetMoodHelper::KeyOf(pet.id)), isOwned(pet.unlock), isSecond(true) {}

std::vector<Pet> Pet::OfFirstSystem() {
    const std::vector<PetItemModel>& pets = PlayerStore::I().props.petItems;
    return {pets.begin(), pets.end()};
}

std::vector<Pet> Pet::OfSecondSystem() {
    const std::vector<Pet2_PetSaveData>& pets = MuseumStore::I().pet2_PetSaveData;
    return {pets.begin(), pets.end()};
}

std::vector<Pet> Pet::All() {
    return ABTest_022::ContainNewPet() ? OfSecondSystem() : OfFirstSystem();
}

} // namespace vistrel

#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "core/config/PetMoodHelper.h"

namespace vistrel {

// A pet of either system. The systems share no ids.
struct Pet {
    Pet() = default;
    explicit Pet(const PetItemModel& pet);
    explicit Pet(const Pet2_PetSaveData& pet);

    // The first system lists the pets that the player owns, and the second its whole roster.
    static std::vector<Pet> OfFirstSystem();
    static std::vector<Pet> OfSecondSystem();
    // Of the system that ABTest_022 picks.
    static std::vector<Pet> All();

    int Mood() const { return KeyValueUtils::GetInt(moodKey); }
    bool HasMood() const { return isOwned && Mood() > 0; }

    int id = 0;     // of its row in the tables
    int number = 0; // as the events name it: the first system may have several of an id
    std::string moodKey;
    bool isOwned = true;
    bool isSecond = false;
};

} // namespace vistrel

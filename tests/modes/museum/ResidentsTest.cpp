#include "core/config/PetMoodHelper.h"
#include "core/config/StoreTest.h"
#include "modes/museum/MuseumResidents.h"
#include "shell/player/Avatar2Helper.h"
#include "shell/player/PlayerTest.h"
#include "support/StartedGameTest.h"

namespace vistrel {
namespace {

// The started game, whose upkeep runs on the real stores.
class Residents : public StoreTest {
public:
    void StartWith(std::string_view option) {
        UseMuseumOption(option);
        StartGame(*this);
        Config().musuemPetMoodConfigList = {
            {.number = 9, .naturalReduce = 100, .onlineCD = 99, .onlineReduce = {99, 10}}};
    }

    void Pass(double seconds) {
        clock->Skip(seconds);
        TimeUtility::UpdateTime();
    }
};

TEST_F(Residents, APetsMoodFallsWhileTheGameRunsAndOnceAfterAnAbsence) {
    StartWith("A");
    Config().AcquirePet(41001);
    const PetItemModel pet = Config().props.petItems.front();
    PetMoodHelper::SavePetMood(pet, 300);
    MuseumResidents::I().GetLastReduceMoodTime();
    Frames(2);
    EXPECT_EQ(PetMoodHelper::GetPetMood(pet), 290);
    Pass(oneDay);
    Frames(150);
    EXPECT_EQ(PetMoodHelper::GetPetMood(pet), 190);

    HeardEvents<PetMoodEmptyEvent> empty;
    MuseumResidents::I().MinusPetMood(pet.index, 999);
    EXPECT_EQ(PetMoodHelper::GetPetMood(pet), 0);
    EXPECT_EQ(empty.events.at(0).Index, pet.index);
    EXPECT_EQ(MuseumResidents::I().PickPetToFastReduce({}), std::nullopt);
}

TEST_F(Residents, FirstPetsGoOnLosingMoodUntilASecondPetIsUnlocked) {
    StartWith("B");
    Config().AcquirePet(41001);
    const PetItemModel pet = Config().props.petItems.front();
    PetMoodHelper::SavePetMood(pet, 300);
    Frames(2);
    EXPECT_EQ(PetMoodHelper::GetPetMood(pet), 290);
    Config().GetPet2_PetSaveDataByID(2)->unlock = true;
    MuseumResidents::I().NaturalReduceMood(2);
    EXPECT_EQ(PetMoodHelper::GetPetMood(pet), 290);
}

TEST_F(Residents, SecondPetsTakeTurnsInTheirOrder) {
    StartWith("B");
    MuseumResidents& residents = MuseumResidents::I();
    EXPECT_FALSE(residents.HasPets());
    for (const int id : {1, 2, 3})
        PetMoodHelper::SavePet2Mood(id, 50);
    for (const int id : {2, 3, 4})
        Config().GetPet2_PetSaveDataByID(id)->unlock = true;
    EXPECT_TRUE(residents.HasPets());
    EXPECT_EQ(residents.PickPetToFastReduce({}), 2);
    EXPECT_EQ(residents.PickPetToFastReduce(2), 3);
    EXPECT_TRUE(residents.HaveEmptyMoodPet());
}

TEST_F(Residents, ShiftsAndRestsEndByTheClock) {
    using enum Avatar2Helper::State;
    StartWith("C");
    Config().avatar2Configs = {{.id = 90001, .workTime = 600, .restTime = 300}};
    const std::tuple<Avatar2Helper::State, int, Avatar2Helper::State> cases[] = {
        {Working, 590, Working}, {Working, 600, Resting}, {Working, 900, Idle},
        {Resting, 290, Resting}, {Resting, 300, Idle},    {Permanent, oneDay, Permanent}};
    for (const auto& [before, seconds, after] : cases) {
        HeardEvents<Avatar2StateChangeEvent> changes;
        Avatar2Helper::SetAvatarState(90001, before);
        Pass(seconds);
        MuseumResidents::I().CheckAllAvatarState();
        EXPECT_EQ(Avatar2Helper::GetAvatarState(90001), after) << seconds;
        ASSERT_EQ(changes.events.size(), before == after ? 0u : 2u);
        EXPECT_EQ(!changes.events.empty() && changes.events.back().have, after == Idle);
    }
}

} // namespace
} // namespace vistrel

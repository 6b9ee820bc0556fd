/*
 * Checks how the store brings saved museum progress into line with its tables, and how it works
 * out income, staff, pet and floor queries. The usual path is to start, change the state in
 * memory, call the matching write, start again, and compare the file or the store with what went
 * in. A change without its write is not expected to outlive the next Boot(). Tests that need their
 * own rows put them into `tables` first, because a start is what reads them.
 */
#include "StoreTest.h"
#include "core/config/PetMoodHelper.h"
#include "core/reports/ABTestManager.h"
#include "shell/player/Avatar2Helper.h"

namespace vistrel {
namespace {

using MuseumSaves = StoreTest;

// Keeps order and repeats, so a comparison with its result also fails on a doubled or misplaced
// entry.
template <class Entry> std::vector<int> Ids(const std::vector<Entry>& entries) {
    std::vector<int> ids;
    for (const Entry& entry : entries)
        ids.push_back(entry.id);
    return ids;
}

// Each pair is the number of open floors saved and the id of the last floor after the next start.
// With none, the start creates floor 1; four stay four; five gain a sixth; six stay six. The
// highest unlocked floor still equals the saved number, so whatever the start adds is locked.
TEST_F(MuseumSaves, OnlyOneOfFiveFloorsGainsTheSixth) {
    for (const auto& [saved, read] : {std::pair{0, 1}, {4, 4}, {5, 6}, {6, 6}}) {
        Boot();
        Config().webMuseumFloorInfos = {};
        for (int id = 1; id <= saved; ++id)
            OpenFloor(id);
        Config().WriteMuseumFloorInfos();
        Boot();
        EXPECT_EQ(FromJson<FloorInfos>(Saved("WebMuseumFloorInfos")).infos.back().id, read);
        EXPECT_EQ(Config().GetMaxUnlockFloorID(), saved);
    }
    // The last round left six floors, so dropping one gives the very state that gained a sixth
    // above. This time the table has a row for floor 1 alone, and without a row for floor 6 the
    // five stay five.
    Config().webMuseumFloorInfos.infos.pop_back();
    Config().WriteMuseumFloorInfos();
    tables["Json/WebMuseumConfig"] = R"([{"id": 1}])";
    Boot();
    EXPECT_EQ(Config().webMuseumFloorInfos.infos.size(), 5u);
}

TEST_F(MuseumSaves, NoFloorIsHeldTwice) {
    // The second case has five floors too, but already ends in 6. Counting entries alone would
    // append another 6 there.
    const std::pair<std::vector<int>, std::vector<int>> cases[] = {{{1, 2, 3, 4, 5, 6, 6, 7}, {1, 2, 3, 4, 5, 6, 7}},
                                                                   {{1, 2, 3, 4, 6}, {1, 2, 3, 4, 6}}};
    for (const auto& [saved, read] : cases) {
        FloorInfos floors;
        // Only the first of two neighbours with the same id is unlocked. IsFloorUnlocked(6)
        // therefore shows that the open copy was kept and the locked one dropped. The check for an
        // empty list comes first because back() needs an element.
        for (const int id : saved)
            floors.infos.push_back({.id = id, .unlock = floors.infos.empty() || floors.infos.back().id != id});
        files::Replace(PathOf("WebMuseumFloorInfos"), ToJsonText(floors));
        Boot();
        EXPECT_EQ(Ids(Config().webMuseumFloorInfos.infos), read);
        EXPECT_TRUE(Config().IsFloorUnlocked(6));
    }
}

// Both tables have two rows, so comparing sizes would miss that 3 is new. Id 2 has lost its row,
// yet its entry and its progress must stay, and 3 goes behind the saved ones whatever its place in
// the table.
TEST_F(MuseumSaves, NewRowsAreAppendedEvenWhenTheirNumberIsTheSame) {
    const auto useRows = [&](const char* rows) {
        for (const char* name : {"Json/WebMuseumThingsConfig", "Json/MuseumTaskDataConfig", "Json/Pet2_PetConfig"})
            tables[name] = rows;
        Boot();
    };
    UseMuseumOption("B");
    useRows(R"([{"id": 1}, {"id": 2}])");
    Config().GetMuseumThingsInfo(2)->unlock = true;
    Config().GetMuseumTaskInfoByID(2)->finished = true;
    Config().GetPet2_PetSaveDataByID(2)->unlock = true;
    Config().WriteMuseumThingsInfos();
    Config().WriteMuseumTaskSaveInfo();
    Config().WriteMuseumPet2_PetData();

    useRows(R"([{"id": 3}, {"id": 1}])");
    const std::vector expected{1, 2, 3};
    EXPECT_EQ(Ids(Config().webMuseumThingsInfos.infos), expected);
    EXPECT_EQ(Ids(Config().museumTaskSaveInfo.infos), expected);
    EXPECT_EQ(Ids(Config().pet2_PetSaveData), expected);
    EXPECT_EQ(Config().GetMuseumThingsQuantity(), 1);
    EXPECT_TRUE(Config().GetMuseumTaskInfoByID(2)->finished);
    EXPECT_EQ(Config().GetPet2_UnlockPetNum(), 1);
}

// Key 4 is put in before key 1 and must come out before it, so a container sorted by key would
// fail here. The plain 3 is saved in the same form as the other amount, with unit 0.
TEST_F(MuseumSaves, CoinsOnTheFloorSurviveAStartInTheirOrder) {
    Boot();
    Config().museumProfitSaveData.floorProfitDatas[2].seatProfitDatas[101].coinProfitPair[4] = BigNum(1.5, 7);
    Config().museumProfitSaveData.floorProfitDatas[2].seatProfitDatas[101].coinProfitPair[1] = 3;
    Config().WriteMuseumProfitSaveData();
    Boot();
    EXPECT_EQ(Saved("WebMuseum_Profit")["floorProfitDatas"]["2"]["seatProfitDatas"]["101"]["coinProfitPair"].Dump(),
              R"({"4":{"TempValue":1.5,"Unit":7},"1":{"TempValue":3.0,"Unit":0}})");
}

TEST_F(MuseumSaves, AnAssignedOptionBringsItsTablesAndSaves) {
    // The key is taken from ABTest_022 both here and in the answer sent below, so the two match
    // whatever its text is.
    tables["ABTests"] =
        Concat(R"([{"key": ")", ABTest_022::key, R"(", "confirm": ["ReadMuseumConfig", "ReadOrCreateMuseumInfo"]}])");
    Boot();
    // Noted before the option arrives, since the check further down is only that the skill table
    // has changed its size.
    const size_t firstSkills = Config().museumAvatarSkillDataConfigs.size();
    EXPECT_TRUE(Config().avatar2Configs.empty() && Config().pet2_PetConfigs.empty());

    constexpr int assignment = 1023;
    host.Silence(assignment);
    ABTestManager::I().Initialize();
    host.Send(assignment, 0, Concat(R"({")", ABTest_022::key, R"(": "E"})"));
    Frames(2);
    EXPECT_NE(Config().museumAvatarSkillDataConfigs.size(), firstSkills);
    EXPECT_TRUE(Config().GetAvatar2ConfigByID(90001) && Config().GetPet2_FoodConfigByID(44011));
    EXPECT_EQ(Config().museumTaskConfig.front().id, 1001);
    EXPECT_TRUE(Config().GetMuseumTaskInfoByID(1001));
    EXPECT_EQ(Saved("WebMuseum_Pet2_Pet").Items().size(), 4u);
}

// An id whose saved value is null already counts as held, so granting 130009 again leaves the null
// alone; adding its config is what fills it. The repeated 130011 gives one entry, and 999 and
// 130010 leave none, hence the size of 2 after the restart. Item 1 counts as acquired only until
// then.
TEST_F(MuseumSaves, AnAppearanceIsGrantedOnceAndOnlyIfThereIsOne) {
    files::Replace(PathOf("SaveDataMuseumAppearance"), R"({"appearanceData": {"130009": null}})");
    Boot();
    for (const int id : {130011, 130011, 130009, 999})
        Config().WriteMuseumAppearanceByID(id, true);
    EXPECT_TRUE(Saved("SaveDataMuseumAppearance")["appearanceData"]["130009"].IsNull());
    Config().MuseumAppearanceAddConfigByID(130009);
    Config().MuseumAppearanceAddConfigByID(130010);
    Config().WriteMuseumAppearanceByID(1, false);
    EXPECT_TRUE(Config().IsAcquiredRankBonusItem(1));
    Boot();
    EXPECT_EQ(Config().appearanceSaveData.appearanceData.size(), 2u);
    EXPECT_EQ(Config().appearanceSaveData.appearanceData.at(130009).value().id, 130009);
    EXPECT_TRUE(Config().HasMuseumAppearanceID(130011));
    EXPECT_FALSE(Config().IsAcquiredRankBonusItem(1));
}

// The letters stand for levels 1, 16, 17, 24 and 32 in table order. Level 1 is open as the first
// one. Floors 3 and 4 open 17 and 24, while 16 and 32 stay locked: floor 2 was never opened, and
// floor 5 is held but locked.
TEST_F(MuseumSaves, OpenFloorsOpenTheirDecodeLevelsAtTheNextStart) {
    tables["WebDecodeConfig_Android"] = R"([
        {"chapterID": 2, "levels": [{"levelID": 1, "assetName": "01_a"}, {"levelID": 16, "assetName": "16_a", "adUnlock": true}]},
        {"chapterID": 3, "levels": [{"levelID": 17, "assetName": "17_a", "adUnlock": true}]},
        {"chapterID": 4, "levels": [{"levelID": 24, "assetName": "24_a", "adUnlock": true},
                                    {"levelID": 32, "assetName": "32_a", "adUnlock": true}]}])";
    Boot();
    OpenFloor(3);
    OpenFloor(4);
    OpenFloor(5).unlock = false;
    Config().WriteMuseumFloorInfos();
    Boot();
    EXPECT_EQ(Letters(FromJson<LevelInfos>(Saved("WebLevelInfo_Decode"))), "o-oo-");
}

class MuseumQueries : public StoreTest {
public:
    // Floor 2 with two stands that earn 1,000 and 200 with half a person, an empty one, and one without an output row.
    void BootWithSampleFloor() {
        // Stand 2101 is raised to level 3 below, so it earns 1000 and not the 7 of its first row.
        // 2102 has a row but is left empty, and 2103 is filled but has no row; neither may add
        // anything.
        tables["Json/WebMuseumBasicOutputConfig"] = R"([
            {"id": 2101, "level": 1, "outputGold": "7"}, {"id": 2102, "level": 1, "outputGold": "7"},
            {"id": 2101, "level": 3, "outputGold": "1000", "peopleNum": 0.375},
            {"id": 2201, "level": 1, "outputGold": "200", "peopleNum": 0.125}])";
        tables["Json/MuseumAvatarSkillDataConfig"] = tables["Json/MuseumAvatarSkillDataConfig_2"] = R"([
            {"skill_ID": 1, "skillType": 1, "value": 0.25}, {"skill_ID": 2, "skillType": 1, "value": 1},
            {"skill_ID": 3, "skillType": 2, "value": 0.5}, {"skill_ID": 4, "skillType": 3, "value": 0.75}])";
        tables["Json/MuseumAvatarDataConfig"] = R"([{"id": 7, "infos": [{"skills": [-1]}, {"skills": [1, 2, 3, 4]}]}])";
        tables["Json/MuseumAvatarDataConfig_2"] =
            R"([{"id": 7, "skills": [1]}, {"id": 8, "skills": [1]}, {"id": 9, "skills": [2]}])";
        Boot();
        OpenFloor(2);
        Config().GetStand(2101)->level = 3;
        for (const int key : {2101, 2103, 2201})
            Config().GetStand(key)->isPlace = true;
    }

    static std::string Income() { return Config().GetFloorProducePeopleByID(2).profitSp.ToValueStr(); }
};

// Output is 1000 + 200 = 1200, and half a person makes it 1200 * 1.5 = 1800. Two sets of 0.25 add
// up to another factor of 1.5, which gives 2700; the supervisor's first level has no matching
// skill and changes nothing.
TEST_F(MuseumQueries, IncomeIsOutputTimesPeopleSetsAndSupervisor) {
    BootWithSampleFloor();
    EXPECT_EQ(Income(), "1800");
    Config().webGroupInfos.infos = {{.multiply = 0.25}, {.multiply = 0.25}};
    Config().GetWebMuseumFloorInfosForID(2)->admin_ID = 7;
    EXPECT_EQ(Income(), "2700");
    // Level 99 is beyond the two levels in the table, so the last one counts. Skill 3 raises the
    // people from 0.5 to 1, and skill 2 doubles the income: 1200 * 2 * 1.5 * 2 = 7200. Adding up
    // skills 1 and 2 would give 8100 instead.
    Config().museumAvatarSaveData.avatarPairs[7] = 99;
    EXPECT_EQ(Income(), "7200");

    const FloorInfoProducePeople floor = Config().GetFloorProducePeopleByID(2);
    EXPECT_EQ(floor.thiefBuff, 0.75f);
    ASSERT_EQ(floor.tabelProfits.size(), 2u);
    EXPECT_EQ(floor.tabelProfits[1].table_ID, 201);
    EXPECT_EQ(floor.tabelProfits[1].profitSp, BigNum(200));
    EXPECT_EQ(Config().GetALLFloorProduce().profitSp, floor.profitSp);
    EXPECT_EQ(Config().GetALLFloorProduce().peopleNum, 1);

    // A locked floor earns nothing even with filled stands. The bonus of the sets belongs to no
    // floor, so even floor 9, which was never opened, reports 0.25 + 0.25.
    Config().GetWebMuseumFloorInfosForID(2)->unlock = false;
    EXPECT_EQ(Income(), "0");
    EXPECT_EQ(Config().GetFloorProducePeopleByID(9).thingBuff, 0.5f);
}

// 1200 * 1.5 for the people * 1.5 for the staff = 2700. Avatars 7 and 8 add 0.25 each, and
// multiplying them would give 2812.5. The resting 9 is left out, and so is the set, which would
// double the result.
TEST_F(MuseumQueries, TheSecondStaffAddsUpAndSetsDoNotCount) {
    UseMuseumOption("C");
    BootWithSampleFloor();
    Config().webGroupInfos.infos = {{.multiply = 1}};
    Avatar2Helper::SetAvatarState(7, Avatar2Helper::State::Working);
    Avatar2Helper::SetAvatarState(8, Avatar2Helper::State::Permanent);
    Avatar2Helper::SetAvatarState(9, Avatar2Helper::State::Resting);
    EXPECT_EQ(Income(), "2700");
}

TEST_F(MuseumQueries, AFloorsStandsAreCounted) {
    BootWithSampleFloor();
    const auto summary = [](int floor) {
        return Concat(Config().CheckMuseumFloorTableState(floor) ? "complete " : "",
                      Config().GetFloorUnlockTableNum(floor), " open, levels ",
                      Config().GetAnyTableOrFrameOnFloorMinLevel(floor), " to ",
                      Config().GetAnyTableOrFrameOnFloorMaxLevel(floor));
    };
    // A floor without stands counts as complete, with -1 as its lowest level and 0 as its highest.
    EXPECT_EQ(summary(0), "complete 0 open, levels -1 to 0");
    for (const int key : {2102, 2103, 2201})
        Config().GetStand(key)->unlock = true;
    EXPECT_EQ(summary(2), "4 open, levels 1 to 3");
    Config().GetStand(2202)->unlock = true;
    EXPECT_EQ(summary(2), "complete 5 open, levels 1 to 3");
}

// Draws are used up along the chain. With 4, pool 1 takes 2 and the remaining 2 fall short of the
// 3 that pool 2 asks for; with 5 they suffice, and pool 3 is reached. A skip count of 0 ends the
// walk, so two such pools pointing at each other cannot spin forever. A missing target keeps the
// current pool. In the ring, 32 draws are ten rounds of 3 and 2 more, which end at pool 2.
TEST_F(MuseumQueries, ThePetPoolFollowsTheDraws) {
    Boot();
    const auto pool = [](int id, int skip, int next) {
        return MuseumPetPoolDataConfig{.ID = id, .SkipCondition = skip, .TarID = next};
    };
    const std::vector chain{pool(1, 2, 2), pool(2, 3, 3), pool(3, 0, 0)};
    const std::tuple<std::vector<MuseumPetPoolDataConfig>, int, int> cases[] = {
        {chain, 1, 1},
        {chain, 4, 2},
        {chain, 5, 3},
        {{pool(1, 1, 9)}, 5, 1},
        {{pool(1, 2, 2), pool(2, 1, 1)}, 32, 2},
        {{pool(1, 0, 2), pool(2, 0, 1)}, 5, 1},
    };
    for (const auto& [pools, draws, expected] : cases) {
        Config().MuseumPetPoolDataConfigs = pools;
        KeyValueUtils::SetInt("flag_getpetcount", draws);
        EXPECT_EQ(Config().GetCurrentMuseumPetPoolDataConfig()->ID, expected) << draws;
    }
}

TEST_F(MuseumQueries, PetsComeAndGo) {
    tables["Json/MuseumPetMoodConfig"] = R"([{"number": 1}, {"number": 3}])";
    Boot();
    EXPECT_EQ(Config().GetPetMoodConfig()->number, 1);
    Config().props.petItems = {{9, 41002}, {7, 41001}};
    Config().AcquirePet(41002);
    Boot();
    // The new pet takes the number after the last one in the list, 7 + 1, and not the one after
    // the highest, 9.
    EXPECT_EQ(Config().props.petItems.back().index, 8);
    EXPECT_EQ(Config().GetAllPetID(), (std::vector{41002, 41001}));
    EXPECT_EQ(Config().GetCurrentPetCountByID(41002), 2);

    EXPECT_EQ(Config().GetPetMoodConfig()->number, 3);

    // 100 is happy and 99 is not. Both pets of kind 41002 are happy, yet the kind is listed once.
    for (const PetItemModel& pet : Config().props.petItems)
        PetMoodHelper::SavePetMood(pet, pet.petID == 41002 ? 100 : 99);
    EXPECT_EQ(Config().GetAllHappyPetID(), std::vector{41002});
    // Takes the pet's number, not its kind. The saved mood has to go along with the pet, or a
    // later one given the same number would inherit it.
    Config().ReleasePet(7);
    Boot();
    EXPECT_EQ(Config().GetCurrentPetCountByID(41001), 0);
    EXPECT_FALSE(KeyValueUtils::HasKey("PetMoodSaveKey_41001_7"));
    EXPECT_TRUE(KeyValueUtils::HasKey("PetMoodSaveKey_41002_8"));
}

TEST_F(MuseumQueries, SecondPetsCountOnceTheyAreUnlocked) {
    UseMuseumOption("B");
    Boot();
    *Config().GetPet2_PetSaveDataByID(2) = {.id = 2, .unlock = true, .cLevel = 3};
    // Both moods are equally high, so the lock alone keeps pet 1 off the happy list.
    PetMoodHelper::SavePet2Mood(1, 500);
    PetMoodHelper::SavePet2Mood(2, 500);
    EXPECT_EQ(Config().GetAllHappyPetID(), std::vector{2});
    EXPECT_EQ(Config().GetPet2_PetLevelInfo(2)->desKey, "Pet2_Des_23");
    EXPECT_EQ(Config().GetPet2_PetLevelInfo(1), nullptr);
    EXPECT_EQ(Config().GetPetDialogConfigByStateID(9)->id, 0);
}

} // namespace
} // namespace vistrel

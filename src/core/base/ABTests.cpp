#include "core/base/ABTests.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/PropConfig.h"
#include "core/reports/ABTestManager.h"
#include "engine/base/Random.h"
#include "engine/data/Settings.h"

namespace vistrel {

namespace {

constexpr std::string_view firstInDecodeKey = "ABTest_007_FirstInDecode";
constexpr std::string_view detectiveConditionKey = "DelConditionSaveKey";

// The museum opens decode levels from this one on, by floor or by task.
constexpr int firstMuseumLevel = 16;
constexpr int firstFloor = 3;
constexpr int lastFloor = 10;
constexpr int levelsPerFloor = 8;
constexpr int lastMissionLevel = 40;
constexpr int firstMission = 13;
constexpr int missionsPerLevel = 3;

bool OptionIsOneOf(std::string_view key, std::string_view letters) {
    return letters.find(ABTestManager::I().GetOption(key)) != std::string_view::npos;
}

bool TasksGiveFragments() {
    return OptionIsOneOf(ABTestCell_NewTask1::key, "CD") || Settings::I()["modes.openDoors"].AsBool();
}

} // namespace

bool ABTest_007::FromDecodeStart() {
    if (!KeyValueUtils::HasKey(firstInDecodeKey))
        SetFromDecodeStart(true);
    return KeyValueUtils::GetInt(firstInDecodeKey) == 1;
}

void ABTest_007::SetFromDecodeStart(bool value) {
    KeyValueUtils::SetInt(firstInDecodeKey, value ? 1 : 0);
}

std::vector<int> ABTest_019::GetUnlockDecodeLevelList(int floorID) {
    std::vector<int> levels;
    if (floorID >= firstFloor && floorID <= lastFloor)
        for (int i = 0; i < levelsPerFloor; ++i)
            levels.push_back(firstMuseumLevel + (floorID - firstFloor) * levelsPerFloor + i);
    return levels;
}

int ABTest_019::GetUnlockFloorID(int levelID) {
    if (levelID < firstMuseumLevel)
        return -1;
    const int floor = firstFloor + (levelID - firstMuseumLevel) / levelsPerFloor;
    return floor <= lastFloor ? floor : -1;
}

int ABTest_019::GetMissionIndexByLevelID(int levelID) {
    if (levelID < firstMuseumLevel || levelID > lastMissionLevel)
        return -1;
    return firstMission + (levelID - firstMuseumLevel) * missionsPerLevel;
}

bool ABTest_021::ContainFixGame() {
    return Settings::I()["modes.openDoors"].AsBool();
}

bool ABTest_022::ContainNewPet() {
    return OptionIsOneOf(key, "BDE");
}

bool ABTest_022::ContainNewAvatar() {
    return OptionIsOneOf(key, "CDE");
}

bool ABTest_022::ContainNewMuseumTask() {
    return OptionIsOneOf(key, "E");
}

bool ABTest_028::UseNewPuchaseID() {
    return OptionIsOneOf(key, "B");
}

int ABTest_030::GetDelUnlockCondition() {
    return KeyValueUtils::GetInt(detectiveConditionKey, -1);
}

void ABTest_030::SaveDelUnlockCondition(int condition) {
    KeyValueUtils::SetInt(detectiveConditionKey, condition);
}

int ABTestCell_DecodeLeave2::GetShowLevelID(std::string_view name) {
    constexpr std::pair<std::string_view, int> offers[] = {{"ThreeStar", 1}, {"FirstComment", 2}, {"SalePackage", 3}};
    for (const auto& [offer, levels] : offers)
        if (offer == name)
            return levels;
    return 0;
}

int ABTestCell_NewTask1::GetTimerFragmentID() {
    return TasksGiveFragments() ? PropID::TaskTimerFragment : 0;
}

int ABTestCell_NewTask1::GetGlassFragmentID() {
    return TasksGiveFragments() ? PropID::TaskGlassFragment : 0;
}

// Spares: nothing in the game asks these.
namespace {

struct ItemDraws : Single<ItemDraws> {
    int count = 0;
};

} // namespace

int ABTest_006::GetItemNum() {
    constexpr int fixedDraws = 3;
    const int draw = ++ItemDraws::I().count;
    return 1 + (draw <= fixedDraws ? draw : Random::Range(1, fixedDraws + 1));
}

} // namespace vistrel

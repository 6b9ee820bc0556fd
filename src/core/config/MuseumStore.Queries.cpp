// What follows from the museum's saves: counts, states and income.

#include "core/config/MuseumStore.h"
#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "shell/player/Avatar2Helper.h"

namespace vistrel {
namespace {

// The tables, then the frames.
template <class Visit> void ForEachStand(const FloorInfo* floor, Visit visit) {
    if (!floor)
        return;
    std::ranges::for_each(floor->tableInfos, visit);
    std::ranges::for_each(floor->frameInfos, visit);
}

// Null for a type that means nothing.
double* ValueOf(AvatarSkillValue& values, AvatarSkillType type) {
    switch (type) {
    case AvatarSkillType::money:
        return &values.profitValue;
    case AvatarSkillType::visitor:
        return &values.popValue;
    case AvatarSkillType::safe:
        return &values.thiefValue;
    case AvatarSkillType::star:
        return &values.starValue;
    }
    return nullptr;
}

} // namespace

const FloorInfo* MuseumStore::Floor(int floorID) const {
    return FindRow(webMuseumFloorInfos.infos, &FloorInfo::id, floorID);
}

FloorInfo* MuseumStore::GetWebMuseumFloorInfosForID(int id) {
    return FindRow(webMuseumFloorInfos.infos, &FloorInfo::id, id);
}

TableInfo* MuseumStore::GetStand(int standKey) {
    FloorInfo* floor = GetWebMuseumFloorInfosForID(StandID::FloorOf(standKey));
    if (!floor)
        return nullptr;
    const int id = StandID::IdOf(standKey);
    return FindRow(id < StandID::firstFrame ? floor->tableInfos : floor->frameInfos, &TableInfo::id, id);
}

bool MuseumStore::IsFloorUnlocked(int floorID) const {
    return FindRow(webMuseumFloorInfos.infos,
                   [&](const FloorInfo& floor) { return floor.id == floorID && floor.unlock; });
}

int MuseumStore::GetMaxUnlockFloorID() const {
    int highest = 0;
    for (const FloorInfo& floor : webMuseumFloorInfos.infos)
        if (floor.unlock)
            highest = std::max(highest, floor.id);
    return highest;
}

bool MuseumStore::CheckMuseumFloorTableState(int floorID) const {
    bool areAllOpen = true;
    ForEachStand(Floor(floorID), [&](const TableInfo& stand) { areAllOpen &= stand.unlock; });
    return areAllOpen;
}

int MuseumStore::GetFloorUnlockTableNum(int floorID) const {
    int count = 0;
    ForEachStand(Floor(floorID), [&](const TableInfo& stand) { count += stand.unlock; });
    return count;
}

int MuseumStore::GetAnyTableOrFrameOnFloorMaxLevel(int floorID) const {
    int highest = 0;
    ForEachStand(Floor(floorID), [&](const TableInfo& stand) { highest = std::max(highest, stand.level); });
    return highest;
}

FloorInfoProducePeople MuseumStore::GetFloorProducePeopleByID(int floorID) const {
    const bool hasNewStaff = ABTest_022::ContainNewAvatar();
    FloorInfoProducePeople result;
    float people = 0;
    if (const FloorInfo* floor = Floor(floorID); floor && floor->unlock) {
        ForEachStand(floor, [&](const TableInfo& stand) {
            const auto* row =
                stand.isPlace ? GetWebMuseumBasicOutputConfig(StandID::Key(floorID, stand.id), stand.level) : nullptr;
            if (!row)
                return;
            const BigNum output(row->outputGold);
            result.tabelProfits.push_back({stand.id, output});
            result.profitSp += output;
            people += row->peopleNum;
        });
        const AvatarSkillValue staff =
            hasNewStaff ? CurrentAvatar2SkillValue() : GetCurAvatarSkillValue(floor->admin_ID);
        people += staff.popValue;
        result.avaProfitBuff = staff.profitValue;
        result.thiefBuff = staff.thiefValue;
        result.starBuff = staff.starValue;
    }
    if (!hasNewStaff)
        for (const GroupInfo& set : webGroupInfos.infos)
            result.thingBuff += set.multiply;
    // Each product is rounded, so their order counts.
    result.profitSp = result.profitSp * (people + 1) * (result.thingBuff + 1) * (result.avaProfitBuff + 1);
    result.peopleNum = people;
    return result;
}

FloorInfoProducePeople MuseumStore::GetALLFloorProduce() const {
    FloorInfoProducePeople sum;
    for (const FloorInfo& floor : webMuseumFloorInfos.infos) {
        const FloorInfoProducePeople produce = GetFloorProducePeopleByID(floor.id);
        sum.profitSp += produce.profitSp;
        sum.peopleNum += produce.peopleNum;
    }
    return sum;
}

AvatarSkillValue MuseumStore::GetCurAvatarSkillValue(int staffID) const {
    const AvatarDataConfigs* levels = FindRow(museumAvatarDataConfigs, &AvatarDataConfigs::id, staffID);
    if (!levels || levels->infos.empty())
        return {};
    const auto saved = museumAvatarSaveData.avatarPairs.find(staffID);
    const int level = saved == museumAvatarSaveData.avatarPairs.end() ? 0 : saved->second;

    AvatarSkillValue values;
    for (const int id : levels->infos[std::clamp<int>(level, 0, levels->infos.size() - 1)].skills)
        if (const auto* skill = FindRow(museumAvatarSkillDataConfigs, &AvatarSkillDataConfig::skill_ID, id))
            if (double* value = ValueOf(values, skill->skillType))
                *value = skill->value;
    return values;
}

AvatarSkillValue MuseumStore::CurrentAvatar2SkillValue() const {
    AvatarSkillValue sums;
    for (const Avatar2Config& member : avatar2Configs)
        if (Avatar2Helper::IsAtWork(member.id))
            for (const int id : member.skills)
                if (const auto* skill = FindRow(museumAvatarSkillDataConfigs, &AvatarSkillDataConfig::skill_ID, id))
                    if (double* sum = ValueOf(sums, skill->skillType))
                        *sum += skill->value;
    for (double* sum : {&sums.profitValue, &sums.popValue, &sums.starValue, &sums.thiefValue})
        *sum = static_cast<float>(*sum);
    return sums;
}

MuseumThingsInfo* MuseumStore::GetMuseumThingsInfo(std::vector<MuseumThingsInfo>& infoList, int id) {
    return FindRow(infoList, &MuseumThingsInfo::id, id);
}

int MuseumStore::GetMuseumThingsQuantity() const {
    return std::ranges::count_if(webMuseumThingsInfos.infos, &MuseumThingsInfo::unlock);
}

int MuseumStore::GetCurioQuantity() const {
    return std::ranges::count_if(webMuseumThingsInfos.infos, [](const MuseumThingsInfo& exhibit) {
        return exhibit.unlock && exhibit.type == WebMuseumThingsConfig::curio;
    });
}

bool MuseumStore::HasMuseumGroupInfo(int group_id) const {
    return FindRow(webGroupInfos.infos, &GroupInfo::group_id, group_id);
}

MuseumTaskSaveData* MuseumStore::GetMuseumTaskInfoByID(int id) {
    return FindRow(museumTaskSaveInfo.infos, &MuseumTaskSaveData::id, id);
}

Pet2_PetSaveData* MuseumStore::GetPet2_PetSaveDataByID(int id) {
    return FindRow(pet2_PetSaveData, &Pet2_PetSaveData::id, id);
}

const Pet2_PetLevelInfo* MuseumStore::GetPet2_PetLevelInfo(int id) const {
    const Pet2_PetSaveData* pet = FindRow(pet2_PetSaveData, &Pet2_PetSaveData::id, id);
    return pet ? GetPet2_PetLevelInfo(id, pet->cLevel) : nullptr;
}

int MuseumStore::GetPet2_UnlockPetNum() const {
    return std::ranges::count_if(pet2_PetSaveData, &Pet2_PetSaveData::unlock);
}

// Spares: nothing in the game calls these.
int MuseumStore::GetAnyTableOrFrameOnFloorMinLevel(int floorID) const {
    std::optional<int> lowest;
    ForEachStand(Floor(floorID),
                 [&](const TableInfo& stand) { lowest = std::min(lowest.value_or(stand.level), stand.level); });
    return lowest.value_or(-1);
}

} // namespace vistrel

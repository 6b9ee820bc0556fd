// Reading, merging and writing the museum's saves.

#include "core/config/MuseumStore.h"

#include "core/base/ABTests.h"
#include "core/base/Search.h"
#include "engine/data/Record.h"

namespace vistrel {
namespace {

// The museum once ended there, so those who had reached its top have no entry for the floor above.
constexpr size_t formerFloorCount = 5;

template <class Record> void ReadAndWrite(Saved<Record>& save) {
    save.Read();
    save.Write();
}

// Gives every row that has no entry a new one. False when the table is missing: its save is then left alone.
template <class Entry, class Row, class Create>
bool Merge(std::vector<Entry>& entries, const std::vector<Row>& table, Create create) {
    for (const Row& row : table)
        if (!FindRow(entries, &Entry::id, row.id))
            entries.push_back(create(row));
    return !table.empty();
}

// A floor that is saved twice would earn twice. The first entry is the one that look-ups have always given.
void DropDoubles(std::vector<FloorInfo>& floors) {
    for (FloorInfo& floor : std::exchange(floors, {}))
        if (!FindRow(floors, &FloorInfo::id, floor.id))
            floors.push_back(std::move(floor));
}

std::vector<TableInfo> CreateStands(int floorID, int firstID, int count) {
    std::vector<TableInfo> stands;
    for (int i = 0; i < count; ++i)
        stands.push_back({.id = firstID + i, .floorID = floorID, .stage = 1, .level = 1});
    return stands;
}

} // namespace

void MuseumStore::ReadOrCreateMuseumInfo() {
    ReadAndWrite(staff);
    ReadAndWrite(income);
    ReadAndWriteFloors();
    ReadAndWriteThings();
    ReadAndWrite(sets);
    ReadAndWrite(events);
    ReadAndWrite(appearances);
    ReadAndWriteMuseumTaskSaveInfo();
    if (ABTest_022::ContainNewPet())
        ReadAndWriteMuseumPet2_PetSaveInfo();
}

void MuseumStore::ReadAndWriteFloors() {
    floors.Read();
    if (webMuseumConfig.empty())
        return;
    std::vector<FloorInfo>& entries = webMuseumFloorInfos.infos;
    DropDoubles(entries);
    const size_t count = entries.size();
    if ((count == 0 || count == formerFloorCount) && count < webMuseumConfig.size() &&
        !Floor(webMuseumConfig[count].id))
        entries.push_back(CreateFloorData(webMuseumConfig[count], false));
    WriteMuseumFloorInfos();
}

FloorInfo MuseumStore::CreateFloorData(const WebMuseumConfig& config, bool first) {
    FloorInfo floor{.id = config.id,
                    .unlock = first,
                    .time = config.time,
                    .frameNumber = config.frameNumber,
                    .tableNumber = config.tableNumber,
                    .frameInfos = CreateStands(config.id, StandID::firstFrame, config.frameNumber),
                    .tableInfos = CreateStands(config.id, StandID::firstTable, config.tableNumber)};
    if (!floor.tableInfos.empty())
        floor.tableInfos.front().unlock = first;
    return floor;
}

void MuseumStore::ReadAndWriteThings() {
    exhibits.Read();
    const auto create = [](const WebMuseumThingsConfig& row) {
        return MuseumThingsInfo{
            .id = row.id, .name = row.name, .name_id = row.name_id, .type = row.type, .page = row.page};
    };
    if (!Merge(webMuseumThingsInfos.infos, webMuseumThingsConfig, create))
        return;
    // A level that has moved to another chapter takes its exhibits into that book.
    for (MuseumThingsInfo& thing : webMuseumThingsInfos.infos)
        if (const WebMuseumThingsConfig* row = GetWebMuseumThingsConfig(thing.id))
            thing.page = row->page;
    WriteMuseumThingsInfos();
}

void MuseumStore::ReadAndWriteMuseumTaskSaveInfo() {
    tasks.Read();
    if (Merge(museumTaskSaveInfo.infos, museumTaskConfig, [](const auto& row) { return MuseumTaskSaveData{row.id}; }))
        WriteMuseumTaskSaveInfo();
}

void MuseumStore::ReadAndWriteMuseumPet2_PetSaveInfo() {
    pets.Read();
    if (Merge(pet2_PetSaveData, pet2_PetConfigs, [](const auto& row) { return Pet2_PetSaveData{row.id}; }))
        WriteMuseumPet2_PetData();
}

bool MuseumStore::HasMuseumAppearanceID(int id) const {
    return appearanceSaveData.appearanceData.contains(id);
}

void MuseumStore::WriteMuseumAppearanceByID(int id, bool autoSave) {
    const MuseumAppearanceConfig* row = FindRow(museumAppearanceConfig, &MuseumAppearanceConfig::id, id);
    if (row && appearanceSaveData.appearanceData.emplace(id, *row).second && autoSave)
        WriteMuseumAppearanceSaveData();
}

// Spares: nothing in the game calls these.
void MuseumStore::MuseumAppearanceAddConfigByID(int id) {
    const MuseumAppearanceConfig* row = FindRow(museumAppearanceConfig, &MuseumAppearanceConfig::id, id);
    const auto owned = appearanceSaveData.appearanceData.find(id);
    if (!row || owned == appearanceSaveData.appearanceData.end() || owned->second)
        return;
    owned->second = *row;
    WriteMuseumAppearanceSaveData();
}

} // namespace vistrel

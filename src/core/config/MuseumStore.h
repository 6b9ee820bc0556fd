#pragma once

#include "core/config/MuseumSaveRecords.h"
#include "core/config/MuseumTables.h"
#include "core/config/SaveFile.h"

namespace vistrel {

// What staff adds to a floor.
struct AvatarSkillValue {
    double profitValue = 0;
    double popValue = 0;
    double starValue = 0;
    double thiefValue = 0;
};

struct TabelProfit {
    int table_ID = 0;
    BigNum profitSp; // before any bonus
};

// What a floor earns in a second, and the bonuses that are in it.
struct FloorInfoProducePeople {
    BigNum profitSp;
    double peopleNum = 0;
    float thingBuff = 0;
    float avaProfitBuff = 0;
    float thiefBuff = 0;
    float starBuff = 0;
    std::vector<TabelProfit> tabelProfits;
};

// The player's museum: its saves, and what follows from them and the tables. Who changes a record calls its writer.
// Look-ups give null when they find nothing, and what they give lasts until its list grows or is read again.
class MuseumStore : public MuseumTables {
public:
    // That of the ConfigurationManager.
    static MuseumStore& I();

    void ReadOrCreateMuseumInfo();
    void ReadAndWriteMuseumTaskSaveInfo();

    // With `first`, the floor and its first table are open.
    static FloorInfo CreateFloorData(const WebMuseumConfig& config, bool first);
    FloorInfo* GetWebMuseumFloorInfosForID(int id);
    TableInfo* GetStand(int standKey);
    bool IsFloorUnlocked(int floorID) const;
    int GetMaxUnlockFloorID() const;
    // None of its stands is locked, which holds for an unknown floor too.
    bool CheckMuseumFloorTableState(int floorID) const;
    int GetFloorUnlockTableNum(int floorID) const;
    // 0 without stands.
    int GetAnyTableOrFrameOnFloorMaxLevel(int floorID) const;

    FloorInfoProducePeople GetFloorProducePeopleByID(int floorID) const;
    // Only the income and the people.
    FloorInfoProducePeople GetALLFloorProduce() const;
    // Of one staff member of the first system, and of all who are at work in the second.
    AvatarSkillValue GetCurAvatarSkillValue(int staffID) const;
    AvatarSkillValue CurrentAvatar2SkillValue() const;

    MuseumThingsInfo* GetMuseumThingsInfo(int id) { return GetMuseumThingsInfo(webMuseumThingsInfos.infos, id); }
    static MuseumThingsInfo* GetMuseumThingsInfo(std::vector<MuseumThingsInfo>& infoList, int id);
    // Those that the player owns.
    int GetMuseumThingsQuantity() const;
    int GetCurioQuantity() const;
    bool HasMuseumGroupInfo(int group_id) const;

    bool HasMuseumAppearanceID(int id) const;
    bool IsAcquiredRankBonusItem(int id) const { return HasMuseumAppearanceID(id); }
    // Grants an appearance, if there is one of that id.
    void WriteMuseumAppearanceByID(int id, bool autoSave);

    MuseumTaskSaveData* GetMuseumTaskInfoByID(int id);

    Pet2_PetSaveData* GetPet2_PetSaveDataByID(int id);
    using MuseumTables::GetPet2_PetLevelInfo;
    // At its saved level.
    const Pet2_PetLevelInfo* GetPet2_PetLevelInfo(int id) const;
    int GetPet2_UnlockPetNum() const;

private:
    void ReadAndWriteFloors();
    void ReadAndWriteThings();
    void ReadAndWriteMuseumPet2_PetSaveInfo();
    const FloorInfo* Floor(int floorID) const;

    Saved<MuseumAvatarSaveData> staff{"WebMuseum_Avatar", "museumAvatarData"};
    Saved<MuseumProfitSaveData> income{"WebMuseum_Profit", "museumProfitSaveData"};
    Saved<FloorInfos> floors{"WebMuseumFloorInfos", "博物馆", SaveFile::Shape::Progress};
    Saved<MuseumThingsInfos> exhibits{"WebMuseumThingsInfos", "博物馆展品数据", SaveFile::Shape::Progress};
    Saved<GroupInfos> sets{"WebMuseumGroupInfos", "图鉴集齐"};
    Saved<MuseumEventSaveData> events{"WebMuseum_Event", "MuseumEvent"};
    Saved<MuseumAppearanceSaveData> appearances{"SaveDataMuseumAppearance", "appearanceSaveData"};
    Saved<MuseumTaskSaveInfo> tasks{"MuseumTaskSaveData", "museumTaskSaveInfos", SaveFile::Shape::Progress};
    Saved<std::vector<Pet2_PetSaveData>> pets{"WebMuseum_Pet2_Pet", "pet2PetSaveData"};

public:
    // The records of these saves, with their writers and paths.
    MuseumAvatarSaveData& museumAvatarSaveData = *staff;
    MuseumProfitSaveData& museumProfitSaveData = *income;
    FloorInfos& webMuseumFloorInfos = *floors;
    MuseumThingsInfos& webMuseumThingsInfos = *exhibits;
    GroupInfos& webGroupInfos = *sets;
    MuseumEventSaveData& museumEventSaveData = *events;
    MuseumAppearanceSaveData& appearanceSaveData = *appearances;
    MuseumTaskSaveInfo& museumTaskSaveInfo = *tasks;
    std::vector<Pet2_PetSaveData>& pet2_PetSaveData = *pets;

    void WriteMuseumAvatarData() const { staff.Write(); }
    void WriteMuseumProfitSaveData() const { income.Write(); }
    void WriteMuseumFloorInfos() const { floors.Write(); }
    void WriteMuseumThingsInfos() const { exhibits.Write(); }
    void WriteMuseumGroupInfos() const { sets.Write(); }
    void WriteMuseumEventSaveData() const { events.Write(); }
    void WriteMuseumAppearanceSaveData() const { appearances.Write(); }
    void WriteMuseumTaskSaveInfo() const { tasks.Write(); }
    void WriteMuseumPet2_PetData() const { pets.Write(); }

    // Spares: nothing in the game calls these.
    std::string MuseumAvatarPath() const { return staff.Path(); }
    std::string MuseumProfitPath() const { return income.Path(); }
    std::string WebMuseumFloorInfosPath() const { return floors.Path(); }
    std::string WebMuseumThingsInfoPath() const { return exhibits.Path(); }
    std::string WebMuseumGroupInfosPath() const { return sets.Path(); }
    std::string MuseumEventPath() const { return events.Path(); }
    std::string MuseumAppearanceSaveDataPath() const { return appearances.Path(); }
    std::string MuseumTaskSaveDataPath() const { return tasks.Path(); }
    std::string MuseumPet2_PetPath() const { return pets.Path(); }
    // -1 without stands.
    int GetAnyTableOrFrameOnFloorMinLevel(int floorID) const;
    // Fills in the row of one that is owned by its id alone.
    void MuseumAppearanceAddConfigByID(int id);
};

} // namespace vistrel

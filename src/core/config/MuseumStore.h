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

    void WriteMuseumAvatarData() const;
    void WriteMuseumProfitSaveData() const;
    void WriteMuseumFloorInfos() const;
    void WriteMuseumThingsInfos() const;
    void WriteMuseumGroupInfos() const;
    void WriteMuseumEventSaveData() const;
    void WriteMuseumAppearanceSaveData() const;
    void WriteMuseumTaskSaveInfo() const;
    void WriteMuseumPet2_PetData() const;

    std::string MuseumAvatarPath() const { return avatarFile.Path(); }
    std::string MuseumProfitPath() const { return profitFile.Path(); }
    std::string WebMuseumFloorInfosPath() const { return floorsFile.Path(); }
    std::string WebMuseumThingsInfoPath() const { return thingsFile.Path(); }
    std::string WebMuseumGroupInfosPath() const { return groupsFile.Path(); }
    std::string MuseumEventPath() const { return eventFile.Path(); }
    std::string MuseumAppearanceSaveDataPath() const { return appearanceFile.Path(); }
    std::string MuseumTaskSaveDataPath() const { return taskFile.Path(); }
    std::string MuseumPet2_PetPath() const { return pet2File.Path(); }

    // With `first`, the floor and its first table are open.
    static FloorInfo CreateFloorData(const WebMuseumConfig& config, bool first);
    FloorInfo* GetWebMuseumFloorInfosForID(int id);
    TableInfo* GetStand(int standKey);
    bool IsFloorUnlocked(int floorID) const;
    int GetMaxUnlockFloorID() const;
    // None of its stands is locked, which holds for an unknown floor too.
    bool CheckMuseumFloorTableState(int floorID) const;
    int GetFloorUnlockTableNum(int floorID) const;
    // Without stands these give -1 and 0.
    int GetAnyTableOrFrameOnFloorMinLevel(int floorID) const;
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
    bool HasMuseumGroupInfo(int group_id) const;

    bool HasMuseumAppearanceID(int id) const { return appearanceSaveData.appearanceData.contains(id); }
    bool IsAcquiredRankBonusItem(int id) const { return HasMuseumAppearanceID(id); }
    // Grants an appearance, if there is one of that id.
    void WriteMuseumAppearanceByID(int id, bool autoSave);
    // Fills in the row of one that is owned by its id alone.
    void MuseumAppearanceAddConfigByID(int id);

    MuseumTaskSaveData* GetMuseumTaskInfoByID(int id);

    Pet2_PetSaveData* GetPet2_PetSaveDataByID(int id);
    using MuseumTables::GetPet2_PetLevelInfo;
    // At its saved level.
    const Pet2_PetLevelInfo* GetPet2_PetLevelInfo(int id) const;
    int GetPet2_UnlockPetNum() const;

    MuseumAvatarSaveData museumAvatarSaveData;
    MuseumProfitSaveData museumProfitSaveData;
    FloorInfos webMuseumFloorInfos;
    MuseumThingsInfos webMuseumThingsInfos;
    GroupInfos webGroupInfos;
    MuseumEventSaveData museumEventSaveData;
    MuseumAppearanceSaveData appearanceSaveData;
    MuseumTaskSaveInfo museumTaskSaveInfo;
    std::vector<Pet2_PetSaveData> pet2_PetSaveData;

private:
    void ReadAndWriteFloors();
    void ReadAndWriteThings();
    void ReadAndWriteMuseumPet2_PetSaveInfo();
    const FloorInfo* Floor(int floorID) const;

    using Shape = SaveFile::Shape;
    SaveFile avatarFile{"WebMuseum_Avatar", "museumAvatarData"};
    SaveFile profitFile{"WebMuseum_Profit", "museumProfitSaveData"};
    SaveFile floorsFile{"WebMuseumFloorInfos", "博物馆", Shape::Progress};
    SaveFile thingsFile{"WebMuseumThingsInfos", "博物馆展品数据", Shape::Progress};
    SaveFile groupsFile{"WebMuseumGroupInfos", "图鉴集齐"};
    SaveFile eventFile{"WebMuseum_Event", "MuseumEvent"};
    SaveFile appearanceFile{"SaveDataMuseumAppearance", "appearanceSaveData"};
    SaveFile taskFile{"MuseumTaskSaveData", "museumTaskSaveInfos", Shape::Progress};
    SaveFile pet2File{"WebMuseum_Pet2_Pet", "pet2PetSaveData", Shape::List};
};

} // namespace vistrel

#pragma once

#include "core/config/MuseumRecords.h"
#include "core/config/ResidentRecords.h"

#include <map>
#include <optional>
#include <span>
#include <string_view>

namespace vistrel {

// The tables of the museum, its staff, pets, events and tasks. Look-ups give null when they find nothing. Reading
// replaces the rows, so nobody keeps one.
class MuseumTables {
public:
    // The experiment on the museum decides which tables these read.
    void ReadMuseumConfig();
    void ReadMuseumTaskConfig();

    const WebMuseumConfig* GetWebMuseumConfig(int floorID) const;
    const WebMuseumThingsConfig* GetWebMuseumThingsConfig(int thingID) const;
    const WebMuseumThingsConfig* GetMuseumThingsConfigByNameID(std::string_view name_id) const;
    const WebMuseumTableUnlockConfig* GetWebMuseumTableUnlockConfig(int standKey) const;
    const WebMuseumBasicOutputConfig* GetWebMuseumBasicOutputConfig(int standKey, int level) const;
    const WebMuseumThingsGroupConfig* GetWebMuseumThingsGroupConfig(int id) const;

    const AvatarSkillTypeConfig* GetSkillConfgByTypeID(AvatarSkillType type) const;
    const Avatar2Config* GetAvatar2ConfigByID(int id) const;

    const MuseumPetDataConfig* GetPetDataConfigByPetID(int id) const;
    // The first row for an unknown state.
    const MuseumPetDialogConfig* GetPetDialogConfigByStateID(int state) const;
    // The pool that the next pet is drawn from.
    const MuseumPetPoolDataConfig* GetCurrentMuseumPetPoolDataConfig() const;
    const Pet2_PetConfig* GetPet2_PetConfigByID(int id) const;
    std::span<const Pet2_PetLevelInfo> GetPet2_PetLevelInfosByID(int id) const;
    const Pet2_PetLevelInfo* GetPet2_PetLevelInfo(int id, int currentLevel) const;
    const Pet2_FoodConfig* GetPet2_FoodConfigByID(int id) const;
    const Pet2_GashaponConfig* GetPet2_GashaponConfigByID(int id) const;

    std::vector<WebMuseumConfig> webMuseumConfig;
    std::vector<WebMuseumThingsConfig> webMuseumThingsConfig;
    std::vector<WebMuseumTableUnlockConfig> webMuseumTableUnlockConfig;
    std::vector<WebMuseumThingsGroupConfig> webMuseumThingsGroupConfig;
    std::vector<MuseumAppearanceConfig> museumAppearanceConfig;
    std::vector<VisitorConfig> museumVisitorConfigs;
    std::vector<MuseumEventConfig> museumEventConfig;
    std::vector<MuseumEventPoolConfig> museumEventPoolConfig;
    std::vector<MuseumTaskConfig> museumTaskConfig;

    std::vector<AvatarConfig> museumAvatarConfig;
    std::vector<AvatarSkillTypeConfig> museumAvatarSkillTypeConfigs;
    std::vector<AvatarDataConfigs> museumAvatarDataConfigs;
    std::vector<AvatarSkillDataConfig> museumAvatarSkillDataConfigs;
    std::vector<AvatarPool> museumAvatarPoolConfigs;
    std::vector<AvatarPoolLimit> museumAvatarPoolLimitConfigs;
    std::vector<Avatar2Config> avatar2Configs;

    std::vector<MuseumPetDataConfig> MuseumPetDataConfigs;
    std::vector<MuseumPetPoolDataConfig> MuseumPetPoolDataConfigs;
    std::vector<MuseumPetMoodConfig> musuemPetMoodConfigList;
    std::vector<MuseumPetDialogConfig> museumPetDialogConfigList;
    std::vector<Pet2_PetConfig> pet2_PetConfigs;
    std::vector<Pet2_FoodConfig> pet2_FoodConfigs;
    std::vector<Pet2_GashaponConfig> pet2_GashaponConfigs;

    // The preference that counts the pets drawn so far.
    static constexpr const char* flag_getpetcount = "flag_getpetcount";

    static constexpr const char* Path_WebMuseumConfig = "Json/WebMuseumConfig";
    static constexpr const char* Path_WebMuseumThingsConfig = "Json/WebMuseumThingsConfig";
    static constexpr const char* Path_WebMuseumTableUnlockConfig = "Json/WebMuseumTableUnlockConfig";
    static constexpr const char* Path_WebMuseumBasicOutputConfig = "Json/WebMuseumBasicOutputConfig";
    static constexpr const char* Path_WebMuseumThingsGroupConfig = "Json/WebMuseumThingsGroupConfig";
    static constexpr const char* Path_LocalMuseumAvatarConfig = "Json/MuseumAvatarConfig";
    static constexpr const char* Path_LocalMuseumAvatarSkillTypeConfig = "Json/MuseumAvatarSkillTypeConfig";
    static constexpr const char* Path_LocalMuseumAvatarDataConfig = "Json/MuseumAvatarDataConfig";
    static constexpr const char* Path_LocalMuseumAvatarSkillDataConfig = "Json/MuseumAvatarSkillDataConfig";
    static constexpr const char* Path_LocalMuseumAvatarPoolConfig = "Json/MuseumAvatarPoolDataConfig";
    static constexpr const char* Path_LocalMuseumAvatarPoolLimitConfig = "Json/MuseumAvatarPoolLimitDataConfig";
    static constexpr const char* Path_LocalMuseumVisitorConfig = "Json/MuseumVisitorDataConfig";
    static constexpr const char* Path_LocalMuseumPetDataConfig = "Json/MuseumPetDataConfig";
    static constexpr const char* Path_LocalMuseumPetPoolDataConfig = "Json/MuseumPetPoolDataConfig";
    static constexpr const char* Path_LocalMuseumEventConfig = "Json/MuseumEventConfig";
    static constexpr const char* Path_LocalMuseumEventPoolConfig = "Json/MuseumEventPoolConfig";
    static constexpr const char* Path_LocalMuseumAppearanceConfig = "Json/MuseumAppearanceConfig";
    static constexpr const char* Path_LocalMuseumPetMoodConfig = "Json/MuseumPetMoodConfig";
    static constexpr const char* Path_LocalMuseumPetDialogConfig = "Json/MuseumPetDialogConfig";
    static constexpr const char* Path_MuseumTaskConfig = "Json/MuseumTaskDataConfig";
    static constexpr const char* Path_NewMuseumTaskConfig = "Json/MuseumTaskDataConfig_02";
    static constexpr const char* Path_Avatar2Config = "Json/MuseumAvatarDataConfig_2";
    static constexpr const char* Path_Avatar2SkillDataConfig = "Json/MuseumAvatarSkillDataConfig_2";
    static constexpr const char* Path_Pet2PetConfig = "Json/Pet2_PetConfig";
    static constexpr const char* Path_Pet2FoodConfig = "Json/Pet2_FoodConfig";
    static constexpr const char* Path_Pet2GashaponConfig = "Json/Pet2_GashaponConfig";

private:
    // By stand and level. It is larger than all other tables together, so it is read when it is first asked for.
    mutable std::optional<std::map<std::pair<int, int>, WebMuseumBasicOutputConfig>> webMuseumBasicOutputConfig;
};

} // namespace vistrel

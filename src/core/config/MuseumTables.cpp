#include "core/config/MuseumTables.h"

#include "core/base/ABTests.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/config/ReadTable.h"

namespace vistrel {
namespace {

template <class Row> void Read(std::string_view path, std::vector<Row>& table) {
    table = FromJson<std::vector<Row>>(ReadTableJson(path));
}

} // namespace

void MuseumTables::ReadMuseumConfig() {
    const bool hasNewStaff = ABTest_022::ContainNewAvatar();
    Read(Path_WebMuseumConfig, webMuseumConfig);
    Read(Path_WebMuseumThingsConfig, webMuseumThingsConfig);
    Read(Path_WebMuseumTableUnlockConfig, webMuseumTableUnlockConfig);
    webMuseumBasicOutputConfig.reset();
    Read(Path_WebMuseumThingsGroupConfig, webMuseumThingsGroupConfig);
    Read(Path_LocalMuseumAvatarConfig, museumAvatarConfig);
    Read(Path_LocalMuseumAvatarSkillTypeConfig, museumAvatarSkillTypeConfigs);
    Read(Path_LocalMuseumAvatarDataConfig, museumAvatarDataConfigs);
    Read(hasNewStaff ? Path_Avatar2SkillDataConfig : Path_LocalMuseumAvatarSkillDataConfig,
         museumAvatarSkillDataConfigs);
    Read(Path_LocalMuseumAvatarPoolConfig, museumAvatarPoolConfigs);
    Read(Path_LocalMuseumAvatarPoolLimitConfig, museumAvatarPoolLimitConfigs);
    Read(Path_LocalMuseumVisitorConfig, museumVisitorConfigs);
    Read(Path_LocalMuseumPetDataConfig, MuseumPetDataConfigs);
    Read(Path_LocalMuseumPetPoolDataConfig, MuseumPetPoolDataConfigs);
    Read(Path_LocalMuseumEventConfig, museumEventConfig);
    Read(Path_LocalMuseumEventPoolConfig, museumEventPoolConfig);
    Read(Path_LocalMuseumAppearanceConfig, museumAppearanceConfig);
    ReadMuseumTaskConfig();
    Read(Path_LocalMuseumPetMoodConfig, musuemPetMoodConfigList);
    Read(Path_LocalMuseumPetDialogConfig, museumPetDialogConfigList);
    if (ABTest_022::ContainNewPet()) {
        Read(Path_Pet2PetConfig, pet2_PetConfigs);
        Read(Path_Pet2FoodConfig, pet2_FoodConfigs);
        Read(Path_Pet2GashaponConfig, pet2_GashaponConfigs);
    }
    if (hasNewStaff)
        Read(Path_Avatar2Config, avatar2Configs);
}

void MuseumTables::ReadMuseumTaskConfig() {
    Read(ABTest_022::ContainNewMuseumTask() ? Path_NewMuseumTaskConfig : Path_MuseumTaskConfig, museumTaskConfig);
}

const WebMuseumConfig* MuseumTables::GetWebMuseumConfig(int floorID) const {
    return FindRow(webMuseumConfig, &WebMuseumConfig::id, floorID);
}

const WebMuseumThingsConfig* MuseumTables::GetWebMuseumThingsConfig(int thingID) const {
    return FindRow(webMuseumThingsConfig, &WebMuseumThingsConfig::id, thingID);
}

const WebMuseumThingsConfig* MuseumTables::GetMuseumThingsConfigByNameID(std::string_view name_id) const {
    return FindRow(webMuseumThingsConfig, &WebMuseumThingsConfig::name_id, name_id);
}

const WebMuseumTableUnlockConfig* MuseumTables::GetWebMuseumTableUnlockConfig(int standKey) const {
    return FindRow(webMuseumTableUnlockConfig, &WebMuseumTableUnlockConfig::id, standKey);
}

const WebMuseumBasicOutputConfig* MuseumTables::GetWebMuseumBasicOutputConfig(int standKey, int level) const {
    if (!webMuseumBasicOutputConfig) {
        std::vector<WebMuseumBasicOutputConfig> rows;
        Read(Path_WebMuseumBasicOutputConfig, rows);
        webMuseumBasicOutputConfig.emplace();
        for (WebMuseumBasicOutputConfig& row : rows)
            webMuseumBasicOutputConfig->try_emplace({row.id, row.level}, std::move(row));
    }
    const auto found = webMuseumBasicOutputConfig->find({standKey, level});
    return found == webMuseumBasicOutputConfig->end() ? nullptr : &found->second;
}

const WebMuseumThingsGroupConfig* MuseumTables::GetWebMuseumThingsGroupConfig(int id) const {
    return FindRow(webMuseumThingsGroupConfig, &WebMuseumThingsGroupConfig::id, id);
}

const AvatarSkillTypeConfig* MuseumTables::GetSkillConfgByTypeID(AvatarSkillType type) const {
    return FindRow(museumAvatarSkillTypeConfigs, &AvatarSkillTypeConfig::type_ID, type);
}

const Avatar2Config* MuseumTables::GetAvatar2ConfigByID(int id) const {
    return FindRow(avatar2Configs, &Avatar2Config::id, id);
}

const MuseumPetDataConfig* MuseumTables::GetPetDataConfigByPetID(int id) const {
    return FindRow(MuseumPetDataConfigs, &MuseumPetDataConfig::id, id);
}

const MuseumPetDialogConfig* MuseumTables::GetPetDialogConfigByStateID(int state) const {
    const MuseumPetDialogConfig* row = FindRow(museumPetDialogConfigList, &MuseumPetDialogConfig::id, state);
    return row || museumPetDialogConfigList.empty() ? row : &museumPetDialogConfigList.front();
}

const MuseumPetPoolDataConfig* MuseumTables::GetCurrentMuseumPetPoolDataConfig() const {
    const auto& pools = MuseumPetPoolDataConfigs;
    if (pools.empty())
        return nullptr;
    const MuseumPetPoolDataConfig* pool = &pools.front();
    int draws = KeyValueUtils::GetInt(flag_getpetcount);
    // The pools may form a ring. One that uses up no draws would be walked for ever.
    for (size_t freeSteps = 0; freeSteps < pools.size() && (draws -= std::max(pool->SkipCondition, 0)) >= 0;) {
        freeSteps = pool->SkipCondition > 0 ? 0 : freeSteps + 1;
        const auto* next = pool->TarID < 0 ? &pools.front() : FindRow(pools, &MuseumPetPoolDataConfig::ID, pool->TarID);
        if (!next)
            break;
        pool = next;
        if (pool->TarID <= 0)
            break;
    }
    return pool;
}

const Pet2_PetConfig* MuseumTables::GetPet2_PetConfigByID(int id) const {
    return FindRow(pet2_PetConfigs, &Pet2_PetConfig::id, id);
}

std::span<const Pet2_PetLevelInfo> MuseumTables::GetPet2_PetLevelInfosByID(int id) const {
    const Pet2_PetConfig* pet = GetPet2_PetConfigByID(id);
    return pet ? pet->infos : std::span<const Pet2_PetLevelInfo>();
}

const Pet2_PetLevelInfo* MuseumTables::GetPet2_PetLevelInfo(int id, int currentLevel) const {
    const std::span<const Pet2_PetLevelInfo> levels = GetPet2_PetLevelInfosByID(id);
    return FindRow(levels, &Pet2_PetLevelInfo::level, currentLevel);
}

const Pet2_FoodConfig* MuseumTables::GetPet2_FoodConfigByID(int id) const {
    return FindRow(pet2_FoodConfigs, &Pet2_FoodConfig::id, id);
}

const Pet2_GashaponConfig* MuseumTables::GetPet2_GashaponConfigByID(int id) const {
    return FindRow(pet2_GashaponConfigs, &Pet2_GashaponConfig::id, id);
}

} // namespace vistrel

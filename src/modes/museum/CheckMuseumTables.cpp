#include "modes/museum/CheckMuseumTables.h"

#include "core/base/ABTests.h"
#include "core/base/PropConfig.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelTables.h"
#include "core/config/MuseumStore.h"
#include "core/config/RaceRecords.h"
#include "core/content/CheckedTable.h"
#include "core/content/SpriteManager.h"

#include <numeric>

namespace vistrel {
namespace {

using Paths = MuseumTables;
template <class Row> using List = CheckedTable<std::vector<Row>>;

constexpr int mostFrames = 3;
constexpr const char* staffAtlas = "MuseumAvatar/AvatarAtlas/";
// The ids that the museum's code knows.
constexpr int firstStaffPool = 70001;
constexpr int helpEventPool = 110002;
constexpr std::pair<int, MuseumTriggerType> fixedEvents[] = {{120002, MuseumTriggerType::avatar},
                                                             {120004, MuseumTriggerType::live},
                                                             {120005, MuseumTriggerType::lvup},
                                                             {120007, MuseumTriggerType::unlock},
                                                             {120008, MuseumTriggerType::starBuff}};

// A table whose rows have an id each, for the other tables to point at.
template <class Row> class Indexed : public List<Row> {
public:
    Indexed(const char* path, const char* what, int Row::* id, std::vector<std::string>& problems)
        : List<Row>(path, problems), what(what), id(id) {
        this->RequireUnique(this->rows, what, id);
    }

    // `from` is the table that names it.
    template <class From> void RequireRow(const From& from, int value) const {
        from.Require(FindRow(this->rows, id, value), "there is no ", what, ' ', value);
    }

    template <class From>
    void RequireDraw(const From& from, const std::vector<int>& ids, const std::vector<int>& weights) const {
        from.Require(ids.size() == weights.size() && std::reduce(weights.begin(), weights.end()) > 0,
                     "a pool needs a weight for each ", what);
        for (const int value : ids)
            RequireRow(from, value);
    }

private:
    const char* what;
    int Row::* id;
};

template <class Table> void RequireAmount(const Table& table, const std::string& digits) {
    table.Require(!digits.empty() && digits.find_first_not_of("0123456789") == digits.npos, '"', digits,
                  "\" is no amount");
}

class MuseumCheck {
public:
    explicit MuseumCheck(std::vector<std::string>& problems) : problems(problems) {}

    void Run() {
        CheckFloors();
        CheckStands();
        CheckExhibits();
        CheckAppearances();
        CheckEvents();
        CheckTasks(Paths::Path_MuseumTaskConfig);
        CheckTasks(Paths::Path_NewMuseumTaskConfig);
        CheckStaff();
        CheckStaffLevels();
        CheckPets();
        CheckSecondPets();
    }

private:
    template <class Row> Indexed<Row> Read(const char* path, const char* what, int Row::* id) {
        return {path, what, id, problems};
    }

    void CheckFloors() {
        int id = 0;
        for (const WebMuseumConfig& floor : floors.rows) {
            ++id;
            floors.Require(floor.id == id, "floor ", floor.id, " should have the id ", id);
            floors.Require(floor.tableNumber > 0 && floor.frameNumber > 0 && floor.frameNumber <= mostFrames, "floor ",
                           id, " needs a table, and one to three frames");
            RequireAmount(floors, floor.cost);
            floors.RequireText(floor.floorname_id);
            floors.RequirePicture(Concat("museum/backdrops/floor_", floor.id));

            const FloorInfo built = MuseumStore::CreateFloorData(floor, false);
            for (const auto* list : {&built.tableInfos, &built.frameInfos})
                for (const TableInfo& stand : *list)
                    topLevels[StandID::Key(floor.id, stand.id)] = 0;
            // The unlock rule would close any other level again.
            for (const int levelID : ABTest_019::GetUnlockDecodeLevelList(floor.id))
                if (const NormalLevelConfig* level = FindRow(decodeLevels, &NormalLevelConfig::levelID, levelID))
                    floors.Require(level->adUnlock, "floor ", id, " opens ", level->assetName,
                                   ", which is no ad level");
        }
    }

    void CheckStands() {
        const auto prices = Read(Paths::Path_WebMuseumTableUnlockConfig, "stand", &WebMuseumTableUnlockConfig::id);
        for (const WebMuseumTableUnlockConfig& stand : prices.rows) {
            prices.Require(topLevels.contains(stand.id), "no floor has a stand ", stand.id);
            RequireAmount(prices, stand.cost);
            prices.RequireText(stand.textID);
        }

        const List<WebMuseumBasicOutputConfig> outputs(Paths::Path_WebMuseumBasicOutputConfig, problems);
        for (const WebMuseumBasicOutputConfig& row : outputs.rows) {
            RequireAmount(outputs, row.outputGold);
            RequireAmount(outputs, row.upConsumption);
            const auto top = topLevels.find(row.id);
            if (!outputs.Require(top != topLevels.end(), "no floor has a stand ", row.id))
                continue;
            outputs.Require(row.level == top->second + 1, "stand ", row.id, " lacks level ", top->second + 1);
            top->second = row.level;
        }
        for (const auto& [key, top] : topLevels) {
            prices.RequireRow(prices, key);
            outputs.Require(top > 0, "stand ", key, " has no levels");
        }
    }

    void CheckExhibits() {
        const auto exhibits = Read(Paths::Path_WebMuseumThingsConfig, "exhibit", &WebMuseumThingsConfig::id);
        exhibits.RequireUnique(exhibits.rows, "source", &WebMuseumThingsConfig::name_id);
        for (const WebMuseumThingsConfig& exhibit : exhibits.rows) {
            exhibits.Require(LevelTables::GetCfgByAssetName(decodeLevels, exhibit.name_id), "no level gives ",
                             exhibit.name_id);
            exhibits.Require(exhibit.name_id.ends_with("_painting") == (exhibit.type != WebMuseumThingsConfig::curio),
                             exhibit.name_id, " has the wrong type");
            const bool isCurio = exhibit.type == WebMuseumThingsConfig::curio;
            exhibits.RequirePicture((isCurio ? "MuseumArts/qiwu/" : "MuseumArts/paintings/") + exhibit.name);
            exhibits.RequireText(exhibit.itemname_id);
            exhibits.RequireText(exhibit.itemdes_id);
            exhibits.RequireText("Decodelevel" + StringExtension::Head(exhibit.name));
        }

        const auto books = Read(Paths::Path_WebMuseumThingsGroupConfig, "book", &WebMuseumThingsGroupConfig::id);
        std::vector<GroupInfo> sets;
        for (const WebMuseumThingsGroupConfig& book : books.rows)
            sets.insert(sets.end(), book.infos.begin(), book.infos.end());
        books.RequireUnique(sets, "set", &GroupInfo::group_id);
        for (const GroupInfo& set : sets) {
            books.RequireText(set.text_id);
            for (const int id : set.item)
                exhibits.RequireRow(books, id);
        }
    }

    void CheckAppearances() {
        const auto looks = Read(Paths::Path_LocalMuseumAppearanceConfig, "appearance", &MuseumAppearanceConfig::id);
        for (const MuseumAppearanceConfig& look : looks.rows) {
            looks.Require(look.condition.size() == 2, "the condition of ", look.id, " needs a kind and a value");
            const bool isTable = look.app_type == WebMuseumThingsConfig::curio;
            looks.RequirePicture(Concat(isTable ? "museum/tablelevel_" : "museum/framelevel_", look.original_stage));
        }
        const List<RankGiftCfg> rewards("Configs/PVPRewards", problems);
        for (const RankGiftCfg& reward : rewards.rows)
            for (const Gift& gift : reward.gifts)
                if (gift.once)
                    looks.RequireRow(rewards, gift.type);
    }

    void CheckEvents() {
        const auto visitors = Read(Paths::Path_LocalMuseumVisitorConfig, "visitor", &VisitorConfig::id);
        for (const VisitorConfig& visitor : visitors.rows)
            visitors.RequireSkeleton("museum/visitors/" + visitor.name);
        const auto events = Read(Paths::Path_LocalMuseumEventConfig, "event", &MuseumEventConfig::id);
        const auto pools = Read(Paths::Path_LocalMuseumEventPoolConfig, "pool", &MuseumEventPoolConfig::id);
        for (const auto& [id, trigger] : fixedEvents) {
            const MuseumEventConfig* event = FindRow(events.rows, &MuseumEventConfig::id, id);
            events.Require(event && event->trigger_type == trigger, "needs event ", id, " with trigger ", trigger);
        }
        for (const MuseumEventConfig& event : events.rows)
            if (!event.animatorKey.empty())
                events.RequireSkeleton("museum/guests/" + event.animatorKey);
        pools.RequireRow(pools, helpEventPool);
        for (const MuseumEventPoolConfig& pool : pools.rows)
            events.RequireDraw(pools, pool.event_Ids, pool.weights);
        // Visitors and helpers name the pool of their successor last.
        for (const MuseumEventConfig& event : events.rows)
            if (event.trigger_type == MuseumTriggerType::avatar || event.trigger_type == MuseumTriggerType::lvup)
                pools.RequireRow(events, event.trigger_value.empty() ? 0 : event.trigger_value.back());
    }

    bool CanBeDone(const MuseumTaskConfig& task) const {
        using Task = MuseumTaskConfig;
        if (task.typeValue.size() != 1 || task.typeValue[0].value < 1)
            return false;
        const auto [target, value] = task.typeValue[0];
        const std::string& type = task.taskType;
        if (type == Task::unlockTable || type == Task::tableLevel)
            return topLevels.contains(target) && value <= (type == Task::tableLevel ? topLevels.at(target) : 1);
        if (type == Task::unlockFloor)
            return FindRow(floors.rows, &WebMuseumConfig::id, target) && value == 1;
        return (type == Task::avatarRecruit || type == Task::gashapon || type == Task::strokeCat) && value == 1;
    }

    void CheckTasks(const char* path) {
        constexpr int paidProps[] = {PropID::MuseumCoin, PropID::MuseumIncomeSeconds, PropID::GlassFragment};
        const auto tasks = Read(path, "task", &MuseumTaskConfig::id);
        for (const MuseumTaskConfig& task : tasks.rows) {
            tasks.Require(CanBeDone(task), "task ", task.id, " cannot be done");
            tasks.Require(std::ranges::count(paidProps, task.reward.propID) > 0 && task.reward.num > 0, "task ",
                          task.id, " pays nothing");
        }
    }

    void CheckStaff() {
        for (const AvatarConfig& member : staff.rows) {
            staff.RequireText(member.nameKey);
            staff.RequirePicture(staffAtlas + member.iconName);
            staff.RequirePicture(staffAtlas + member.portraitName);
            staff.RequireSkeleton("museum/staff/" + member.animatorKey);
            staff.Require(member.actionTimeCold + member.actionDur <= member.moveTimeCold, "the patrol of ", member.ID,
                          " leaves no time for an action");
        }

        const List<AvatarSkillTypeConfig> types(Paths::Path_LocalMuseumAvatarSkillTypeConfig, problems);
        int id = 0;
        for (const AvatarSkillTypeConfig& type : types.rows) {
            ++id;
            types.Require(type.type_ID == AvatarSkillType{id}, "type ", type.type_ID, " should have the id ", id);
            types.RequireText(type.detail_1_key);
            types.RequireText(type.detail_2_key);
            types.RequirePicture(staffAtlas + type.iconName);
        }

        const auto pools = Read(Paths::Path_LocalMuseumAvatarPoolConfig, "pool", &AvatarPool::ID);
        const auto limits = Read(Paths::Path_LocalMuseumAvatarPoolLimitConfig, "limit", &AvatarPoolLimit::ID);
        pools.RequireRow(pools, firstStaffPool);
        for (const AvatarPool& pool : pools.rows) {
            staff.RequireDraw(pools, pool.avatar_Ids, pool.weights);
            limits.RequireRow(limits, pool.ID);
        }
        for (const AvatarPoolLimit& limit : limits.rows)
            if (limit.tarID >= 0)
                pools.RequireRow(limits, limit.tarID);
    }

    void CheckStaffLevels() {
        constexpr auto skillID = &AvatarSkillDataConfig::skill_ID;
        const auto skills = Read(Paths::Path_LocalMuseumAvatarSkillDataConfig, "skill", skillID);
        const auto levels = Read(Paths::Path_LocalMuseumAvatarDataConfig, "staff member", &AvatarDataConfigs::id);
        for (const AvatarConfig& member : staff.rows)
            levels.RequireRow(levels, member.ID);
        for (const AvatarDataConfigs& member : levels.rows) {
            for (const AvatarDataConfig& level : member.infos) {
                levels.Require(level.limit.size() == level.skills.size() &&
                                   level.targetSkills.size() == level.skills.size(),
                               "the slots of ", member.id, " differ in number");
                for (const auto* ids : {&level.skills, &level.targetSkills})
                    for (const int id : *ids)
                        if (id > 0)
                            skills.RequireRow(levels, id);
            }
        }

        const auto shiftSkills = Read(Paths::Path_Avatar2SkillDataConfig, "skill", skillID);
        const auto shifts = Read(Paths::Path_Avatar2Config, "staff member", &Avatar2Config::id);
        for (const Avatar2Config& member : shifts.rows) {
            staff.RequireRow(shifts, member.id);
            for (const int id : member.skills)
                shiftSkills.RequireRow(shifts, id);
        }
    }

    void CheckPets() {
        const auto pets = Read(Paths::Path_LocalMuseumPetDataConfig, "pet", &MuseumPetDataConfig::id);
        for (const MuseumPetDataConfig& pet : pets.rows) {
            pets.RequireText(pet.nameKey);
            pets.RequirePicture(sprites.GetPetHead(pet.iconName), pet.iconName);
            pets.RequirePicture(sprites.GetPetAvatar(pet.portraitName), pet.portraitName);
            pets.RequireSkeleton("museum/pets/" + pet.animatorKey);
        }

        const auto pools = Read(Paths::Path_LocalMuseumPetPoolDataConfig, "pool", &MuseumPetPoolDataConfig::ID);
        for (const MuseumPetPoolDataConfig& pool : pools.rows) {
            pets.RequireDraw(pools, pool.PetIds, pool.weights);
            if (pool.TarID > 0)
                pools.RequireRow(pools, pool.TarID);
        }

        const auto moods = Read(Paths::Path_LocalMuseumPetMoodConfig, "number", &MuseumPetMoodConfig::number);
        for (const MuseumPetMoodConfig& mood : moods.rows)
            moods.Require(mood.onlineReduce.size() == 2, "onlineReduce needs two numbers");

        const auto dialogs = Read(Paths::Path_LocalMuseumPetDialogConfig, "state", &MuseumPetDialogConfig::id);
        for (const MuseumPetDialogConfig& dialog : dialogs.rows)
            for (const std::string& key : dialog.text)
                dialogs.RequireText(key);
    }

    void CheckSecondPets() {
        const auto pets = Read(Paths::Path_Pet2PetConfig, "pet", &Pet2_PetConfig::id);
        for (const Pet2_PetConfig& pet : pets.rows) {
            pets.RequireText(pet.nameKey);
            int number = 0;
            for (const Pet2_PetLevelInfo& level : pet.infos) {
                ++number;
                pets.Require(level.level == number, "pet ", pet.id, " lacks level ", number);
                pets.RequireText(level.desKey);
                for (const std::string& name : {level.headIcon, level.img})
                    pets.RequirePicture(sprites.GetPet2_PetIcon(name), name);
                pets.RequireSkeleton("museum/pets/" + level.animation);
            }
        }

        const auto foods = Read(Paths::Path_Pet2FoodConfig, "food", &Pet2_FoodConfig::id);
        for (const Pet2_FoodConfig& food : foods.rows) {
            foods.RequireText(food.nameKey);
            foods.RequireText(food.desKey);
            foods.RequirePicture(sprites.GetPet2_FoodIcon(food.icon), food.icon);
        }

        const auto pools = Read(Paths::Path_Pet2GashaponConfig, "pool", &Pet2_GashaponConfig::id);
        for (const Pet2_GashaponConfig& pool : pools.rows) {
            foods.RequireDraw(pools, pool.foodId, pool.foodWeight);
            pools.RequireRow(pools, pool.tarId);
        }
    }

    std::vector<std::string>& problems;
    const SpriteManager& sprites = SpriteManager::I();
    const Indexed<WebMuseumConfig> floors = Read(Paths::Path_WebMuseumConfig, "floor", &WebMuseumConfig::id);
    const Indexed<AvatarConfig> staff = Read(Paths::Path_LocalMuseumAvatarConfig, "staff member", &AvatarConfig::ID);
    const std::vector<NormalLevelConfig> decodeLevels =
        AllLevels(List<DecodeChapterConfig>(SystemDefine::Path_LocalDecodeConfig, problems).rows);
    std::map<int, int> topLevels; // of every stand, by its key
};

} // namespace

void CheckMuseumTables(std::vector<std::string>& problems) {
    MuseumCheck(problems).Run();
}

} // namespace vistrel

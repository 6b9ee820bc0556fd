#include "shell/account/cloud/CloudSave.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/Lists.h"
#include "core/base/Search.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"
#include "core/content/SpriteManager.h"
#include "engine/base/Log.h"
#include "shell/player/MuseumTaskHelper.h"
#include "shell/player/PropsHelper.h"

namespace vistrel::cloud {
namespace {

constexpr const char* paidFloorsKey = "PaidFloors"; // those that are being built
constexpr const char* timedLevels[] = {"01", "02", "03"};
constexpr std::pair<int, bool Props::*> modeFlags[] = {
    {1, &Props::unlockDecode}, {2, &Props::unlockFindHide}, {3, &Props::unlockFindObj}, {4, &Props::unlockDifferent},
    {5, &Props::unlockPvP},    {6, &Props::unlockPvP},      {8, &Props::unlockMuseum}};

// The boosters, and what they are made of.
std::vector<int> SavedProps() {
    std::vector<int> ids;
    for (const BoosterKind& booster : boosterKinds)
        ids.push_back(booster.id);
    ids.insert(ids.end(), {PropID::GlassFragment, PropID::TimerFragment});
    return ids;
}

// A section of the museum, and what the log calls it.
struct MuseumSection {
    const char* key;
    const char* name;
};
constexpr MuseumSection staffSection{"MuseumAvatar", "管理员信息"};
constexpr MuseumSection exhibitSection{"MuseumThingsInfos", "美术馆收藏品信息"};
constexpr MuseumSection floorSection{"MuseumFloorInfos", "楼层信息"};
constexpr MuseumSection skinSection{"MuseumUnlockTableSkinList", "已解锁的通用装饰皮肤"};
constexpr const char* taskKey = "MuseumCurrentTaskID";

// Calls `visit` with the name and the local save of each section of levels.
template <class Visit> void ForEachLevelSection(Visit visit) {
    visit("Decode", LevelStore::I().levelInfos_decode);
    visit("Findobj", LevelStore::I().levelInfos_findObj);
    visit("Different", LevelStore::I().levelInfos_different);
    visit("FindHide", LevelStore::I().levelInfos_findHide);
    visit("LimitTime", LevelStore::I().levelInfos_limitTime);
    visit("Festival", LevelStore::I().festivalInfos);
}

// None when the section is empty, or does not parse, which is logged.
template <class T> std::optional<T> Read(SaveFile& file, MuseumSection section) {
    const std::string& text = file.museumInfo.keyToJsonDic[section.key];
    std::optional<T> value = ParseRecord<T>(text);
    if (!value && !text.empty())
        Log::Error("Vexel:美术馆存档:", section.name, "Json转换失败!");
    return value;
}

template <class T> void Write(SaveFile& file, MuseumSection section, const T& value) {
    file.museumInfo.keyToJsonDic[section.key] = ToJsonText(value);
}

// A mode that is open on either side is open on both.
void UniteModes(SaveFile& file) {
    std::vector<int>& modes = file.propsInfo.intDic["UnlockMode"];
    Props& props = PlayerStore::I().props;
    for (const auto& [number, flag] : modeFlags)
        if (props.*flag)
            AddOnce(modes, number);
    std::ranges::sort(modes);
    for (const auto& [number, flag] : modeFlags)
        props.*flag |= std::ranges::binary_search(modes, number);
    PlayerStore::I().WriteProps();
}

// Local into cloud

template <class Info> void UploadLevels(SaveFile& file, const std::string& section, const Progress<Info>& progress) {
    std::vector<LevelSaveInfo>& entries = file.levelSaveInfos[section];
    const size_t oldCount = entries.size();
    for (const auto& level : progress.infos) {
        LevelSaveInfo local{level->levelName, level->unlockLevel, level->passLevel, level->starCount,
                            level->packageAcquired};
        if constexpr (std::same_as<Info, DecodeLevelInfo>)
            local.unlockTips = level->unlockTips;
        bool isKnown = false;
        for (LevelSaveInfo& entry : std::span(entries).first(oldCount)) {
            if (!StringExtension::EqualsFirst(entry.levelName, local.levelName))
                continue;
            isKnown = true;
            LevelSaveInfo old = std::exchange(entry, local);
            if (section != "Decode")
                entry.unlockTips = std::move(old.unlockTips);
        }
        if (!isKnown)
            entries.push_back(std::move(local));
    }
}

void UploadChapters(SaveFile& file) {
    for (int i = 0; i < std::ssize(LevelStore::I().chapterInfos); ++i)
        if (LevelStore::I().chapterInfos[i].unlock)
            AddOnce(file.intDic["FindHideChapter"], i + 1);
}

void UploadTimesAndBoosters(SaveFile& file) {
    std::vector<int> times;
    for (const char* name : timedLevels) {
        const auto level = LevelStore::I().GetWebLevelInfo_LimitTimeForName(name);
        times.push_back(level ? level->passLevelTime : -1);
    }
    file.intDic["LimitLevelPassTime"] = times;
    for (const int id : SavedProps())
        file.propsInfo.normalProps[id] = PropsHelper::GetProp(id);
}

void UploadCoins(SaveFile& file) {
    file.propsInfo.bigNumProps[PropID::MuseumCoin] = PropsHelper::GetProp_MuseumCoin();
}

void UploadPets(SaveFile& file) {
    file.propsInfo.pets.clear();
    for (const PetItemModel& pet : PlayerStore::I().props.petItems)
        file.propsInfo.pets[pet.index] = pet.petID;
}

void UploadHeads(SaveFile& file) {
    file.propsInfo.intDic["Head"] = PlayerStore::I().props.unlcokHeads;
}

void UploadPurchases(SaveFile& file) {
    Lists<int>& flags = file.propsInfo.intDic;
    flags["SalePackage"] = {KeyValueUtils::GetInt("salecount_count", 1) == 0};
    flags["Newwelfare"] = {KeyValueUtils::HasKey(SystemDefine::Newwelfare)};
    flags["SpecialLevel"] = {KeyValueUtils::HasKey(SystemDefine::HasVip)};
    flags["FirstPurchase"] = {KeyValueUtils::HasKey(SystemDefine::FirstPurchase)};
}

void UploadStaff(SaveFile& file) {
    Write(file, staffSection, MuseumStore::I().museumAvatarSaveData);
}

void UploadExhibits(SaveFile& file) {
    auto exhibits = Read<std::vector<MuseumThingsInfo>>(file, exhibitSection).value_or(std::vector<MuseumThingsInfo>());
    for (MuseumThingsInfo local : MuseumStore::I().webMuseumThingsInfos.infos) {
        if (MuseumThingsInfo* known = MuseumStore::GetMuseumThingsInfo(exhibits, local.id)) {
            known->unlock = local.unlock;
        } else {
            local.isCurrent = local.isPlace = false;
            local.tableID = local.floorID = 0;
            exhibits.push_back(std::move(local));
        }
    }
    Write(file, exhibitSection, exhibits);
}

void UploadFloors(SaveFile& file) {
    std::vector<FloorInfo>& locals = MuseumStore::I().webMuseumFloorInfos.infos;
    auto floors = Read<std::vector<FloorSaveData>>(file, floorSection).value_or(std::vector<FloorSaveData>());
    floors.resize(std::min(floors.size(), locals.size()));
    file.intDic.erase(paidFloorsKey);
    for (FloorInfo& local : locals) {
        if (local.showTime && !local.unlock)
            file.intDic[paidFloorsKey].push_back(local.id);
        if (!FindRow(floors, &FloorSaveData::id, local.id))
            floors.push_back({.id = local.id});
        for (FloorSaveData& floor : floors) {
            if (floor.id != local.id)
                continue;
            floor.unlock = local.unlock;
            ChangeTableDataList(local.frameInfos, floor.frameInfos, Direction::LocalIntoCloud);
            ChangeTableDataList(local.tableInfos, floor.tableInfos, Direction::LocalIntoCloud);
        }
    }
    Write(file, floorSection, floors);
}

void UploadSkins(SaveFile& file) {
    Write(file, skinSection, MuseumStore::I().appearanceSaveData.appearanceData);
}

void UploadTask(SaveFile& file) {
    file.museumInfo.keyToJsonDic[taskKey] = Concat(MuseumStore::I().museumTaskSaveInfo.currentIndex);
}

// Cloud into local

template <class Info> void DownloadLevels(SaveFile& file, const std::string& section, Progress<Info>& progress) {
    const std::vector<LevelSaveInfo>& entries = file.levelSaveInfos[section];
    if (entries.empty())
        return;
    for (const auto& level : progress.infos)
        for (const LevelSaveInfo& entry : entries) {
            if (!StringExtension::EqualsFirst(entry.levelName, level->levelName))
                continue;
            level->unlockLevel |= entry.unlockLevel;
            level->passLevel |= entry.passLevel;
            level->starCount = std::max(level->starCount, entry.starCount);
            level->packageAcquired |= entry.packageAcquired;
            if constexpr (std::same_as<Info, DecodeLevelInfo>)
                if (section == "Decode")
                    level->unlockTips = entry.unlockTips;
        }
    progress.unlockLevelCount = std::ranges::count(progress.infos, true, &Info::unlockLevel);
    KeepInRange(progress);
    progress.Write();
}

// A timed level gets its local record only when it is first offered, which a new device may not have come to yet.
void AddTimedLevels(SaveFile& file) {
    for (const char* name : timedLevels)
        if (FindRow(file.levelSaveInfos["LimitTime"], &LevelSaveInfo::levelName, name))
            LevelStore::I().AddWebLevelInfo_LimitTimeForName(name);
}

void DownloadChaptersAndTimes(SaveFile& file) {
    for (const int number : file.intDic["FindHideChapter"])
        if (number >= 1 && number <= std::ssize(LevelStore::I().chapterInfos))
            LevelStore::I().chapterInfos[number - 1].unlock = true;
    LevelStore::I().WriteChapterinfo();

    const std::vector<int>& times = file.intDic.emplace("LimitLevelPassTime", {-1, -1, -1}).first->second;
    for (size_t i = 0; i < std::min(times.size(), std::size(timedLevels)); ++i)
        if (const auto level = LevelStore::I().GetWebLevelInfo_LimitTimeForName(timedLevels[i]))
            level->passLevelTime = times[i];
    LevelStore::I().WriteLimitTimeInfo();
}

void DownloadProps(SaveFile& file) {
    PropsInfo& info = file.propsInfo;
    for (const int id : SavedProps())
        PropsHelper::ChangeProp(id, std::max(0, info.normalProps[id]), true);
    PropsHelper::AddProp(PropID::MuseumCoin, info.bigNumProps[PropID::MuseumCoin], true);

    Props& props = PlayerStore::I().props;
    if (!info.pets.empty())
        props.petItems.clear();
    for (const auto& [index, petID] : info.pets)
        if (MuseumStore::I().GetPetDataConfigByPetID(petID))
            props.petItems.push_back({index, petID});

    std::vector<int>& heads = info.intDic["Head"];
    std::erase_if(heads, [count = SpriteManager::I().HeadCount()](int head) { return head < 0 || head >= count; });
    std::ranges::sort(heads);
    if (!heads.empty())
        props.unlcokHeads = heads;
    KeepInRange(props);
    UniteModes(file);
}

void DownloadStaff(SaveFile& file) {
    if (auto staff = Read<MuseumAvatarSaveData>(file, staffSection)) {
        KeepInRange(*staff);
        MuseumStore::I().museumAvatarSaveData = std::move(*staff);
        MuseumStore::I().WriteMuseumAvatarData();
    }
}

// What this device has won stays: a level gives its painting only once, and keeps its stars.
void DownloadExhibits(SaveFile& file) {
    auto exhibits = Read<std::vector<MuseumThingsInfo>>(file, exhibitSection);
    if (!exhibits)
        return;
    for (MuseumThingsInfo& local : MuseumStore::I().webMuseumThingsInfos.infos)
        if (const MuseumThingsInfo* known = MuseumStore::GetMuseumThingsInfo(*exhibits, local.id))
            local.unlock |= known->unlock;
    MuseumStore::I().WriteMuseumThingsInfos();
}

// What stood on a floor that has gone, or on a stand that is closed now, can be placed again.
void FreeExhibitsOfClosedStands() {
    for (FloorInfo& floor : MuseumStore::I().webMuseumFloorInfos.infos)
        for (std::vector<TableInfo>* stands : {&floor.tableInfos, &floor.frameInfos})
            for (TableInfo& stand : *stands)
                if (!stand.unlock) {
                    stand.isPlace = false;
                    stand.thingsInfo.reset();
                }
    for (MuseumThingsInfo& exhibit : MuseumStore::I().webMuseumThingsInfos.infos) {
        const TableInfo* stand = MuseumStore::I().GetStand(StandID::Key(exhibit.floorID, exhibit.tableID));
        if (exhibit.isPlace && !(stand && stand->unlock)) {
            exhibit.isCurrent = exhibit.isPlace = false;
            exhibit.tableID = exhibit.floorID = 0;
        }
    }
    MuseumStore::I().WriteMuseumThingsInfos();
}

void DownloadFloors(SaveFile& file) {
    // A museum cannot do without floors, so an empty list changes nothing.
    auto floors = Read<std::vector<FloorSaveData>>(file, floorSection);
    if (!floors || floors->empty())
        return;
    FloorInfos& save = MuseumStore::I().webMuseumFloorInfos;
    save.assignedAdmin.clear();
    save.infos.resize(std::min(save.infos.size(), floors->size()));
    for (FloorSaveData& floor : *floors) {
        FloorInfo* local = MuseumStore::I().GetWebMuseumFloorInfosForID(floor.id);
        if (const WebMuseumConfig* row = MuseumStore::I().GetWebMuseumConfig(floor.id); !local && row)
            local = &save.infos.emplace_back(MuseumStore::CreateFloorData(*row, false));
        if (!local)
            continue;
        local->unlock = floor.unlock;
        // It is being built only if the coins, which come from the cloud as well, have paid for it.
        local->showTime = !floor.unlock && std::ranges::count(file.intDic[paidFloorsKey], floor.id) > 0;
        local->admin_ID = 0;
        ChangeTableDataList(local->frameInfos, floor.frameInfos, Direction::CloudIntoLocal);
        ChangeTableDataList(local->tableInfos, floor.tableInfos, Direction::CloudIntoLocal);
    }
    KeepInRange(save);
    FreeExhibitsOfClosedStands();
    MuseumStore::I().WriteMuseumFloorInfos();
}

// Here, too: the ranking gives each look only once.
void DownloadSkins(SaveFile& file) {
    const auto skins = Read<InsertionMap<int, Json>>(file, skinSection);
    if (!skins)
        return;
    for (const auto& [id, row] : *skins)
        MuseumStore::I().WriteMuseumAppearanceByID(id, false);
    MuseumStore::I().WriteMuseumAppearanceSaveData();
}

} // namespace

SaveFile::SaveFile() {
    for (const char* section : {"Decode", "Findobj", "Different", "FindHide", "LimitTime", "Festival"})
        levelSaveInfos[section];
    intDic["FindHideChapter"];
    museumInfo.keyToJsonDic = {{staffSection.key, ToJsonText(MuseumAvatarSaveData())},
                               {exhibitSection.key, "[]"},
                               {floorSection.key, "[]"},
                               {skinSection.key, "{}"},
                               {taskKey, "0"}};
}

void TableSaveData::Merge(const TableInfo& info) {
    if (id == info.id)
        *this = {id, std::max(stage, info.stage), std::max(level, info.level), unlock || info.unlock};
}

std::optional<SaveFile> ParseSaveFile(std::string_view text, std::string& error) {
    const std::optional<Json> json = Json::Parse(text, &error);
    if (!json)
        return {};
    // Any other object would read as a save without boosters and coins.
    if (!(*json)["levelSaveInfos"].IsObject() || !(*json)["propsInfo"].IsObject()) {
        error = "it is no save file";
        return {};
    }
    SaveFile file;
    ReadProblems problems;
    FromJson(*json, file, &problems);
    // A later version may know more keys, but no value may be of the wrong kind.
    std::erase_if(problems.lines, [](const std::string& line) { return line.find("unknown key") != line.npos; });
    if (problems.lines.empty())
        return file;
    error = problems.lines.front();
    return {};
}

Routine UpLoadFile(SaveFile onlineSave, std::function<void(SaveFile)> upLoad) {
    std::vector<std::function<void(SaveFile&)>> steps;
    ForEachLevelSection([&steps](const char* section, const auto& progress) {
        steps.push_back([section, &progress](SaveFile& file) { UploadLevels(file, section, progress); });
    });
    steps.insert(steps.end(), {UploadChapters, UploadTimesAndBoosters, UploadCoins, UploadPets, UniteModes, UploadHeads,
                               UploadPurchases, UploadStaff, UploadExhibits, UploadFloors, UploadSkins, UploadTask});
    co_await NextFrame{};
    for (const auto& step : steps) {
        step(onlineSave);
        co_await NextFrame{};
    }
    upLoad(std::move(onlineSave));
}

void DownLoadSaveFile(SaveFile onlineSave) {
    AddTimedLevels(onlineSave);
    ForEachLevelSection([&](const char* section, auto& progress) { DownloadLevels(onlineSave, section, progress); });
    DownloadChaptersAndTimes(onlineSave);
    DownloadProps(onlineSave);
    DownloadStaff(onlineSave);
    DownloadExhibits(onlineSave);
    DownloadFloors(onlineSave);
    DownloadSkins(onlineSave);
    const int task = ParseInt(onlineSave.museumInfo.keyToJsonDic[taskKey])
                         .value_or(MuseumStore::I().museumTaskSaveInfo.currentIndex);
    MuseumTaskHelper::ChangeCurrentTask(std::clamp<int>(task, 0, MuseumStore::I().museumTaskConfig.size()));
}

void ChangeTableDataList(std::vector<TableInfo>& localInfo, std::vector<TableSaveData>& saveInfo, Direction type) {
    for (TableInfo& local : localInfo) {
        const auto saved = std::ranges::find(saveInfo, local.id, &TableSaveData::id);
        if (saved == saveInfo.end()) {
            if (type == Direction::LocalIntoCloud)
                saveInfo.push_back({local.id, local.stage, local.level, local.unlock});
        } else if (type == Direction::LocalIntoCloud) {
            saved->Merge(local);
        } else {
            local.stage = saved->stage;
            local.level = saved->level;
            local.unlock = saved->unlock;
        }
    }
}

// Spares: nothing in the game calls these.
void MergeTableDataList(std::vector<TableInfo>& localInfo, std::vector<TableSaveData>& saveInfo) {
    ChangeTableDataList(localInfo, saveInfo, Direction::LocalIntoCloud);
    ChangeTableDataList(localInfo, saveInfo, Direction::CloudIntoLocal);
}

} // namespace vistrel::cloud

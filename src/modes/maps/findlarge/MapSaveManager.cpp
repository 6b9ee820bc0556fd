#include "modes/maps/findlarge/MapSaveManager.h"

#include "engine/data/Files.h"
#include "modes/maps/findlarge/MapManager.h"

namespace vistrel::maps {
namespace {

constexpr int mostKeys = 1'000'000;

// Of two entries with one key, the later counts.
template <class Entry, class Key> Entry* FindEntry(std::vector<Entry>& list, Key Entry::* field, const Key& key) {
    const auto found = std::ranges::find(list.rbegin(), list.rend(), key, field);
    return found == list.rend() ? nullptr : &*found;
}

MapLevelJson NewLevel(const std::string& mapID, const MapConfig::MapLevel& level) {
    MapLevelJson saved{level.Level};
    const auto add = [&](TargetData target, int index) {
        target.Index = index;
        saved.TarList.push_back({target.LocalKey()});
    };
    for (int i = 0; const TargetDataPtr& target : level.TargetObjList)
        add(*target, i++);
    for (int i = 0; i < std::ssize(level.SpineObjList); ++i)
        if (const TargetDataPtr& target = level.SpineObjList[i].TargetData)
            add(*target, i);
    // Play numbers these by their place among all chains, and adds its own entry where that differs.
    if (const MiniMapData* mini = level.MiniMapData())
        for (int count = 0; const MiniData& chain : mini->MiniDatas)
            if (!chain.TargetName.empty())
                saved.TarList.push_back({MapSaveManager::MiniTarget(mapID, level.Level, count++, {}).LocalKey()});
    return saved;
}

} // namespace

void KeepInRange(MapJsonData& data) {
    data.KeyNum = std::clamp(data.KeyNum, 0, mostKeys);
}

std::string MapSaveManager::JsonPath() {
    return Folders::I().data + "/MapSave.json";
}

TargetData MapSaveManager::MiniTarget(const std::string& mapID, int level, int index, std::string resName) {
    return {.LocalID = 300'000 + 100 * level + index,
            .ResName = std::move(resName),
            .ObtainType = TargetObtainType::TargetGetType_MiniMap,
            .Index = index,
            .MapID = mapID,
            .LevelID = level};
}

bool MapSaveManager::LoadSave(const AllMapConfig& allMap) {
    const bool wasThere = files::Exists(JsonPath());
    save.emplace(JsonPath());
    const bool wasSetAside = wasThere && !files::Exists(JsonPath());

    bool changed = wasSetAside || save->IsNew();
    for (const MapConfig& map : allMap.AllMaps) {
        if (!GetMap(map.ID))
            (*save)->MapList.push_back({map.ID});
        std::vector<MapLevelJson>& levels = GetMap(map.ID)->LevelList;
        for (const MapConfig::MapLevel& level : map.MapLevels)
            if (!FindEntry(levels, &MapLevelJson::LevelID, level.Level)) {
                levels.push_back(NewLevel(map.ID, level));
                changed = true;
            }
    }
    if (changed)
        save->Write();
    return !wasSetAside;
}

MapJson* MapSaveManager::GetMap(const std::string& mapID) {
    return save ? FindEntry((*save)->MapList, &MapJson::ID, mapID) : nullptr;
}

MapTarJson* MapSaveManager::GetMapTar(const TargetData& target) {
    MapJson* map = MapManager::Instance() ? GetMap(target.MapID) : nullptr;
    MapLevelJson* level = map ? FindEntry(map->LevelList, &MapLevelJson::LevelID, target.LevelID) : nullptr;
    if (!level)
        return nullptr;
    const std::string key = target.LocalKey();
    MapTarJson* entry = FindEntry(level->TarList, &MapTarJson::LocalKey, key);
    return entry ? entry : &level->TarList.emplace_back(MapTarJson{key});
}

bool MapSaveManager::IsFound(const TargetData& target) {
    const MapTarJson* entry = GetMapTar(target);
    return entry && entry->IsFound;
}

bool MapSaveManager::IsInsAndShowed(const TargetData& target) {
    const MapTarJson* entry = GetMapTar(target);
    return entry && entry->IsInsAndShowed;
}

void MapSaveManager::Set(const TargetData& target, bool MapTarJson::* flag) {
    if (MapTarJson* entry = GetMapTar(target); entry && !std::exchange(entry->*flag, true))
        save->Write();
}

void MapSaveManager::AddKey(int count) {
    if (!save)
        return;
    (*save)->KeyNum += count;
    save->Write();
}

void MapSaveManager::UnlockMap(const std::string& mapID) {
    if (MapJson* map = GetMap(mapID)) {
        map->IsUnlock = true;
        save->Write();
    }
}

// Spares: nothing in the game calls these.
void MapSaveManager::DeleteSave() {
    SaveFile(JsonPath(), JsonPath()).Erase();
    save.reset();
}

} // namespace vistrel::maps

#include "modes/maps/findlarge/MapData.h"

#include "engine/base/Random.h"
#include "engine/data/Preferences.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/shell/EventTrackDef.h"

#include <numeric>

namespace vistrel::maps {
namespace {

bool IsFound(const TargetData& target) {
    return MapSaveManager::I().IsFound(target);
}

} // namespace

// Kinds

void TarType::Add(const TargetData& target) {
    if (const auto way = static_cast<size_t>(target.ObtainType); way < counts.size())
        ++counts[way];
    if (IsFound(target))
        Find(target.ObtainType);
}

void TarType::Find(TargetObtainType obtainType) {
    if (const auto way = static_cast<size_t>(obtainType); way < foundCounts.size())
        ++foundCounts[way];
}

int TarType::NeedCount() const {
    return std::reduce(counts.begin(), counts.end());
}

int TarType::FoundCount() const {
    return std::min(NeedCount(), std::reduce(foundCounts.begin(), foundCounts.end()));
}

// Waves and zones

int TargetTeam::LeftCount() const {
    return static_cast<int>(std::ranges::count_if(TargetDatas, [](const auto& target) { return !IsFound(*target); }));
}

TargetObject* TargetTeam::GenTar(TargetData& target) {
    if (std::exchange(target.IsIns, true))
        return nullptr;
    TargetObject& object = MapManager::I().SpawnTar(target);
    object.onAppeared.Add(object, [&object] { MapSaveManager::I().SetInsAndShowed(object.Data); });
    object.SetShowTime(Random::Range(WaveRefresh.MinTime, WaveRefresh.MaxTime));
    TarObjectList.emplace_back(object);
    return &object;
}

void TargetTeam::ReadToShow() {
    for (const TargetDataPtr& target : TargetDatas)
        if (!IsFound(*target))
            GenTar(*target);
}

void TargetTeam::ShowTarShowedBefore() {
    for (const TargetDataPtr& target : TargetDatas)
        if (MapSaveManager::I().IsInsAndShowed(*target) && !IsFound(*target))
            GenTar(*target);
}

void TarZoneData::CheckTarShow() {
    std::map<int, TargetTeam*> byWave;
    for (auto& [wave, team] : ListTarTeams)
        byWave[wave] = &team;
    for (const auto& [wave, team] : byWave)
        if (team->LeftCount() > 0) {
            team->ReadToShow();
            break;
        }
    for (const auto& [wave, team] : byWave)
        team->ShowTarShowedBefore();
}

// A level

MapLevelData::MapLevelData(MapConfig::MapLevel& level, std::string mapID) : Data(&level), MapID(std::move(mapID)) {
    const auto stamp = [&](TargetData& target, int index) {
        target.Reset();
        target.Index = index;
        target.MapID = MapID;
        target.LevelID = level.Level;
    };
    for (int i = 0; const TargetDataPtr& target : level.TargetObjList) {
        stamp(*target, i++);
        AddTouchTarget(target);
    }
    for (int i = 0; i < std::ssize(level.SpineObjList); ++i)
        if (const TargetDataPtr& target = level.SpineObjList[i].TargetData) {
            stamp(*target, i);
            if (!target->ResName.empty())
                AddToTarType(*target);
        }
    const MiniMapData* mini = level.MiniMapData();
    for (int i = 0; mini && i < std::ssize(mini->MiniDatas); ++i) {
        const MiniData& chain = mini->MiniDatas[i];
        const TargetData target = MapSaveManager::MiniTarget(MapID, level.Level, i, chain.TargetResName);
        if (!chain.TargetName.empty() && Dic_MiniTarData.emplace(chain.TargetName, target).second)
            AddToTarType(target);
    }
}

void MapLevelData::AddToTarType(const TargetData& target) {
    Dic_TarType.emplace(target.LocalID, {target.LocalID, target.ResName, target.UI_ICON}).first->second.Add(target);
}

// One whose wave has no timing is left out of the level.
void MapLevelData::AddTouchTarget(const TargetDataPtr& target) {
    const auto timing = std::ranges::find(Data->WaveRefresh, target->Wave, &MapConfig::WaveRefresh::WaveIndex);
    if (timing == Data->WaveRefresh.end())
        return;
    AddToTarType(*target);
    TarZoneData& zone = Dic_TarZoneData[GetZoneIndex(target->Pos)];
    for (TargetTeam* team : {&Dic_TarWaveTeam[target->Wave], &zone.ListTarTeams[target->Wave]}) {
        team->WaveRefresh = *timing;
        team->TargetDatas.push_back(target);
    }
}

int MapLevelData::GetZoneIndex(Vec2 place) {
    constexpr int columns = 3;
    constexpr int rows = 4;
    constexpr float margin = 2;
    constexpr Vec2 cell{(mapSize.x - 2 * margin) / columns, (mapSize.y - 2 * margin) / rows};
    // The grid lies half a unit further along a zone's diagonal.
    const Vec2 inGrid = place - Vec2{margin - mapSize.x / 2, margin} - cell * (0.5f / cell.Length());
    const float column = std::floor(inGrid.x / cell.x);
    const float row = std::floor(inGrid.y / cell.y);
    return column >= 0 && column < columns && row >= 0 && row < rows ? static_cast<int>(column + columns * row) : 0;
}

MapLevelData::Progress MapLevelData::GetProgress() const {
    Progress progress;
    for (const auto& [id, kind] : Dic_TarType) {
        progress.total += kind.NeedCount();
        progress.found += kind.FoundCount();
    }
    return progress;
}

bool MapLevelData::CheckIsAllFound() const {
    const auto [total, found] = GetProgress();
    return found == total;
}

bool MapLevelData::IsMiniAllFound() const {
    return std::ranges::all_of(Dic_MiniTarData, [](const auto& entry) { return IsFound(entry.second); });
}

void MapLevelData::FindTarget(const TargetData& target) {
    MapSaveManager::I().FoundTar(target);
    Dic_TarType.at(target.LocalID).Find(target.ObtainType);
    if (target.ObtainType != TargetObtainType::TargetGetType_Touch)
        return;
    CheckShowTar();
    if (Dic_TarWaveTeam[target.Wave].LeftCount() == 0)
        EventTrackDef::TrackWaveComplete(MapID, Data->Level, target.Wave, SubGameType::FindLarge);
}

void MapLevelData::CheckShowTar() {
    for (TarZoneData& zone : Dic_TarZoneData)
        zone.CheckTarShow();
}

void MapLevelData::OnClear() {
    for (const TargetDataPtr& target : Data->TargetObjList)
        target->IsIns = false;
    for (TarZoneData& zone : Dic_TarZoneData)
        for (auto& [wave, team] : zone.ListTarTeams)
            team.TarObjectList.clear();
}

std::vector<TargetObject*> MapLevelData::Objects() const {
    std::vector<TargetObject*> objects;
    for (const TarZoneData& zone : Dic_TarZoneData)
        for (const auto& [wave, team] : zone.ListTarTeams)
            for (const Ref<TargetObject>& object : team.TarObjectList)
                if (object)
                    objects.push_back(object.Get());
    return objects;
}

std::vector<TargetObject*> MapLevelData::GetAvailableTar(int count) {
    std::vector<TargetObject*> chosen = Objects();
    std::erase_if(chosen, [](const TargetObject* object) { return IsFound(object->Data) || object->Data.IsShowHint; });
    chosen.resize(std::min<size_t>(chosen.size(), std::max(count, 0)));
    for (TargetObject* added; std::ssize(chosen) < count && (added = GenTar());)
        chosen.push_back(added);
    return chosen;
}

TargetObject* MapLevelData::GenTar() {
    for (TarZoneData& zone : Dic_TarZoneData)
        for (auto& [wave, team] : zone.ListTarTeams)
            for (const TargetDataPtr& target : team.TargetDatas)
                if (!target->IsIns && !IsFound(*target))
                    return team.GenTar(*target);
    return nullptr;
}

// A map

MapData::MapData(MapConfig config) : Data(std::move(config)) {
    for (MapConfig::MapLevel& level : Data.MapLevels)
        MapLevelDic[level.Level] = std::make_unique<MapLevelData>(level, Data.ID);
}

MapLevelData* MapData::GetCurLevelConfig() {
    for (const auto& [number, level] : MapLevelDic)
        if (!level->CheckIsAllFound())
            return level.get();
    return nullptr;
}

MapLevelData* MapData::GetLevel(int level) {
    return MapLevelDic.contains(level) ? MapLevelDic.at(level).get() : nullptr;
}

int MapData::LevelsDone() {
    const MapLevelData* next = GetCurLevelConfig();
    return next ? next->Data->Level - 1 : LevelCount();
}

// Spares: nothing in the game calls these.
void MapLevelData::CheckLevelProgress() const {
    const auto [total, found] = GetProgress();
    for (const int percent : {40, 30, 20, 10}) {
        const std::string key = Concat(MapID, "_", Data->Level, "_pr_", percent);
        if (total > 0 && (total - found) * 100 <= percent * total && Preferences::I().GetInt(key) != 1) {
            Preferences::I().SetInt(key, 1);
            MapManager::I().ShowAdsLayer();
        }
    }
}

int MapData::MapLevelFinishCount() const {
    return static_cast<int>(
        std::ranges::count_if(MapLevelDic, [](const auto& entry) { return !entry.second->CheckIsAllFound(); }));
}

} // namespace vistrel::maps

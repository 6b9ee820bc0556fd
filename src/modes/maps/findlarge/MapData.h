#pragma once

#include "engine/data/InsertionMap.h"
#include "modes/maps/data/MapConfig.h"
#include "modes/maps/objects/TargetObject.h"

#include <array>

// A map and its levels during play: what is found, and which targets are due where.

namespace vistrel::maps {

// The counters of one kind of target.
struct TarType {
    int LocalID = 0;
    std::string ResName;
    std::string IconName;
    // By TargetObtainType.
    std::array<int, 3> counts{};
    std::array<int, 3> foundCounts{};

    void Add(const TargetData& target);
    void Find(TargetObtainType obtainType);
    int NeedCount() const;
    int FoundCount() const;
    bool IsAllFound() const { return FoundCount() == NeedCount(); }
};

// The targets of one wave, in a zone or in the whole level.
struct TargetTeam {
    MapConfig::WaveRefresh WaveRefresh;
    std::vector<TargetDataPtr> TargetDatas;
    std::vector<Ref<TargetObject>> TarObjectList;

    int LeftCount() const;
    // Puts it on the map, where it appears after the wave's delay. Null when it is there already.
    TargetObject* GenTar(TargetData& target);
    void ReadToShow();
    void ShowTarShowedBefore();
};

// A twelfth of the map, which shows one wave at a time.
struct TarZoneData {
    InsertionMap<int, TargetTeam> ListTarTeams; // by wave

    void CheckTarShow();
};

class MapLevelData {
public:
    // In world units. x runs from the middle, and y from the lower edge.
    static constexpr Vec2 mapSize{38, 58.5f};

    struct Progress {
        int total = 0;
        int found = 0;
    };

    // Stamps the level's records with their map, level and index.
    MapLevelData(MapConfig::MapLevel& level, std::string mapID);

    // Three across and four up. What lies in the map's margin is in zone 0.
    static int GetZoneIndex(Vec2 place);

    bool CheckIsAllFound() const;
    bool IsMiniAllFound() const;
    Progress GetProgress() const;

    // Saves and counts a find, and shows the wave that it frees.
    void FindTarget(const TargetData& target);
    void CheckShowTar();
    // Forgets the objects of a level that is being torn down.
    void OnClear();

    // For hints: up to that many targets that are neither found nor marked. Later waves are brought forward for it.
    std::vector<TargetObject*> GetAvailableTar(int count);
    // Every object that has been spawned, zone by zone.
    std::vector<TargetObject*> Objects() const;

    MapConfig::MapLevel* Data;
    std::string MapID;
    InsertionMap<int, TarType> Dic_TarType;            // by LocalID
    std::map<std::string, TargetData> Dic_MiniTarData; // by the name of the object

    // Spares: nothing in the game calls these.

    // Shows the ad prompt at 40, 30, 20 and 10 percent left, once each.
    void CheckLevelProgress() const;

private:
    void AddToTarType(const TargetData& target);
    void AddTouchTarget(const TargetDataPtr& target);
    TargetObject* GenTar();

    std::map<int, TargetTeam> Dic_TarWaveTeam;
    std::array<TarZoneData, 12> Dic_TarZoneData;
};

class MapData {
public:
    explicit MapData(MapConfig config);
    MapData(const MapData&) = delete;

    // The first that is unfinished, or the one of that number. Null when there is none.
    MapLevelData* GetCurLevelConfig();
    MapLevelData* GetLevel(int level);
    int LevelCount() const { return static_cast<int>(Data.MapLevels.size()); }
    // How many levels lie before the current one.
    int LevelsDone();

    MapConfig Data;

    // Spares: nothing in the game calls these.

    // Despite its name, the levels that are not finished.
    int MapLevelFinishCount() const;

private:
    InsertionMap<int, std::unique_ptr<MapLevelData>> MapLevelDic;
};

} // namespace vistrel::maps

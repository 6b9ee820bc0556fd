#pragma once

#include "core/config/SaveFile.h"
#include "engine/base/Single.h"
#include "modes/maps/data/MapConfig.h"

namespace vistrel::maps {

struct MapTarJson {
    std::string LocalKey;
    bool IsFound = false;
    bool IsInsAndShowed = false; // it has appeared at least once
};

struct MapLevelJson {
    int LevelID = 0;
    std::vector<MapTarJson> TarList;
};

struct MapJson {
    std::string ID;
    std::vector<MapLevelJson> LevelList;
    bool IsUnlock = false;
};

struct MapJsonData {
    int KeyNum = 0;
    std::vector<MapJson> MapList;
};

template <class F> void Describe(F& f, MapTarJson& r) {
    f("LocalKey", r.LocalKey);
    f("IsFound", r.IsFound);
    f("IsInsAndShowed", r.IsInsAndShowed);
}

template <class F> void Describe(F& f, MapLevelJson& r) {
    f("LevelID", r.LevelID);
    f("TarList", r.TarList);
}

template <class F> void Describe(F& f, MapJson& r) {
    f("ID", r.ID);
    f("LevelList", r.LevelList);
    f("IsUnlock", r.IsUnlock);
}

template <class F> void Describe(F& f, MapJsonData& r) {
    f("KeyNum", r.KeyNum);
    f("MapList", r.MapList);
}

void KeepInRange(MapJsonData& data);

// The progress on the find-large maps: keys, unlocked maps, and the state of every target. A target is known by its
// MapID, LevelID, LocalID, ObtainType and Index. Before LoadSave, and for targets while there is no MapManager, every
// answer is no, and nothing is written.
class MapSaveManager : public Single<MapSaveManager> {
public:
    static std::string JsonPath();
    // The record of the target that a level's mini-map step with that number yields.
    static TargetData MiniTarget(const std::string& mapID, int level, int index, std::string resName);

    // Reads the file, and adds the maps and levels that it lacks. False when it was damaged and has been set aside.
    bool LoadSave(const AllMapConfig& allMap);

    bool IsFound(const TargetData& target);
    bool IsInsAndShowed(const TargetData& target);
    void FoundTar(const TargetData& target) { Set(target, &MapTarJson::IsFound); }
    void SetInsAndShowed(const TargetData& target) { Set(target, &MapTarJson::IsInsAndShowed); }

    int KeyNum() const { return save ? (*save)->KeyNum : 0; }
    void AddKey(int count);
    void UseKey(int count) { AddKey(-count); }
    void UnlockMap(const std::string& mapID);
    // Null when there is none.
    MapJson* GetMap(const std::string& mapID);

    // Spares: nothing in the game calls these.
    void DeleteSave();

private:
    // Adds the entry when the level has none for this target.
    MapTarJson* GetMapTar(const TargetData& target);
    void Set(const TargetData& target, bool MapTarJson::* flag);

    std::optional<Saved<MapJsonData>> save;
};

} // namespace vistrel::maps

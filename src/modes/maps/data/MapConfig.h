#pragma once

#include "modes/maps/data/MiniMapData.h"

// What the content builder says of each map (see content/levels/maps/README.md). It is known without opening the map.

namespace vistrel::maps {

// Where the maps' resources lie.
namespace MapConst {
constexpr std::string_view ResourceLoadRoot = "BigMap2/";
constexpr std::string_view ResRoot = "BigMap2/Map/";
constexpr std::string_view ConfigRoot = "BigMap2/MapConfig/";
constexpr std::string_view BWConfigRoot = "BWConfig/Common/BWAllMapConfig/";
constexpr std::string_view AIConfigRoot = "AIConfig/Common/Config/Map/";
// The lists' pictures: "pic_1", "pic_cat_fm_bw1", "ai_fm_1".
constexpr std::string_view CoverRoot = "BigMap2/MapAtlas/mapicon/";
} // namespace MapConst

// A find-large or a black-and-white map.
struct MapConfig {
    using TargetData = maps::TargetData;
    using TargetType = maps::TargetType;
    using TargetObtainType = maps::TargetObtainType;
    using TargetTouchType = maps::TargetTouchType;

    struct PSDConfig {
        std::string PSDName;
        // The sprites of the scene that have names: entrances, cats, clouds. Back to front.
        std::vector<TargetDataPtr> NormalItems;
    };

    // A target of the wave appears after MinTime up to, but not including, MaxTime seconds.
    struct WaveRefresh {
        int WaveIndex = 0;
        int MinTime = 0;
        int MaxTime = 0;
    };

    struct MapLevel {
        int Level = 0;
        std::vector<TargetDataPtr> TargetObjList;
        std::vector<SpineData> SpineObjList;
        std::vector<MapConfig::WaveRefresh> WaveRefresh;
        std::vector<TargetDataPtr> NormalObjList;
        std::shared_ptr<MiniMapDataScriptObj> MiniMapDataScript;

        // Null when the level has no mini-map.
        maps::MiniMapData* MiniMapData() const { return MiniMapDataScript ? &MiniMapDataScript->MiniMapData : nullptr; }
        std::string LevelName() const;
    };

    std::string ID;         // also the name of its package
    std::string PrefabPath; // the scene's name in the package
    PSDConfig PSD_Config;
    std::vector<MapLevel> MapLevels;
    std::string BGChildName;
    std::string BGResName;

    std::string MapName() const;
};

template <class F> void Describe(F& f, MapConfig::PSDConfig& r) {
    f("PSDName", r.PSDName);
    f("NormalItems", r.NormalItems);
}

template <class F> void Describe(F& f, MapConfig::WaveRefresh& r) {
    f("WaveIndex", r.WaveIndex);
    f("MinTime", r.MinTime);
    f("MaxTime", r.MaxTime);
}

template <class F> void Describe(F& f, MapConfig::MapLevel& r) {
    f("Level", r.Level);
    f("TargetObjList", r.TargetObjList);
    f("SpineObjList", r.SpineObjList);
    f("WaveRefresh", r.WaveRefresh);
    f("NormalObjList", r.NormalObjList);
    f("MiniMapDataScript", r.MiniMapDataScript);
}

template <class F> void Describe(F& f, MapConfig& r) {
    f("ID", r.ID);
    f("PrefabPath", r.PrefabPath);
    f("PSD_Config", r.PSD_Config);
    f("MapLevels", r.MapLevels);
    f("BGChildName", r.BGChildName);
    f("BGResName", r.BGResName);
}

struct AllMapConfig {
    std::vector<MapConfig> AllMaps;

    // Reads the file of every map under ConfigRoot or BWConfigRoot, in the order of their numbers. One that is broken
    // is logged and left out.
    static AllMapConfig Load(std::string_view root = MapConst::ConfigRoot);
};

struct AI_MapConfig {
    std::string name; // "ai_1", whose cover is "ai_fm_1"
    std::string ID;
    std::string BGResName; // the map's identity in saves and reports
    std::vector<TargetDataPtr> TargetObjList;
    std::vector<TargetDataPtr> NormalObjList; // the decoys
    std::string AddressGroupName;             // the name of its package
};

template <class F> void Describe(F& f, AI_MapConfig& r) {
    f("name", r.name);
    f("ID", r.ID);
    f("BGResName", r.BGResName);
    f("TargetObjList", r.TargetObjList);
    f("NormalObjList", r.NormalObjList);
    f("AddressGroupName", r.AddressGroupName);
}

struct AI_AllMapConfig {
    std::vector<AI_MapConfig> AllMaps;

    static AI_AllMapConfig Load();
};

} // namespace vistrel::maps

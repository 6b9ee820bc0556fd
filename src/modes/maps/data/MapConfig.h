#pragma once

#include "modes/maps/data/MiniMapData.h"

// What the content builder says of each map (see content/levels/maps/README.md). It is known without opening the map.

namespace vistrel::maps {

// Where the maps' resources lie.
namespace MapConst {
constexpr std::string_view ResourceLoadRoot = "BigMap2/";
constexpr std::string_view ResRoot = "BigMap2/Map/";
constexpr std::string_view ConfigRoot = "BigMap2/MapConfig/";
constexpr std::string_view SpineResRoot = "BigMap2/MapSpine/";
constexpr std::string_view BackgroundRoot = "BigMap2/Map/background/";
constexpr std::string_view BWConfigRoot = "BWConfig/Common/BWAllMapConfig/";
constexpr std::string_view AIConfigRoot = "AIConfig/Common/Config/Map/";
// The lists' pictures: "pic_1", "pic_cat_fm_bw1", "ai_fm_1".
constexpr std::string_view CoverRoot = "BigMap2/MapAtlas/mapicon/";

// The folders of a map editor. Play never reads them, nor the fields below that are marked as an editor's.
constexpr std::string_view EditorRoot = "Assets/MapConfig/";
constexpr std::string_view ResRoot_Edit = "Assets/MapConfig/Map/";
constexpr std::string_view SpineResRoot_Edit = "Assets/MapConfig/MapSpine/";
constexpr std::string_view ConfigRoot_Edit = "Assets/MapConfig/MapConfig/";
constexpr std::string_view BackgroundRoot_Edit = "Assets/MapConfig/Map/background/";
constexpr std::string_view PSDFOLDER = "Assets/Editor/MapGen/maps_psd/";
constexpr std::string_view BackUpDes = "Assets/BigMapForUser/Modules/BigMap2/AB/backup/";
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

        // Fields for a map editor.
        std::vector<TargetDataPtr> GoalItems, BgItems;
        std::vector<SpineData> SpineDatas;
    };

    struct AreaAssist {
        int col = 0;
        int line_ = 0;
        float edge = 0;
    };

    struct AllTargetType {
        int LocalID = 0;
        TargetDataPtr TarData;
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

        // Fields for a map editor.
        int NeedNum = 0, NowNum = 0, Wave = 0, WaveIndex = 1;
        bool IsAllFound = false;
        std::vector<AllTargetType> AllTargetTypes;
        AreaAssist Ar, MiniAr;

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

    // Fields for a map editor.
    std::string PSDPath, ConfigPath;

    // Spares: nothing in the game calls these.
    std::string ResPath() const { return Concat(MapConst::ResRoot_Edit, ID); }
    std::string SpineResPath() const { return Concat(MapConst::SpineResRoot_Edit, ID); }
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

    // Fields for a map editor.
    std::vector<TargetDataPtr> AllCommonTar;
    std::map<std::string, std::string> LocalID_URL;
    std::string Path;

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
    std::string Path = "Assets/AIConfig/Common/"; // an editor's

    static AI_AllMapConfig Load();
};

} // namespace vistrel::maps

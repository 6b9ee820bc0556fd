#pragma once

#include "core/config/SaveFile.h"
#include "modes/maps/data/MapConfig.h"

namespace vistrel::maps {

// A cat is two layers of its map: an outline such as "target_7", and a coloured picture such as "target_color_7".
struct CatLayer {
    std::string id;
    bool isOutline = false;

    // None for a layer of the scenery.
    static std::optional<CatLayer> Of(const std::string& name);
};

struct BWMapTarJson {
    std::string LocalKey; // the name of its outline
    bool IsFound = false;
};

template <class F> void Describe(F& f, BWMapTarJson& r) {
    f("LocalKey", r.LocalKey);
    f("IsFound", r.IsFound);
}

struct BWMapJson {
    static constexpr size_t mostTargets = 100;

    std::string ID;
    std::vector<BWMapTarJson> TarList;
    int TotalCount = 0;
    int FindCount = 0;

    // A fresh entry for that map; Init fills in its counts.
    static BWMapJson For(const MapConfig& map);
    // Counts afresh. Of equal keys only the first counts.
    void Init();
    // Null when there is none.
    BWMapTarJson* Find(const std::string& localKey);
    bool IsComplete() const { return FindCount >= TotalCount; }
};

template <class F> void Describe(F& f, BWMapJson& r) {
    f("ID", r.ID);
    f("TarList", r.TarList);
    f("TotalCount", r.TotalCount);
    f("FindCount", r.FindCount);
}

struct BWJsonData {
    std::vector<BWMapJson> MapList;
};

template <class F> void Describe(F& f, BWJsonData& r) {
    f("MapList", r.MapList);
}

// The cats that the player has found. It is read when it is made, and then has an entry for every map.
class BWMapSave : public Saved<BWJsonData> {
public:
    explicit BWMapSave(const AllMapConfig& allMaps);

    static std::string JsonPath();

    // The first entry of that id, or null.
    BWMapJson* GetSaveData(const std::string& mapid);

    // Spares: nothing in the game calls these.
    static void DeleteSave() { SaveFile(JsonPath(), JsonPath()).Erase(); }
};

} // namespace vistrel::maps

#include "modes/maps/cats/BWMapSave.h"

#include "core/base/Search.h"
#include "engine/data/Files.h"

#include <set>

namespace vistrel::maps {

std::optional<CatLayer> CatLayer::Of(const std::string& name) {
    const auto has = [&](const char* word) { return name.find(word) != name.npos; };
    if (!has("target_"))
        return {};
    // Artists' files have all three spellings.
    return CatLayer{name.substr(name.rfind('_') + 1), !has("color") && !has("clolor") && !has("ciolor")};
}

BWMapJson BWMapJson::For(const MapConfig& map) {
    BWMapJson entry{.ID = map.ID};
    for (const TargetDataPtr& item : map.PSD_Config.NormalItems)
        if (const auto cat = CatLayer::Of(item->Name);
            cat && cat->isOutline && entry.TarList.size() < mostTargets && !entry.Find(item->Name))
            entry.TarList.push_back({item->Name});
    return entry;
}

void BWMapJson::Init() {
    std::set<std::string_view> keys;
    FindCount = 0;
    for (const BWMapTarJson& target : TarList)
        FindCount += keys.insert(target.LocalKey).second && target.IsFound;
    TotalCount = static_cast<int>(keys.size());
}

BWMapTarJson* BWMapJson::Find(const std::string& localKey) {
    return FindRow(TarList, &BWMapTarJson::LocalKey, localKey);
}

BWMapSave::BWMapSave(const AllMapConfig& allMaps) : Saved(JsonPath()) {
    for (const MapConfig& map : allMaps.AllMaps)
        if (IsNew() || !GetSaveData(map.ID))
            (*this)->MapList.push_back(BWMapJson::For(map));
    if (IsNew())
        Write();
    for (BWMapJson& map : (*this)->MapList)
        map.Init();
}

std::string BWMapSave::JsonPath() {
    return Folders::I().data + "/BWMapSave.json";
}

BWMapJson* BWMapSave::GetSaveData(const std::string& mapid) {
    return FindRow((*this)->MapList, &BWMapJson::ID, mapid);
}

} // namespace vistrel::maps

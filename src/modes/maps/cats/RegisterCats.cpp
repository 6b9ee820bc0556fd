#include "modes/maps/cats/RegisterCats.h"

#include "engine/scene/Templates.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/maps/cats/BWMapList.h"
#include "modes/maps/cats/BWMapUI.h"
#include "modes/maps/search/SearchCommands.h"

namespace vistrel::maps {
namespace {

// It reads the file, so it needs no open list.
std::string FoundCount(const std::string& mapid) {
    BWMapSave save(AllMapConfig::Load(MapConst::BWConfigRoot));
    const BWMapJson* map = save.GetSaveData(mapid);
    return map ? Concat(map->FindCount) : "no such map";
}

} // namespace

void RegisterCats() {
    SaveFile::Claim(BWMapSave::JsonPath(), "Mode_FindCat");
    AppStart::AddMode(SubGameType::BlackWhite, [] { return std::make_unique<MapModule>(); });
    Templates::I().Register<BWMapList>("Maps.BWMapList");
    Templates::I().Register<BWMapUI>("Maps.BWMapUI");
    RegisterSearchCommands("cats", SubGameType::BlackWhite,
                           [](const std::string& asset) { MapModule::I().BW_LoadMap(asset); });
    ScriptVocabulary::I().values["cats.found"] = {FoundCount};
}

} // namespace vistrel::maps

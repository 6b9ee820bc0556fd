#include "modes/maps/findlarge/RegisterFindLarge.h"

#include "core/content/CheckedTable.h"
#include "engine/scene/Templates.h"
#include "modes/maps/findlarge/FindLargeCommands.h"
#include "modes/maps/findlarge/MapList.h"
#include "modes/maps/findlarge/MapManager.h"
#include "modes/maps/findlarge/MapSaveManager.h"
#include "modes/maps/findlarge/MapUI.h"
#include "modes/maps/findlarge/MiniSpGuide.h"
#include "modes/maps/objects/HintMark.h"

namespace vistrel::maps {
namespace {

// The builder checks each map alone. This is what concerns them together, or the game's texts.
void CheckMaps(std::vector<std::string>& problems) {
    int keys = 0;
    for (int position = 1; const MapConfig& map : AllMapConfig::Load().AllMaps) {
        const auto require = [&](bool holds, const auto&... complaint) {
            if (!holds)
                problems.push_back(Concat("map ", map.ID, ": ", complaint...));
        };
        keys -= MapCell::GetNeedKeyNum(map.ID);
        require(map.ID == Concat(position++), "the maps must be numbered from 1, without gaps");
        require(keys >= 0, "the levels before it earn ", -keys, " keys too few to unlock it");
        require(map.MapName() != map.ID, "it has no name");
        require(Sprite::Load(Concat(MapConst::CoverRoot, "pic_", map.ID)) != nullptr, "it has no picture for the list");
        for (int number = 1; const MapConfig::MapLevel& level : map.MapLevels) {
            require(level.Level == number++, "its levels must be numbered from 1, without gaps");
            require(I18n::I().GetTextOrNull(Concat("Bmlevel_", level.Level)).has_value(), "level ", level.Level,
                    " has no name");
            ++keys;
        }
    }
}

} // namespace

void RegisterFindLarge() {
    Templates& templates = Templates::I();
    templates.Register<HintMark>("Maps.HintMark");
    templates.Register<LevelFinishAni>("Maps.LevelFinishAni");
    templates.Register<MapCell>("Maps.MapCell");
    templates.Register<MapIconCell>("Maps.MapIconCell");
    templates.Register<MapList>("Maps.MapList");
    templates.Register<MapUI>("Maps.MapUI");
    templates.Register<MiniSpGuide>("Maps.MiniSpGuide");
    templates.Register<TargetTip>("Maps.TargetTip");
    templates.Register<Yun>("Maps.Yun");
    AppStart::AddMode(SubGameType::FindLarge, [] { return std::make_unique<MapManager>(); });
    SaveFile::Claim(MapSaveManager::JsonPath(), "Mode_BigMap");
    ContentChecks::I().Add(CheckMaps);
    RegisterFindLargeCommands();
}

} // namespace vistrel::maps

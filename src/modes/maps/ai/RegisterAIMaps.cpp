#include "modes/maps/ai/RegisterAIMaps.h"

#include "engine/scene/Templates.h"
#include "engine/script/ScriptVocabulary.h"
#include "modes/maps/ai/AIMapList.h"
#include "modes/maps/ai/AIMapUI.h"
#include "modes/maps/search/SearchCommands.h"

namespace vistrel::maps {
namespace {

// Scripts name a map by its number.
size_t IndexOf(const std::string& asset) {
    const std::vector<AI_MapConfig>& maps = AIMapModule::I().List_Maps;
    const auto found = std::ranges::find(maps, "ai_" + asset, &AI_MapConfig::name);
    if (found == maps.end())
        throw std::runtime_error(Concat("there is no AI map \"", asset, "\""));
    return found - maps.begin();
}

void RegisterCommands() {
    RegisterSearchCommands("ai", SubGameType::AI,
                           [](const std::string& asset) { AIMapModule::I().EnterMap(IndexOf(asset)); });
    auto& values = ScriptVocabulary::I().values;
    values["ai.hearts"] = {[](const std::string&) { return Concat(AIMapModule::I().LifeCount); }};
    values["ai.stars"] = {[](const std::string& asset) {
        AIMapModule& mode = AIMapModule::I();
        return Concat(mode.GetLevelRecordStar(mode.List_Maps[IndexOf(asset)].BGResName));
    }};
}

} // namespace

void RegisterAIMaps() {
    SaveFile::Claim(AIMapSave::JsonPath(), "CleanRoom_Name");
    AppStart::AddMode(SubGameType::AI, [] { return std::make_unique<AIMapModule>(); });
    Templates& templates = Templates::I();
    templates.Register<AIMapList>("Maps.AIMapList");
    templates.Register<AIMapListCell>("Maps.AIMapListCell");
    templates.Register<AIMapUI>("Maps.AIMapUI");
    RegisterCommands();
}

} // namespace vistrel::maps

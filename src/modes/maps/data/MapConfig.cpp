#include "modes/maps/data/MapConfig.h"

#include "engine/base/Log.h"
#include "engine/io/Resources.h"
#include "host/text/I18n.h"

namespace vistrel::maps {
namespace {

template <class Config> std::vector<Config> LoadEach(std::string_view root) {
    std::vector<std::string> paths = Resources::I().List(root);
    // The paths differ only in their numbers, so this puts 10 after 9.
    std::ranges::stable_sort(paths, {}, &std::string::size);
    std::vector<Config> configs;
    for (const std::string& path : paths)
        if (std::optional<Config> config = ParseRecord<Config>(Resources::I().Read(path).value_or("")))
            configs.push_back(std::move(*config));
        else
            Log::Error("the map \"", path, "\" cannot be read");
    return configs;
}

} // namespace

TargetData TargetData::Copy() const {
    TargetData copy = *this;
    copy.NeedNum = 0;
    copy.UI_ICON.clear();
    copy.IsShow = true;
    copy.IsShowHint = copy.IsIns = false;
    return copy;
}

void TargetData::Reset() {
    IsIns = false;
    Index = 0;
}

bool SpineData::AnimationConfig::Has(std::string_view animation) const {
    return std::ranges::count(*AnimationNames, animation) > 0;
}

std::string SpineData::AnimationConfig::WalkName() const {
    return Has(WalkAnimName) ? WalkAnimName : Has("walk") ? "walk" : "";
}

SpineData SpineData::Copy() const {
    SpineData copy = *this;
    copy.IsFound = copy.IsShowHint = false;
    return copy;
}

const TriggerEvent* MiniData::CurEvent() const {
    return EventStepIndex >= 0 && EventStepIndex < std::ssize(TriggerEvents) ? &TriggerEvents[EventStepIndex] : nullptr;
}

std::string MapConfig::MapLevel::LevelName() const {
    return I18n::I().GetText(Concat("Bmlevel_", Level));
}

std::string MapConfig::MapName() const {
    // Maps 2 and 4 have each other's key.
    constexpr std::pair<std::string_view, std::string_view> keys[] = {
        {"1", "Bmname_map1"}, {"4", "Bmname_map2"}, {"3", "Bmname_map3"}, {"2", "Bmname_map4"}, {"5", "Bmname_map5"}};
    for (const auto& [id, key] : keys)
        if (id == ID)
            return I18n::I().GetText(key);
    return ID;
}

AllMapConfig AllMapConfig::Load(std::string_view root) {
    return {LoadEach<MapConfig>(root)};
}

AI_AllMapConfig AI_AllMapConfig::Load() {
    return {LoadEach<AI_MapConfig>(MapConst::AIConfigRoot)};
}

// Spares: nothing in the game calls these.
std::string SpineData::AnimationConfig::IdleName() const {
    return Has(DefaultAnim) ? DefaultAnim : Has("idle") ? "idle" : "";
}

void SpineData::Update(const SpineData& other) {
    AnimationConfigs = other.AnimationConfigs;
}

MiniData MiniData::Copy() const {
    MiniData copy = *this;
    copy.EventTag.clear();
    copy.EventTagCheck.clear();
    copy.IsShowHint = false;
    return copy;
}

MiniMapData MiniMapData::Copy() const {
    MiniMapData copy = *this;
    for (TargetDataPtr& child : copy.Children)
        child = std::make_shared<TargetData>(child->Copy());
    for (MiniData& chain : copy.MiniDatas)
        chain = chain.Copy();
    for (SpineData& figure : copy.SpineObjList)
        figure = figure.Copy();
    return copy;
}

} // namespace vistrel::maps

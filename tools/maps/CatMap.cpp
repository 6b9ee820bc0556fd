#include "base/Strings.h"
#include "maps/Map.h"

#include <set>

namespace vistrel::tools {
namespace {

constexpr Point Size{4000, 4000};
constexpr size_t MostCats = 100;
constexpr Map::Rules CatRules{.leastVisible = 0.25, .apart = 60, .margin = 20};

// The game hides these until the magnifier points at them.
const std::map<std::string, std::vector<int64_t>> ShyCats{{"bw1", {10, 13, 72}}, {"bw2", {12, 60}}, {"bw3", {49}}};

void CheckNumbers(Map& map, const std::vector<Element>& cats) {
    std::set<int64_t> numbers;
    for (const Element& cat : cats) {
        const auto number = ParseInt64(cat.Source().Get("data-cat"));
        if (!number || *number < 1 || !numbers.insert(*number).second)
            map.Fault(cat.Source(), "data-cat must be a number that no other cat has");
    }
    if (cats.empty() || cats.size() > MostCats)
        map.Fault(map.drawing.Root(), Concat("the map has ", cats.size(), " cats, not 1 to ", MostCats));
    if (const auto shy = ShyCats.find(map.name.id); shy != ShyCats.end())
        for (const int64_t number : shy->second)
            if (!numbers.contains(number))
                map.Fault(map.drawing.Root(), Concat("this map must have a cat ", number));
}

} // namespace

void ReadCatMap(Map& map) {
    map.SetFrame(Size, {Size.x / 2, Size.y});
    std::vector<Element> scenery, cats, clouds;
    const auto isWhole = [](const XmlNode& node, const XmlNode&) {
        return node.Has("data-cat") || node.Has("data-drift");
    };
    for (Element& element : map.drawing.Flatten(map.drawing.Root(), Layer::Things, isWhole)) {
        const XmlNode& node = element.Source();
        if (node.Has("data-drift"))
            element.layer = Layer::Front;
        (node.Has("data-cat") ? cats : node.Has("data-drift") ? clouds : scenery).push_back(std::move(element));
    }
    CheckNumbers(map, cats);

    std::vector<Element> uncoloured = cats;
    for (Element& cat : uncoloured)
        cat.Leaf().attributes["color"] = "#fff";
    const std::vector<Stamp> outlines = map.cutter.Cut(uncoloured, Map::SpriteDensity, Cutter::Sharing::Always);
    const std::vector<Stamp> coloured = map.cutter.Cut(cats, Map::SpriteDensity, Cutter::Sharing::Always);

    Json::Array named;
    const auto add = [&](const std::string& name, const Stamp& stamp) {
        map.AddSprite(name, stamp.picture);
        named.push_back(map.Record({name, stamp}, name, Map::Type::Normal, map.origin));
    };
    for (size_t index = 0; index < cats.size(); ++index) {
        const XmlNode& node = cats[index].Source();
        if (cats[index].Leaf().Get("color").empty())
            map.Fault(node, "a cat needs a color, and a coat of currentColor");
        add("target_" + node.Get("data-cat"), outlines[index]);
        add("target_color_" + node.Get("data-cat"), coloured[index]);
    }
    for (const Stamp& cloud : map.cutter.Cut(clouds, Map::SpriteDensity, Cutter::Sharing::Always)) {
        const std::string way = cloud.source->Get("data-drift");
        if (way != "left" && way != "right")
            map.Fault(*cloud.source, "data-drift is \"left\" or \"right\"");
        add(Concat("cloud_", way, "_", named.size()), cloud);
    }
    map.AddScenery(scenery);

    map.Check(map.levels.emplace_back(Map::Level{"cats", coloured}), CatRules);
    map.config = Json::Object({{"ID", map.name.id},
                               {"PrefabPath", map.name.id},
                               {"BGChildName", "W_beijing"},
                               {"BGResName", "W_beijing"},
                               {"PSD_Config", Json::Object({{"NormalItems", named}})}});
}

} // namespace vistrel::tools

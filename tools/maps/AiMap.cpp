#include "base/Strings.h"
#include "maps/Map.h"

namespace vistrel::tools {
namespace {

constexpr Point Size{2160, 1365};
constexpr size_t FewestTargets = 10;
constexpr size_t MostTargets = 14;
constexpr Map::Rules TargetRules{.apart = 60};
constexpr int FirstOrder = 10;

void CheckUnique(Map& map, std::span<const Element> targets, std::span<const Element> decoys) {
    std::map<std::string, int> lines;
    for (const std::span<const Element> list : {decoys, targets})
        for (const Element& element : list) {
            std::string look;
            element.look.Write(look);
            const auto [first, isNew] = lines.emplace(look, element.Source().line);
            if (!isNew && list.data() == targets.data())
                map.Fault(element.Source(), Concat("the target looks the same as line ", first->second));
        }
}

} // namespace

void ReadAiMap(Map& map) {
    map.SetFrame(Size, {Size.x / 2, Size.y / 2});
    std::vector<Element> scenery, targets, decoys;
    std::map<const XmlNode*, int> orders;
    const auto isWhole = [](const XmlNode&, const XmlNode& parent) {
        return parent.Has("data-targets") || parent.Has("data-decoys");
    };
    for (Element& element : map.drawing.Flatten(map.drawing.Root(), Layer::Ground, isWhole)) {
        auto& list = element.Within("data-targets") ? targets : element.Within("data-decoys") ? decoys : scenery;
        if (&list != &scenery)
            orders.emplace(&element.Source(), FirstOrder + orders.size());
        list.push_back(std::move(element));
    }
    if (targets.size() < FewestTargets || targets.size() > MostTargets || decoys.size() < targets.size())
        map.Fault(map.drawing.Root(),
                  Concat("the map has ", targets.size(), " targets and ", decoys.size(), " decoys, not ", FewestTargets,
                         " to ", MostTargets, " and at least as many"));
    CheckUnique(map, targets, decoys);

    const auto records = [&](const std::vector<Element>& elements, Map::Type type, std::vector<Stamp>& shown) {
        Json::Array list;
        for (NamedSprite& sprite : map.AddSprites(elements, type)) {
            sprite.stamp.order = orders.at(sprite.stamp.source);
            list.push_back(map.Record(sprite, sprite.resName, type, map.origin));
            list.back().Set("LocalID", list.size());
            shown.push_back(sprite.stamp);
        }
        return list;
    };
    Map::Level& level = map.levels.emplace_back(Map::Level{"targets"});
    map.config = Json::Object({{"name", map.name.id},
                               {"ID", Concat(map.name.number)},
                               {"BGResName", map.name.id},
                               {"AddressGroupName", map.name.id},
                               {"TargetObjList", records(targets, Map::Type::Target, level.targets)},
                               {"NormalObjList", records(decoys, Map::Type::Normal, level.others)}});
    map.AddScenery(scenery);
    map.Check(level, TargetRules);
}

} // namespace vistrel::tools

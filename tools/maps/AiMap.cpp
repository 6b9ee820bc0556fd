#include "base/Strings.h"
#include "maps/Map.h"
#include "picture/Sight.h"

#include <regex>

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

// A drawing without its colours, and the colours in their order.
std::pair<std::string, std::vector<Pixel>> ShapeAndColours(const Element& element) {
    static const std::regex colour("#([0-9a-fA-F]{2})([0-9a-fA-F]{2})([0-9a-fA-F]{2})\\b");
    std::string look;
    element.look.Write(look);
    std::vector<Pixel> colours;
    const auto byte = [](const std::string& digits) { return static_cast<uint8_t>(std::stoi(digits, nullptr, 16)); };
    for (std::sregex_iterator at(look.begin(), look.end(), colour), end; at != end; ++at)
        colours.push_back({byte((*at)[3]), byte((*at)[2]), byte((*at)[1]), 255});
    return {std::regex_replace(look, colour, ""), colours};
}

// A wrong tap costs a heart, so what tells a target from a decoy must show to everybody.
void CheckColours(Map& map, std::span<const Element> targets, std::span<const Element> decoys) {
    for (const Element& target : targets)
        for (const Element& decoy : decoys) {
            const auto [shape, colours] = ShapeAndColours(target);
            const auto [otherShape, otherColours] = ShapeAndColours(decoy);
            if (shape != otherShape || colours.size() != otherColours.size())
                continue;
            double distance = 0;
            for (size_t index = 0; index < colours.size(); ++index)
                distance = std::max(distance, DistanceWithoutRedAndGreen(colours[index], otherColours[index]));
            if (distance > 0 && distance < ClearDifference)
                map.Fault(target.Source(), Concat("the target differs from line ", decoy.Source().line,
                                                  " only in red and green, which one man in twelve sees alike"));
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
    CheckColours(map, targets, decoys);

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

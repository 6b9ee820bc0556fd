#include "base/Strings.h"
#include "maps/Map.h"

#include <set>

namespace vistrel::tools {
namespace {

using maps::SpineLevel;
using maps::SpineType;

constexpr Point Size{3800, 5850};
constexpr Point LessonSpot{1679, 4052};
constexpr int LessonRadius = 30;
// The map cannot be dragged past its edges, so at the usual zoom the buttons always lie on these corners, and the plate
// with the level's name on the upper edge.
constexpr Box UnderButtons[] = {{0, 0, 3800, 220}, {3540, 0, 3800, 370}, {3540, 5550, 3800, 5850}};
constexpr int FewestTargets = 12;
constexpr int MostTargets = 20;
constexpr Map::Rules TargetRules{.apart = 120, .margin = 100};
// A target with so many things of its level within this reach lies in a heap.
constexpr int HeapSize = 3;
constexpr int HeapReach = 100;

bool IsCharacter(const XmlNode& node) {
    return node.Has("data-walk") || node.Has("data-special") || node.Has("data-idle");
}

class FindLargeReader {
public:
    explicit FindLargeReader(Map& map) : map(map) {}

    void Read() {
        map.SetFrame(Size, {Size.x / 2, Size.y});
        FindMiniMaps(map.drawing.Root());
        SortElements();
        sprites = map.AddSprites(targets, Map::Type::Target);

        Json::Array named, levelList;
        for (const NamedSprite& entrance : map.AddSprites(entrances, Map::Type::Normal)) {
            named.push_back(map.Record(entrance, entrance.stamp.source->Get("id"), Map::Type::Normal, map.origin));
            map.fixtures.push_back(entrance.stamp);
        }
        for (auto& [number, level] : levels)
            levelList.push_back(ReadLevel(number, level));
        map.AddScenery(scenery);
        Check();
        map.config = Json::Object({{"ID", map.name.id},
                                   {"PrefabPath", "map_" + map.name.id},
                                   {"BGChildName", "BG"},
                                   {"BGResName", map.name.id},
                                   {"PSD_Config", Json::Object({{"NormalItems", named}})},
                                   {"MapLevels", levelList}});
    }

private:
    struct Level {
        const XmlNode* group = nullptr;
        std::vector<size_t> waveTargets; // among `targets`
        std::vector<Element> characters;
        std::map<const XmlNode*, size_t> hiddenTargets; // by the group that hides each
        std::vector<Element> decor;
        std::vector<const XmlNode*> miniTargets;
    };
    // Each piece that is drawn, those within other pieces too, and an element that draws it.
    using Pieces = std::map<const XmlNode*, const XmlNode*>;

    int WholeNumber(const XmlNode& node, const std::string& attribute) const {
        const auto number = ParseInt64(node.Get(attribute));
        if (!number || *number < 1 || *number > 99)
            throw map.drawing.Error(node, attribute + " must be a number from 1 on");
        return static_cast<int>(*number);
    }

    void FindMiniMaps(const XmlNode& node) {
        if (node.Has("data-mini") && !miniMaps.emplace(WholeNumber(node, "data-mini"), &node).second)
            throw map.drawing.Error(node, "a level has one mini-map at most");
        for (const XmlNode& child : node.children)
            FindMiniMaps(child);
    }

    bool IsEntrance(const XmlNode& node) const {
        return node.Has("id") && std::ranges::any_of(miniMaps, [&](const auto& mini) {
                   return mini.second->Get("data-entrance") == node.Get("id");
               });
    }

    void SortElements() {
        const auto isWhole = [&](const XmlNode& node, const XmlNode& parent) {
            return node.Has("data-mini") || IsEntrance(node) || IsCharacter(node) || parent.Has("data-wave") ||
                   parent.Has("data-hide");
        };
        for (Element& element : map.drawing.Flatten(map.drawing.Root(), Layer::Things, isWhole)) {
            const XmlNode& node = element.Source();
            const XmlNode *group = element.Within("data-level"), *hiding = element.Within("data-hide");
            const bool isTarget = element.Within("data-wave");
            if (node.Has("data-mini"))
                continue;
            if (IsEntrance(node)) {
                entrances.push_back(std::move(element));
                continue;
            }
            if (!group && !hiding && !isTarget && !IsCharacter(node)) {
                scenery.push_back(std::move(element));
                continue;
            }
            if (!group && (hiding || isTarget))
                throw map.drawing.Error(node, "a target must lie in a group with data-level");
            // A character of the scenery is there from the first level on.
            Level& level = levels[group ? WholeNumber(*group, "data-level") : 1];
            level.group = group ? group : level.group;
            if (hiding && std::ranges::count_if(hiding->children, Svg::IsDrawn) != 2)
                throw map.drawing.Error(*hiding, "data-hide holds two elements: what hides, then what is hidden");

            if (hiding && &*std::ranges::find_if(hiding->children, Svg::IsDrawn) != &node) {
                level.hiddenTargets[hiding] = targets.size();
                targets.push_back(std::move(element));
            } else if (hiding || IsCharacter(node)) {
                level.characters.push_back(std::move(element));
            } else if (isTarget) {
                level.waveTargets.push_back(targets.size());
                targets.push_back(std::move(element));
            } else {
                level.decor.push_back(std::move(element));
            }
        }
    }

    Json TargetRecord(const NamedSprite& sprite, Point from) {
        const int kind = kinds.try_emplace(sprite.resName, firstKind + kinds.size()).first->second;
        Json record = map.Record(sprite, Concat(sprite.resName, "_", ++objectCount), Map::Type::Target, from);
        record.Set("LocalID", kind);
        return record;
    }

    Json WaveRecord(const XmlNode& group) {
        const int wave = WholeNumber(group, "data-wave");
        std::vector<double> delay = map.drawing.Numbers(group, "data-delay", 2);
        if (delay.empty())
            delay = wave == 1 ? std::vector<double>{0, 0} : std::vector<double>{1, 3};
        if (delay[0] < 0 || delay[1] < delay[0])
            map.Fault(group, "data-delay is the least and the most seconds");
        return Json::Object({{"WaveIndex", wave}, {"MinTime", Round(delay[0])}, {"MaxTime", Round(delay[1])}});
    }

    Json CharacterRecord(const Element& element, const Level& level, Map::Level& shown) {
        const XmlNode& node = element.Source();
        const XmlNode* hiding = element.Within("data-hide");
        const std::vector<double> walk = map.drawing.Numbers(node, "data-walk", 0);
        if (hiding && (!level.hiddenTargets.contains(hiding) || !walk.empty() || node.Has("data-special")))
            throw map.drawing.Error(node, "what hides a target does nothing else");

        std::vector<std::string> animations =
            hiding ? std::vector<std::string>{"off", "on", "stop"} : std::vector<std::string>{"idle"};
        if (!walk.empty())
            animations.push_back("walk");
        if (node.Has("data-special"))
            animations.push_back("special");
        Character character = map.AddCharacter(element, animations, map.origin);
        Json& record = character.record;
        const XmlNode* keep = element.Within("data-keep");
        record.Set("SpLevel",
                   static_cast<int>(keep && keep->Get("data-keep") == "false" ? SpineLevel::None : SpineLevel::Keep));
        record.Set("SpType", static_cast<int>(hiding                     ? SpineType::Trigger
                                              : !walk.empty()            ? SpineType::Walk
                                              : node.Has("data-special") ? SpineType::Special
                                                                         : SpineType::Normal));
        shown.others.push_back(character.atRest);

        // The game picks a character's sound by these names.
        if (const std::string voice = node.Get("data-special"); voice == "cow" || voice == "cat")
            record.Set("ResName", voice == "cow" ? "niu" : "mao");
        else if (!voice.empty())
            map.Fault(node, "data-special is \"cow\", \"cat\" or \"\"");

        if (!walk.empty()) {
            std::vector<Point>& path = shown.walks.emplace_back(1, Point{element.toUnits.x0, element.toUnits.y0});
            for (size_t index = 0; index < walk.size(); index += 2)
                path.push_back(Transformed(element.parentToUnits, {walk[index], walk[index + 1]}));
            Json points;
            for (const Point point : path)
                points.Push(Map::ToWorld(point, map.origin));
            record.Set("MovePoints", points);
        }
        if (hiding) {
            NamedSprite target = sprites[level.hiddenTargets.at(hiding)];
            target.stamp.order = std::max(target.stamp.order, character.atRest.order + 1);
            shown.hidden.push_back(target.stamp);
            if (map.cutter.Bounds(character.atRest).LongerSide() < 60)
                map.Fault(node, "what hides a target must be at least 60 long");
            target.stamp.toUnits = Combined(target.stamp.toUnits, Inverted(character.toUnits));
            Json hidden = TargetRecord(target, {});
            hidden.Set("ObtainType", static_cast<int>(maps::TargetObtainType::TargetGetType_Trigger));
            record.Set("TargetData", hidden);
        }
        return record;
    }

    Json ReadLevel(int number, Level& level) {
        const XmlNode& group = level.group ? *level.group : map.drawing.Root();
        Map::Level& shown = map.levels.emplace_back(Map::Level{Concat(number)});
        kinds.clear();
        firstKind = number * 100 + 1;

        Json::Array targetList, waveList, characterList, decorList;
        std::vector<Point> decorMiddles;
        std::set<int> waves;
        for (const size_t index : level.waveTargets) {
            const Json wave = WaveRecord(*targets[index].Within("data-wave"));
            if (waves.insert(wave["WaveIndex"].AsInt()).second)
                waveList.push_back(wave);
            targetList.push_back(TargetRecord(sprites[index], map.origin));
            targetList.back().Set("Wave", wave["WaveIndex"]);
            shown.targets.push_back(sprites[index].stamp);
        }
        for (const Element& character : level.characters)
            characterList.push_back(CharacterRecord(character, level, shown));
        for (const NamedSprite& decor : map.AddSprites(level.decor, Map::Type::Normal)) {
            decorList.push_back(map.Record(decor, Concat("decor_", ++objectCount), Map::Type::Normal, map.origin));
            shown.others.push_back(decor.stamp);
            decorMiddles.push_back(map.Middle(decor.stamp));
        }
        for (const size_t index : level.waveTargets)
            CheckHeap(sprites[index].stamp, *targets[index].Within("data-wave"), decorMiddles);
        Json record = Json::Object({{"Level", number},
                                    {"TargetObjList", targetList},
                                    {"SpineObjList", characterList},
                                    {"WaveRefresh", waveList},
                                    {"NormalObjList", decorList}});

        int count = static_cast<int>(shown.targets.size() + shown.hidden.size());
        if (const auto mini = miniMaps.find(number); mini != miniMaps.end()) {
            const MiniMap miniMap = ReadMiniMap(map, *mini->second, number);
            record.Set("MiniMapDataScript", Json::Object({{"MiniMapData", miniMap.record}}));
            level.miniTargets = miniMap.targets;
            count += static_cast<int>(miniMap.targets.size());
        }
        if (count < FewestTargets || count > MostTargets)
            map.Fault(group,
                      Concat("level ", number, " has ", count, " targets, not ", FewestTargets, " to ", MostTargets));
        if (waves != std::set{1, 2} && waves != std::set{1, 2, 3})
            map.Fault(group, Concat("level ", number, " needs waves 1 and 2, and may have a wave 3"));
        return record;
    }

    // Whoever has searched a heap has no reason to come back to it.
    void CheckHeap(const Stamp& target, const XmlNode& wave, std::span<const Point> decor) {
        const Point middle = map.Middle(target);
        const auto isNear = [&](Point thing) { return std::hypot(thing.x - middle.x, thing.y - middle.y) < HeapReach; };
        if (WholeNumber(wave, "data-wave") > 1 && std::ranges::count_if(decor, isNear) >= HeapSize)
            map.Fault(*target.source, "the target joins a heap late: put it into wave 1, or where it stands free");
    }

    void CollectPieces(const XmlNode& node, const XmlNode& element, Pieces& pieces) const {
        const XmlNode* piece = node.name == "use" ? map.drawing.Find(node.Get("href")) : nullptr;
        if (piece && pieces.emplace(piece, &element).second)
            CollectPieces(*piece, element, pieces);
        for (const XmlNode& child : node.children)
            CollectPieces(child, element, pieces);
    }

    void CollectPieces(std::span<const Element> elements, Pieces& pieces) const {
        for (const Element& element : elements)
            CollectPieces(element.Source(), element.Source(), pieces);
    }

    // The tray has no names, so a thing that looks like a target is one to the player, whatever its colour.
    void CheckLookAlikes() {
        Pieces lasting;
        CollectPieces(scenery, lasting);
        CollectPieces(entrances, lasting);
        for (const auto& [number, level] : levels) {
            CollectPieces(level.characters, lasting);
            Pieces pieces = lasting;
            CollectPieces(level.decor, pieces);
            std::vector<const XmlNode*> wanted = level.miniTargets;
            if (const auto mini = miniMaps.find(number); mini != miniMaps.end())
                for (const XmlNode& child : mini->second->children)
                    if (std::ranges::count(wanted, &child) == 0)
                        CollectPieces(child, child, pieces);
            for (const size_t index : level.waveTargets)
                wanted.push_back(&targets[index].Source());
            for (const auto& [hiding, index] : level.hiddenTargets)
                wanted.push_back(&targets[index].Source());
            for (const XmlNode* target : wanted) {
                const XmlNode* look = target;
                while (look->name == "g" && std::ranges::count_if(look->children, Svg::IsDrawn) == 1)
                    look = &*std::ranges::find_if(look->children, Svg::IsDrawn);
                const auto twin = pieces.find(map.drawing.Find(look->Get("href")));
                if (twin != pieces.end())
                    map.Fault(*target, Concat("the target looks like what is in line ", twin->second->line));
            }
        }
    }

    void CheckEntrance(int level, const XmlNode& mini) {
        const auto entrance = std::ranges::find(map.fixtures, mini.Get("data-entrance"),
                                                [](const Stamp& stamp) { return stamp.source->Get("id"); });
        if (!levels.contains(level))
            return map.Fault(mini, Concat("there is no level ", level));
        if (entrance == map.fixtures.end())
            return map.Fault(mini, "data-entrance must be the id of something that stands on the map");
        if (map.cutter.VisibleShare(*entrance) < TargetRules.leastVisible)
            map.Fault(*entrance->source, "too little of the entrance is visible");
    }

    void CheckLessonSpot() {
        std::vector<Stamp> standing = map.cutter.Scenery();
        standing.insert(standing.end(), map.fixtures.begin(), map.fixtures.end());
        for (const Stamp& stamp : standing) {
            bool covers = false;
            for (const int x : {-LessonRadius, 0, LessonRadius})
                for (const int y : {-LessonRadius, 0, LessonRadius})
                    covers |= map.cutter.Covers(stamp, {LessonSpot.x + x, LessonSpot.y + y});
            if (covers && stamp.order > map.cutter.OrderOf(Layer::Flat, 0))
                map.Fault(*stamp.source, "this covers 1679 4052, where the first lesson puts a target");
        }
    }

    void CheckCorners(const Map::Level& level) {
        for (const std::vector<Stamp>* stamps : {&level.targets, &level.hidden})
            for (const Stamp& target : *stamps)
                for (const Point middle = map.Middle(target); const Box& corner : UnderButtons)
                    if (corner.Contains(middle.x, middle.y))
                        map.Fault(*target.source, "the target lies under a button or the plate with the level's name");
    }

    void Check() {
        if (levels.empty() || levels.rbegin()->first != std::ssize(levels))
            map.Fault(map.drawing.Root(), "the levels must be numbered from 1 on, without a gap");
        for (const Map::Level& level : map.levels) {
            map.Check(level, TargetRules);
            CheckCorners(level);
        }
        for (const auto& [level, mini] : miniMaps)
            CheckEntrance(level, *mini);
        CheckLookAlikes();
        if (map.name.number == 1)
            CheckLessonSpot();
    }

    Map& map;
    std::map<int, const XmlNode*> miniMaps;
    std::map<int, Level> levels;
    std::vector<Element> scenery, entrances, targets;
    std::vector<NamedSprite> sprites; // of `targets`
    std::map<std::string, int> kinds; // of the level being read
    int firstKind = 0;
    int objectCount = 0;
};

} // namespace

void ReadFindLargeMap(Map& map) {
    FindLargeReader(map).Read();
}

} // namespace vistrel::tools

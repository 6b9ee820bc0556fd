// The classic big maps, which the game plays as scenes: see content/levels/bigmap/README.md.

#include "base/Strings.h"
#include "levels/LevelBuilder.h"
#include "maps/Map.h"
#include "maps/MapBuilder.h"
#include "picture/ImageFiles.h"

#include <set>

namespace vistrel::tools {
namespace {

constexpr int AreaWidth = 2160;
constexpr int AreaHeight = 3840;
constexpr int AreaCount = 4;
constexpr Point Size{2 * AreaWidth, 2 * AreaHeight};
constexpr size_t CopiesOfAGoal = 5;
constexpr size_t PixelBudget = 16'000'000; // keeps a map within 120 MB
constexpr int CloudReach = 200;            // over the edge of a neighbouring area
constexpr double GoalDensity = 2;          // the bar shows the same picture, and larger
constexpr double AreaPictureSide = 660;
constexpr Map::Rules GoalRules{.apart = 130};

// From the bottom left.
Box AreaBox(int area) {
    return Box{0, 0, AreaWidth, AreaHeight}.Moved(area % 2 * AreaWidth, (1 - area / 2) * AreaHeight);
}

int AreaAt(Point point) {
    return (point.x >= AreaWidth) + 2 * (point.y < AreaHeight);
}

std::string SpriteOfGoal(const std::string& name) {
    return "goal_" + name;
}

Json Clip(const std::string& objName, Point position) {
    return Json::Object({{"clipName", ""},
                         {"objName", objName},
                         {"enable", true},
                         {"rayTar", false},
                         {"piovt_x", 0.5},
                         {"piovt_y", 0.5},
                         {"layer", 0},
                         {"width", 0.0},
                         {"height", 0.0},
                         {"dx", position.x},
                         {"dy", position.y},
                         {"startColor", "#FFFFFFFF"},
                         {"parentID", 0},
                         {"clipAnimations", Json::Array{}}});
}

Json GoalClip(const Map& map, const std::string& name, const Stamp& stamp, int id) {
    Stamp asSprite = stamp;
    cairo_matrix_scale(&asSprite.toUnits, GoalDensity / Map::SpriteDensity, GoalDensity / Map::SpriteDensity);
    const Json place = map.Record({name, asSprite}, name, Map::Type::Target, map.origin);
    const Point middle = map.Middle(stamp);
    const Image& picture = map.cutter.Picture(stamp.picture);
    Json clip = Clip(Concat(name, "_", id), {middle.x - map.origin.x, map.origin.y - middle.y});
    clip.Overlay(Json::Object(
        {{"clipName", SpriteOfGoal(name)},
         {"rayTar", true},
         {"width", picture.Width() / GoalDensity},
         {"height", picture.Height() / GoalDensity},
         {"startRotate", place["Rotation"]},
         {"startScale", Json(place["Scale"]).Push(1)},
         {"triggerInfo",
          Json::Object({{"id", id}, {"goalItem", true}, {"goalItemLevel", AreaAt(middle)}, {"loop", false}})}}));
    return clip;
}

// The game draws a scene's clips in their order. So the scenery between two goals becomes one layer, which hangs on an
// empty clip between them.
Json Interleave(const Json& goals, Json& scenery) {
    Json::Array sorted = goals.Items(), stamps, clips;
    const auto orderOf = [](const Json& goal) { return goal["order"].AsInt(); };
    std::ranges::stable_sort(sorted, {}, orderOf);
    for (const Json& stamp : scenery["stamps"].Items()) {
        Json::Array numbers = stamp.Items();
        numbers[0] = std::ranges::lower_bound(sorted, numbers[0].AsInt(), {}, orderOf) - sorted.begin();
        stamps.push_back(std::move(numbers));
    }
    scenery.Set("stamps", std::move(stamps));
    for (size_t layer = 0; layer <= sorted.size(); ++layer) {
        clips.push_back(Clip(Concat("scenery_", layer), {-Size.x / 2, -Size.y / 2}));
        if (layer < sorted.size())
            clips.push_back(sorted[layer]["clip"]);
    }
    return clips;
}

// The square in the middle of an area, or the one that the drawing names.
Image AreaPicture(const Map& map, int area) {
    const std::string attribute = Concat("data-area", area);
    const std::vector<double> given = map.drawing.Numbers(map.drawing.Root(), attribute, 2);
    const Point middle = given.empty() ? AreaBox(area).Centre() : Point{given[0], given[1]};
    const Box square = Box::Around(middle).Grown(AreaWidth / 3);
    if (square.Intersection(AreaBox(area)) != square)
        throw map.drawing.Error(map.drawing.Root(), attribute + " must lie at least 720 inside its area");
    return map.cutter.Compose(map.cutter.Scenery(), {}, square, AreaPictureSide / square.Width());
}

} // namespace

bool IsClassicMap(const fs::path& drawing) {
    return fs::absolute(drawing).parent_path().string().ends_with("/levels/bigmap");
}

void ReadClassicMap(Map& map) {
    map.SetFrame(Size, {Size.x / 2, Size.y / 2});
    map.cutter.pixelBudget = PixelBudget;
    map.cutter.groundDensity = 1; // a unit is a pixel at the closest zoom
    std::vector<Element> scenery, goals;
    const auto isGoal = [](const XmlNode&, const XmlNode& parent) { return parent.Has("data-goal"); };
    for (Element& element : map.drawing.Flatten(map.drawing.Root(), Layer::Things, isGoal))
        (element.Within("data-goal") ? goals : scenery).push_back(std::move(element));
    const std::vector<Stamp> stamps = map.cutter.Cut(goals, GoalDensity, Cutter::Sharing::Always);
    map.AddScenery(scenery);

    for (int area = 0; area < AreaCount; ++area)
        map.levels.push_back({Concat("area", area)});
    std::vector<std::pair<const XmlNode*, std::vector<Stamp>>> copiesOf; // in the order of the drawing
    map.config = Json::Array{};
    for (int id = 0; const Stamp& stamp : stamps) {
        const XmlNode* group = goals[id++].Within("data-goal");
        const int area = AreaAt(map.Middle(stamp));
        if (const Box box = map.cutter.Bounds(stamp); box.Intersection(AreaBox(area).Grown(-CloudReach)) != box)
            map.Fault(*stamp.source, Concat("the goal is within ", CloudReach, " of the edge of its area"));
        map.levels[area].targets.push_back(stamp);
        if (copiesOf.empty() || copiesOf.back().first != group)
            copiesOf.push_back({group, {}});
        copiesOf.back().second.push_back(stamp);
        map.config.Push(
            Json::Object({{"order", stamp.order}, {"clip", GoalClip(map, group->Get("data-goal"), stamp, id)}}));
    }

    std::set<int> pictures;
    for (const auto& [group, copies] : copiesOf) {
        const std::string name = group->Get("data-goal");
        const int picture = copies.front().picture;
        const auto isLetter = [](unsigned char letter) { return std::isalnum(letter); };
        if (name.empty() || !std::ranges::all_of(name, isLetter) || map.sprites.Find(SpriteOfGoal(name)))
            map.Fault(*group, "data-goal must be a word of letters and digits that no other goal has");
        if (copies.size() != CopiesOfAGoal)
            map.Fault(*group, Concat("the goal has ", copies.size(), " copies, not ", CopiesOfAGoal));
        if (std::ranges::count(copies, picture, &Stamp::picture) != std::ssize(copies))
            map.Fault(*group, "the copies of a goal may differ in their transform only");
        if (!pictures.insert(picture).second)
            map.Fault(*group, "another goal looks the same");
        map.AddSprite(SpriteOfGoal(name), picture);
    }
    for (const Map::Level& area : map.levels) {
        if (area.targets.empty())
            map.Fault(map.drawing.Root(), area.name + " has no goal");
        map.Check(area, GoalRules);
    }
}

void BuildClassicMap(const fs::path& drawing, Outputs& outputs) {
    Map map(drawing);
    ReadClassicMap(map);
    map.ThrowFaults();

    std::vector<ZipEntry> bundle;
    Json scenery = map.cutter.Pack(bundle);
    for (const auto& [name, picture] : map.sprites.Entries())
        bundle.push_back({name + ".png", EncodePng(map.cutter.Picture(picture.AsInt()))});
    const LevelName name{"bigmap", "BigMap", drawing.stem(), "bigmap_"};
    for (int area = 0; area < AreaCount; ++area) {
        const Image picture = AreaPicture(map, area);
        bundle.push_back({Concat("AreaImg_", area, ".jpg"), EncodeJpeg(picture)});
        // In this mode a preview begins as its bundle does.
        if (area == 0)
            outputs.Write(Concat("DefaultRes/Images/BigMap/bigmap_", name.asset, ".png"), EncodePng(picture));
    }
    for (ZipEntry& picture : bundle)
        picture.name.insert(0, "sprites/");

    const Json clips = Interleave(map.config, scenery);
    const Json pageInfo = Json::Object(
        {{"id", 0}, {"oriPos", Json::Array{0.0, 0.0}}, {"oriScale", 1.0}, {"oriAlpha", 1.0}, {"isActive", true}});
    const Json description = Json::Object({{"pageInfo", pageInfo},
                                           {"mainName", ""},
                                           {"mainWidth", Size.x},
                                           {"mainHeight", Size.y},
                                           {"clipInfos", clips},
                                           {"scenery", scenery}});
    bundle.push_back({"_Config.json", description.Dump()});
    WriteBundle(name, PackZip(bundle), map.drawing.Root().Get("data-cloud") != "true", outputs);
}

} // namespace vistrel::tools

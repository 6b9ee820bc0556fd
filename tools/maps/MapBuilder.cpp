/*
 * Turns a map's drawing into the files that the game loads, and into pictures to look at. BuildMap
 * and PreviewMap both fill a Map through Read, which picks the reader by the kind of map. BuildMap
 * raises the faults found before it writes, while PreviewMap writes its pictures first and prints
 * the faults afterwards. The pictures come from Show, which gathers stamps from the Map and lets
 * its cutter compose them. BuildMapTables needs just the drawings' names and roots, and shares
 * BundlePath with BuildMap, so that the table agrees with where a local bundle is written.
 */
#include "maps/MapBuilder.h"

#include "base/Strings.h"
#include "maps/Map.h"
#include "picture/ImageFiles.h"

#include <cstdio>
#include <numbers>

namespace vistrel::tools {
namespace {

using Mode = MapName::Mode;

constexpr double CoverSide = 900;
constexpr double ClosestZoom = 1.6;

std::string BundleOf(const MapName& name) {
    return "map_" + name.id + ".vexel3d";
}

bool IsCloudOnly(const XmlNode& root) {
    return root.Get("data-cloud") == "true";
}

fs::path BundlePath(const MapName& name, const XmlNode& root) {
    return fs::path(IsCloudOnly(root) ? "cloud/addressables/Android" : "DefaultRes/AssetBundles/Maps") / BundleOf(name);
}

// The classic test goes by the file and comes first; the rest goes by the name's mode, and a mode
// other than AI and BlackWhite falls to the large-map reader.
void Read(Map& map) {
    if (IsClassicMap(map.file))
        return ReadClassicMap(map);
    (map.name.mode == Mode::AI ? ReadAiMap : map.name.mode == Mode::BlackWhite ? ReadCatMap : ReadFindLargeMap)(map);
}

Box WholeOf(const Map& map) {
    return {0, 0, Round(map.drawing.Size().x), Round(map.drawing.Size().y)};
}

// The point is rounded before half the size is taken off, so the box keeps its exact size: 250 x
// 250 around (1000.4, 600) spans 875 to 1125 and 475 to 725.
Box Around(Point point, int width, int height) {
    return Box{0, 0, width, height}.Moved(Round(point.x) - width / 2, Round(point.y) - height / 2);
}

// Compose sorts stably by order, so stamps of equal order keep the sequence in which they are
// gathered here: fixtures, then each level's others, targets and hidden ones.
Image Show(const Map& map, std::span<const Map::Level> levels, const Box& area, double pixelsPerUnit) {
    std::vector<Stamp> further = map.fixtures;
    for (const Map::Level& level : levels)
        for (const std::vector<Stamp>* stamps : {&level.others, &level.targets, &level.hidden})
            further.insert(further.end(), stamps->begin(), stamps->end());
    return map.cutter.Compose(map.cutter.Scenery(), further, area, pixelsPerUnit);
}

// data-cover gives left, top, width and height in map units; without it, 1800 x 1200 units around
// the centre are taken. The scale brings the longer side to CoverSide: 900 / 1800 = 0.5 gives 900
// x 600 pixels.
Image Cover(const Map& map) {
    const std::vector<double> given = map.drawing.Numbers(map.drawing.Root(), "data-cover", 4);
    const Box area = given.empty()
                         ? Around(WholeOf(map).Centre(), 1800, 1200)
                         : Box{0, 0, Round(given[2]), Round(given[3])}.Moved(Round(given[0]), Round(given[1]));
    // Intersecting with the whole map leaves an area unchanged exactly when it lies inside. The
    // default area is checked too, so a map smaller than 1800 x 1200 needs its own data-cover.
    if (area.IsEmpty() || area.Intersection(WholeOf(map)) != area)
        throw map.drawing.Error(map.drawing.Root(), "data-cover must lie inside the map");
    // Takes the first level's stamps, or none when the map has no levels.
    return Show(map, std::span(map.levels).first(std::min<size_t>(map.levels.size(), 1)), area,
                CoverSide / area.LongerSide());
}

// Rings a level's targets and draws its walks, in a colour of its own.
void Mark(const Map& map, const Map::Level& level, Image& image, const Box& area) {
    constexpr double Colours[][3] = {{1, 0, 0}, {0, 0, 1}, {1, 0, 1}, {0, 0.6, 0}, {1, 0.5, 0}, {0, 0, 0}};
    // The index comes from the level's address, so level must be an element of map.levels and not
    // a copy. There are six colours, so a seventh level is red again like the first.
    const double* colour = Colours[(&level - map.levels.data()) % std::size(Colours)];
    const double scale = 1.0 * image.Width() / area.Width();
    Paint(image, [&](cairo_t* canvas) {
        cairo_scale(canvas, scale, scale);
        cairo_translate(canvas, -area.left, -area.top);
        cairo_set_source_rgb(canvas, colour[0], colour[1], colour[2]);
        // The canvas is in map units by now, so dividing by scale keeps the lines three pixels
        // wide at any zoom.
        cairo_set_line_width(canvas, 3 / scale);
        for (const std::vector<Stamp>* stamps : {&level.targets, &level.hidden})
            for (const Stamp& target : *stamps) {
                const Box box = map.cutter.Bounds(target);
                // Without a new sub-path, cairo would join the last point to the start of the arc
                // with a line.
                cairo_new_sub_path(canvas);
                cairo_arc(canvas, box.Centre().x, box.Centre().y, box.LongerSide() / 2 + 30, 0, 2 * std::numbers::pi);
            }
        for (const std::vector<Point>& walk : level.walks) {
            cairo_new_sub_path(canvas);
            for (const Point point : walk)
                cairo_line_to(canvas, point.x, point.y);
        }
        cairo_stroke(canvas);
    });
}

// Each target among its surroundings.
Image ContactSheet(const Map& map, const Map::Level& level) {
    std::vector<Stamp> targets = level.targets;
    targets.insert(targets.end(), level.hidden.begin(), level.hidden.end());
    // More than 25 targets get smaller cells in more columns. 12 targets make 5 columns and 3 rows
    // of 404-pixel cells (250 x 1.6 + 4); 30 make 10 columns and 3 rows of 260-pixel cells (160 x
    // 1.6 + 4).
    const int count = static_cast<int>(targets.size()), columns = count > 25 ? 10 : 5;
    const int side = count > 25 ? 160 : 250, cell = Round(side * ClosestZoom) + 4;
    // One row is kept at least, so that the sheet of a level without targets still has a height.
    Image sheet({0, 0, columns * cell, std::max((count + columns - 1) / columns, 1) * cell}, {0, 0, 0, 255});
    for (int index = 0; index < count; ++index) {
        const Box area = Around(map.Middle(targets[index]), side, side);
        Image crop = Show(map, {&level, 1}, area, ClosestZoom);
        // Has to run before MoveTo: Mark puts the area's corner at the image's (0, 0), which is
        // the crop's own corner until it is moved.
        Mark(map, level, crop, area);
        crop.MoveTo(index % columns * cell, index / columns * cell);
        sheet.Draw(crop);
    }
    return sheet;
}

} // namespace

bool IsMap(const fs::path& drawing) {
    // Made absolute first, because a bare file name has no parent path to compare.
    return fs::absolute(drawing).parent_path().string().ends_with("/levels/maps") || IsClassicMap(drawing);
}

std::vector<fs::path> ListMapInputs(const fs::path& drawing) {
    std::vector<fs::path> inputs = ListByExtension(MotionsOfMap(drawing), ".skeleton");
    inputs.insert(inputs.end(), {drawing, ScriptOfMap(drawing)});
    return inputs;
}

void BuildMap(const fs::path& drawing, Outputs& outputs) {
    Map map(drawing);
    Read(map);
    // Comes before the first Write, so faults raised here leave the outputs untouched.
    map.ThrowFaults();

    const MapName& name = map.name;
    // AI maps use their number in the cover's name, and the others their id.
    const auto [folder, cover] =
        name.mode == Mode::AI           ? std::pair("AIConfig/Common/Config/Map/", Concat("ai_fm_", name.number))
        : name.mode == Mode::BlackWhite ? std::pair("BWConfig/Common/BWAllMapConfig/", "pic_cat_fm_" + name.id)
                                        : std::pair("BigMap2/MapConfig/", "pic_" + name.id);
    outputs.Write("Resources/BigMap2/MapAtlas/mapicon/" + cover + ".jpg", EncodeJpeg(Cover(map)));
    outputs.Write(Concat("Resources/", folder, name.id, ".json"), map.config.Dump());

    std::vector<ZipEntry> bundle;
    Json index = map.cutter.Pack(bundle);
    // Pack has put the pages into the bundle and returned their index. The map's sprites and
    // figures join it here, before it is dumped as the bundle's last entry.
    index.Set("sprites", map.sprites);
    index.Set("figures", map.figures);
    bundle.push_back({"index.json", index.Dump()});
    outputs.Write(BundlePath(name, map.drawing.Root()), PackZip(bundle));
}

void BuildMapTables(const std::vector<fs::path>& drawings, Outputs& outputs) {
    Json groups = Json::Array(), online = Json::Object();
    for (const fs::path& drawing : drawings) {
        const MapName name(drawing);
        const XmlNode root = ReadXml(drawing);
        // The server is named in the settings; the game only has to see that the bundle is on the web.
        const std::string location = IsCloudOnly(root) ? "https:" + BundleOf(name) : BundlePath(name, root).string();
        groups.Push(Json::Object({{"key", BundleOf(name)},
                                  {"location", location},
                                  {"addresses", Json::Array{Json("BigMap2/Map/" + name.id + "/")}}}));
        // A local bundle has its entry in Addresses.json, but none in OnlineMaps.json.
        if (IsCloudOnly(root))
            online.Set(name.id, BundleOf(name));
    }
    outputs.Write("Resources/Addresses.json", groups.Dump());
    outputs.Write("Resources/Configs/OnlineMaps.json", online.Dump());
}

bool PreviewMap(const fs::path& drawing, const fs::path& picture, std::optional<Point> around) {
    Map map(drawing);
    Read(map);
    const auto write = [&](const std::string& ending, const Image& image) {
        ReplaceFile(picture.parent_path() / (picture.stem().string() + ending + ".png"), EncodeDraftPng(image));
    };
    if (around) {
        // One screen: 675 x 1200 units at 1.6 make 1080 x 1920 pixels.
        write("", Show(map, map.levels, Around(*around, 675, 1200), ClosestZoom));
    } else {
        Image whole = Show(map, map.levels, WholeOf(map), map.name.mode == Mode::AI ? 1 : 0.5);
        for (const Map::Level& level : map.levels) {
            // The marks add up on the whole picture, so it is written after the loop. The contact
            // sheets are drawn afresh and show the marks of their own level alone.
            Mark(map, level, whole, WholeOf(map));
            write("-" + level.name, ContactSheet(map, level));
        }
        write("", whole);
        write("-cover", Cover(map));
        for (const auto& [level, stamps] : map.miniMaps)
            write(Concat("-mini", level), map.cutter.Compose(stamps, {}, MiniMapBounds, 1));
    }
    std::fputs(map.cutter.Account().c_str(), stdout);
    for (const std::string& fault : map.faults)
        std::fprintf(stderr, "%s\n", fault.c_str());
    // Faults collected in the map do not keep the pictures above from being written; they just
    // turn the result to false.
    return map.faults.empty();
}

} // namespace vistrel::tools

/*
 * Holds what the map modes share: it reads a map's name, drawing and script, names sprites, turns
 * places in the drawing into records for the game and checks targets. The constructor reads the
 * script, which Section then searches by head. AddSprites has the cutter make pictures, and Record
 * takes position, scale and rotation from the resulting stamps. Faults of the scenery and of Check
 * gather until ThrowFaults raises them together, while malformed input elsewhere throws at once.
 */
#include "maps/Map.h"

#include "base/Strings.h"
#include "picture/Kit.h"

#include <numbers>

namespace vistrel::tools {
namespace {

constexpr int IconSide = 160;
constexpr int ShortestTarget = 40;
constexpr int LongestTarget = 220;
constexpr double DefaultDensity = 1.3;

float Brief(double value) {
    return static_cast<float>(std::round(value * 1000) / 1000);
}

} // namespace

MapName::MapName(const fs::path& drawing) {
    // From bw1_manor come the head "bw1", the number 1 and the id "bw1"; ai1_attic gets the id
    // "ai_1" and 1_harbour just "1". A head without a number counts as 0 and is refused below.
    const std::string stem = drawing.stem(), head = stem.substr(0, stem.find('_'));
    mode = head.starts_with("bw") ? Mode::BlackWhite : head.starts_with("ai") ? Mode::AI : Mode::FindLarge;
    number = static_cast<int>(ParseInt64(mode == Mode::FindLarge ? head : head.substr(2)).value_or(0));
    if (number < 1)
        throw ContentError(drawing, 0, "a map is named like 1_harbour.svg, bw1_manor.svg or ai1_attic.svg");
    id = Concat(mode == Mode::BlackWhite ? "bw" : mode == Mode::AI ? "ai_" : "", number);
}

fs::path ScriptOfMap(fs::path drawing) {
    return drawing.replace_extension(".map");
}

// Goes up two folders from the drawing's own: a/b/c/1_harbour.svg leads to a/motions.
fs::path MotionsOfMap(const fs::path& drawing) {
    return (drawing.parent_path() / "../../motions").lexically_normal();
}

// Takes what follows the last "--", so "kit--cat" gives "cat". Without an href the node's own id
// serves, and without that "thing".
std::string PieceName(const XmlNode& source) {
    const std::string id = ReferredId(source.Get("href", source.Get("id", "thing")));
    const size_t prefix = id.rfind("--");
    return prefix == id.npos ? id : id.substr(prefix + 2);
}

// Members are set in the order of their declaration, so a bad file name throws before the drawing
// is made.
Map::Map(const fs::path& source) : file(source), name(source), drawing(source) {
    if (fs::exists(ScriptOfMap(file)))
        script = ReadSentences(ScriptOfMap(file));
    for (const Sentence& section : script) {
        Words words(section);
        if (!words.Take("figure") && !words.Take("mini"))
            throw words.Expected("\"figure\" or \"mini\"");
        words.Word("a name or a level");
        words.ExpectEnd();
        // Section gives the first match, so a different address means that the same head stood
        // earlier.
        if (Section(section.text) != &section)
            throw section.Error("this comes twice");
    }
}

// The whole head must match. The pointer leads into script, which must not change while it is in
// use.
const Sentence* Map::Section(const std::string& head) const {
    const auto found = std::ranges::find(script, head, &Sentence::text);
    return found == script.end() ? nullptr : &*found;
}

void Map::SetFrame(Point size, Point newOrigin) {
    if (drawing.Size().x != size.x || drawing.Size().y != size.y)
        throw drawing.Error(drawing.Root(),
                            Concat("the viewBox must be \"0 0 ", Round(size.x), " ", Round(size.y), "\""));
    origin = newOrigin;
}

void Map::AddScenery(std::span<const Element> elements) {
    const std::vector<double> density = drawing.Numbers(drawing.Root(), "data-density", 1);
    if (!density.empty() && (density[0] < 1 || density[0] > 2))
        throw drawing.Error(drawing.Root(), "data-density is 1 to 2");
    cutter.AddScenery(elements, density.empty() ? DefaultDensity : density[0]);
    std::ranges::copy(cutter.Faults(), std::back_inserter(faults));
}

// Tries cat_1, cat_2 and so on. The name is not reserved, so the caller must add it to the taken
// ones before asking again.
std::string Map::FreeName(const XmlNode& source, const Json& taken) const {
    std::string free;
    // An id of the drawing may be the name of a mini-map's object.
    for (int count = 1; free.empty() || taken.Find(free) || drawing.Find(free); ++count)
        free = Concat(PieceName(source), "_", count);
    return free;
}

std::vector<NamedSprite> Map::AddSprites(std::span<const Element> elements, Type type) {
    std::map<int, std::string> names;
    std::vector<NamedSprite> named;
    for (const Stamp& stamp : cutter.Cut(elements, SpriteDensity, Cutter::Sharing::Always)) {
        // Relies on one stamp for each element, in the same order: the number of results so far is
        // the element's index.
        const Element& element = elements[named.size()];
        // Names are shared within this call only. FreeName runs even for a known picture, but its
        // result is then dropped.
        const auto [entry, isNew] = names.try_emplace(stamp.picture, FreeName(*stamp.source, sprites));
        if (isNew)
            AddSprite(entry->second, stamp.picture);
        if (isNew && type == Type::Target)
            AddIcon(entry->second, element.look, cutter.Bounds(stamp).LongerSide() / element.Scale(), *stamp.source);
        named.push_back({entry->second, stamp});
    }
    return named;
}

void Map::AddIcon(const std::string& resName, const XmlNode& look, double longerSide, const XmlNode& source) {
    // Drawn half as large again and then fitted: a longer side of 80 units gives a density of 3
    // and so 240 pixels, brought down to 160.
    const Image large = drawing.Frame(look, 1.5 * IconSide / longerSide)->Render();
    AddSprite(resName + "_icon", cutter.AddPicture(large.Fitted(IconSide), &source));
}

Point Map::Middle(const Stamp& stamp) const {
    return Transformed(stamp.toUnits, cutter.Picture(stamp.picture).Bounds().Centre());
}

// The world's y points up and the drawing's down, hence the swapped subtraction: (600, 400) seen
// from (500, 600) becomes (1, 2).
Json Map::ToWorld(Point point, Point from) {
    return Json::Array{Brief((point.x - from.x) / UnitsPerWorldUnit), Brief((from.y - point.y) / UnitsPerWorldUnit)};
}

void Map::SetPlace(Json& record, const cairo_matrix_t& m, const XmlNode& source) const {
    // The width comes from the determinant and keeps its sign: a mirrored matrix with xx -1 and yy
    // 1 gives the scale (-1, 1) and no rotation.
    const double height = std::hypot(m.xy, m.yy), width = (m.xx * m.yy - m.xy * m.yx) / height;
    // The product of the two axes is zero when they stand at right angles; the limit lets them
    // stray by just under three degrees.
    if (std::abs(m.xx * m.xy + m.yx * m.yy) > 0.05 * std::abs(width) * height)
        throw drawing.Error(source, "only scenery can be skewed: put the skew inside a group or a definition");
    record.Set("Scale", Json::Array{Brief(width), Brief(height)});
    // Measured on the y axis, with the sign turned for a world whose y points up: 30 degrees in
    // the drawing becomes -30.
    record.Set("Rotation", Json::Array{0, 0, Brief(std::atan2(m.xy, m.yy) * 180 / std::numbers::pi)});
}

Json Map::Record(const NamedSprite& sprite, const std::string& objectName, Type type, Point from) const {
    Json record = Json::Object({{"Name", objectName},
                                {"ResName", sprite.resName},
                                {"Pos", ToWorld(Middle(sprite.stamp), from)},
                                {"Layer", sprite.stamp.order},
                                {"tType", static_cast<int>(type)}});
    if (type == Type::Target)
        record.Set("UI_ICON", sprite.resName);
    cairo_matrix_t toUnits = sprite.stamp.toUnits;
    // The stamp's matrix starts from pixels, of which 1.28 make a unit. This undoes that, so
    // 0.78125 becomes a scale of 1.
    cairo_matrix_scale(&toUnits, SpriteDensity, SpriteDensity);
    SetPlace(record, toUnits, *sprite.stamp.source);
    return record;
}

void Map::Fault(const XmlNode& where, const std::string& message) {
    faults.push_back(drawing.Error(where, message).what());
}

void Map::ThrowFaults() const {
    std::string text;
    for (const std::string& fault : faults)
        text += fault + "\n";
    if (!text.empty())
        throw ContentError(text);
}

void Map::Check(const Level& level, const Rules& rules) {
    std::vector<Stamp> covers = fixtures, all = level.targets;
    covers.insert(covers.end(), level.others.begin(), level.others.end());
    all.insert(all.end(), level.hidden.begin(), level.hidden.end());
    const Box inside = Box{0, 0, Round(drawing.Size().x), Round(drawing.Size().y)}.Grown(-rules.margin);
    for (size_t index = 0; index < all.size(); ++index) {
        const Stamp& target = all[index];
        const Box box = cutter.Bounds(target);
        if (box.LongerSide() < ShortestTarget || box.LongerSide() > LongestTarget)
            Fault(*target.source,
                  Concat("the target is ", box.LongerSide(), " long, not ", ShortestTarget, " to ", LongestTarget));
        if (box.Intersection(inside) != box)
            Fault(*target.source, "the target is too near the edge of the map");
        if (const double seen = cutter.VisibleShare(target, covers); seen < rules.leastVisible)
            Fault(*target.source, Concat("only ", Round(seen * 100), "% of the target is visible"));
        // Looking only at earlier targets tests each pair once and blames the later one. With
        // apart at 0 no distance is small enough, which turns the test off.
        for (const Stamp& other : std::span(all).first(index)) {
            const Point a = Middle(target), b = Middle(other);
            if (std::hypot(a.x - b.x, a.y - b.y) < rules.apart)
                Fault(*target.source,
                      Concat("the target is within ", rules.apart, " of that in line ", other.source->line));
        }
    }
}

} // namespace vistrel::tools

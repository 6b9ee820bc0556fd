#pragma once

#include "base/Files.h"
#include "base/Sentences.h"
#include "modes/maps/data/Kinds.h"
#include "mosaic/Cutter.h"

namespace vistrel::tools {

// What a map's file name says.
struct MapName {
    enum class Mode { FindLarge, BlackWhite, AI };

    explicit MapName(const fs::path& drawing);

    Mode mode = Mode::FindLarge;
    int number = 0;
    std::string id;
};

// A sprite that the game knows by name, at its place.
struct NamedSprite {
    std::string resName;
    Stamp stamp;
};

// A skeleton at its place.
struct Character {
    Json record;              // a SpineData
    cairo_matrix_t toUnits{}; // from its node, whose units are as large as the drawing's
    Stamp atRest;
};

// A map in the making: what the three modes share.
class Map {
public:
    enum class Type {
        Normal = static_cast<int>(maps::TargetType::TargetType_Normal),
        Target = static_cast<int>(maps::TargetType::TargetType_Target),
    };

    static constexpr double UnitsPerWorldUnit = 100;
    // As MapPackage::pixelsPerUnit.
    static constexpr double SpriteDensity = 1.28;

    // Targets that are on the map together.
    struct Level {
        std::string name;
        std::vector<Stamp> targets;
        std::vector<Stamp> hidden; // more targets, which are not checked for being seen
        std::vector<Stamp> others;
        std::vector<std::vector<Point>> walks;
    };
    struct Rules {
        double leastVisible = 0.4;
        int apart = 0;
        int margin = 0;
    };

    explicit Map(const fs::path& file);

    // The size that the mode demands, and the point of the drawing that is the world's origin.
    void SetFrame(Point size, Point newOrigin);
    void AddScenery(std::span<const Element> elements);

    // Those that look alike get one name. Targets get an icon as well.
    std::vector<NamedSprite> AddSprites(std::span<const Element> elements, Type type);
    void AddSprite(const std::string& resName, int picture) { sprites.Set(resName, picture); }
    void AddIcon(const std::string& resName, const XmlNode& look, double longerSide, const XmlNode& source);
    // With these animations, of its own or the default ones. Its places are counted from `from`.
    Character AddCharacter(Element element, std::vector<std::string> animations, Point from);

    // A TargetData.
    Json Record(const NamedSprite& sprite, const std::string& objectName, Type type, Point from) const;
    Point Middle(const Stamp& stamp) const;
    static Json ToWorld(Point point, Point from);

    void Check(const Level& level, const Rules& rules);
    void Fault(const XmlNode& where, const std::string& message);
    // As one ContentError, if there are any.
    void ThrowFaults() const;
    // The script's section with this head, such as "mini 1"; null when there is none.
    const Sentence* Section(const std::string& head) const;

    const fs::path file;
    const MapName name;
    const Drawing drawing;
    Cutter cutter{drawing};
    std::vector<Sentence> script;
    Point origin;

    Json config;
    Json sprites = Json::Object();
    Json figures = Json::Object();
    std::vector<std::string> faults;

    std::vector<Stamp> fixtures; // named sprites that are always there
    std::vector<Level> levels;
    std::map<int, std::vector<Stamp>> miniMaps;

private:
    struct Figure {
        std::string name;
        Json animations;
        int atRest = 0;
    };

    Figure BuildFigure(Element element, const std::vector<std::string>& animations);
    void SetPlace(Json& record, const cairo_matrix_t& toUnits, const XmlNode& source) const;
    std::string FreeName(const XmlNode& source, const Json& taken) const;

    std::map<std::string, Figure> figuresByLook;
};

constexpr Box MiniMapBounds{0, 0, 1000, 1200};

fs::path ScriptOfMap(fs::path drawing);
fs::path MotionsOfMap(const fs::path& drawing);
// The id of the piece that an element uses, without its kit file.
std::string PieceName(const XmlNode& source);

// Each fills in `config`.
void ReadFindLargeMap(Map& map);
void ReadCatMap(Map& map);
void ReadAiMap(Map& map);
// Its `config` is a list of the goals' clips, each with its sorting order.
void ReadClassicMap(Map& map);

struct MiniMap {
    Json record; // a MiniMapData
    std::vector<const XmlNode*> targets;
};
MiniMap ReadMiniMap(Map& map, const XmlNode& group, int level);

} // namespace vistrel::tools

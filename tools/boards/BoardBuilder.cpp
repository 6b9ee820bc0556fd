/*
 * Turns a board's SVG drawing into what the game loads: either a zip of sprites or, for a timed
 * level, cut pictures with a JSON template that places them. BuildBoard chooses by whether the
 * root has a "things" group. TimedBoard reads the belt first, since the belt decides how clips are
 * described, then renders group by group, writing each picture as its node is made. Pictures are
 * measured in pixels and templates in units, so sizes and places are divided by TimedPixelsPerUnit
 * on the way.
 */
#include "boards/BoardBuilder.h"

#include "base/Json.h"
#include "base/Strings.h"
#include "base/Zip.h"
#include "levels/Surroundings.h"
#include "picture/ImageFiles.h"
#include "picture/Kit.h"
#include "picture/Svg.h"

#include <array>

namespace vistrel::tools {
namespace {

constexpr double TimedPixelsPerUnit = 1.5;
// In units, unlike the boxes of images, which are in pixels.
constexpr Box PlayArea{0, 0, 1080, 1440};
constexpr int TargetsOfAPlay = 6;
// The shortest side of a tap area, in units.
constexpr double SmallestTapArea = 100;
constexpr int CardWidth = 512;
constexpr int CardHeight = 448;

// Skips the runs of text between elements, which have no name, and whatever Svg counts as not
// drawn. The pointers lead into the tree of `group`, which must outlive them.
std::vector<const XmlNode*> DrawnChildren(const XmlNode& group) {
    std::vector<const XmlNode*> drawn;
    for (const XmlNode& child : group.children)
        if (!child.name.empty() && Svg::IsDrawn(child))
            drawn.push_back(&child);
    return drawn;
}

// The id becomes part of a file name and the name of a node, which is why so few characters are
// allowed.
std::string RequireId(const Svg& svg, const XmlNode& thing) {
    const std::string id = thing.Get("id");
    if (id.empty() || id.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") != id.npos)
        throw svg.Error(thing, "a thing needs an id of small letters, digits and _");
    return id;
}

Image RequireImage(const Svg& svg, const XmlNode& part) {
    Image image = svg.Render(std::array{&part});
    if (image.IsEmpty())
        throw svg.Error(part, "this draws nothing inside the view box");
    return image;
}

// BuildBoard has already looked for the "things" group, so Find's result is used unchecked. One
// archive is packed and written to two places, which therefore hold the same bytes.
void BuildThings(const fs::path& drawing, Outputs& outputs) {
    const Svg svg(drawing, 1, Svg::Shadows::Off);
    std::vector<ZipEntry> entries;
    for (const XmlNode* thing : DrawnChildren(*svg.Find("things")))
        entries.push_back({"sprites/" + RequireId(svg, *thing) + ".png", EncodePng(RequireImage(svg, *thing))});

    const std::string bundle = PackZip(entries);
    const std::string file = "publicspriteslice.vexel3d";
    outputs.Write("DefaultRes/AssetBundles/Common/" + file, bundle);
    outputs.Write("cloud/levels_bytes/" + file, bundle);
}

// Only nodes with a data-state lose their "display"; anything else that is hidden stays hidden.
void ShowHiddenStates(XmlNode& node) {
    if (node.Has("data-state"))
        node.attributes.erase("display");
    for (XmlNode& child : node.children)
        ShowHiddenStates(child);
}

// Things that wait outside the view box must be drawn too, so it is widened, and shut shells are shown.
XmlNode WithEverythingShown(XmlNode tree) {
    ShowHiddenStates(tree);
    // Adds 480 units on each side of the play area: 1080 + 960 = 2040 and 1440 + 960 = 2400. Width
    // and height equal the view box's, so a unit keeps its size.
    tree.attributes["viewBox"] = "-480 -480 2040 2400";
    tree.attributes["width"] = "2040";
    tree.attributes["height"] = "2400";
    return tree;
}

// The distance from a point to a stretch of line, not to the endless line through it. From (13, 4)
// to the stretch (0, 0)-(10, 0), `along` is 130 / 100 = 1.3, cut to 1, so the end (10, 0) is
// nearest and the result is 5. The least divisor of 1 allows both ends to be the same point, which
// gives the plain distance to it.
double Distance(Point point, Point from, Point to) {
    const double dx = to.x - from.x, dy = to.y - from.y;
    const double along = ((point.x - from.x) * dx + (point.y - from.y) * dy) / std::max(dx * dx + dy * dy, 1.0);
    const double share = std::clamp(along, 0.0, 1.0);
    return std::hypot(from.x + dx * share - point.x, from.y + dy * share - point.y);
}

// Holds the drawing twice: `scenery` with its own view box for the back, the front and the card,
// and `things` with the widened one for the wheel, the clips and the belt. Places from both go
// through the same Position, which adds no offset, so both must measure from the drawing's own
// origin.
class TimedBoard {
public:
    TimedBoard(const fs::path& drawing, Outputs& outputs)
        : name(drawing.stem()), outputs(outputs), scenery(drawing, TimedPixelsPerUnit, Svg::Shadows::Off),
          things(drawing, WithEverythingShown(ReadSvg(drawing)), TimedPixelsPerUnit, Svg::Shadows::Off) {}

    void Build() {
        // Must come first: the clip nodes and the clipping below depend on whether `belt` is
        // empty.
        ReadBelt();
        Json turning = Json::Array();
        if (const XmlNode* wheel = things.Find("wheel"))
            turning.Push(PictureNode("scenery", RequireImage(things, *wheel)));
        turning.Push(Json::Object({{"name", "clips"}, {"field", "clips"}, {"children", ClipNodes()}}));

        Json wheel = Json::Object({{"name", "wheel"}, {"field", "wheel"}, {"children", turning}});
        if (!belt.empty()) { // what waits out of sight must not hang beside the board in a wide window
            wheel.Set("size", Size(scenery.Bounds()));
            wheel.Set("RectClip", Json::Object());
        }

        Json layers = Json::Array();
        layers.Push(AroundNode());
        layers.Push(BackNode());
        layers.Push(wheel);
        // The front is optional, and an empty group counts as none, because RequireImage would
        // throw for it.
        if (const XmlNode* front = scenery.Find("front"); front && !DrawnChildren(*front).empty())
            layers.Push(PictureNode("front", RequireImage(scenery, *front)));
        layers.Push(BeltNode());
        layers.Push(Json::Object({{"name", "rings"}, {"field", "rings"}}));

        const Json board = Json::Object({{"name", "mainImage"},
                                         {"tag", "Root"},
                                         {"size", Json::Array({PlayArea.Width(), PlayArea.Height()})},
                                         {"children", layers}});
        outputs.Write("Resources/UIPrefab/Boards/" + name + ".json", board.Dump());
        WriteCard();
    }

private:
    static Point MiddleOf(const Box& pixels) {
        return {pixels.Centre().x / TimedPixelsPerUnit, pixels.Centre().y / TimedPixelsPerUnit};
    }

    // Templates measure from the middle, and upward.
    static Json Position(Point units) {
        // The play area's middle is (540, 720), so its top left corner (0, 0) becomes (-540, 720).
        return Json::Array({units.x - PlayArea.Centre().x, PlayArea.Centre().y - units.y});
    }

    // `least` is in units and raises each side by itself: 90 by 300 pixels are 60 by 200 units,
    // and a least of 100 makes that 100 by 200.
    static Json Size(const Box& pixels, double least = 0) {
        return Json::Array({std::max(pixels.Width() / TimedPixelsPerUnit, least),
                            std::max(pixels.Height() / TimedPixelsPerUnit, least)});
    }

    static Json Placed(const std::string& nodeName, const Box& pixels, const std::string& sprite) {
        return Json::Object({{"name", nodeName},
                             {"pos", Position(MiddleOf(pixels))},
                             {"size", Size(pixels)},
                             {"Image", Json::Object({{"sprite", sprite}})}});
    }

    // Gives the path by which the game knows the picture.
    std::string Write(const std::string& picture, const std::string& extension, const std::string& bytes) {
        const std::string path = "Boards/" + name + "/" + picture;
        outputs.Write("Resources/" + path + extension, bytes);
        return path;
    }

    const XmlNode& Require(const Svg& svg, const std::string& id) const {
        if (const XmlNode* group = svg.Find(id))
            return *group;
        throw svg.Error(svg.Root(), "a board needs a group with the id \"" + id + "\"");
    }

    Json PictureNode(const std::string& nodeName, const Image& image) {
        return Placed(nodeName, image.Bounds(), Write(nodeName, ".png", EncodePng(image)));
    }

    // It shows wherever the window is wider than the board.
    Json AroundNode() {
        const Box board = scenery.Bounds();
        const ZipEntry picture = MakeSurroundings("back", scenery.Render().Cropped(board));
        Json node = Placed("around", board, Write("around", ".jpg", picture.bytes));
        // Three boards wide around the same middle, so it reaches one board's width beyond either
        // side.
        node.Set("size", Json::Array({3 * board.Width() / TimedPixelsPerUnit, board.Height() / TimedPixelsPerUnit}));
        return node;
    }

    Json BackNode() {
        const Image back = RequireImage(scenery, Require(scenery, "back")).Cropped(scenery.Bounds());
        Json node = Placed("back", back.Bounds(), Write("back", ".jpg", EncodeJpeg(back)));
        node.Set("field", "back");
        return node;
    }

    // A drawing without a belt is fine and leaves `belt` empty. The points are taken as they stand
    // in the attribute, in units, so a transform on the line or its parents has no effect here.
    void ReadBelt() {
        const XmlNode* line = things.Find("belt");
        if (!line)
            return;
        const auto numbers = ParseNumbers(line->Get("points"));
        // Two points take four numbers, and an odd count would leave an x without its y.
        if (!numbers || numbers->size() < 4 || numbers->size() % 2 != 0)
            throw things.Error(*line, "the belt is a polyline of at least two points");
        for (size_t at = 0; at < numbers->size(); at += 2)
            belt.push_back({numbers->at(at), numbers->at(at + 1)});
    }

    Json BeltNode() const {
        Json points = Json::Array();
        for (const Point point : belt)
            points.Push(Json::Object({{"name", "wayPoint"}, {"pos", Position(point)}}));
        return Json::Object({{"name", "wayPoints"}, {"field", "wayPoints"}, {"children", points}});
    }

    Json ClipNodes() {
        const XmlNode& group = Require(things, "clips");
        const std::vector<const XmlNode*> clips = DrawnChildren(group);
        if (std::ssize(clips) < TargetsOfAPlay)
            throw things.Error(group, "a play needs " + std::to_string(TargetsOfAPlay) + " things");
        Json nodes = Json::Array();
        // A data-group marks a shell, which has two looks; anything else is a single picture.
        for (const XmlNode* clip : clips)
            nodes.Push(clip->Has("data-group") ? ShellNode(*clip) : ThingNode(*clip));
        return nodes;
    }

    // Shared by things and shells. The node keeps the picture's true size, while the area for taps
    // is widened to at least SmallestTapArea each way, so small things can still be hit.
    Json ClipNode(const std::string& id, const Image& image) {
        Json node = Placed(id, image.Bounds(), Write("clip_" + id, ".png", EncodePng(image)));
        node.Set("use", "SpriteClip");
        node.Set("set", Json::Object({{"raycast", Json::Object({{"size", Size(image.Bounds(), SmallestTapArea)}})}}));
        return node;
    }

    Json ThingNode(const XmlNode& thing) {
        const Image image = RequireImage(things, thing);
        Json node = ClipNode(RequireId(things, thing), image);
        if (!belt.empty()) {
            // The picture's middle stands for the thing. Index 0 means that it waits at the start,
            // and then startRun is false.
            const int next = NextWayPoint(MiddleOf(image.Bounds()));
            node.Set("SpriteClip", Json());
            node.Set("PipeliningClip", Json::Object({{"startRun", next > 0}, {"startWayIndex", next}}));
        }
        return node;
    }

    // 0 for what waits at the belt's start.
    int NextWayPoint(Point place) const {
        constexpr double WaitingReach = 60;
        // Both ends are the same point, so this is the distance to the belt's start.
        if (Distance(place, belt[0], belt[0]) < WaitingReach)
            return 0;
        // Finds the nearest stretch and gives the index of its far end. On a belt (0, 0), (500,
        // 0), (500, 500), a thing at (480, 200) is 200 from the first stretch and 20 from the
        // second, so it gets 2. Between equally near stretches the earlier wins. ReadBelt's two
        // points at least make index 1 valid.
        size_t nearest = 1;
        for (size_t at = 2; at < belt.size(); ++at)
            if (Distance(place, belt[at - 1], belt[at]) < Distance(place, belt[nearest - 1], belt[nearest]))
                nearest = at;
        return static_cast<int>(nearest);
    }

    // The first child with this state wins. A look with display="none" is found because
    // ShowHiddenStates has removed that attribute from `things`.
    Image StateOf(const XmlNode& shell, const std::string& state) const {
        for (const XmlNode* look : DrawnChildren(shell))
            if (look->Get("data-state") == state)
                return RequireImage(things, *look);
        throw things.Error(shell, "a shell needs a child with data-state=\"" + state + "\"");
    }

    // Both looks get one box, so that they can share a node.
    Json ShellNode(const XmlNode& shell) {
        const std::string id = RequireId(things, shell);
        const Image open = StateOf(shell, "open"), closed = StateOf(shell, "closed");
        const Box box = open.Bounds().Union(closed.Bounds());
        // Read before ClipNode, so that a shell with a bad group is refused before its pictures
        // are written.
        const std::optional<int> group = ParseInt(shell.Get("data-group"));
        if (!group)
            throw things.Error(shell, "data-group must be a whole number");

        Json node = ClipNode(id, open.Cropped(box));
        // The "shut_" prefix keeps this picture apart from the open look, which ClipNode writes as
        // "clip_" and the same id.
        const std::string shut = Write("shut_" + id, ".png", EncodePng(closed.Cropped(box)));
        node.Set("SpriteClip", Json());
        node.Set("SpriteClipAnmaiton", Json::Object({{"groupID", *group}, {"closeSprite", shut}}));
        return node;
    }

    void WriteCard() {
        // The card is a strip of the board's full width from its middle: 1620 pixels wide, 1620 *
        // 448 / 512 = 1417 high, starting at (2160 - 1417) / 2 = 371. The multiplication has to
        // come first, as CardHeight / CardWidth is 0 in whole numbers.
        const int width = Round(PlayArea.Width() * TimedPixelsPerUnit), height = width * CardHeight / CardWidth;
        const int top = (Round(PlayArea.Height() * TimedPixelsPerUnit) - height) / 2;
        const Image middle = scenery.Render().Cropped({0, top, width, top + height});
        Write("card", ".jpg", EncodeJpeg(middle.Resized(CardWidth, CardHeight)));
    }

    const std::string name;
    Outputs& outputs;
    const Svg scenery;
    const Svg things;
    std::vector<Point> belt;
};

// Looks at the root's direct children only; a group "things" deeper down leaves the drawing a
// timed board.
bool HoldsThings(const XmlNode& root) {
    return std::ranges::any_of(root.children, [](const XmlNode& child) { return child.Get("id") == "things"; });
}

} // namespace

void BuildBoard(const fs::path& drawing, Outputs& outputs) {
    if (HoldsThings(ReadSvg(drawing)))
        BuildThings(drawing, outputs);
    else
        TimedBoard(drawing, outputs).Build();
}

} // namespace vistrel::tools

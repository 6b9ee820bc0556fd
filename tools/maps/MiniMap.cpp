/*
 * Reads one mini-map from its group in the drawing and its section in the map's script, and yields
 * the game's record together with the nodes that are targets. An element whose id occurs as a word
 * in the section is an object of its own; the others are scenery. Read measures the objects, hands
 * them to ReadChains, and then walks the elements in drawing order, adding children and characters
 * whose count gives the next order. The pictures go to the map's cutter, and the stamps to
 * map.miniMaps, from which PreviewMap draws them.
 */
#include "base/Strings.h"
#include "maps/Chains.h"
#include "maps/Map.h"

#include <set>

namespace vistrel::tools {
namespace {

// The background is seen at this density, and it is large.
constexpr double BackgroundDensity = 1;

// Gathers the words of a sentence and of those below it, at whatever depth. Verbs and ids are not
// told apart, so a node whose id equals any word of the section counts as an object.
void CollectWords(const Sentence& sentence, std::set<std::string>& words) {
    for (const std::string& word : SplitAtAny(sentence.text, " \t:;,"))
        words.insert(word);
    for (const Sentence& line : sentence.below)
        CollectWords(line, words);
}

class MiniMapReader {
public:
    // The reader keeps references to the map and the group, so both must outlive it. Looking up
    // the level in map.miniMaps creates its list of stamps when there is none yet.
    MiniMapReader(Map& map, const XmlNode& group, int level)
        : map(map), group(group), name(Concat("mini", level)), shown(map.miniMaps[level]),
          section(map.Section(Concat("mini ", level))) {
        if (!section)
            throw map.drawing.Error(group,
                                    Concat(ScriptOfMap(map.file).filename().string(), " has no \"mini ", level, "\""));
        for (const Sentence& line : section->below)
            CollectWords(line, words);
    }

    MiniMap Read() {
        const std::vector<Element> elements = map.drawing.Flatten(
            group, Layer::Things, [&](const XmlNode& node, const XmlNode&) { return IsObject(node); });
        const auto isObject = [&](const Element& element) { return IsObject(element.Source()); };
        // Comes before ReadChains, which needs the places. The looks, animations and targets that
        // AddObject asks for later are not set in this class, but by ReadChains.
        for (const Element& element : elements)
            if (isObject(element))
                Measure(element);
        const Json chains = ReadChains(*section, objects);

        // What precedes the first object becomes the background. With elements a, b, cat, c, d,
        // dog, where cat and dog are objects, a and b are the background, c and d are drawn
        // together as one child, and cat and dog are added singly.
        auto next = std::ranges::find_if(elements, isObject);
        AddBackground({elements.begin(), next});
        // A run's name carries the number of children so far, which grows with each child, so no
        // two runs share a name.
        while (next != elements.end()) {
            const auto end = isObject(*next) ? next + 1 : std::find_if(next, elements.end(), isObject);
            if (isObject(*next))
                AddObject(*next);
            else
                AddChild(Concat(name, "_", children.size()), Draw({next, end}), next->Source());
            next = end;
        }

        std::vector<const XmlNode*> targets;
        for (const Element& element : elements)
            if (isObject(element) && objects.at(element.Source().Get("id")).isTarget)
                targets.push_back(&element.Source());
        if (targets.empty())
            throw section->Error("the mini-map has no target");
        return {Json::Object({{"EnterChildName", group.Get("data-entrance")},
                              {"PrefabPath", name},
                              {"BGChildName", name + "_bg"},
                              {"BGResName", name + "_bg"},
                              {"Children", children},
                              {"SpineObjList", characters},
                              {"MiniDatas", chains}}),
                targets};
    }

private:
    bool IsObject(const XmlNode& node) const { return words.contains(node.Get("id")); }
    // Orders run on through children and characters together, from 1 for the background. Ask
    // before appending the new one, or a number is skipped.
    int NextOrder() const { return static_cast<int>(children.size() + characters.size()) + 1; }

    // The trimmed image keeps its place in its bounds, so its pixel coordinates divided by
    // SpriteDensity are still units of the mini-map.
    Image Draw(std::span<const Element> elements) const {
        return map.drawing.Frame(Drawing::Join(elements), Map::SpriteDensity)->Render().Trimmed();
    }

    // Keeps the picture for AddObject and finds the object's place. That is the middle of its
    // picture, unless data-pivot replaces it; for a played character, the node's origin replaces
    // both.
    void Measure(const Element& element) {
        const XmlNode& node = element.Source();
        const Image& image = images[node.Get("id")] = Draw({&element, 1});
        const Point pixel = image.Bounds().Centre(), middle{pixel.x / Map::SpriteDensity, pixel.y / Map::SpriteDensity};
        if (image.IsEmpty() || !MiniMapBounds.Contains(middle.x, middle.y))
            throw map.drawing.Error(node, "an object must be seen within the mini-map's 1000 x 1200");
        MiniObject& object = objects[node.Get("id")] = {middle, middle};
        // The attribute's presence is enough; its value is not read.
        object.startsHidden = node.Has("data-hidden");
        if (const std::vector<double> pivot = map.drawing.Numbers(node, "data-pivot", 2); !pivot.empty())
            object.place = {pivot[0], pivot[1]};
        if (IsPlayed(node.Get("id"))) {
            object.place = {element.toUnits.x0, element.toUnits.y0};
            // A negative horizontal scale means that the drawing shows the character flipped.
            object.isMirrored = element.toUnits.xx < 0;
        }
    }

    // A character's node is at its foot, which the chains must know before they are read.
    bool IsPlayed(const std::string& id) const {
        for (const Sentence& line : section->below) {
            const Sentence chain = line.Unfolded();
            // With a single word after play, the chain's first word is the character; with more,
            // it is the word after play. In a chain that begins with cat, "play wave" is about
            // cat, and "play dog wave" about dog.
            for (const Sentence& step : chain.below)
                if (Words verb(step); verb.Take("play") && (verb.Peek(1).empty() ? Words(chain) : verb).Peek() == id)
                    return true;
        }
        return false;
    }

    // Registers a picture with the cutter, the map's sprites, the stamps to show and the children.
    // The matrix has no offset, because the image's bounds already say where it lies; it just
    // turns pixels into units.
    void AddChild(const std::string& id, Image image, const XmlNode& source, bool isShown = true,
                  Cutter::Kind kind = Cutter::Kind::Sprite, double density = Map::SpriteDensity) {
        const int picture = map.cutter.AddPicture(std::move(image), &source, kind);
        const Stamp stamp{picture, NextOrder(), {1 / density, 0, 0, 1 / density, 0, 0}, &source};
        map.AddSprite(id, picture);
        shown.push_back(stamp);
        children.push_back(map.Record({id, stamp}, id, Map::Type::Normal, MiniMapBounds.Centre()));
        // A child that starts hidden still has its stamp in shown, so the preview draws it.
        children.back().Set("IsShow", isShown);
    }

    void AddBackground(std::span<const Element> elements) {
        if (elements.empty())
            throw map.drawing.Error(group, "a mini-map begins with its background");
        // Framed by MiniMapBounds and not trimmed, so that it covers the whole mini-map. As a
        // Page, it is left alone by AddApart and gets a page to itself in Pack.
        AddChild(name + "_bg", map.drawing.Frame(Drawing::Join(elements), BackgroundDensity, MiniMapBounds)->Render(),
                 group, true, Cutter::Kind::Page, BackgroundDensity);
    }

    // A sprite lies around its node, so it gets as much room on either side of that.
    Image Centred(const std::string& id, Point place) const {
        const Image& image = images.at(id);
        const Box& box = image.Bounds();
        const int x = Round(place.x * Map::SpriteDensity), y = Round(place.y * Map::SpriteDensity);
        // The box is mirrored through the place and joined with itself. A picture from 10 to 30
        // with its place at 15 is mirrored to 0 to 20, so the crop runs from 0 to 30, with 15 in
        // the middle.
        return image.Cropped(box.Union({2 * x - box.right, 2 * y - box.bottom, 2 * x - box.left, 2 * y - box.top}));
    }

    void AddObject(const Element& element) {
        const XmlNode& node = element.Source();
        const std::string id = node.Get("id");
        const MiniObject& object = objects.at(id);
        if (!object.lookOf.empty()) {
            // Another look is just a sprite, with no child, stamp or order. It is centred on the
            // place of the object whose look it is, so that both sprites have the same point in
            // their middle.
            map.AddSprite(id, map.cutter.AddPicture(Centred(id, objects.at(object.lookOf).place), &node));
        } else if (!object.animations.empty()) {
            AddCharacter(element, object);
        } else {
            AddChild(id, Centred(id, object.place), node, !object.startsHidden);
            if (object.isTarget)
                map.AddIcon(id, Drawing::Join({&element, 1}), images.at(id).Bounds().LongerSide() / Map::SpriteDensity,
                            node);
        }
    }

    void AddCharacter(const Element& element, const MiniObject& object) {
        if (object.startsHidden)
            throw map.drawing.Error(element.Source(), "a character cannot start hidden");
        Character character = map.AddCharacter(element, object.animations, MiniMapBounds.Centre());
        // The record goes on with its first skeleton alone. Its Layer and the order of the stamp
        // at rest are one number, so the record and the preview stack the character alike.
        Json skeleton = character.record["AnimationConfigs"].At(0);
        skeleton.Set("Layer", character.atRest.order = NextOrder());
        character.record.Set("AnimationConfigs", Json::Array{skeleton});
        character.record.Set("ResName", element.Source().Get("id"));
        characters.push_back(character.record);
        shown.push_back(character.atRest);
    }

    Map& map;
    const XmlNode& group;
    const std::string name;
    std::vector<Stamp>& shown;
    const Sentence* section;
    std::set<std::string> words;
    MiniObjects objects;
    std::map<std::string, Image> images;
    Json::Array children, characters;
};

} // namespace

MiniMap ReadMiniMap(Map& map, const XmlNode& group, int level) {
    MiniMap mini;
    // Sprites added while this runs become Apart, so Pack keeps them off the pages of the other
    // sprites. AddApart hands no result back, hence the assignment from within.
    map.cutter.AddApart([&] { mini = MiniMapReader(map, group, level).Read(); });
    return mini;
}

} // namespace vistrel::tools

/*
 * Cuts the drawing of a scene into clips that can move and pictures of the scenery between them,
 * sorted into rooms and layers in drawing order. First the script tells which ids it mentions and
 * which elements are rooms or skeletons; then the drawing is split by these. A clip is finished
 * after its children, as its whole picture and box take in theirs. Endless animations follow once
 * the tree is complete. Clips point to one another and layers point to clips, so scene.clips must
 * not move its elements when it grows.
 */
#include "scenes/Drawing.h"

#include "base/Strings.h"
#include "levels/Animation.h"
#include "picture/ImageFiles.h"
#include "picture/Pieces.h"
#include "scenes/Results.h"
#include "skeletons/Figure.h"

#include <set>

namespace vistrel::tools {
namespace {

using Kind = SceneClip::Kind;

// These numbers are written out as loopType, so their order counts.
enum LoopType { Restart, Yoyo, Incremental };

void CollectWords(std::span<const Sentence> sentences, std::set<std::string>& all) {
    for (const Sentence& sentence : sentences) {
        // Takes in all words, not just ids: "move door, key" gives move, door and key. Elements
        // are matched against them by id, so one with the id "move" would count as mentioned too.
        const std::vector<std::string> words = SplitAtAny(sentence.text, " \t,:;");
        all.insert(words.begin(), words.end());
        // Below these stand hints and key frames.
        if (!words.empty() && words[0] != "goal" && words[0] != "text" && words[0] != "skeleton")
            CollectWords(sentence.below, all);
    }
}

class DrawingCutter {
public:
    DrawingCutter(const Svg& svg, std::span<const Sentence> script, Scene& scene) : svg(svg), scene(scene) {
        CollectWords(script, mentioned);
        // Without a line "added" the search stops at the end of the script, so all words are
        // published and no clip counts as new.
        const auto added = std::ranges::find(script, "added", &Sentence::text);
        CollectWords({script.begin(), added}, published);
        for (const Sentence& sentence : script) {
            if (sentence.text.starts_with("rooms "))
                ReadRooms(Words(sentence));
            if (sentence.text.starts_with("skeleton "))
                ReadSkeleton(Words(sentence));
        }
    }

    void Cut() {
        scene.bounds = svg.Bounds();
        if (roomElements.empty()) {
            scene.rooms.emplace_back();
            return CutRoom(SplitIntoPieces(svg.Root(), IsClip()), 0);
        }
        const auto isRoom = [&](const XmlNode& node) { return std::ranges::count(roomElements, &node) > 0; };
        // ReadRooms adds to both lists together, so an index means the same room in each, provided
        // that scene.rooms was empty before.
        for (size_t room = 0; room < roomElements.size(); ++room)
            CutRoom(SplitIntoPieces(*roomElements[room], IsClip()), static_cast<int>(room));

        // Rooms are split off here just to be dropped again, which leaves what is drawn outside
        // them. With two rooms, 0 and 1, the rest becomes room 2.
        std::vector<Piece> outside =
            SplitIntoPieces(svg.Root(), [&](const XmlNode& node) { return isRoom(node) || IsClip()(node); });
        std::erase_if(outside, [&](const Piece& piece) { return piece.chosen && isRoom(*piece.chosen); });
        if (!outside.empty()) {
            scene.rooms.push_back({.isEverywhere = true});
            CutRoom(outside, static_cast<int>(roomElements.size()));
        }
    }

private:
    std::function<bool(const XmlNode&)> IsClip() const {
        return [this](const XmlNode& node) { return node.Has("data-animate") || mentioned.contains(node.Get("id")); };
    }

    const XmlNode& Element(Words& words) const {
        const std::string id = words.Word("an id");
        if (const XmlNode* element = svg.Find(id))
            return *element;
        throw words.Error("nothing in the drawing has the id \"" + id + "\"");
    }

    void ReadRooms(Words words) {
        words.Expect("rooms");
        do {
            roomElements.push_back(&Element(words));
            scene.rooms.push_back({.name = roomElements.back()->Get("id")});
        } while (words.Take(","));
        words.ExpectEnd();
    }

    void ReadSkeleton(Words words) {
        words.Expect("skeleton");
        skeletons[&Element(words)] = &words.Source();
    }

    void CutRoom(const std::vector<Piece>& pieces, int room) {
        for (const Piece& piece : pieces) {
            SceneRoom::Layer layer;
            if (piece.chosen) {
                layer.clip = &CutClip(*piece.chosen, nullptr, room);
                AddEndlessAnimations(*layer.clip);
            } else {
                layer.scenery = svg.Render(piece.between);
            }
            scene.rooms[room].layers.push_back(std::move(layer));
        }
    }

    SceneClip& AddClip(Kind kind, const std::string& id, SceneClip* parent, int room) {
        // The count of clips so far keeps unnamed ones apart: if the fifth clip has no id, it is
        // scenery-4.
        const std::string name = id.empty() ? "scenery-" + std::to_string(scene.clips.size()) : id;
        SceneClip& clip = scene.clips.emplace_back(SceneClip{.kind = kind, .name = name, .room = room});
        clip.parent = parent;
        if (parent) {
            // Has to come before push_back, or back() would be the clip itself. CutClip sets its
            // own value for a named clip, so this one lasts for scenery, which counts as an
            // addition if its parent or the sibling just before it does.
            clip.isAddition = parent->isAddition || (!parent->children.empty() && parent->children.back()->isAddition);
            parent->children.push_back(&clip);
        }
        return clip;
    }

    SceneClip& CutClip(const XmlNode& element, SceneClip* parent, int room) {
        SceneClip& clip = AddClip(Kind::Named, element.Get("id"), parent, room);
        clip.element = &element;
        clip.isNewToScript = mentioned.contains(clip.name) && !published.contains(clip.name);
        // An animated element is a clip even if no script mentions it, so it is not an addition.
        clip.isAddition = clip.isNewToScript && !element.Has("data-animate");
        // A skeleton is built as one figure, so its inside is not cut into clips. Place must run
        // before AddSkeleton, which needs the pivot and the box.
        if (const auto skeleton = skeletons.find(&element); skeleton != skeletons.end()) {
            const Figure figure(svg, element, 1);
            clip.whole = figure.AtRest();
            Place(clip);
            AddSkeleton(clip, figure, *skeleton->second);
            return clip;
        }

        // For a shape, a door and another shape, the first shape becomes the clip's own picture,
        // the door a child, and the last shape a scenery child in front of the door.
        for (const Piece& piece : SplitIntoPieces(element, IsClip())) {
            if (piece.chosen) {
                CutClip(*piece.chosen, &clip, room);
            } else if (Image image = svg.Render(piece.between); clip.children.empty()) {
                clip.picture = std::move(image);
            } else if (!image.IsEmpty()) {
                // Scenery has no element that Place could measure or name in an error, so an empty
                // image must not get here.
                SceneClip& front = AddClip(Kind::Scenery, "", &clip, room);
                front.whole = front.picture = std::move(image);
                Place(front);
            }
        }
        // The box spans the picture and the children together, so that a child that sticks out is
        // not cut off when it is drawn into the whole.
        Box box = clip.picture.Bounds();
        for (const SceneClip* child : clip.children)
            box = box.Union(child->whole.Bounds());
        clip.whole = clip.picture.Cropped(box);
        for (const SceneClip* child : clip.children)
            clip.whole.Draw(child->whole);
        Place(clip);
        return clip;
    }

    void Place(SceneClip& clip) const {
        clip.box = clip.whole.Bounds();
        // A shape without paint is a place to touch, or to move to.
        if (clip.box.IsEmpty())
            clip.box = svg.Measure(std::span(&clip.element, 1))[0];
        if (clip.box.IsEmpty())
            throw svg.Error(*clip.element,
                            "\"" + clip.name + "\" draws nothing; for an unseen place use fill=\"#0000\"");
        // This is a start; AddSkeleton and AddEndlessAnimations widen it for the motion.
        clip.reach = clip.box;
        // The centre is the default. data-hinge gives a point instead, and data-pivot a share of
        // the box, so 0.5 and 0.5 mean the centre again. With both given, data-pivot wins, as it
        // is read last.
        clip.pivot = clip.box.Centre();
        if (clip.element && clip.element->Has("data-hinge"))
            clip.pivot = ReadPoint(svg, *clip.element, "data-hinge");
        if (clip.element && clip.element->Has("data-pivot")) {
            const auto share = ParseNumbers(clip.element->Get("data-pivot"));
            if (!share || share->size() != 2)
                throw svg.Error(*clip.element, "data-pivot must be two numbers");
            clip.pivot = clip.box.PointAt({share->at(0), share->at(1)});
        }
    }

    void AddSkeleton(SceneClip& clip, const Figure& figure, const Sentence& sentence) {
        const Figure::Built built = figure.Build(clip.pivot, sentence.below, scene.contentFolder / "motions");
        // The dialect settles the name of the data file: a clip "hero" gives hero_ske.json or
        // hero_SkeletonData.json.
        const bool isArmature = scene.dialect.skeletonType == scenes::AnimType::Armature;
        scene.files.push_back({clip.name + (isArmature ? "_ske.json" : "_SkeletonData.json"), built.data.Dump()});
        scene.files.push_back({"sprites/" + clip.name + "_tex.png", EncodePng(built.sheet)});
        // Leaves room for limbs that swing out of the resting box: one of 90 by 60 is grown by 30.
        clip.reach = clip.box.Grown(std::max(clip.box.Width(), clip.box.Height()) / 3);

        Words words(sentence);
        words.Expect("skeleton " + clip.name);
        const std::string first = words.Take("plays") ? words.Word("an animation") : "";
        words.ExpectEnd();
        for (const Json& animation : built.data["animations"].Items()) {
            const std::string name = animation["name"].AsString();
            const int id = static_cast<int>(clip.animations.size());
            // Zero times means without end, and is written as -1.
            const bool loops = animation["times"].AsInt() == 0;
            clip.skeletonAnimations[name] = {id, animation["seconds"].AsDouble()};
            Json entry = Json::Object({{"animType", static_cast<int>(scene.dialect.skeletonType)},
                                       {"animID", id},
                                       {"autoPlay", name == first},
                                       {"autoKill", false},
                                       {"loops", loops ? -1 : 1},
                                       {"configNum", ""},
                                       {"animationRes", clip.name},
                                       {"animationName", name}});
            entry.Overlay(*Json::Parse(isArmature ? R"({"startDelayTime": 0.0, "endDelayTime": 0.0})"
                                                  : R"({"flipX": false, "flipY": false, "animAnchoredPosX": 0.0,
                                                        "animAnchoredPosY": 0.0, "animScale": 1.0})"));
            clip.animations.push_back(entry);
        }
        // Can be checked only now that the names of all animations are known.
        if (!first.empty() && !clip.skeletonAnimations.contains(first))
            throw words.Error("the skeleton has no animation \"" + first + "\"");
    }

    // After the whole clip is cut, since a position counts from the parent.
    void AddEndlessAnimations(SceneClip& clip) {
        for (SceneClip* child : clip.children)
            AddEndlessAnimations(*child);
        if (!clip.element || !clip.element->Has("data-animate"))
            return;
        // ParseAnimations and WriteEndless report faults as invalid_argument, which knows no place
        // in the drawing; the element is added here.
        try {
            const std::vector<Animation> animations = ParseAnimations(clip.element->Get("data-animate"));
            clip.reach = clip.reach.Union(SweptBounds(clip.box, clip.pivot, animations, 1));
            for (const Animation& animation : animations) {
                // Noted before the push, while the count is still the index of the new entry.
                // WriteEndless takes the same count as animID.
                clip.endlessAnimations.push_back(static_cast<int>(clip.animations.size()));
                clip.animations.push_back(WriteEndless(clip, animation));
            }
        } catch (const std::invalid_argument& fault) {
            throw svg.Error(*clip.element, std::string("data-animate: ") + fault.what());
        }
    }

    // Here an animation starts from the clip's own values.
    Json WriteEndless(SceneClip& clip, const Animation& animation) const {
        Json entry = Json::Object({{"animType", static_cast<int>(animation.kind)},
                                   {"animID", clip.animations.size()},
                                   {"autoPlay", true},
                                   {"autoKill", false},
                                   {"duration", animation.seconds},
                                   {"startDelayTime", animation.wait},
                                   {"endDelayTime", animation.rest},
                                   {"curve", animation.ease},
                                   {"loopType", static_cast<int>(animation.yoyo ? Yoyo : Restart)},
                                   {"loops", -1}});
        const auto moved = [&](Point offset) { return Point{clip.pivot.x + offset.x, clip.pivot.y + offset.y}; };
        switch (animation.kind) {
        case Animation::Kind::Move:
            return entry.Set("endPos", script::Vector(scene.PositionOf(clip, moved(animation.offsets[0]))));
        case Animation::Kind::Rotate:
            // The clip itself takes on the starting value, as the entry holds just the end. Scale
            // and opacity are treated alike.
            clip.angle = animation.from;
            if (!animation.IsFullTurn())
                return entry.Set("endRotate", script::Vector({}, -animation.to));
            // The game turns the short way, which for a whole turn is not at all; thirds that add up go round.
            entry.Set("duration", animation.seconds / 3).Set("loopType", static_cast<int>(Incremental));
            // A turn from 0 to 360 in 6 seconds becomes steps of 120 in 2 seconds each, written as
            // -120.
            return entry.Set("endRotate", script::Vector({}, -std::lerp(animation.from, animation.to, 1.0 / 3)));
        case Animation::Kind::Scale:
            clip.scale = animation.from;
            return entry.Set("endScale", script::Vector({animation.to, animation.to}, 1));
        case Animation::Kind::Color:
            clip.opacity = animation.from;
            return entry.Set("endColor", script::Opacity(animation.to));
        case Animation::Kind::Path: {
            std::vector<Point> places;
            std::ranges::transform(animation.offsets, std::back_inserter(places), moved);
            return entry.Set("closePath", animation.closed).Set("wayPoints", scene.WayPoints(clip, places));
        }
        default:
            break;
        }
        // Reached by kinds without a case above; AddEndlessAnimations turns it into an error at
        // the element.
        throw std::invalid_argument("in a scene, frames are drawn and then flipped through by the script");
    }

    const Svg& svg;
    Scene& scene;
    std::set<std::string> mentioned;
    std::set<std::string> published; // of these, what does not only stand below "added"
    std::vector<const XmlNode*> roomElements;
    std::map<const XmlNode*, const Sentence*> skeletons;
};

} // namespace

// The caller must have set scene.dialect and scene.contentFolder, as skeletons are built by them.
void CutDrawing(const Svg& svg, std::span<const Sentence> script, Scene& scene) {
    DrawingCutter(svg, script, scene).Cut();
}

} // namespace vistrel::tools

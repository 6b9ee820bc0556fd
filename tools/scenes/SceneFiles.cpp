/*
 * Reads a drawing and its script into a Scene, and turns a Scene into the entries of a bundle.
 * ReadScene cuts the drawing, lets the script work on the clips and checks the goals. SceneFiles
 * then has SceneWriter write sprites and page records, and adds icons, texts, skeletons and
 * sounds, which Pack zips together with the configuration. Writing changes the scene, as boxes
 * grow and helpers get their places, so code that runs afterwards sees the new boxes.
 */
#include "scenes/SceneFiles.h"

#include "base/Files.h"
#include "levels/Scenery.h"
#include "levels/Surroundings.h"
#include "picture/ImageFiles.h"
#include "picture/Staging.h"
#include "scenes/Drawing.h"
#include "scenes/SceneBuilder.h"
#include "scenes/Script.h"
#include "sound/SoundBuilder.h"

namespace vistrel::tools {
namespace {

using Kind = SceneClip::Kind;

constexpr int SmallestTapSide = 90;
constexpr int LargestIconSide = 160;

// The folder "content", or whatever stands for it: levels lie two folders below it.
fs::path ContentFolderOf(const fs::path& drawing) {
    // Worked out from the text of the path alone: content/levels/decode/5.svg gives content/.
    return (drawing.parent_path() / ".." / "..").lexically_normal();
}

// The sounds lie in a folder named like the drawing without its extension: decode/5 for
// decode/5.svg.
fs::path SoundFolderOf(fs::path drawing) {
    return drawing.replace_extension();
}

// Adds the same on opposite sides, so that the middle, from which children are placed, stays put.
// A box from 0 to 10 that has to hold -2 to 15 grows by 5 each way, to -5 and 15. It never
// shrinks.
void GrowEvenly(Box& box, const Box& toHold) {
    const int x = std::max({0, box.left - toHold.left, toHold.right - box.right});
    const int y = std::max({0, box.top - toHold.top, toHold.bottom - box.bottom});
    box = {box.left - x, box.top - y, box.right + x, box.bottom + y};
}

// Wherever the clip or anything in it may be seen.
Box FullReach(const SceneClip& clip) {
    Box reach = clip.reach;
    const auto [left, top, right, bottom] = clip.box;
    for (const SceneClip* child : clip.children) {
        const Box own = FullReach(*child);
        // A child goes along with its parent, so each side is pushed out by as much as the
        // parent's reach exceeds its box there. With the box at 100, the reach at 70 and the
        // child's own left at 110, the left side becomes 110 + 70 - 100 = 80.
        reach = reach.Union({own.left + clip.reach.left - left, own.top + clip.reach.top - top,
                             own.right + clip.reach.right - right, own.bottom + clip.reach.bottom - bottom});
    }
    return reach;
}

void CheckGoals(const Scene& scene, const fs::path& script) {
    const Point middle = scene.bounds.Centre();
    const Box seen = scene.dialect.alwaysSeen.Moved(Round(middle.x), Round(middle.y));
    if (scene.goals.empty() || scene.solution.IsNull())
        throw ContentError(script, 0, "a scene needs goals and a solution");
    // Only the middle of a goal's box has to be in view. A scene that scrolls is exempt, and so is
    // a game whose alwaysSeen is empty.
    for (const SceneClip* goal : scene.goals)
        if (scene.scrollInfo.IsNull() && !seen.IsEmpty() && !seen.Contains(goal->box.Centre().x, goal->box.Centre().y))
            throw ContentError(script, 0, "the goal \"" + goal->name + "\" lies where a small screen does not show it");
}

// Pictures go straight into entries, while the records are returned or collected as Json. One
// writer has to serve the whole scene, because sceneryCount runs on from page to page and keeps
// the sprite names of the pieces apart.
class SceneWriter {
public:
    SceneWriter(Scene& scene, std::vector<ZipEntry>& entries) : scene(scene), entries(entries) {}

    Json WriteConfig() {
        // The window frames the page that it builds last, so the one without a picture comes first.
        std::vector<int> order;
        // Rooms 0 and 1 with a room 2 that is everywhere are thus written as 2, 0, 1. The ids of
        // the pages remain the indices in scene.rooms.
        for (int room = 0; room < std::ssize(scene.rooms); ++room)
            order.insert(scene.rooms[room].isEverywhere ? order.begin() : order.end(), room);
        Json::Array pages;
        for (const int room : order)
            pages.push_back(WritePage(room, room == order.back()));

        // The configuration has one of three forms: an object with the scrolling and the pages, a
        // single bare page, or a list of pages.
        if (!scene.scrollInfo.IsNull())
            return Json::Object({{"scrollInfo", scene.scrollInfo}, {"pages", pages}});
        return pages.size() == 1 ? pages[0] : pages;
    }

    void AddIcon(const SceneClip& goal) {
        const Image icon = (goal.icon ? goal.icon : &goal)->whole;
        // Scales down but never up: 400 by 200 gets the factor 160 / 400 = 0.4 and becomes 160 by
        // 80. The lower limit of 1 below keeps a very thin icon from losing a side.
        const double scale = std::min(1.0, 1.0 * LargestIconSide / std::max(icon.Width(), icon.Height()));
        AddPicture(goal.name + "-d",
                   icon.Resized(std::max(Round(icon.Width() * scale), 1), std::max(Round(icon.Height() * scale), 1)));
    }

private:
    void AddPicture(const std::string& name, const Image& image) {
        entries.push_back({"sprites/" + name + ".png", EncodePng(image)});
    }

    // Goes through the layers from back to front. Scenery is painted into the one picture of the
    // page, except where it lies over a clip written before it: there it becomes a clip of its
    // own, or the clip would cover it.
    Json WritePage(int index, bool isLast) {
        const SceneRoom& room = scene.rooms[index];
        Json::Array clips;
        Image picture(room.isEverywhere ? Box{} : scene.bounds, {0, 0, 0, 255});
        std::vector<Box> zones;
        for (const SceneRoom::Layer& layer : room.layers) {
            if (layer.clip && layer.clip->kind != Kind::Frame) {
                WriteClip(*layer.clip, clips);
                // Only layers after this one are cut by the zone, since what lies behind the clip
                // can stay in the picture.
                AddZone(zones, FullReach(*layer.clip).Intersection(scene.bounds));
            }
            Image rest = layer.scenery;
            // A room that is everywhere has no picture to paint into, so the whole screen counts
            // as its zone and its scenery turns into clips.
            for (const Box& zone : room.isEverywhere ? std::vector{scene.bounds} : zones) {
                Image piece = rest.Cropped(zone.Intersection(rest.Bounds())).Trimmed();
                // What is too faint to notice is not worth a clip and stays in the rest.
                if (piece.InkBounds(NoticeableAlpha).IsEmpty())
                    continue;
                // Needs the piece, so it must come before the move in the next line.
                TakeOut(piece, rest);
                WriteScenery(std::move(piece), clips);
            }
            picture.Draw(rest);
        }
        // Helpers without a parent are in no layer and are written here: first those of this room,
        // then, on the last page alone, those of all rooms that are marked builtLast. Helpers with
        // a parent are left to its list of children.
        for (const bool last : {false, true})
            for (SceneClip& clip : scene.clips)
                if (clip.kind == Kind::Helper && !clip.parent && clip.builtLast == last &&
                    (last ? isLast : clip.room == index))
                    WriteClip(clip, clips);

        const std::string mainName = room.isEverywhere ? "" : "main-" + std::to_string(index);
        if (!room.isEverywhere) {
            entries.push_back({"sprites/" + mainName + ".jpg", EncodeJpeg(picture)});
            // Drawn afresh with DrawRoom, because picture lacks the clips and the pieces that were
            // cut out.
            entries.push_back(MakeSurroundings("sprites/" + mainName, DrawRoom(scene, index, false)));
        }
        Json page = Json::Object({{"mainWidth", 1.0 * picture.Width()},
                                  {"mainHeight", 1.0 * picture.Height()},
                                  {"mainName", mainName},
                                  {"clipInfos", clips}});
        const bool isOpen = index == 0 || room.isEverywhere;
        // A single page that does not scroll goes without this. Of several, the first room and
        // those that are everywhere begin open, the others inactive and with alpha 0.
        if (scene.rooms.size() > 1 || !scene.scrollInfo.IsNull())
            page.Set("pageInfo", Json::Object({{"id", index},
                                               {"oriPos", Json::Array{0.0, 0.0}},
                                               {"oriScale", 1.0},
                                               {"oriAlpha", isOpen ? 1.0 : 0.0},
                                               {"isActive", isOpen}}));
        return page;
    }

    // Makes a clip that lasts for this call only. Its id stays 0, so WriteClip gives it no
    // trigger.
    void WriteScenery(Image piece, Json::Array& clips) {
        SceneClip clip{.kind = Kind::Scenery, .name = "front-" + std::to_string(++sceneryCount)};
        clip.box = piece.Bounds();
        clip.pivot = clip.box.Centre();
        clip.picture = std::move(piece);
        WriteClip(clip, clips);
    }

    // The clip and its frames are all cropped to the same box, so that a frame fits exactly where
    // the clip's picture was. Hence the box must have its final size before the first picture is
    // added.
    void WritePictures(SceneClip& clip) {
        if (clip.takesTaps)
            GrowEvenly(clip.box, Box::Around(clip.box.Centre()).Grown(SmallestTapSide / 2));
        for (const SceneClip* frame : clip.frames)
            GrowEvenly(clip.box, frame->box);
        // Frames are taken with their children painted in, since WriteClip skips a frame and
        // whatever is below it. The clip itself goes without them, as its children get records of
        // their own.
        for (const SceneClip* frame : clip.frames)
            AddPicture(clip.name + "-" + frame->name, frame->whole.Cropped(clip.box));
        // Without any picture a clip would be drawn as a plain colour.
        AddPicture(clip.name, clip.picture.IsEmpty() ? Image({0, 0, 2, 2}) : clip.picture.Cropped(clip.box));
    }

    // Appends the clip's record and then those of its children, so a parent stands before them.
    // The box has to be settled first, because size and pivot are computed from it.
    void WriteClip(SceneClip& clip, Json::Array& clips) {
        if (clip.kind == Kind::Frame)
            return;
        const bool isHelper = clip.kind == Kind::Helper;
        // Without a parent a helper is put in the middle of the screen, which makes its position
        // 0, 0. With one it keeps its pivot.
        if (isHelper)
            clip.box = Box::Around(clip.pivot = clip.parent ? clip.pivot : scene.bounds.Centre());
        else
            WritePictures(clip);

        const Point position = scene.PositionOf(clip, clip.pivot);
        // The pivot is a fraction of the box, counted from the left and from the bottom: at y 50
        // in a box from 0 to 200 it is (200 - 50) / 200 = 0.75. The angle changes its sign since
        // the drawing's is clockwise, and subtracting from 0 gives an unturned clip 0 and not -0.
        Json record = Json::Object({{"clipName", isHelper ? "" : clip.name},
                                    {"objName", clip.pairName.empty() ? clip.name : clip.pairName},
                                    {"enable", !clip.hidden},
                                    {"rayTar", clip.takesTaps && !isHelper},
                                    {"piovt_x", (clip.pivot.x - clip.box.left) / clip.box.Width()},
                                    {"piovt_y", (clip.box.bottom - clip.pivot.y) / clip.box.Height()},
                                    {"layer", 0},
                                    {"width", 1.0 * clip.box.Width()},
                                    {"height", 1.0 * clip.box.Height()},
                                    {"dx", position.x},
                                    {"dy", position.y},
                                    {"startRotate", script::Vector({}, 0 - clip.angle)},
                                    {"startScale", script::Vector({clip.scale, clip.scale}, 1)},
                                    {"startColor", script::Opacity(isHelper ? 0 : clip.opacity)},
                                    {"parentID", clip.parent ? clip.parent->id : 0},
                                    {"clipAnimations", clip.animations}});
        // Clips with the id 0 get no trigger. The clip's own keys are laid over the usual ones,
        // which is how the part in a pair has goalItem set without being a goal.
        if (clip.id != 0) {
            Json trigger = Json::Object({{"id", clip.id}, {"goalItem", clip.isGoal}, {"loop", true}});
            trigger.Overlay(clip.trigger);
            record.Set("triggerInfo", trigger);
        }
        clips.push_back(std::move(record));
        for (SceneClip* child : clip.children)
            WriteClip(*child, clips);
    }

    Scene& scene;
    std::vector<ZipEntry>& entries;
    int sceneryCount = 0;
};

// Children are drawn over their parent, and a hidden clip takes them with it. Pictures land where
// they are in the drawing; angle, scale and opacity play no part.
void DrawClip(Image& image, const SceneClip& clip, bool inTheEnd) {
    if (clip.kind == Kind::Frame || (inTheEnd ? clip.hiddenInTheEnd : clip.hidden))
        return;
    image.Draw(clip.skeletonAnimations.empty() ? clip.picture : clip.whole);
    for (const SceneClip* child : clip.children)
        DrawClip(image, *child, inTheEnd);
}

} // namespace

// The motions are shared by all levels of the content folder, so each scene lists every one of
// them. The drawing and the script are listed without a check that they exist.
std::vector<fs::path> ListSceneInputs(const fs::path& drawing) {
    std::vector<fs::path> inputs{drawing, SceneScriptOf(drawing)};
    for (const fs::path& folder : {SoundFolderOf(drawing), ContentFolderOf(drawing) / "motions"})
        std::ranges::copy_if(ListFiles(folder), std::back_inserter(inputs),
                             [](const fs::path& file) { return file.extension() != ".md"; });
    return inputs;
}

std::vector<LevelText> ListSceneTexts(const fs::path& level) {
    std::vector<LevelText> texts;
    // A sentence counts only if it has something below it. Take has removed its first word by
    // then, so the next one is the name.
    for (const Sentence& sentence : ReadSentences(SceneScriptOf(level)))
        if (Words words(sentence); !sentence.below.empty() && (words.Take("goal") || words.Take("text")))
            texts.push_back(SceneScript::ReadText(words.Word("a name"), sentence, TextKeysOf(level)));
    return texts;
}

// The order matters: the cutting needs the sentences to know which elements are clips, the script
// needs those clips, and the goals and the solution can be checked only after it has been read.
Scene ReadScene(const fs::path& drawing, SceneDialect dialect, const Translations& translations) {
    const fs::path script = SceneScriptOf(drawing);
    if (!fs::exists(script))
        throw ContentError(drawing, 0, "a scene needs its script, " + script.filename().string());
    const std::vector<Sentence> sentences = ReadSentences(script);
    Scene scene{std::move(dialect), ContentFolderOf(drawing), SoundFolderOf(drawing)};
    scene.drawing = std::make_shared<Svg>(drawing, 1, Svg::Shadows::Off);
    CutDrawing(*scene.drawing, sentences, scene);
    SceneScript(scene, translations).Read(sentences);
    const std::set<std::string> hiddenInTheEnd = HiddenIds(script, true);
    for (SceneClip& clip : scene.clips)
        clip.hiddenInTheEnd = hiddenInTheEnd.contains(clip.name);
    CheckGoals(scene, script);
    return scene;
}

SceneFiles::SceneFiles(Scene& scene) {
    SceneWriter writer(scene, entries);
    config = writer.WriteConfig();

    Json order = Json::Array{};
    for (const SceneClip* goal : scene.goals) {
        order.Push(goal->name);
        writer.AddIcon(*goal);
    }
    entries.push_back({"tipsSort.json", order.Dump()});
    // Stays null when the scene has no texts, and then tips.json is left out.
    Json tips;
    for (const auto& [language, texts] : scene.texts)
        tips.Push(Json::Object({{"type", language}, {"contexts", texts}}));
    if (!tips.IsNull())
        entries.push_back({"tips.json", tips.Dump()});

    entries.insert(entries.end(), scene.files.begin(), scene.files.end());
    for (const fs::path& score : ListFiles(scene.soundFolder))
        if (score.extension() == ".json")
            entries.push_back(EncodeSound(score));
}

// Adds the configuration to a copy, so packing can be repeated and entries never contains it.
std::string SceneFiles::Pack() const {
    std::vector<ZipEntry> all = entries;
    all.push_back({"config.json", config.Dump()});
    return PackZip(all);
}

// Paints on opaque black in the order of scene.rooms, so a room that is everywhere covers the
// chosen one only if it comes later in that list.
Image DrawRoom(const Scene& scene, int room, bool inTheEnd) {
    Image image(scene.bounds, {0, 0, 0, 255});
    for (const SceneRoom& drawn : scene.rooms)
        if (&drawn == &scene.rooms[room] || drawn.isEverywhere)
            for (const SceneRoom::Layer& layer : drawn.layers)
                layer.clip ? DrawClip(image, *layer.clip, inTheEnd) : image.Draw(layer.scenery);
    return image;
}

} // namespace vistrel::tools

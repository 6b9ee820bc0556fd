#include "scenes/SceneBuilder.h"

#include "levels/LevelBuilder.h"
#include "levels/LevelMode.h"
#include "levels/Preview.h"
#include "picture/ImageFiles.h"
#include "scenes/Repairs.h"
#include "scenes/SceneFiles.h"
#include "scenes/Story.h"

#include <cstdio>
#include <optional>

namespace vistrel::tools {
namespace {

// A game that plays scenes.
struct SceneMode {
    std::string folder; // also begins the names of bundles and previews
    std::string group;  // the game's name for the mode
    SceneDialect dialect;
    // Reads the sentences of the game's own, and adds what its bundles have beyond the usual. May be null.
    void (*finish)(Scene& scene, SceneFiles& files) = nullptr;
    std::string bundleHead; // where it is not the folder and "level_"
    bool hasPreview = true;
    // The same for sentences that change clips, before those are written. May be null.
    void (*prepare)(Scene& scene) = nullptr;
};

constexpr Box SeenBetweenBars{-540, -756, 540, 524};

// A mode that is not listed bears the name of its folder, and has levels like those of decode.
std::optional<SceneMode> FindSceneMode(const fs::path& level) {
    static const std::vector<SceneMode> Modes{
        {.folder = "decode", .group = "Decode", .dialect = {.alwaysSeen = SeenBetweenBars}},
        {.folder = "stories",
         .group = "Detective",
         .dialect = {.skeletonType = scenes::AnimType::Spine,
                     .enlargesDragged = true,
                     .numbersNamelessLast = true,
                     .ownWords = {"question"}},
         .finish = FinishStory,
         .bundleHead = "detective_",
         .hasPreview = false},
        {.folder = "fixgame",
         .group = "FixGame",
         .dialect = {.alwaysSeen = SeenBetweenBars, .ownWords = {"pair"}},
         .bundleHead = "fixgame_",
         .prepare = PairGoals},
    };
    const fs::path parent = fs::absolute(level).lexically_normal().parent_path();
    if (parent.parent_path().filename() != "levels")
        return {}; // sprites may lie in a folder of the same name
    const std::string folder = parent.filename();
    const auto found = std::ranges::find(Modes, folder, &SceneMode::folder);
    if (found != Modes.end())
        return *found;
    if (FindLevelMode(level) || !fs::exists(fs::path(level).replace_extension(".scene")))
        return {};
    return SceneMode{.folder = folder, .group = folder, .dialect = {.alwaysSeen = SeenBetweenBars}};
}

Box AlwaysSeen(const Scene& scene) {
    const Point middle = scene.bounds.Centre();
    const Box seen = scene.dialect.alwaysSeen.Moved(Round(middle.x), Round(middle.y));
    return seen.IsEmpty() ? scene.bounds : seen.Intersection(scene.bounds);
}

void MarkTaps(Image& image, const Scene& scene, int room) {
    constexpr Pixel White{255, 255, 255, 255}, Green{60, 255, 40, 255}, Magenta{255, 0, 255, 255};
    DrawOutline(image, AlwaysSeen(scene), 4, White);
    for (const SceneClip& clip : scene.clips)
        if (clip.takesTaps && clip.element && (clip.room == room || scene.rooms[clip.room].isEverywhere))
            DrawOutline(image, clip.box, 3, clip.isGoal ? Green : Magenta);
}

// What the museum shows of a level: its picture as a painting, and each curio by itself.
void WriteExhibits(const Scene& scene, const Image& picture, const std::string& asset, Outputs& outputs) {
    constexpr int CurioSide = 256;
    const std::string head = asset.substr(0, asset.find('_'));
    WritePainting(asset, picture, AlwaysSeen(scene), outputs);
    for (const SceneClip* goal : scene.goals)
        if (goal->trigger["goalItemLevel"].AsInt() > 0)
            outputs.Write("Resources/MuseumArts/qiwu/" + head + "_" + std::to_string(goal->id) + ".png",
                          EncodePng(scene.drawing->RenderIcon(*goal->element, CurioSide).Trimmed()));
}

} // namespace

bool IsScene(const fs::path& level) {
    return FindSceneMode(level).has_value();
}

void BuildScene(const fs::path& level, const Translations& translations, Outputs& outputs) {
    const SceneMode mode = *FindSceneMode(level);
    Scene scene = ReadScene(level, mode.dialect, translations);
    if (mode.prepare)
        mode.prepare(scene);
    SceneFiles files(scene);
    if (mode.finish)
        mode.finish(scene, files);

    const LevelName name{mode.folder, mode.group, level.stem(), mode.bundleHead};
    WriteBundle(name, files.Pack(), scene.drawing->Root().Get("data-cloud") != "true", outputs);
    if (mode.hasPreview) {
        const Image picture = DrawRoom(scene, 0, false);
        WritePreview(name, picture, AlwaysSeen(scene), outputs);
        if (mode.group == "Decode")
            WriteExhibits(scene, picture, name.asset, outputs);
    }
    outputs.Write("Resources/Solutions/" + mode.folder + "/" + name.asset + ".json", scene.solution.Dump());
}

void PreviewScene(const fs::path& level, fs::path output) {
    Scene scene = ReadScene(level, FindSceneMode(level)->dialect, {});
    const SceneFiles files(scene);

    // The states of a wide scene stand above each other, those of a tall one side by side.
    const int rooms = static_cast<int>(std::ranges::count(scene.rooms, false, &SceneRoom::isEverywhere));
    const int width = scene.bounds.Width(), height = scene.bounds.Height();
    const bool isStacked = rooms * width > height;
    Image plain({0, 0, width * rooms * (isStacked ? 1 : 2), height * (isStacked ? 2 : 1)});
    Image marked = plain;
    for (int room = 0; room < rooms; ++room)
        for (const bool inTheEnd : {false, true}) {
            Image picture = DrawRoom(scene, room, inTheEnd);
            Image withTaps = picture;
            MarkTaps(withTaps, scene, room);
            for (Image* image : {&picture, &withTaps})
                image->MoveTo(width * (room + (inTheEnd && !isStacked)), inTheEnd && isStacked ? height : 0);
            plain.Draw(picture);
            marked.Draw(withTaps);
        }
    ReplaceFile(output, EncodeDraftPng(plain));
    ReplaceFile(output.replace_extension(".taps.png"), EncodeDraftPng(marked));

    for (const SceneClip& clip : scene.clips)
        if (clip.isGoal)
            std::printf("goal %4d %-20s at %5.0f %5.0f\n", clip.id, clip.name.c_str(), clip.pivot.x, clip.pivot.y);
    std::printf("%zu goals, %zu clips, %zu files, %zu KB\n", scene.goals.size(), scene.clips.size(),
                files.entries.size(), files.Pack().size() / 1024);
}

} // namespace vistrel::tools

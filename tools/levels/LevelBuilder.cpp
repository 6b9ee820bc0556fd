#include "levels/LevelBuilder.h"

#include "levels/LevelChecker.h"
#include "levels/LevelPicture.h"
#include "levels/PuzzleBuilder.h"
#include "picture/ImageFiles.h"

namespace vistrel::tools {
namespace {

constexpr double MaxMainPixels = 10e6; // 40 MB in the game, and a third more for its reductions
constexpr int PreviewWidth = 512;
constexpr int PreviewHeight = 448;

const LevelMode& RequireMode(const fs::path& level) {
    if (const LevelMode* mode = FindLevelMode(level))
        return *mode;
    std::string folders;
    for (const LevelMode& mode : LevelModes())
        folders += " " + mode.folder;
    throw ContentError(level, 0, "a level lies in the folder of its mode, one of" + folders);
}

void RequireFair(const LevelPicture& picture) {
    std::string faults;
    for (const std::string& fault : CheckLevel(picture).faults)
        faults += fault + "\n";
    if (!faults.empty())
        throw ContentError(faults);
}

double ChoosePixelsPerUnit(const LevelMode& mode, const LevelPicture& draft) {
    const Box shown = mode.showsSurroundings ? draft.Bounds() : draft.PlayArea();
    constexpr double Step = 0.25;
    const double affordable = std::sqrt(MaxMainPixels / shown.Width() / shown.Height());
    return std::clamp(std::floor(affordable / Step) * Step, 1.0, mode.pixelsPerUnit);
}

// The largest middle of the play area that has the preview's shape.
Image CutPreview(const Image& picture, const Box& play) {
    const int width = std::min(play.Width(), play.Height() * PreviewWidth / PreviewHeight);
    const int height = width * PreviewHeight / PreviewWidth;
    const Box middle =
        Box{0, 0, width, height}.Moved(play.left + (play.Width() - width) / 2, play.top + (play.Height() - height) / 2);
    return picture.Cropped(middle).Resized(PreviewWidth, PreviewHeight);
}

} // namespace

void BuildLevel(const fs::path& level, Outputs& outputs) {
    if (IsPuzzle(level))
        return BuildPuzzle(level, outputs);
    const LevelMode& mode = RequireMode(level);
    // The checker always sees one pixel a unit, so that a preview and a build judge alike.
    const LevelPicture draft(level, mode, 1);
    RequireFair(draft);
    const LevelPicture picture(level, mode, ChoosePixelsPerUnit(mode, draft));

    const LevelName name{mode.folder, mode.group, level.stem(), mode.bundleHead};
    const std::string bundle = PackZip(mode.makeBundle(picture));
    const bool isShipped = picture.Source().Root().Get("data-cloud") != "true";
    WriteBundle(name, bundle, isShipped, outputs);
    for (const LevelMode& other : LevelModes())
        if (other.alsoPlays == mode.folder)
            WriteBundle({other.folder, other.group, name.asset, other.bundleHead}, bundle, isShipped, outputs);
    if (mode.hasPreview)
        WritePreview(name, draft.Whole(), draft.PlayArea(), outputs);
    if (mode.group == "ClassicPuzzle")
        WritePainting(name.asset, draft.Whole(), draft.PlayArea(), outputs);
}

void WriteBundle(const LevelName& name, const std::string& bundle, bool isShipped, Outputs& outputs) {
    const std::string file =
        (name.bundleHead.empty() ? name.folder + "level_" : name.bundleHead) + name.asset + ".vexel3d";
    outputs.Write("cloud/levels_bytes/" + file, bundle);
    if (isShipped)
        outputs.Write("DefaultRes/AssetBundles/" + name.group + "/" + file, bundle);
}

void WritePreview(const LevelName& name, const Image& picture, const Box& playArea, Outputs& outputs) {
    const std::string file = name.folder + "showing_" + name.asset + ".png";
    const std::string preview = EncodePng(CutPreview(picture, playArea));
    outputs.Write("cloud/images/" + file, preview);
    outputs.Write("DefaultRes/Images/" + name.group + "/" + file, preview);
}

void WritePainting(const std::string& asset, const Image& picture, const Box& seen, Outputs& outputs) {
    constexpr int Width = 272, Height = 350;
    const int margin = (seen.Width() - seen.Height() * Width / Height) / 2;
    const Image painting = picture.Cropped({seen.left + margin, seen.top, seen.right - margin, seen.bottom});
    outputs.Write("Resources/MuseumArts/paintings/" + asset.substr(0, asset.find('_')) + "_painting.jpg",
                  EncodeJpeg(painting.Resized(Width, Height)));
}

} // namespace vistrel::tools

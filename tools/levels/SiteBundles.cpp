// The modes that show the play area alone and place still clips from its upper left corner.

#include "base/Json.h"
#include "levels/Bundles.h"
#include "levels/Clips.h"
#include "picture/ImageFiles.h"

namespace vistrel {
namespace {

// The game takes a part for a decoration when its name holds "2-".
const std::string DecorationPrefix = "2-front";

std::vector<ZipEntry> MakeSiteBundle(const ClipStack& stack, const Box& area) {
    std::vector<ZipEntry> entries{{"maintexture.jpg", EncodeJpeg(stack.main.Cropped(area))}};
    Json parts = Json::Array();
    for (const Clip& clip : stack.clips) {
        const Box box = clip.image.Bounds().Intersection(area);
        if (box.IsEmpty())
            continue;
        entries.push_back({clip.name + ".png", EncodePng(clip.image.Cropped(box))});
        parts.Add(Json::Object({{"name", clip.name},
                                {"width", box.Width()},
                                {"height", box.Height()},
                                {"dx", box.left - area.left},
                                {"dy", box.top - area.top}}));
    }
    const Json config = Json::Object({{"width", area.Width()}, {"height", area.Height()}, {"part", parts}});
    entries.push_back({"config.json", config.Write()});
    return entries;
}

// The first copy's pixels wherever a target makes the two copies differ. Being opaque, the patch also hides what
// the second copy has in the target's place.
Image CutPatch(const Image& firstCopy, const Sheet& target) {
    constexpr int Margin = 2; // also covers the noise that compression leaves around an outline
    const Box box = target.image.Bounds().Union(target.other.Bounds()).Grown(Margin);
    Image both = target.image.Cropped(box);
    both.Draw(target.other);

    Image patch = firstCopy.Cropped(box);
    for (int y = box.top; y < box.bottom; ++y)
        for (int x = box.left; x < box.right; ++x)
            if (both.Cropped(Box{x, y, x + 1, y + 1}.Grown(Margin)).InkBounds().IsEmpty())
                patch.At(x, y) = {};
    return patch;
}

} // namespace

std::vector<ZipEntry> MakeFindHiddenBundle(const LevelPicture& picture) {
    return MakeSiteBundle(CutClips(picture, Motion::Frozen, DecorationPrefix), picture.PlayArea());
}

std::vector<ZipEntry> MakeDifferencesBundle(const LevelPicture& picture) {
    ClipStack secondCopy{picture.Background()};
    for (const Sheet& sheet : picture.Sheets()) {
        secondCopy.main.Draw(sheet.IsTarget() ? sheet.other : sheet.image);
        if (sheet.IsTarget())
            secondCopy.clips.push_back({sheet.id, CutPatch(picture.Whole(), sheet), &sheet});
    }
    return MakeSiteBundle(secondCopy, picture.PlayArea());
}

} // namespace vistrel

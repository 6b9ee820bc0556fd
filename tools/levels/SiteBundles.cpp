// The modes that show the play area alone and place still clips from its upper left corner.

#include "base/Json.h"
#include "levels/Bundles.h"
#include "levels/Clips.h"
#include "picture/ImageFiles.h"

#include <ranges>

namespace vistrel::tools {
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
        if (!clip.sheet->icon.IsEmpty())
            entries.push_back({clip.name + "-d.png", EncodePng(clip.sheet->icon)});
        parts.Push(Json::Object({{"name", clip.name},
                                 {"width", box.Width()},
                                 {"height", box.Height()},
                                 {"dx", box.left - area.left},
                                 {"dy", box.top - area.top}}));
    }
    const Json config = Json::Object({{"width", area.Width()}, {"height", area.Height()}, {"part", parts}});
    entries.push_back({"config.json", config.Dump()});
    return entries;
}

// The first copy's pixels wherever a target makes the two copies differ. Being opaque, the patch also hides what
// the second copy has in the target's place.
Image CutPatch(const LevelPicture& picture, const Sheet& target) {
    constexpr int Margin = 2; // also covers the noise that compression leaves around an outline
    const Box box = target.change.Grown(Margin);
    Image patch(box);
    for (int y = target.change.top; y < target.change.bottom; ++y) {
        for (int x = target.change.left; x < target.change.right; ++x) {
            if (!picture.Whole().At(x, y).DiffersFrom(picture.SecondCopy().At(x, y)))
                continue;
            const Box around = Box{x, y, x + 1, y + 1}.Grown(Margin).Intersection(picture.Bounds());
            for (int row = around.top; row < around.bottom; ++row)
                std::copy_n(&picture.Whole().At(around.left, row), around.Width(), &patch.At(around.left, row));
        }
    }
    return patch;
}

} // namespace

std::vector<ZipEntry> MakeFindHiddenBundle(const LevelPicture& picture) {
    return MakeSiteBundle(CutClipsTargetsFirst(picture, Motion::Frozen, DecorationPrefix), picture.PlayArea());
}

std::vector<ZipEntry> MakeFindPictureBundle(const LevelPicture& picture) {
    ClipStack stack = CutClipsTargetsFirst(picture, Motion::Frozen, DecorationPrefix);
    // The puzzle window lists every part as a thing to find, so a shadow or a line on a target's rim goes behind it.
    const auto isScenery = [](const Clip& clip) { return !clip.sheet->IsTarget(); };
    for (const Clip& clip : stack.clips | std::views::filter(isScenery))
        stack.main.Draw(clip.image);
    std::erase_if(stack.clips, isScenery);

    std::vector<ZipEntry> entries = MakeSiteBundle(stack, picture.PlayArea());
    // It also reads only the pictures of this folder.
    for (auto& [name, bytes] : entries)
        if (!name.ends_with(".json"))
            name = "sprites/" + name;
    return entries;
}

std::vector<ZipEntry> MakeDifferencesBundle(const LevelPicture& picture) {
    ClipStack secondCopy{picture.SecondCopy()};
    for (const Sheet* target : picture.TargetsInOrder())
        secondCopy.clips.push_back({target->id, WidenForFinger(CutPatch(picture, *target), picture), target});
    return MakeSiteBundle(secondCopy, picture.PlayArea());
}

} // namespace vistrel::tools

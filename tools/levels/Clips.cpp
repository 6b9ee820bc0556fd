#include "levels/Clips.h"

#include "picture/ImageFiles.h"

namespace vistrel {
namespace {

// Fainter than this, the rim of a shadow may pass behind what it should fall on.
constexpr uint8_t NoticeableAlpha = 8;

class ClipCutter {
public:
    ClipCutter(const LevelPicture& picture, Motion motion, const std::string& sceneryPrefix)
        : picture(picture), motion(motion), sceneryPrefix(sceneryPrefix), stack{picture.Background()} {}

    ClipStack Cut() && {
        for (const Sheet& sheet : picture.Sheets()) {
            if (sheet.IsTarget() || Moves(sheet))
                AddCutOut(sheet);
            else
                AddScenery(sheet);
        }
        return std::move(stack);
    }

private:
    bool Moves(const Sheet& sheet) const { return motion == Motion::Kept && !sheet.animations.empty(); }
    std::string NextSceneryName() { return sceneryPrefix + std::to_string(++sceneryCount); }

    void AddCutOut(const Sheet& sheet) {
        stack.clips.push_back({sheet.IsTarget() ? sheet.id : NextSceneryName(), sheet.image, &sheet});
        Box reach = sheet.image.Bounds();
        if (Moves(sheet)) {
            reach = SweptBounds(reach, reach.PointAt(sheet.pivot), sheet.animations, picture.PixelsPerUnit());
            sweptAreas.push_back(reach);
        }
        AddZone(reach.Intersection(picture.Bounds()));
    }

    // Zones that overlap become one, so that no seam between two pieces of scenery runs across a clip.
    void AddZone(Box zone) {
        const auto overlaps = [&](const Box& other) { return other.Overlaps(zone); };
        for (auto other = std::ranges::find_if(zones, overlaps); other != zones.end();
             other = std::ranges::find_if(zones, overlaps)) {
            zone = zone.Union(*other);
            zones.erase(other);
        }
        zones.push_back(zone);
    }

    void AddScenery(const Sheet& sheet) {
        Image rest = sheet.image;
        for (const Box& zone : zones) {
            const Box common = zone.Intersection(rest.Bounds());
            Image piece = rest.Cropped(common).Trimmed();
            if (!HidesAnyClip(piece))
                continue;
            // What is opaque also stays behind the piece and hides its seams; the rest would show twice as strong.
            for (int y = common.top; y < common.bottom; ++y)
                for (int x = common.left; x < common.right; ++x)
                    if (rest.At(x, y).alpha < 255)
                        rest.At(x, y) = {};
            stack.clips.push_back({NextSceneryName(), std::move(piece), &sheet});
        }
        stack.main.Draw(rest);
    }

    bool HidesAnyClip(const Image& piece) const {
        for (const Box& area : sweptAreas)
            if (!piece.Cropped(area.Intersection(piece.Bounds())).InkBounds(NoticeableAlpha).IsEmpty())
                return true;
        for (const Clip& clip : stack.clips) {
            const Box common = clip.image.Bounds().Intersection(piece.Bounds());
            for (int y = common.top; y < common.bottom; ++y)
                for (int x = common.left; x < common.right; ++x)
                    if (std::min(piece.At(x, y).alpha, clip.image.At(x, y).alpha) >= NoticeableAlpha)
                        return true;
        }
        return false;
    }

    const LevelPicture& picture;
    Motion motion;
    std::string sceneryPrefix;
    ClipStack stack;
    std::vector<Box> zones; // where the clips so far may be seen
    std::vector<Box> sweptAreas;
    int sceneryCount = 0;
};

} // namespace

std::vector<ZipEntry> ClipStack::Encode(const std::string& mainName) const {
    std::vector<ZipEntry> entries{{mainName + ".jpg", EncodeJpeg(main)}};
    for (const Clip& clip : clips) {
        entries.push_back({clip.name + ".png", EncodePng(clip.image)});
        for (size_t index = 0; index < clip.sheet->frames.size(); ++index)
            entries.push_back({clip.FrameName(index) + ".png", EncodePng(clip.sheet->frames[index])});
    }
    return entries;
}

ClipStack CutClips(const LevelPicture& picture, Motion motion, const std::string& sceneryPrefix) {
    return ClipCutter(picture, motion, sceneryPrefix).Cut();
}

} // namespace vistrel

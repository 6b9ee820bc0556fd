/*
 * Splits a level into one flat picture and the sprites that lie over it. ClipCutter first settles
 * the layers, which the later steps compare. It then walks the sheets from back to front: targets
 * and moving sheets become clips, and the others are drawn into the main picture except where they
 * must cover a clip. The zones, swept areas and clips grow along the way, so scenery is tested
 * against what lies behind it. Sorting the targets to the front comes last, and Encode makes the
 * image files.
 */
#include "levels/Clips.h"

#include "levels/Scenery.h"
#include "picture/ImageFiles.h"

namespace vistrel::tools {
namespace {

constexpr int FingerWidth = 80; // units
constexpr int LayerCount = 4;

class ClipCutter {
public:
    ClipCutter(const LevelPicture& picture, Motion motion, const std::string& sceneryPrefix)
        : picture(picture), motion(motion), sceneryPrefix(sceneryPrefix), stack{picture.Background()} {}

    // Uses up the cutter, as the stack is moved out of it; hence it can be called on a temporary
    // alone.
    ClipStack Cut() && {
        AssignLayers();
        for (const Sheet& sheet : picture.Sheets()) {
            if (sheet.IsTarget() || Moves(sheet))
                AddCutOut(sheet);
            else
                AddScenery(sheet);
        }
        PutTargetsFirst();
        return std::move(stack);
    }

private:
    bool Moves(const Sheet& sheet) const { return motion == Motion::Kept && !sheet.animations.empty(); }
    std::string NextSceneryName() { return sceneryPrefix + std::to_string(++sceneryCount); }

    Box Reach(const Sheet& sheet) const {
        const Box box = sheet.image.Bounds();
        return Moves(sheet) ? SweptBounds(box, box.PointAt(sheet.pivot), sheet.animations, picture.PixelsPerUnit())
                            : box;
    }

    // A target that is listed first is drawn before what lies behind it. Still things get a hole for it; where either
    // of the two moves, the target needs a higher layer.
    void AssignLayers() {
        std::vector<const Sheet*> inLayer;
        int layer = 0;
        for (const Sheet& sheet : picture.Sheets()) {
            // Two still sheets do not count as crossing, since a hole settles their order.
            const auto crosses = [&](const Sheet* behind) {
                return (Moves(sheet) || Moves(*behind)) && Reach(sheet).Overlaps(Reach(*behind));
            };
            // Only a target opens a layer, and whatever follows goes into that layer or a higher
            // one. Layers run from 0 to 3; targets after that stay in 3.
            if (sheet.IsTarget() && layer + 1 < LayerCount && std::ranges::any_of(inLayer, crosses)) {
                ++layer;
                inLayer.clear();
            }
            layers[&sheet] = layer;
            if (sheet.IsTarget() || Moves(sheet))
                inLayer.push_back(&sheet);
        }
    }

    // The targets in front of a sheet that will be drawn before its clips.
    std::vector<const Sheet*> TargetsOver(const Sheet& sheet) {
        // Comparing addresses works because the sheets lie in one array from back to front.
        // Targets in higher layers are left out, as they are drawn later anyway.
        std::vector<const Sheet*> over;
        for (const Sheet& other : picture.Sheets())
            if (&other > &sheet && other.IsTarget() && layers[&other] == layers[&sheet])
                over.push_back(&other);
        return over;
    }

    static void CutHoles(Image& image, const std::vector<const Sheet*>& targets) {
        for (const Sheet* target : targets) {
            const Box common = image.Bounds().Intersection(target->image.Bounds());
            // Fainter pixels of the target, such as a soft edge, make no hole and keep what is
            // behind them.
            for (int y = common.top; y < common.bottom; ++y)
                for (int x = common.left; x < common.right; ++x)
                    if (target->image.At(x, y).alpha >= 128)
                        image.At(x, y) = {};
        }
    }

    void PutTargetsFirst() {
        const std::vector<const Sheet*> targets = picture.TargetsInOrder();
        // A sheet that is no target gets the number of targets as its rank, so scenery and other
        // moving clips go behind them in the list, and the stable sort keeps their order.
        const auto rank = [&](const Sheet* sheet) { return std::ranges::find(targets, sheet) - targets.begin(); };
        std::ranges::stable_sort(stack.clips, {}, [&](const Clip& clip) { return rank(clip.sheet); });
        for (Clip& clip : std::span(stack.clips).first(targets.size())) {
            if (Moves(*clip.sheet))
                continue;
            // A hole is needed just for a target in front that the list draws earlier. If B lies
            // over A but is listed first, A gets a hole in the shape of B; if A is listed first, B
            // covers it without one. Moving targets are skipped, as a hole would travel with them.
            std::vector<const Sheet*> over = TargetsOver(*clip.sheet);
            std::erase_if(over, [&](const Sheet* other) { return rank(other) > rank(clip.sheet); });
            CutHoles(clip.image, over);
            clip.image = WidenForFinger(clip.image, picture);
        }
    }

    void AddCutOut(const Sheet& sheet) {
        stack.clips.push_back({sheet.IsTarget() ? sheet.id : NextSceneryName(), sheet.image, &sheet, layers[&sheet]});
        if (Moves(sheet))
            sweptAreas.push_back(Reach(sheet));
        AddZone(zones, Reach(sheet).Intersection(picture.Bounds()));
    }

    void AddScenery(const Sheet& sheet) {
        const std::vector<const Sheet*> over = TargetsOver(sheet);
        Image rest = sheet.image;
        // Pieces are added to the clips but not to the zones, so this range stays unchanged and
        // later pieces are tested against earlier ones too.
        for (const Box& zone : zones) {
            Image piece = rest.Cropped(zone.Intersection(rest.Bounds()));
            CutHoles(piece, over);
            piece = piece.Trimmed();
            if (!HidesAnyClip(piece))
                continue;
            // Must come before the piece is moved away below. What is taken out here is missing
            // from the rest, so later zones and the main picture do not get it again.
            TakeOut(piece, rest);
            stack.clips.push_back({NextSceneryName(), std::move(piece), &sheet, layers[&sheet]});
        }
        stack.main.Draw(rest);
    }

    bool HidesAnyClip(const Image& piece) const {
        // A moving clip may pass anywhere in its area, so any noticeable pixel there counts. The
        // clips are then compared pixel by pixel, so boxes that overlap in clear corners do not
        // matter.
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
    std::map<const Sheet*, int> layers;
    int sceneryCount = 0;
};

} // namespace

std::vector<ZipEntry> ClipStack::Encode(const std::string& mainName) const {
    std::vector<ZipEntry> entries{{mainName + ".jpg", EncodeJpeg(main)}};
    for (const Clip& clip : clips) {
        entries.push_back({clip.name + ".png", EncodePng(clip.image)});
        if (!clip.sheet->icon.IsEmpty())
            entries.push_back({clip.name + "-d.png", EncodePng(clip.sheet->icon)});
        for (size_t index = 0; index < clip.sheet->frames.size(); ++index)
            entries.push_back({clip.FrameName(index) + ".png", EncodePng(clip.sheet->frames[index])});
    }
    return entries;
}

Image WidenForFinger(const Image& target, const LevelPicture& picture) {
    const Box box = target.Bounds();
    const int least = Round(FingerWidth * picture.PixelsPerUnit());
    // The + 1 rounds the margin up: at least 80, a width of 51 gets 15 on either side and becomes
    // 81.
    const int dx = std::max(0, least - box.Width() + 1) / 2, dy = std::max(0, least - box.Height() + 1) / 2;
    return target.Cropped({box.left - dx, box.top - dy, box.right + dx, box.bottom + dy});
}

// The clips point to the picture's sheets, so the picture must outlive the stack.
ClipStack CutClipsTargetsFirst(const LevelPicture& picture, Motion motion, const std::string& sceneryPrefix) {
    return ClipCutter(picture, motion, sceneryPrefix).Cut();
}

} // namespace vistrel::tools

// Find objects, whose clips are placed from the picture's centre, y upward, and can be animated.

#include "base/Json.h"
#include "base/Strings.h"
#include "levels/Bundles.h"
#include "levels/Clips.h"
#include "levels/Surroundings.h"

namespace vistrel::tools {
namespace {

using Kind = Animation::Kind;

// The values of both enums are written to "config.json" as plain numbers, so their order must
// stay.
enum LoopType { Restart, Yoyo, Incremental };
enum PathType { Straight, CatmullRom };

// Names the picture's file as well as the "mainName" entry, so that the two agree.
const std::string MainName = "main";
const std::string SceneryPrefix = "scenery-";

// A clip's animation in the game's terms: pixels from the centre, y upward, angles counter-clockwise.
struct Tween {
    double from = 0;
    double to = 0;
    double seconds = 0; // for frames, of each
    int loopType = Restart;
    // Full positions, unlike an Animation's offsets, which count from the resting place.
    std::vector<Point> points;
    Json frameNames = Json::Array();
};

Point PositionOf(const Clip& clip, const LevelPicture& picture) {
    // Measured on the clip's own image, not the sheet's: a piece of scenery is cut smaller, and a
    // target may have been widened. With the centre at (500, 400), a pivot at (700, 100) gives
    // (200, 300).
    const Point pivot = clip.image.Bounds().PointAt(clip.sheet->pivot);
    const Point centre = picture.Bounds().Centre();
    return {pivot.x - centre.x, centre.y - pivot.y};
}

Tween MakeTween(const Animation& animation, const Clip& clip, const LevelPicture& picture) {
    Tween tween{animation.from, animation.to, animation.seconds, animation.yoyo ? Yoyo : Restart};
    // Clockwise becomes counter-clockwise. This precedes the full turn below, which divides the
    // range that is already negated.
    if (animation.kind == Kind::Rotate) {
        tween.from = -animation.from;
        tween.to = -animation.to;
    }
    // A turn from 0 to 360 in 6 seconds becomes one from 0 to -120 in 2 seconds, so three rounds
    // take the same 6 seconds.
    if (animation.IsFullTurn()) {
        // The game turns the short way, which for a whole turn is not at all; thirds that add up go round.
        tween.to = std::lerp(tween.from, tween.to, 1.0 / 3);
        tween.seconds /= 3;
        tween.loopType = Incremental;
    }

    const Point start = PositionOf(clip, picture);
    for (const Point offset : animation.offsets)
        tween.points.push_back(
            {start.x + offset.x * picture.PixelsPerUnit(), start.y - offset.y * picture.PixelsPerUnit()});

    if (const size_t count = animation.frames.size(); count > 0) {
        // A yoyo lists the way back as well, without repeating either end: four frames give six
        // steps, 1 2 3 4 3 2. The time is still divided by the number of frames, so it covers one
        // way only: 2 seconds make 0.5 for each step and 3 for the whole round.
        const size_t steps = animation.yoyo ? 2 * count - 2 : count;
        for (size_t step = 0; step < steps; ++step)
            tween.frameNames.Push(clip.FrameName(step < count ? step : steps - step));
        tween.seconds /= static_cast<double>(count);
    }
    return tween;
}

Json Vector(Point point) {
    return Json::Array({point.x, point.y, 0.0});
}

// An angle, a scale or an opacity as the numbers of the property that it animates.
Json Value(Kind kind, double value) {
    // Turns about the z axis alone. A scale leaves z at 1, and a fade keeps the colour white so
    // that just the alpha changes.
    if (kind == Kind::Rotate)
        return Json::Array({0.0, 0.0, value});
    return kind == Kind::Scale ? Json::Array({value, value, 1.0}) : Json::Array({1.0, 1.0, 1.0, value});
}

Json Placement(const Clip& clip, const LevelPicture& picture) {
    const Point position = PositionOf(clip, picture);
    // The spelling of keys such as "piovt_x", "animtionType" and "framClipsName" is part of the
    // format that the game reads, so it must not be corrected.
    return Json::Object({{"clipName", clip.name},
                         {"piovt_x", clip.sheet->pivot.x},
                         {"piovt_y", clip.sheet->pivot.y},
                         {"layer", clip.layer},
                         {"width", 1.0 * clip.image.Width()},
                         {"height", 1.0 * clip.image.Height()},
                         {"dx", position.x},
                         {"dy", position.y}});
}

Json FindObjectsAnimation(const Animation& animation, const Tween& tween) {
    Json record = Json::Object({{"animtionType", static_cast<int>(animation.kind)},
                                {"curve", animation.ease},
                                {"loopType", tween.loopType},
                                {"duration", tween.seconds},
                                {"startDelayTime", animation.wait},
                                {"endDelayTime", animation.rest}});
    if (animation.kind == Kind::Move) {
        // There is exactly one point, as ReadMotion reads a single offset after "move by".
        record.Set("endValue", Vector(tween.points[0]));
    } else if (animation.kind == Kind::Frames) {
        record.Set("framClipsName", tween.frameNames);
    } else if (animation.kind == Kind::Path) {
        // One flat list with three numbers to a point, z being 0: two points make six numbers.
        Json numbers = Json::Array();
        for (const Point point : tween.points)
            for (const double number : {point.x, point.y, 0.0})
                numbers.Push(number);
        record.Set("pathType", static_cast<int>(animation.smooth ? CatmullRom : Straight));
        record.Set("closePath", animation.closed);
        record.Set("wayPoints", numbers);
    } else {
        record.Set("startValue", Value(animation.kind, tween.from));
        record.Set("endValue", Value(animation.kind, tween.to));
    }
    return record;
}

Json FindObjectsClip(const Clip& clip, const LevelPicture& picture) {
    // Asking the sheet is right for a piece of scenery too. With Motion::Kept an animated sheet
    // becomes a whole clip and is not cut up, so a piece gets an empty list, and it cannot be
    // clicked as its sheet is no target.
    Json animations = Json::Array();
    for (const Animation& animation : clip.sheet->animations)
        animations.Push(FindObjectsAnimation(animation, MakeTween(animation, clip, picture)));
    Json record = Placement(clip, picture);
    record.Set("canClick", clip.sheet->IsTarget());
    record.Set("clipAnimations", animations);
    return record;
}

Json MainPicture(const LevelPicture& picture) {
    return Json::Object({{"mainName", MainName},
                         {"mainWidth", 1.0 * picture.Bounds().Width()},
                         {"mainHeight", 1.0 * picture.Bounds().Height()}});
}

} // namespace

std::vector<ZipEntry> MakeFindObjectsBundle(const LevelPicture& picture) {
    const ClipStack stack = CutClipsTargetsFirst(picture, Motion::Kept, SceneryPrefix);
    // Keeps the order of the stack, in which the targets come first.
    Json clips = Json::Array();
    for (const Clip& clip : stack.clips)
        clips.Push(FindObjectsClip(clip, picture));

    Json config = MainPicture(picture);
    config.Set("bgColor", picture.BackgroundName());
    config.Set("layerWidth", 1.0 * picture.PlayArea().Width());
    config.Set("layerHeight", 1.0 * picture.PlayArea().Height());
    config.Set("useBoundary", true);
    config.Set("clipInfos", clips);

    // Files and "clipInfos" come from the same stack, so each "clipName" and frame name has its
    // PNG.
    std::vector<ZipEntry> entries = stack.Encode(MainName);
    entries.push_back(MakeSurroundings(MainName, picture.Whole()));
    entries.push_back({"config.json", config.Dump()});
    return entries;
}

} // namespace vistrel::tools

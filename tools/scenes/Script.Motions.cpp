// The sentences that move, turn, scale and colour a clip, at once or over time.

#include "scenes/Script.h"
#include "scenes/Phrases.h"

namespace vistrel::tools {
namespace {

using namespace script;

// Turns a sentence about a clip into result records, the Json steps a trigger carries out.
// ReadMotion takes the verb and the clip, then hands on to a reader or a helper for that verb.
// ReadTiming decides the form: a null timing makes a change at once through Place, and any other
// goes to Run, which stores an entry in the clip's animations and returns a record that names it
// by index. Along the way the helpers widen clip.reach, while clip.pivot stays where it was, so
// offsets and homecomings are measured from it. Paint, FadeIn, FadeOut, Pop and Bounce build on
// the same helpers.
enum Easing { Linear = 1, OutSine = 3, InOutSine = 4, OutQuad = 6, OutCubic = 9, OutBack = 27 };

// The loops field counts single passes, not round trips: there and back is two passes with returns
// set.
Json Timing(double seconds, int ease = InOutSine, int passes = 1, bool returns = false) {
    return Json::Object({{"autoPlay", false},
                         {"autoKill", false},
                         {"duration", seconds},
                         {"startDelayTime", 0.0},
                         {"endDelayTime", 0.0},
                         {"curve", ease},
                         {"loopType", returns ? 1 : 0},
                         {"loops", passes}});
}

// Null when the change is to be made at once.
Json ReadTiming(Words& words) {
    // Callers ask IsNull to choose between a change at once and an animation. An "ease" or "and
    // back" without "in" is not taken here and is left in the sentence.
    if (!words.Take("in"))
        return {};
    const double seconds = words.Seconds();
    const int ease = words.Take("ease") ? ReadEase(words) : InOutSine;
    const bool returns = words.Take("and back");
    int times = 1;
    if (words.IsAtNumber()) {
        times = words.Integer();
        words.Expect("times");
    }
    // "in 0.5 and back 3 times" gives 6 loops, since each round trip is two passes. "forever" wins
    // over any count.
    return Timing(seconds, ease, words.Take("forever") ? -1 : times * (returns ? 2 : 1), returns);
}

// Gives the clip that animation, unless it has it already.
Json Run(SceneClip& clip, AnimType type, Json entry, const char* key, Json value,
         AnimationOperationType playback = Play) {
    entry.Set("animType", static_cast<int>(type)).Set(key, std::move(value));
    int id = 0;
    // The entry gets the candidate's number before each comparison, because animID takes part in
    // equality. When nothing matches, the loop ends with animID equal to the list's size, which is
    // the index the entry is then pushed at. ReadSkeletonPlay and the playback verbs rely on
    // number and index being the same.
    while (entry.Set("animID", id), id < std::ssize(clip.animations) && !(clip.animations[id] == entry))
        ++id;
    if (id == std::ssize(clip.animations))
        clip.animations.push_back(entry);
    // The playback goes into the record and not into the entry, so stopping a motion finds the
    // same entry that starting it made.
    return Animate(clip, id, playback);
}

Json Size(double x, double y) {
    return Vector({x, y}, 1);
}

// Scenery that is drawn later must stay in front wherever the clip gets to.
void Reach(SceneClip& clip, Point place) {
    // The box is shifted by the way from pivot to place: with the pivot at (100, 50) and the place
    // at (160, 50), by 60 to the right. The reach only ever grows.
    clip.reach = clip.reach.Union(clip.box.Moved(Round(place.x - clip.pivot.x), Round(place.y - clip.pivot.y)));
}

// The share is a part of the box's longer side: 0.1 of a box of 200 by 100 grows it by 20.
void ReachAround(SceneClip& clip, double share) {
    clip.reach = clip.reach.Union(clip.box.Grown(Round(share * std::max(clip.box.Width(), clip.box.Height()))));
}

Json MoveTo(const Scene& scene, SceneClip& clip, Point place, const Json& timing) {
    Reach(clip, place);
    const Json position = Vector(scene.PositionOf(clip, place));
    return timing.IsNull() ? Place(clip, ResultType::ChangePosition, position)
                           : Run(clip, AnimType::Move, timing, "endPos", position);
}

Json TurnTo(SceneClip& clip, double angle, const Json& timing) {
    // A turn either way counts alike. 6 gives a share of about 0.105, and from 57 on it is held at
    // the whole longer side.
    ReachAround(clip, std::min(std::abs(angle) / 57, 1.0));
    // Scripts and records count turns in opposite directions. "turn ... by" flips the sign in the
    // same way.
    const Json angles = Vector({}, -angle);
    return timing.IsNull() ? Place(clip, ResultType::ChangeRotate, angles)
                           : Run(clip, AnimType::Rotate, timing, "endRotate", angles);
}

Json ScaleTo(SceneClip& clip, Point size, const Json& timing) {
    // Only what exceeds full size needs room: {1.3, 0.8} gives a share of 0.3, while {0.5, 0.5}
    // gives 0. A mirrored side, with a negative factor, counts by its size.
    ReachAround(clip, std::max({std::abs(size.x), std::abs(size.y), 1.0}) - 1);
    return timing.IsNull() ? Place(clip, ResultType::ChangeScale, Size(size.x, size.y))
                           : Run(clip, AnimType::Scale, timing, "endScale", Size(size.x, size.y));
}

} // namespace

// Gives nullopt, with no word taken, when the sentence starts with no verb of its own, so that
// ReadAction can try its next reader. Once the verb is taken, whatever doesn't fit throws.
std::optional<Results> SceneScript::ReadMotion(Words& words) {
    if (words.Take("play"))
        return ReadSkeletonPlay(words);
    const std::string verb = words.Peek();
    constexpr std::string_view Verbs[] = {"move", "nudge",  "turn",   "scale", "fade",   "tint",
                                          "flip", "return", "wiggle", "hop",   "bounce", "rattle"};
    if (std::ranges::find(Verbs, verb) == std::end(Verbs))
        return std::nullopt;
    words.Take(verb);
    SceneClip& clip = scene.Clip(words);
    const auto one = [](Json result) { return Results(1, std::move(result)); };

    if (verb == "move")
        return ReadMove(words, clip);
    if (verb == "flip")
        return ReadFrames(words, clip);
    if (verb == "return")
        return one(GoHome(clip));
    if (verb == "bounce")
        return one(Bounce(clip));
    // Swings about the clip's own angle and ends there: at 10 it goes to 16 and back twice, in
    // four passes of 0.1 seconds.
    if (verb == "wiggle")
        return one(TurnTo(clip, clip.angle + 6, Timing(0.1, InOutSine, 4, true)));
    // The drawing's y grows downwards, so minus 30 is up. The second pass brings the clip down
    // again.
    if (verb == "hop")
        return one(MoveTo(scene, clip, {clip.pivot.x, clip.pivot.y - 30}, Timing(0.15, OutQuad, 2, true)));
    if (verb == "rattle")
        return one(MoveTo(scene, clip, {clip.pivot.x + 7, clip.pivot.y}, Timing(0.1, Linear, 4, true)));
    if (verb == "tint") {
        // Read into a variable first, because C++ leaves open in which order the arguments of a
        // call are evaluated, and the colour stands before the timing.
        const std::string colour = ReadColour(words);
        return Paint(clip, colour, ReadTiming(words));
    }

    if (words.Take("by")) {
        const double first = words.Number();
        // A relative change adds up each time its rule runs, so the end can't be known here. The
        // reach grows by the whole longer side, whatever the amount.
        ReachAround(clip, 1);
        if (verb == "nudge")
            return one(Place(clip, ResultType::ChangePosition, Vector({first, -words.Number()}), true));
        if (verb == "turn")
            return one(Place(clip, ResultType::ChangeRotate, Vector({}, -first), true));
        if (verb == "scale")
            return one(Place(clip, ResultType::ChangeScale, Vector({first, first}), true));
    } else if (words.Take("to")) {
        const double first = words.Number();
        if (verb == "turn")
            return one(TurnTo(clip, first, ReadTiming(words)));
        if (verb == "fade")
            return Paint(clip, Opacity(first), ReadTiming(words));
        // One number scales both ways alike, two scale width and height apart. The size is taken
        // as it stands, not multiplied by clip.scale as in Pop and Bounce.
        const Point size{first, words.IsAtNumber() ? words.Number() : first};
        if (verb == "scale")
            return one(ScaleTo(clip, size, ReadTiming(words)));
    }
    // Reached when neither "by" nor "to" follows, and when the verb doesn't go with the one that
    // does, as in "fade ... by".
    throw words.Error("a clip is nudged by, faded to, and turned or scaled by or to");
}

Results SceneScript::ReadMove(Words& words, SceneClip& clip) {
    // A place is two numbers or another clip, which stands for its pivot. The braces matter: they
    // guarantee that x is read before y.
    const auto readPlace = [&] {
        return words.IsAtNumber() ? Point{words.Number(), words.Number()} : scene.Clip(words).pivot;
    };
    if (!words.Take("through")) {
        const bool isOffset = words.Take("by");
        if (!isOffset && !words.Take("to"))
            throw words.Expected("by, to or through");
        // An offset becomes a fixed place: "by 20 -5" from a pivot at (100, 50) is (120, 45).
        // Running it twice thus ends at the same spot, unlike "nudge", which adds up.
        const Point place =
            isOffset ? Point{clip.pivot.x + words.Number(), clip.pivot.y + words.Number()} : readPlace();
        return Results(1, MoveTo(scene, clip, place, ReadTiming(words)));
    }

    std::vector<Point> places;
    do
        Reach(clip, places.emplace_back(readPlace()));
    while (words.Take(","));
    const bool closed = words.Take("and home");
    Json timing = ReadTiming(words);
    // A path has no form that happens at once, so a timing is required here.
    if (timing.IsNull() || places.size() < 2)
        throw words.Error("a path needs two places or more, and a time: \"in SECONDS\"");
    return Results(
        1, Run(clip, AnimType::Path, timing.Set("closePath", closed), "wayPoints", scene.WayPoints(clip, places)));
}

// The list of pictures starts with the clip's own, so it is never empty. Other clips named become
// frames of this one and are called "clip-frame" in the list.
Results SceneScript::ReadFrames(Words& words, SceneClip& clip) {
    words.Expect("through");
    Json names = Json().Push(clip.name);
    for (SceneClip* frame : scene.Clips(words)) {
        // Naming the clip itself shows its own picture again, without making it a frame of itself.
        if (frame == &clip) {
            names.Push(clip.name);
            continue;
        }
        frame->kind = SceneClip::Kind::Frame;
        // A frame may come several times in the sequence but is listed once among the clip's
        // frames.
        if (std::ranges::find(clip.frames, frame) == clip.frames.end())
            clip.frames.push_back(frame);
        clip.reach = clip.reach.Union(frame->box);
        names.Push(clip.name + "-" + frame->name);
    }
    const bool staysOnLast = words.Take("and stay");
    Json timing = ReadTiming(words);
    if (timing.IsNull())
        throw words.Expected("\"in SECONDS\"");
    // The time given is for the whole sequence. Own picture, two frames and own picture again in
    // 0.8 seconds make four names at 0.2 each.
    timing.Set("interval", timing["duration"].AsDouble() / static_cast<double>(names.Items().size()));
    return Results(1, Run(clip, AnimType::Frames, timing.Set("autoKill", !staysOnLast), "sprites", names));
}

Results SceneScript::ReadSkeletonPlay(Words& words) {
    SceneClip& clip = scene.Clip(words);
    double seconds = 0;
    const auto play = [&] {
        const std::string name = words.Word("an animation");
        if (!clip.skeletonAnimations.contains(name))
            throw words.Error("\"" + clip.name + "\" has no skeleton with an animation \"" + name + "\"");
        const auto [id, passSeconds] = clip.skeletonAnimations.at(name);
        int times = clip.animations[id]["loops"].AsInt();
        if (words.IsAtNumber()) {
            times = words.Integer();
            words.Expect("times");
        }
        // Says how long "then" must wait: 3 times at 1.5 seconds is 4.5. An endless or zero count
        // is taken as one pass, so that the next animation still gets its turn.
        seconds = passSeconds * std::max(times, 1);
        return Results(1, Animate(clip, id).Set("resultType", 16).Set("animName", name).Set("loop", times));
    };
    Results results = play();
    // The length is copied before the second call of play, which overwrites seconds.
    if (const double firstSeconds = seconds; words.Take("then"))
        results.push_back(Later(firstSeconds, play()));
    return results;
}

std::optional<Results> SceneScript::ReadPlayback(Words& words) {
    constexpr const char* Verbs[] = {"start", "stop", "pause", "resume", "freeze"};
    // The search takes the word as it tests it, and stops at the first that fits, so at most one
    // verb is consumed.
    const auto verb = std::ranges::find_if(Verbs, [&](const char* word) { return words.Take(word); });
    if (verb == std::end(Verbs))
        return std::nullopt;
    // The word's index is the enum's value, so the order of Verbs must follow
    // AnimationOperationType.
    const auto playback = static_cast<AnimationOperationType>(verb - Verbs);
    if (words.Take("sound"))
        return Results(1, ReadSound(words, playback, false));

    Results results;
    // A motion's name goes before a clip's. Its records are copied, and those without animOpeType
    // are left out, since there is nothing in them to start or stop.
    if (const auto motion = motions.find(words.Peek()); motion != motions.end()) {
        words.Take(motion->first);
        for (Json result : motion->second)
            if (result.Find("animOpeType"))
                results.push_back(result.Set("animOpeType", static_cast<int>(playback)));
    } else {
        const SceneClip& clip = scene.Clip(words);
        for (const int id : clip.endlessAnimations)
            results.push_back(Animate(clip, id, playback));
    }
    if (results.empty())
        throw words.Error("that is neither a motion that takes time nor a clip that moves by itself");
    if (playback == Play && words.Take("then show"))
        results.back().Set("callItemID", scene.Clip(words).id);
    return results;
}

// A colour belongs to one picture, so the clips within get it too.
Results SceneScript::Paint(SceneClip& clip, const std::string& colour, const Json& timing) {
    // The qualifier is needed: within the class, the member Paint hides the free function of that
    // name.
    Results results(1, timing.IsNull() ? script::Paint(clip, colour)
                                       : Run(clip, AnimType::Color, timing, "endColor", colour));
    // Helpers are passed over together with all that lies within them.
    for (SceneClip* child : clip.children)
        if (child->kind != SceneClip::Kind::Helper)
            Append(results, Paint(*child, colour, timing));
    return results;
}

// Made transparent before it is shown, or the clip would stand there in full before the fade
// begins.
Results SceneScript::FadeIn(SceneClip& clip, double seconds) {
    Results results = Paint(clip, Opacity(0));
    results.push_back(ShowAndHide({&clip}, {}));
    Append(results, Paint(clip, Opacity(1), Timing(seconds, OutSine)));
    return results;
}

Results SceneScript::FadeOut(SceneClip& clip, double seconds) {
    Results results = Paint(clip, Opacity(0), Timing(seconds, OutSine));
    Results after(1, ShowAndHide({}, {&clip}));
    // Runs before the delayed part joins the results, so it copies nothing but the fades. Each is
    // stopped once the clip is hidden.
    for (Json fade : results)
        after.push_back(fade.Set("animOpeType", static_cast<int>(Stop)));
    results.push_back(Later(seconds, after));
    return results;
}

Results SceneScript::Pop(SceneClip& clip) {
    // OutBack shoots past its end before it settles, and ScaleTo only makes room for the final
    // size.
    ReachAround(clip, 0.1);
    return {Place(clip, ResultType::ChangeScale, Size(0.2, 0.2)), ShowAndHide({&clip}, {}),
            ScaleTo(clip, {clip.scale, clip.scale}, Timing(0.35, OutBack))};
}

Json SceneScript::Bounce(SceneClip& clip) {
    return ScaleTo(clip, {1.08 * clip.scale, 1.08 * clip.scale}, Timing(0.1, OutSine, 2, true));
}

// Calls Run directly, as MoveTo has no way to pass a playback on. With another playback the same
// entry is found, so a running return can be stopped.
Json SceneScript::GoHome(SceneClip& clip, AnimationOperationType playback) {
    return Run(clip, AnimType::Move, Timing(0.3, OutCubic), "endPos", Vector(scene.PositionOf(clip, clip.pivot)),
               playback);
}

} // namespace vistrel::tools

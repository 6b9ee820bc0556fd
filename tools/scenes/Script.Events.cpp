// What sets a rule off, and what follows a gesture while it runs.

#include "scenes/Script.h"
#include "scenes/Phrases.h"

namespace vistrel::tools {
namespace {

using namespace script;

// Turns the opening words of a script rule into a Cause: the clip that listens, the event it
// listens for, the conditions that must hold and how often it must happen. ReadCause picks the
// form and hands drags and rubs to their own readers, which call MakeDraggable for whatever clip
// has to be picked up. A cause without a clip gets a helper as its subject. ReadCarrying and
// ReadFollowing read how a clip moves while a gesture runs. All of them take words from left to
// right, so the order of the reads is the grammar.
constexpr int UsualStrokes = 6;
// Stands for "no limit", both for the area a tool may rub in and for a following clip that is
// given no range.
constexpr double Anywhere = 100000;

// The subject of these takes taps. That holds for the sensors too, which become taps on a device without them.
constexpr Phrase Gestures[] = {
    {"tap <subject> <int:clickCount> times quickly", ActionType::Click, R"({"clickInterval": 0.5, "clickSound": ""})"},
    {"tap <subject>", ActionType::Click},
    {"press <subject> with <int:fingers> fingers", ActionType::MultiFinger},
    {"press <subject>", ActionType::PressDown},
    {"hold <subject> with <int:multiPressFingers> fingers", ActionType::MultiPress},
    {"hold <subject> still", ActionType::Press},
    {"hold <subject>", ActionType::Touch},
    {"release <subject>", ActionType::PressUp},
    {"lift <subject>", ActionType::BeginDrag},
    {"dragging <subject>", ActionType::Drag},
    {"drop <subject>", ActionType::EndDrag},
    {"swipe <subject> <direction:slideDir> by <real:slideDis>", ActionType::Slide},
    {"swipe <subject> <direction:slideDir>", ActionType::Slide, R"({"slideDis": 40.0})"},
    {"push <subject> <direction:sDir> by <real:sDis> with <int:slideFingers> fingers", ActionType::MultiSlide},
    {"push <subject> <direction:sDir> by <real:sDis>", ActionType::MultiSlide, R"({"slideFingers": 1})"},
    {"pinching <subject>", ActionType::DoubleFingerZoom},
    {"pinch <subject>", ActionType::DoubleFingerZoomPro},
    {"circling <subject> reversed", ActionType::Rotate, R"({"reversal": true})"},
    {"circling <subject>", ActionType::Rotate, R"({"reversal": false})"},
    {"draw on <subject> through <clips:linePoints> in <colour:linePointColor>", ActionType::DrawLine},
    {"draw on <subject> through <clips:linePoints>", ActionType::DrawLine, R"({"linePointColor": "#FFD966FF"})"},
    {"shake <subject>", ActionType::Shake},
    {"overturn <subject>", ActionType::Overturn},
    {"tilt <subject> on <axis:gyroPro.axis> between <real:gyroPro.valueMin> and <real:gyroPro.valueMax>",
     ActionType::GyroscopePro},
    {"tilt <subject> on <axis:gyroscopeAxis>", ActionType::Gyroscope},
    {"tilting <subject> on <axis:checkAxis>", ActionType::GyroAttitude, R"({"gyroFactor": 0.02})"},
    {"charge <subject>", ActionType::PhoneCharging},
};

// Phrases without a <subject> yield no clips, which is how ReadCause knows that it must add a
// helper to listen.
constexpr Phrase Happenings[] = {
    {"<subject> is taken", ActionType::GoalItemFound},
    {"<subject> vanishes", ActionType::Hide},
    {"<subject> appears", ActionType::Show},
    {"<subject> is there", ActionType::None},
    {"<subject> has waited <real:waitTime>", ActionType::WaitTime},
    {"<subject> flows by <real:USpeed> <real:VSpeed>", ActionType::UVScroll},
    {"the video of <subject> is over", ActionType::IncentiveVideo},
    // A helper listens for these.
    {"the level opens", ActionType::Create},
    {"reset is pressed", ActionType::Reset},
    {"volume up is pressed", ActionType::NativeKeyDown, R"({"nativeKey": 0})"},
    {"volume down is pressed", ActionType::NativeKeyDown, R"({"nativeKey": 1})"},
    {"the game calls", ActionType::GameCallBack},
};

// Takes at most one direction, and 0 leaves it open. The numbers run the other way round from
// dragDir in ReadCarrying, where sideways is 1 and upright 2.
Json ReadStrokes(Words& words) {
    const int direction = words.Take("upright") ? 1 : words.Take("sideways") ? 2 : 0;
    // Short enough for an unhurried finger.
    return Json::Object({{"dir", direction}, {"disLimit", 4.0}, {"offTime", 0.03}});
}

} // namespace

// Tries the fixed openings first, then the two phrase tables, and takes whatever is left for a
// condition, so wording that nothing knows fails while that condition is read. A count and an "if"
// may follow any of these forms, in that order. "tap door 3 times quickly" is one event with a
// clickCount of 3, while "tap door 3 times" is a plain tap with 3 in cause.times.
SceneScript::Cause SceneScript::ReadCause(Words& words) {
    Cause cause;
    const auto listen = [&](Json event, int room = 0) {
        cause.subject = &AddHelper("when", false, room);
        cause.event = std::move(event);
    };
    // The first clip carries the rule and the others go into alike. With no clips the offset is 0,
    // so the range stays empty instead of starting past the end.
    const auto address = [&](const std::vector<SceneClip*>& clips) {
        cause.subject = clips.empty() ? nullptr : clips[0];
        cause.alike.assign(clips.begin() + !clips.empty(), clips.end());
    };

    // These two readers replace the whole cause, so everything that follows must add to its fields
    // and not reset them.
    if (words.Take("drag")) {
        cause = ReadDrag(words);
    } else if (words.Take("rub")) {
        cause = ReadRub(words);
    } else if (const bool repeats = words.Take("every"); repeats || words.Take("after")) {
        // "every 5" and "after 5" wait for the same event and differ just in happensOnce.
        listen(Record(ActionType::WaitTime, {{"waitTime", words.Seconds()}}));
        cause.happensOnce = !repeats;
    } else if (const bool enters = words.Take("entering"); enters || words.Take("leaving")) {
        // The helper is put into the room that is named, since the event concerns that room.
        listen(Record(enters ? ActionType::BackRoom : ActionType::LeaveRoom), scene.Room(words));
    } else if (words.Take("the level begins")) {
        listen(Record(ActionType::None));
        cause.happensOnce = true;
    } else if (const auto gesture = MatchPhrase(words, Gestures, scene)) {
        address(gesture->subjects);
        cause.event = gesture->record;
        for (SceneClip* clip : gesture->subjects)
            clip->takesTaps = true;
        // "hold door for 2" adds the same kind of test as "it lasts 2" does. It goes into
        // ofTheEvent because it asks about the gesture itself and not about the scene.
        if (words.Take("for"))
            cause.condition.ofTheEvent.push_back(
                Record(ConditionType::DurationTime, {{"dTime", words.Seconds()}, {"persp", true}}));
    } else if (const auto happening = MatchPhrase(words, Happenings, scene)) {
        address(happening->subjects);
        cause.event = happening->record;
        if (KindOf(happening->record) == ActionType::UVScroll)
            for (SceneClip* clip : happening->subjects)
                clip->box = clip->box.Grown(-1); // its clear rim would show where the picture repeats
        if (!cause.subject) {
            listen(happening->record);
            cause.subject->builtLast = true; // a level opens for a clip as soon as that clip is built
        }
    } else {
        // A bare condition has no event to wait for, so a helper carries it with ActionType::None,
        // just as it does for the beginning of the level.
        listen(Record(ActionType::None));
        cause.condition = ReadCondition(words);
        cause.happensOnce = true;
    }

    // Overrides a count that is already there: "rub window clean 4 times" ends with 4 and not with
    // UsualStrokes.
    if (words.IsAtNumber()) {
        cause.times = words.Integer();
        words.Expect("times");
    }
    // The guard is appended, because a drag or a rub with a tool already has its contact test in
    // the condition.
    if (words.Take("if")) {
        const Condition guard = ReadCondition(words);
        Append(cause.condition.values, guard.values);
        Append(cause.condition.others, guard.others);
        Append(cause.condition.ofTheEvent, guard.ofTheEvent);
    }
    return cause;
}

// The drop counts when the dragged clip touches a target. The same test is also made for its
// fingertip and kept apart in underFinger, so a rule can tell what lies under the finger from what
// the clip itself touches.
SceneScript::Cause SceneScript::ReadDrag(Words& words) {
    Cause cause{.subject = &scene.Clip(words), .event = Record(ActionType::EndDrag)};
    words.Expect("onto");
    const std::vector<SceneClip*> targets = scene.Clips(words);
    cause.condition.others.push_back(Contact(*cause.subject, targets));
    cause.underFinger = Contact(Fingertip(*cause.subject), targets);
    MakeDraggable(*cause.subject);
    return cause;
}

// Makes the helper at the first request and keeps it in the clip's behaviour, so several drag
// rules for one clip share a single fingertip and use up one helper number.
SceneClip& SceneScript::Fingertip(SceneClip& dragged) {
    constexpr double heightAboveFinger = 100;
    SceneClip*& fingertip = behaviours[&dragged].fingertip;
    if (!fingertip) {
        fingertip = &AddHelper("fingertip", false, dragged.room);
        fingertip->parent = &dragged;
        dragged.children.push_back(fingertip);
        fingertip->reach = dragged.box; // it shows nothing beyond its clip
        // A clip whose pivot is at y 250 gets its fingertip at y 350. As a child of the clip it
        // belongs to whatever the clip does.
        fingertip->pivot = {dragged.pivot.x, dragged.pivot.y + heightAboveFinger};
    }
    return *fingertip;
}

// With a tool, the tool is the subject and a contact test ties it to the rubbed clip. Without one,
// the rubbed clip hears the strokes itself. The direction is read before "with" or "carrying", so
// it has to stand there in the script.
SceneScript::Cause SceneScript::ReadRub(Words& words) {
    SceneClip& rubbed = scene.Clip(words);
    rubbed.takesTaps = true;
    Cause cause{&rubbed};
    // The count is only a default, which ReadCause replaces if the script gives a number.
    if (words.Take("clean")) {
        cause.wornAway = &rubbed;
        cause.times = UsualStrokes;
    }
    const Json strokes = ReadStrokes(words);
    if (words.Take("with")) {
        // A step heeds one such event, so the tool rubs everywhere and its rules ask what it touches.
        cause.subject = &scene.Clip(words);
        const Json area =
            Json::Object({{"minX", -Anywhere}, {"minY", -Anywhere}, {"maxX", Anywhere}, {"maxY", Anywhere}});
        cause.event = Record(ActionType::ErasureTarget, {{"erasurePos", area}, {"erasureAction", strokes}});
        cause.condition.others.push_back(Contact(*cause.subject, {&rubbed}));
        MakeDraggable(*cause.subject);
    } else {
        // An ID of 0 means that nothing is carried along.
        const int carried = words.Take("carrying") ? scene.Clip(words).id : 0;
        cause.event = Record(ActionType::Erasure, {{"addDragMoveID", carried}, {"erasure", strokes}});
    }
    return cause;
}

// Builds the record that ties a clip to the finger. Every option may be absent, and MakeDraggable
// relies on that when it passes an empty sentence to get the plain record.
Json SceneScript::ReadCarrying(Words& words, SceneClip& clip) {
    Json result =
        Record(ResultType::AddToDragList, {{"dragItem", clip.id}, {"moveCanvas", !scene.scrollInfo.IsNull()}});
    if (const bool sideways = words.Take("sideways"); sideways || words.Take("upright")) {
        words.Expect("between");
        const double first = words.Number();
        words.Expect("and");
        const double second = words.Number();
        // Each end is given as both x and y, so the limits of both axes get filled whichever way
        // the clip slides.
        const Point a = scene.PositionOf(clip, {first, first});
        const Point b = scene.PositionOf(clip, {second, second});
        // A clip that is held to a track no longer moves the canvas, even in a scene that scrolls.
        result.Set("moveCanvas", false).Set("dragDir", sideways ? 1 : 2).Set("limitDrag", true);
        // The ends may come in either order, and the conversion may swap them, so they are sorted
        // only after it.
        result.Set("minDragX", std::min(a.x, b.x)).Set("maxDragX", std::max(a.x, b.x));
        result.Set("minDragY", std::min(a.y, b.y)).Set("maxDragY", std::max(a.y, b.y));
        // The reach must cover the clip at both ends. With the pivot at x 300 and a track between
        // 200 and 500, the box is added once moved by -100 and once by 200.
        for (const double end : {first, second})
            clip.reach = clip.reach.Union(sideways ? clip.box.Moved(Round(end - clip.pivot.x), 0)
                                                   : clip.box.Moved(0, Round(end - clip.pivot.y)));
    }
    if (words.Take("with"))
        result.Set("dragWithItem", scene.Clip(words).id);
    return result;
}

// Can be called for each rule that drags the clip, but only the first call does anything. The
// carrying options and staysWhereDropped must therefore be settled before it, or they are not
// heeded.
void SceneScript::MakeDraggable(SceneClip& clip) {
    Behaviour& behaviour = behaviours[&clip];
    if (behaviour.always.contains(ActionType::BeginDrag))
        return;
    if (behaviour.carrying.IsNull()) {
        const Sentence nothing;
        Words noOptions(nothing);
        behaviour.carrying = ReadCarrying(noOptions, clip);
    }
    clip.takesTaps = true;
    Results& pickUp = behaviour.always[ActionType::BeginDrag];
    // On pick-up the GoHome with Kill has to precede the carrying, and the plain GoHome is kept
    // for a drop that goes unheeded. A clip that stays where it is dropped gets neither.
    if (!behaviour.staysWhereDropped) {
        pickUp.push_back(GoHome(clip, Kill));
        behaviour.unheeded[ActionType::EndDrag].push_back(GoHome(clip));
    }
    pickUp.push_back(behaviour.carrying);
    // Puts the clip's own scale back at the very end of a drag.
    if (scene.dialect.enlargesDragged)
        behaviour.atLast[ActionType::EndDrag].push_back(
            Place(clip, ResultType::ChangeScale, Vector({clip.scale, clip.scale}, 1)));
    behaviour.unheeded[ActionType::Click].push_back(Bounce(clip));
}

// Reads what a clip does in step with a running gesture. The verb's place in the list is its
// transType: "turn" is 1, and "sway turn" keeps that 1 but has 4 as its addActionType.
Json SceneScript::ReadFollowing(Words& words) {
    Json action;
    if (words.Take("show")) {
        action.Set("addActionType", 5).Set("luEraTriID", scene.Clip(words).id);
        words.Expect("or");
        action.Set("rdEraTriID", scene.Clip(words).id);
        words.ExpectEnd();
        return action;
    }

    const bool sways = words.Take("sway");
    const std::string verb = words.Word("move, turn, scale, zoom, sway or show");
    const std::vector<std::string> verbs{"move", "turn", "scale", "zoom"};
    // An unknown verb gives 4, the length of the list, and zoom gives 3. One comparison thus
    // refuses unknown verbs, and zoom too after "sway".
    const int kind = static_cast<int>(std::ranges::find(verbs, verb) - verbs.begin());
    if (kind >= (sways ? 3 : 4))
        throw words.Error("a clip can move, turn, scale or zoom meanwhile");
    SceneClip& clip = scene.Clip(words);
    // How far the clip will get is not worked out, so its reach becomes the whole scene.
    clip.reach = scene.bounds;
    // A swaying move names a place in the scene, while a plain move gives factors with y turned
    // round: "by 1 2" becomes 1 and -2. The first number is read in a statement of its own, which
    // keeps x before y.
    const auto readValue = [&]() -> Json {
        const double first = words.Number();
        if (verb == "move")
            return Vector(sways ? scene.PositionOf(clip, {first, words.Number()}) : Point{first, -words.Number()});
        return verb == "turn" ? Vector({}, -first) : Vector({first, first}, sways);
    };
    action.Set("addActionType", sways ? 4 : kind).Set("tsfItemID", clip.id).Set("transType", kind);

    if (verb == "zoom") {
        words.Expect("from");
        action.Set("minScale", words.Number()).Set("axis", Vector({1, 1}));
        words.Expect("to");
        action.Set("maxScale", words.Number());
    } else if (sways) {
        words.Expect("from");
        action.Set("minValue", readValue());
        words.Expect("to");
        action.Set("maxValue", readValue());
    } else {
        words.Expect("by");
        action.Set("axis", readValue());
        Json low = Vector({-Anywhere, -Anywhere}, -Anywhere), high = Vector({Anywhere, Anywhere}, Anywhere);
        // Turning the sign swaps the ends: "turn ... from 10 to 40" reads as -10 and -40, so the
        // low end must be -40. Each axis is sorted by itself, as only some of them change sign.
        if (words.Take("from")) {
            const Json a = readValue();
            words.Expect("to");
            const Json b = readValue();
            low = high = Json();
            for (size_t axis = 0; axis < 3; ++axis) {
                low.Push(std::min(a.At(axis).AsDouble(), b.At(axis).AsDouble()));
                high.Push(std::max(a.At(axis).AsDouble(), b.At(axis).AsDouble()));
            }
        }
        action.Set("goValue", false).Set("minValue", low).Set("maxValue", high);
    }
    // "speed" has to come before "both ways", since chained calls read their arguments in this
    // order.
    action.Set("speed", words.Take("speed") ? words.Number() : 1.0).Set("canBack", words.Take("both ways"));
    words.ExpectEnd();
    return action;
}

} // namespace vistrel::tools

// What a rule does, but for motions.

#include "scenes/Script.h"
#include "scenes/Phrases.h"

namespace vistrel::tools {
namespace {

using namespace script;

// Turns the lines below a rule into a list of result records. ReadBlock goes through the lines and
// deals itself with those that shape the flow: "if" with its "else" lines, "wait" and "do". Each
// other line goes to ReadAction, which tries the table of phrases first and then one reader after
// another. A reader that gives nullopt passes the line on, while one that has recognised its verb
// throws if the remainder doesn't fit. The context carries the rule's room, and how deep routines
// are nested, into inner blocks.
constexpr int DeepestRoutine = 8;
constexpr double FadeSeconds = 0.3;
constexpr double RoomSeconds = 0.4;
// Just long enough for something to come after what happens at once.
constexpr double NextFrame = 0.001;

// A slot holds the type to read and the field to fill, and the last column holds fields that are
// fixed: "add 2 to box" sets stateValue and stateItem from the sentence and opeType to 1. A longer
// wording stands before the shorter one it begins with, as "lower ... to" before "lower ...". Keep
// new phrases in that order.
constexpr Phrase Actions[] = {
    {"add <int:stateValue> to <clip:stateItem>", ResultType::ChangeState, R"({"opeType": 1})"},
    {"take <int:stateValue> from <clip:stateItem>", ResultType::ChangeState, R"({"opeType": 0})"},
    {"set <clip:stateItem> to <int:stateValue>", ResultType::ChangeState, R"({"opeType": 2})"},
    {"set <clip:stateItem> between <int:stateValue> and <int:maxRandomValue>", ResultType::ChangeState,
     R"({"opeType": 3})"},
    {"exchange <clip:firstItemID> and <clip:secondItemID>", ResultType::ExchangeStateValue},
    {"raise <clip:sibingItemID>", ResultType::ChangeSibling, R"({"sibingindex": -1})"},
    {"lower <clip:sibingItemID> to <int:sibingindex>", ResultType::ChangeSibling},
    {"lower <clip:sibingItemID>", ResultType::ChangeSibling, R"({"sibingindex": 0})"},
    {"attach <clip:targetObjectID> to <clip:targetParentID>", ResultType::ChangeParent},
    {"crop <clip:maskId>", ResultType::RectMask2D, R"({"isEnabled": true})"},
    {"uncrop <clip:maskId>", ResultType::RectMask2D, R"({"isEnabled": false})"},
    {"let go of <clip:noDragItemID>", ResultType::RemoveTpDragList},
    {"vibrate <int:vibCount> times", ResultType::MobileVibration},
    {"vibrate", ResultType::MobileVibration, R"({"vibCount": 1})"},
    {"spoil <clip:showingItemID>", ResultType::ShowingItemForbid},
    {"mend the goals", ResultType::ShowingItemFree},
    {"complete <clip:completeTargetID>", ResultType::TargetComplete},
    {"restart the clock of <clip:durTarID>", ResultType::ResetDurTimmer},
    {"allow scrolling", ResultType::TheScrollActive, R"({"activeScroll": true})"},
    {"forbid scrolling", ResultType::TheScrollActive, R"({"activeScroll": false})"},
    {"look at <clip:scrollFocus.focusTriId> in <real:scrollFocus.moveSp>", ResultType::FocusWithScroll,
     R"({"scrollFocus": {"ease": 4}})"},
    {"offer a video for <clip:incentiveId>", ResultType::IncentiveVideo},
    {"allow only <clips:tutorialsId>", ResultType::Tutorial},
    {"allow everything", ResultType::TutorialRecover},
    {"point at <clip:tipItemID> with <word:tipName>", ResultType::ShowTip, R"({"tipDir": 2})"},
    {"pause music", ResultType::PlaySound, R"({"soundName": "music", "soundOpeType": 2, "soundLoop": false})"},
    {"resume music", ResultType::PlaySound, R"({"soundName": "music", "soundOpeType": 3, "soundLoop": false})"},
    {"give <int:propQuantity> of <int:propType> for <word:getPropsKey>", ResultType::GetProps},
};

Json RoomMotion(int type, Json::Array values, double seconds) {
    // The same number as in Script.Motions.cpp, whose enum is visible only there.
    constexpr int InOutSine = 4;
    return Json::Object({{"aniType", type}, {"values", values}, {"duration", seconds}, {"aniEase", InOutSine}});
}

} // namespace

// Reads a block recursively: branches, routines and whatever follows a "wait" are blocks of their
// own.
Results SceneScript::ReadBlock(std::span<const Sentence> block, const Context& context) {
    Results results;
    for (size_t index = 0; index < block.size(); ++index) {
        const Sentence sentence = block[index].Unfolded();
        const auto rest = block.subspan(index + 1);
        Words words(sentence);
        if (words.Take("if")) {
            std::vector<Branch> branches;
            // Gathers the whole chain, starting again at the "if" line with fresh words. "if A",
            // "else if B", "else" gives three branches, the last with an empty condition, which
            // ends the chain.
            for (bool goesOn = true; goesOn;) {
                const Sentence branch = block[index].Unfolded();
                Words head(branch);
                head.Take("else");
                const Condition condition = head.Take("if") ? ReadCondition(head) : Condition{};
                head.ExpectEnd();
                // Such conditions are written into the trigger's event, which only a rule's first
                // line describes.
                if (!condition.ofTheEvent.empty())
                    throw head.Error("this can only be asked in the first line of a rule");
                branches.push_back({condition, ReadBlock(branch.below, context)});
                // The next line is looked at through words of its own, so nothing is lost if it
                // isn't an "else".
                goesOn = !condition.IsEmpty() && index + 1 < block.size() && Words(block[index + 1]).Take("else");
                // Leaves index on the last line of the chain, so that the outer loop steps to the
                // line after it.
                index += goesOn;
            }
            Append(results, Choose(std::move(branches)));
            continue;
        }
        if (!sentence.below.empty())
            throw sentence.Error("only \"if\" and \"else\" have lines below them");

        if (words.Take("wait")) {
            const double seconds = words.Seconds();
            words.ExpectEnd();
            // All lines below belong to the delayed block, hence the break. Waits add up: after
            // "wait 1" and a later "wait 2", a line comes 3 seconds in. A wait inside a branch or
            // a routine holds up only the lines of that block, not those after the "if" or "do".
            results.push_back(Later(seconds, ReadBlock(rest, context)));
            break;
        }
        if (words.Take("do")) {
            const auto routine = routines.find(words.Word("the name of a routine"));
            words.ExpectEnd();
            // A routine is read anew at each "do", so one that does itself would never end. The
            // depth limit stops it with an error.
            if (routine == routines.end() || context.depth == DeepestRoutine)
                throw words.Error("there is no such routine, or it does itself");
            // The room is handed on, so "go to" in a routine leaves the room of the rule that
            // called it.
            const Context inner{context.room, context.depth + 1};
            Append(results, ReadBlock(routine->second, inner));
            continue;
        }
        Append(results, ReadAction(words, context));
        words.ExpectEnd();
    }
    return results;
}

// The order of the attempts is part of the language: a phrase of the table wins over the readers
// below. Each attempt must leave the words as they were if it fails.
Results SceneScript::ReadAction(Words& words, const Context& context) {
    const auto one = [](Json result) { return Results(1, std::move(result)); };
    if (const auto match = MatchPhrase(words, Actions, scene))
        return one(match->record);
    if (const auto results = ReadShowing(words))
        return *results;
    if (words.Take("sound"))
        return one(ReadSound(words, Play, false));
    if (words.Take("loop sound"))
        return one(ReadSound(words, Play, true));
    if (const auto results = ReadPlayback(words))
        return *results;
    if (const auto results = ReadMotion(words))
        return *results;
    if (words.Take("go to"))
        return one(ReadRoomChange(words, context.room));
    if (words.Take("hook"))
        return one(ReadHookCall(words));
    if (words.Take("carry"))
        return one(ReadCarrying(words, scene.Clip(words)));
    if (words.Take("leave")) {
        // Does nothing but check the name. The line is there for AddRule, which sends a dropped
        // clip home unless the block mentions it with "leave" or a like verb.
        scene.Clip(words);
        return {};
    }
    if (words.Take("blink")) {
        const Json times =
            words.AtEnd() ? Json::Array{0.4, 0.2, 0.4} : Json::Array{words.Seconds(), words.Number(), words.Seconds()};
        return one(Record(ResultType::Blink, {{"blinkDurTime", times}}));
    }
    // "disable" is tried only if "enable" wasn't there, so enables also tells which of the two was
    // taken.
    if (const bool enables = words.Take("enable"); enables || words.Take("disable")) {
        Results results;
        for (const SceneClip* clip : scene.Clips(words))
            results.push_back(Record(ResultType::ChangeRayCast, {{"raycastItem", clip->id}, {"enable", enables}}));
        return results;
    }
    if (words.Take("rewind")) {
        const SceneClip& clip = scene.Clip(words);
        // Steps count from 1 in scripts and from 0 in triggers. Of a clip with 3 steps, "to step
        // 4" is allowed and gives 3, the clause in force after the last step.
        const int step = words.Take("to step") ? words.Integer() - 1 : 0;
        if (behaviours[&clip].steps == 0 || step < 0 || step > behaviours[&clip].steps)
            throw words.Error("\"" + clip.name + "\" has no such step");
        // Not at once, since its own rule may be running and would then move it on.
        return one(Later(NextFrame, GoToStep(clip, step)));
    }
    throw words.Error("\"" + words.Source().text + "\" is nothing that a scene can do");
}

std::optional<Results> SceneScript::ReadShowing(Words& words) {
    if (words.Take("show"))
        return Results(1, ShowAndHide(scene.Clips(words), {}));
    if (words.Take("hide"))
        return Results(1, ShowAndHide({}, scene.Clips(words)));
    if (words.Take("swap")) {
        // Read first because it is named first: "swap a for b" hides a and shows b, while
        // ShowAndHide wants the shown clips first.
        const std::vector<SceneClip*> hidden = scene.Clips(words);
        words.Expect("for");
        return Results(1, ShowAndHide(scene.Clips(words), hidden));
    }

    Results results;
    if (words.Take("pop")) {
        for (SceneClip* clip : scene.Clips(words))
            Append(results, Pop(*clip));
    } else if (const bool shows = words.Take("fade in"); shows || words.Take("fade out")) {
        const std::vector<SceneClip*> clips = scene.Clips(words);
        // The time stands after the clips and holds for each of them.
        const double seconds = words.Take("in") ? words.Seconds() : FadeSeconds;
        for (SceneClip* clip : clips)
            Append(results, shows ? FadeIn(*clip, seconds) : FadeOut(*clip, seconds));
    } else {
        return std::nullopt;
    }
    return results;
}

Json SceneScript::ReadSound(Words& words, AnimationOperationType playback, bool loops) {
    const std::string name = words.Word("the name of a sound");
    const std::filesystem::path shared = scene.contentFolder / "sounds";
    const auto isIn = [](const std::filesystem::path& folder, const std::string& sound) {
        return std::filesystem::exists(folder / (sound + ".json"));
    };
    // The level's own folder goes first, then the shared one with "scene_" before the name, then
    // the shared one with the plain name. With only scene_click.json there, "click" is written as
    // "scene_click".
    const bool isOfScenes = !isIn(scene.soundFolder, name) && isIn(shared, "scene_" + name);
    if (!isOfScenes && !isIn(scene.soundFolder, name) && !isIn(shared, name))
        throw words.Error("there is no sound \"" + name + "\" in " + scene.soundFolder.string() + " or " +
                          shared.string());
    return Record(ResultType::PlaySound, {{"soundName", isOfScenes ? "scene_" + name : name},
                                          {"soundOpeType", static_cast<int>(playback)},
                                          {"soundLoop", loops}});
}

// The room left is that of the rule's clip unless "from" names another. "from" is needed where the
// clip belongs to every room, as there is then no single room to leave.
Json SceneScript::ReadRoomChange(Words& words, int from) {
    enum Type { Idle = -1, Move, Scale, Alpha };
    const int to = scene.Room(words);
    if (words.Take("from"))
        from = scene.Room(words);
    if (from == to || scene.rooms[from].isEverywhere)
        throw words.Error("say which room is left: \"go to ... from ...\"");

    Json leaving, entering;
    if (words.Take("sliding")) {
        const Point ways[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
        // The direction serves as an index, so the rows must stand in the order of its enum.
        // Directions beyond the four are refused.
        const int way = static_cast<int>(ReadDirection(words));
        if (way >= std::ssize(ways))
            throw words.Error("a room lies left, right, up or down");
        // Both rooms travel the same way by a full screen of bounds. With the row {1, 0} and a
        // width of 1000, the new room goes from 1000 to 0 and the old one from 0 to -1000.
        const double x = ways[way].x * scene.bounds.Width(), y = ways[way].y * scene.bounds.Height();
        leaving.Push(RoomMotion(Move, {0.0, 0.0, -x, -y}, RoomSeconds));
        entering.Push(RoomMotion(Move, {x, y, 0.0, 0.0}, RoomSeconds));
    } else {
        // A room that slid out earlier was left beside the screen. Moving from zero to zero puts
        // it back in place.
        entering.Push(RoomMotion(Move, {0.0, 0.0, 0.0, 0.0}, RoomSeconds));
        if (words.Take("zooming"))
            entering.Push(RoomMotion(Scale, {1.3, 1.0}, RoomSeconds));
    }
    // Only the room in front fades, so that the background never shines through both.
    const bool slides = !leaving.IsNull();
    // The room with the higher number is in front. From 0 to 2 the new room fades in. From 2 to 0
    // it is opaque from the start and the old one fades away above it.
    entering.Push(RoomMotion(Alpha, {!slides && to > from ? 0.0 : 1.0, 1.0}, RoomSeconds));
    // The old room stays opaque for the whole change and then goes almost at once, rather than
    // fading while the new one covers it.
    if (slides || to > from)
        leaving.Push(RoomMotion(Idle, {}, RoomSeconds)).Push(RoomMotion(Alpha, {1.0, 0.0}, NextFrame));
    else
        leaving.Push(RoomMotion(Alpha, {1.0, 0.0}, RoomSeconds));

    const Json::Array rooms{Json::Object({{"id", from}, {"aniInfos", leaving}}),
                            Json::Object({{"id", to}, {"aniInfos", entering}})};
    return Record(ResultType::ChangeRoom, {{"roomMessage", Json::Object({{"actId", to}, {"roomInfos", rooms}})}});
}

Json SceneScript::ReadHookCall(Words& words) {
    enum Type { Nothing, Flags, Integers, Reals, Texts };
    // Indexed by Type, so both must keep the same order.
    constexpr const char* Keys[] = {"", "actParamsBool", "actParamsInt", "actParamsFloat", "actParamsString"};
    Json result = Record(ResultType::InvokeAction, {{"actionTriggerId", scene.Clip(words).id}});
    const Type type = words.Take("flags")      ? Flags
                      : words.Take("integers") ? Integers
                      : words.Take("reals")    ? Reals
                      : words.Take("texts")    ? Texts
                                               : Nothing;
    result.Set("paramType", static_cast<int>(type));
    // Without a list the hook is called with its trigger's number alone.
    if (type == Nothing)
        return result;
    Json values;
    do {
        // Any word but "yes" counts as no. Among numbers, a clip's name stands for its id, and
        // integers are rounded.
        if (type == Texts)
            values.Push(words.Word("a text"));
        else if (type == Flags)
            values.Push(words.Word("yes or no") == "yes");
        else if (const double number = words.IsAtNumber() ? words.Number() : scene.Clip(words).id; type == Reals)
            values.Push(number);
        else
            values.Push(Round(number));
    } while (words.Take(","));
    return result.Set(Keys[type], values);
}

} // namespace vistrel::tools

// Conditions, and the helpers that choose and wait.

#include "scenes/Script.h"
#include "scenes/Phrases.h"

#include <ranges>

namespace vistrel::tools {
namespace {

using namespace script;

// Reads the conditions of a rule and builds the helper clips that test, choose and wait at run
// time. ReadCondition sorts each test into one of the three lists of a Condition, and Records
// turns two of them into the records of an event. Choose makes an if-else chain from branches,
// using Call for a helper that tests when it is shown, and Later makes one that waits. Flags are
// helpers too, made when first asked about. Helpers are numbered as they are made, so the order of
// these calls shows in the result.
constexpr Phrase Tests[] = {
    {"fingers <comparison:multiTouch.compareType> <int:multiTouch.touchCount>", ConditionType::MultiTouch},
    {"there is a gyroscope", ConditionType::SupportsGyroscope, R"({"supportGyro": true})"},
    {"there is no gyroscope", ConditionType::SupportsGyroscope, R"({"supportGyro": false})"},
    {"the hint of <clip:goalTarId> is known", ConditionType::GoalItemTipsUnlock},
};

// These ask about the event that is running, so they are kept in ofTheEvent, which
// Condition::Records leaves out.
constexpr Phrase TestsOfTheEvent[] = {
    {"it lasts <real:dTime>", ConditionType::DurationTime, R"({"persp": true})"},
    {"its clock is past <real:durTime>", ConditionType::DurationTimePro},
    {"corners <comparison:visibleFrom.compareType> <int:visibleFrom.corners>", ConditionType::VisibleFrom},
};

Json ValueCase(const Json::Array& values, const Results& results) {
    return Json::Object({{"stateTris", values}, {"results", results}});
}

Json FirstCaseThatHolds(const Json::Array& cases) {
    return Record(ConditionType::StateCheck, {{"scTris", cases}});
}

// Wraps one event as the whole list of steps of a helper. The event is a copy, so the caller's
// record stays as it was.
Json OnlyStep(Json event, const Json::Array& conditions, const Results& results) {
    event.Set("conditions", conditions).Set("results", results);
    return Json().Push(Json::Object({{"failBreak", false}, {"events", Json().Push(event)}}));
}

// Mirrors a comparison for values whose sign is turned, and does not negate it: Less becomes
// Greater and Equals stays. The table is indexed by the number of the enumerator, so it must
// follow the order of CompareType.
CompareType Reversed(CompareType comparison) {
    constexpr CompareType Opposites[] = {Greater, Less, Equals, GreaterEquals, LessEquals, NoEquals};
    return Opposites[static_cast<int>(comparison)];
}

} // namespace

// The first that fails ends the test. Values go first, since a failed contact may be heard.
Json::Array SceneScript::Condition::Records() const {
    Json::Array records;
    // All value tests share one case without results. With no values there is no record at all, so
    // an empty condition gives an empty list.
    if (!values.empty())
        records.push_back(FirstCaseThatHolds(Json::Array(1, ValueCase(values, {}))));
    Append(records, others);
    return records;
}

// The number serves as ID and as part of the name: after 41 comes "(wait 42)". Callers keep
// pointers to helpers and clips while more are added, so scene.clips must not move its elements as
// it grows.
SceneClip& SceneScript::AddHelper(const std::string& purpose, bool hidden, int room) {
    const int id = ++lastHelperID;
    return scene.clips.emplace_back(
        SceneClip{.name = "(" + purpose + " " + std::to_string(id) + ")", .id = id, .room = room, .hidden = hidden});
}

// The tests run when the helper is shown. The returned record also hides it again, so that a later
// call can show it anew.
Json SceneScript::Call(const Branch& branch) {
    SceneClip& helper = AddHelper("if");
    helper.trigger.Set("clauses", OnlyStep(Record(ActionType::Show), branch.condition.Records(), branch.results));
    return ShowAndHide({&helper}, {&helper});
}

// The branches are in order of priority, and the first that holds wins. The cheapest form that
// fits is used: no helper, one helper, or a flag with a helper for each branch.
Results SceneScript::Choose(std::vector<Branch> branches) {
    // A branch with a condition but no results stays, because it still keeps the later ones from
    // being taken.
    std::erase_if(branches, [](const Branch& b) { return b.condition.IsEmpty() && b.results.empty(); });
    if (branches.empty())
        return {};
    // Without a condition the first branch is always taken, so the others cannot be reached.
    if (branches[0].condition.IsEmpty())
        return branches[0].results;
    if (branches.size() == 1)
        return Results(1, Call(branches[0]));

    if (std::ranges::all_of(branches, [](const Branch& branch) { return branch.condition.others.empty(); })) {
        Json::Array cases;
        for (const Branch& branch : branches)
            cases.push_back(ValueCase(branch.condition.values, branch.results));
        // Each case carries its own results, so the helper around them has none.
        return Results(1, Call({{.others = Json::Array(1, FirstCaseThatHolds(cases))}, {}}));
    }

    // Other conditions know no "else", so a flag tells the later branches that one was taken.
    const SceneClip& taken = AddHelper("taken");
    // The flag is cleared before the first test, or a choice made earlier would block this one.
    Results results(1, ChangeValue(taken, Set, 0));
    // Must come before the loop, whose flag tests would make every branch fail isContact.
    JoinContacts(branches);
    for (Branch& branch : branches) {
        branch.condition.values.push_back(ValueTest(taken, Equals, 0));
        // With two conditions and an "else", a success of the first sets the flag to 1, and both
        // later branches then fail their test for 0.
        branch.results.insert(branch.results.begin(), ChangeValue(taken, Set, 1));
        results.push_back(Call(branch));
    }
    return results;
}

// One test knows several contacts, each with its results, so that a miss is one failure.
void SceneScript::JoinContacts(std::vector<Branch>& branches) {
    const auto isContact = [](const Branch& branch) {
        const Condition& condition = branch.condition;
        return condition.values.empty() && condition.others.size() == 1 && condition.others[0].Find("conTris");
    };
    Json contacts = Json::Array{};
    // Only the run at the start is joined. Taking a contact from behind another kind of test would
    // change which branch wins.
    for (const Branch& branch : branches | std::views::take_while(isContact)) {
        // Contact writes exactly one entry into conTris, so the first is the whole test.
        Json contact = branch.condition.others[0]["conTris"].At(0);
        contacts.Push(contact.Set("results", branch.results));
    }
    const size_t count = contacts.Items().size();
    if (count < 2)
        return;
    branches.erase(branches.begin() + 1, branches.begin() + static_cast<std::ptrdiff_t>(count));
    branches[0] = {{.others = Json::Array(1, Record(ConditionType::ContactCheck, {{"conTris", contacts}}))}, {}};
    // With the flag at 10 and three contacts, the joined helper gets 13 and an "else" 14, the same
    // as if 11 and 12 had been made.
    lastHelperID += static_cast<int>(count) - 1; // saves know the helpers that follow by their numbers
}

// Showing the helper starts the wait. It hides itself before the results run, so results that
// start the same wait again are not undone.
Json SceneScript::Later(double seconds, Results results) {
    SceneClip& helper = AddHelper("wait");
    pauses.push_back(&helper);
    results.insert(results.begin(), ShowAndHide({}, {&helper}));
    helper.trigger.Set("clauses", OnlyStep(Record(ActionType::WaitTime, {{"waitTime", seconds}}), {}, results));
    return ShowAndHide({&helper}, {});
}

// No result names step 0, but it comes after the last.
Results SceneScript::GoToStep(const SceneClip& clip, int step) {
    if (step > 0)
        return Results(1, ChangeStep(clip, step));
    // With 3 steps this gives a change to 3 and then one to 0. The steps must have been counted by
    // now, since the number is copied into the record.
    return {ChangeStep(clip, behaviours[&clip].steps), ChangeStep(clip, 0)};
}

SceneScript::Condition SceneScript::ReadCondition(Words& words) {
    Condition condition;
    do
        ReadTest(words, condition);
    while (words.Take("and"));
    return condition;
}

// The fixed phrases are tried first, since their words would otherwise be read as the name of a
// clip.
void SceneScript::ReadTest(Words& words, Condition& condition) {
    if (const auto match = MatchPhrase(words, Tests, scene))
        return condition.others.push_back(match->record);
    if (const auto match = MatchPhrase(words, TestsOfTheEvent, scene))
        return condition.ofTheEvent.push_back(match->record);

    SceneClip& clip = scene.Clip(words);
    if (words.Take("touches")) {
        condition.others.push_back(Contact(clip, scene.Clips(words)));
    } else if (words.Take("is shown")) {
        // The flag tells whether the clip differs from how it began. For a clip that starts
        // hidden, "is shown" asks for 1; for one that starts visible, it asks for 0.
        condition.values.push_back(ValueTest(ChangeFlag(clip), Equals, clip.hidden));
    } else if (words.Take("is hidden")) {
        condition.values.push_back(ValueTest(ChangeFlag(clip), Equals, !clip.hidden));
    } else if (const bool found = words.Take("is found"); found || words.Take("is not found")) {
        if (!clip.isGoal)
            throw words.Error("\"" + clip.name + "\" is no goal");
        condition.values.push_back(ValueTest(FoundFlag(clip), Equals, found));
    } else if (words.Peek() == "is") {
        // Comes after the longer wordings with "is", and compares the number that the clip itself
        // holds.
        const auto comparison = ReadComparison(words);
        condition.values.push_back(ValueTest(clip, comparison, words.Integer()));
    } else {
        const Json tests = Json::Object({{"tsfTris", Json().Push(ReadPlacementTest(words, clip))}});
        condition.others.push_back(Record(ConditionType::TransformCheck, {{"tsfTris", Json().Push(tests)}}));
    }
}

Json SceneScript::ReadPlacementTest(Words& words, SceneClip& clip) {
    // The position of each name is written out as tsfType, so the order must stay.
    enum Measure { Place, AnticlockwiseAngle, Size, SignedAngle };
    // Where the conversion turns the sign, the comparison must be mirrored with it: an angle above
    // 30 becomes one below -30.
    const auto test = [&](Measure measure, int axis, bool isReversed, auto convert) {
        const CompareType comparison = ReadComparison(words);
        return Json::Object({{"targetID", clip.id},
                             {"tsfType", static_cast<int>(measure)},
                             {"axis", axis},
                             {"compareType", static_cast<int>(isReversed ? Reversed(comparison) : comparison)},
                             {"tsfValue", convert(words.Number())}});
    };
    if (words.Take("x"))
        return test(Place, 0, false, [&](double x) { return scene.PositionOf(clip, {x, 0}).x; });
    if (words.Take("y"))
        return test(Place, 1, true, [&](double y) { return scene.PositionOf(clip, {0, y}).y; });
    if (words.Take("angle"))
        return test(SignedAngle, 2, true, [](double angle) { return -angle; });
    // A bearing above 90 becomes an anticlockwise angle below 270.
    if (words.Take("bearing"))
        return test(AnticlockwiseAngle, 2, true, [](double angle) { return 360 - angle; });
    if (words.Take("size"))
        return test(Size, 0, false, [](double size) { return size; });
    throw words.Expected("is, touches, x, y, angle, bearing or size");
}

// The tested clip comes first in the list of IDs, followed by those it may touch.
Json SceneScript::Contact(SceneClip& clip, const std::vector<SceneClip*>& others) {
    std::vector<SceneClip*> all{&clip};
    for (SceneClip* other : others) {
        other->takesTaps = true; // or nothing can touch it
        all.push_back(other);
    }
    return Record(ConditionType::ContactCheck, {{"conTris", Json().Push(Json::Object({{"consID", Ids(all)}}))}});
}

// The values are fixed when the flag is made: a clip that begins hidden sets it to 1 on Show and
// to 0 on Hide. Changing clip.hidden afterwards would make them disagree with the tests.
SceneClip& SceneScript::ChangeFlag(SceneClip& clip) {
    Behaviour& behaviour = behaviours[&clip];
    if (!behaviour.changeFlag) {
        behaviour.changeFlag = &AddHelper("changed");
        behaviour.always[ActionType::Show].push_back(ChangeValue(*behaviour.changeFlag, Set, clip.hidden));
        behaviour.always[ActionType::Hide].push_back(ChangeValue(*behaviour.changeFlag, Set, !clip.hidden));
    }
    return *behaviour.changeFlag;
}

// Unlike the change flag, this one is only ever set to 1 here, as a goal is found once and stays
// found.
SceneClip& SceneScript::FoundFlag(SceneClip& clip) {
    Behaviour& behaviour = behaviours[&clip];
    if (!behaviour.foundFlag) {
        behaviour.foundFlag = &AddHelper("found");
        behaviour.always[ActionType::GoalItemFound].push_back(ChangeValue(*behaviour.foundFlag, Set, 1));
    }
    return *behaviour.foundFlag;
}

} // namespace vistrel::tools

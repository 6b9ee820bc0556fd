// What a script declares, and how its rules become the steps of triggers.

#include "scenes/Script.h"

#include "base/Strings.h"

namespace vistrel::tools {
namespace {

using namespace script;

// Reads a script in passes and writes the triggers of its clips. Declarations come first, then
// numbers are given, because the records made afterwards contain them. Next come motions,
// draggable clips and the count of steps, on which rules rely, and then the rules. AddRule files
// each rule in the Behaviour of its subject, and WriteTrigger turns that into one clause per step,
// with events that WriteEvents groups and WriteEvent fills. Sections headed "added" go through the
// rules and triggers again, and the solution is read last.
constexpr int FirstPlainID = 101;
constexpr int LargestFixedID = 2000;
// What the view box holds beyond a screen, for tablets and tall phones.
constexpr Point Surplus{360, 240};

// A step tests every event of these kinds; of any other kind, only the first.
constexpr KindSet<ActionType> MayRepeat{ActionType::Press,        ActionType::Touch,        ActionType::Shake,
                                        ActionType::Slide,        ActionType::MultiFinger,  ActionType::MultiSlide,
                                        ActionType::MultiPress,   ActionType::Gyroscope,    ActionType::GyroscopePro,
                                        ActionType::GyroAttitude, ActionType::NativeKeyDown};

// A number of its own, beyond those that are given in turn.
int NumberOf(const std::string& name) {
    // This is 32-bit FNV-1a, which gives the same number in each build, as std::hash need not.
    // Saves know clips by it, so it must not change. The cast keeps letters beyond ASCII alike
    // where char is signed.
    uint32_t hash = 2166136261;
    for (const char letter : name)
        hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619;
    // Lies between 1,000,000 and 100,999,999, well above the fixed numbers.
    return 1'000'000 + static_cast<int>(hash % 100'000'000);
}

// Looks for a verb with the name right behind it, also in the blocks of "if" and "else". What a
// routine does is not looked into.
bool Mentions(const std::vector<Sentence>& block, std::initializer_list<const char*> verbs, const std::string& name) {
    return std::ranges::any_of(block, [&](const Sentence& sentence) {
        const Words words(sentence);
        return (words.Peek(1) == name && std::ranges::find(verbs, words.Peek()) != verbs.end()) ||
               Mentions(sentence.Unfolded().below, verbs, name);
    });
}

} // namespace

void SceneScript::Read(std::span<const Sentence> sentences) {
    std::vector<Sentence> rest;
    for (const Sentence& sentence : sentences)
        if (!Declare(sentence))
            rest.push_back(sentence.Unfolded());
    // Must come after all declarations, which may fix numbers or add counters, and before the
    // first record is made.
    GiveNumbers();

    // Rules rely on these, wherever they stand.
    std::erase_if(rest, [&](const Sentence& sentence) {
        Words words(sentence);
        if (words.Take("motion")) {
            motions[words.Word("a name")] = ReadBlock(sentence.below, {});
        } else if (words.Take("draggable")) {
            SceneClip& clip = scene.Clip(words);
            Behaviour& behaviour = behaviours[&clip];
            behaviour.carrying = ReadCarrying(words, clip);
            // A carrying that limits the drag implies "freely", so such a clip isn't sent home
            // when dropped either.
            behaviour.staysWhereDropped = words.Take("freely") || behaviour.carrying["limitDrag"].AsBool();
            MakeDraggable(clip);
        } else {
            // Steps are counted before any rule is read, since "rewind" checks against their
            // number. The sentence stays in the list, and ReadRule reads it again in full.
            if (words.Take("first") || words.Take("then"))
                ++behaviours[ReadCause(words).subject].steps;
            return false;
        }
        words.ExpectEnd();
        return true;
    });

    const auto readRules = [&](auto sentence, auto end) {
        for (; sentence != end; ++sentence)
            if (sentence->text != "solution")
                ReadRule(*sentence);
        // Writing a trigger may add helpers, whose triggers are written already.
        for (size_t index = 0; index < scene.clips.size(); ++index) {
            const auto found = behaviours.find(&scene.clips[index]);
            // Writes only what has grown since it was last written: a clip with three rules is
            // written again when a section adds a fourth.
            if (found != behaviours.end() && found->second.writtenSize != found->second.Size())
                WriteTrigger(scene.clips[index]);
        }
    };
    // What is added to a published level gets the last helpers, and so does each later addition: saves know the others
    // by their numbers. A trigger that is written again leaves its old ones behind, which nobody calls any more.
    auto added = std::ranges::find(rest, "added", &Sentence::text);
    readRules(rest.begin(), added);
    // From here on, steps are refused and new rules go before the old ones.
    isAddition = true;
    while (added != rest.end()) {
        // Starting again at zero puts each section's rules in front in their own order: A, B with
        // C, D added and then E becomes E, C, D, A, B.
        for (auto& [clip, behaviour] : behaviours)
            behaviour.additions = 0;
        const auto section = added + 1;
        added = std::ranges::find(section, rest.end(), "added", &Sentence::text);
        readRules(section, added);
    }
    for (const Sentence& sentence : rest)
        if (sentence.text == "solution")
            ReadSolution(sentence);
}

// True means that the sentence is dealt with. False leaves it to the later passes in Read.
bool SceneScript::Declare(const Sentence& sentence) {
    Words words(sentence);
    if (std::ranges::find(scene.dialect.ownWords, words.Peek()) != scene.dialect.ownWords.end()) {
        scene.foreign.push_back(sentence);
        return true;
    }
    // These were needed to cut the drawing.
    if (words.Take("rooms") || words.Take("skeleton"))
        return true;
    if (words.Take("to")) {
        // Kept as lines and read at each "do", since the room may differ from caller to caller.
        routines[words.Word("a name")] = sentence.Unfolded().below;
        return true;
    }

    if (words.Take("goal")) {
        DeclareGoal(words);
    } else if (words.Take("text")) {
        DeclareTexts(words.Word("a name"), sentence);
    } else if (words.Take("hidden")) {
        for (SceneClip* clip : scene.Clips(words))
            clip->hidden = true;
    } else if (words.Take("solid")) {
        for (SceneClip* clip : scene.Clips(words))
            clip->takesTaps = true;
    } else if (words.Take("impatient")) {
        for (SceneClip* clip : scene.Clips(words))
            behaviours[clip].failureMovesOn = true;
    } else if (words.Take("counter")) {
        do {
            const std::string name = words.Word("a name");
            // Also catches a name given twice in one sentence, as each counter is added before the
            // next is read.
            if (scene.Find(name))
                throw words.Error("\"" + name + "\" is taken");
            scene.clips.push_back({.name = name});
        } while (words.Take(","));
    } else if (words.Take("number")) {
        do
            SetNumber(scene.Clip(words), words);
        while (words.Take(","));
    } else if (words.Take("mark")) {
        SceneClip& clip = scene.Clip(words);
        const std::string key = words.Word("a key");
        const std::string value = words.Word("a value");
        // A value that parses as JSON keeps its type, so 5 becomes a number. Anything else is
        // stored as text.
        clip.trigger.Set(key, Json::Parse(value).value_or(value));
    } else if (words.Take("scroll")) {
        DeclareScroll(words);
    } else {
        return false;
    }
    words.ExpectEnd();
    return true;
}

void SceneScript::DeclareGoal(Words& words) {
    SceneClip& clip = scene.Clip(words);
    // An empty outline means that nothing was drawn, so a counter can't be a goal.
    if (clip.isGoal || clip.whole.IsEmpty())
        throw words.Error("a goal is something drawn, and is declared once");
    clip.isGoal = clip.takesTaps = true;
    // The order of declaration counts: GiveNumbers numbers goals in it, from 1.
    scene.goals.push_back(&clip);
    while (!words.AtEnd()) {
        if (words.Take("number"))
            SetNumber(clip, words);
        else if (words.Take("curio"))
            clip.trigger.Set("goalItemLevel", words.IsAtNumber() ? words.Integer() : 1);
        else if (words.Take("unknown"))
            clip.trigger.Set("unkownGoalItem", true);
        else if (words.Take("icon"))
            clip.icon = &scene.Clip(words);
        else
            throw words.Expected("number, curio, unknown or icon");
    }
    // Texts are demanded where the dialect needs hints. Elsewhere they are read only if there are
    // lines below the goal.
    if (scene.dialect.needsHints || !words.Source().below.empty())
        DeclareTexts(clip.name, words.Source());
}

LevelText SceneScript::ReadText(const std::string& name, const Sentence& sentence, const std::string& keyHead) {
    LevelText text{keyHead + name, "", {sentence.file, sentence.line}};
    for (const Sentence& line : sentence.below)
        text.text = ReadEnglish(line.text, text.key, {line.file, line.line});
    if (text.text.empty())
        throw sentence.Error("\"" + name + "\" needs a line \"en: ...\" below it");
    return text;
}

// Adds one entry to the list of each language, so the lists stay parallel.
void SceneScript::DeclareTexts(const std::string& name, const Sentence& sentence) {
    const LevelText text = ReadText(name, sentence, TextKeysOf(sentence.file));
    for (const Language& language : translations.Languages())
        scene.texts[language.name].Push(
            Json::Object({{"name", name}, {"context", translations.Find(language.code, text.key, text.text)}}));
}

void SceneScript::DeclareScroll(Words& words) {
    Point start{0.5, 0.5};
    // Scripts measure y from the top and the record from the bottom: "from 0.5 0.2" becomes 0.5
    // and 0.8.
    if (words.Take("from"))
        start = {words.Number(), 1 - words.Number()};
    const double speed = words.Take("speed") ? words.Number() : 0.6;
    scene.scrollInfo =
        Json::Object({{"size", Json::Array{scene.bounds.Width() - Surplus.x, scene.bounds.Height() - Surplus.y}},
                      {"moveSpeed", speed},
                      {"currentPos", Json::Array{start.x, start.y}},
                      {"active", !words.Take("locked")}});
}

void SceneScript::SetNumber(SceneClip& clip, Words& words) {
    const int id = words.Integer();
    if (id < 1 || id > LargestFixedID)
        throw words.Error("a clip's number lies between 1 and " + std::to_string(LargestFixedID));
    // An id of 0 means that a clip has no number yet. Both a second number for one clip and one
    // number for two clips are refused.
    if (clip.id != 0 || std::ranges::count(scene.clips, id, &SceneClip::id) > 0)
        throw words.Error("the number " + std::to_string(id) + " or the clip \"" + clip.name + "\" comes twice");
    clip.id = id;
}

void SceneScript::GiveNumbers() {
    // Gathered before numbers are given, as afterwards a clip without a fixed number couldn't be
    // told from the others.
    std::vector<SceneClip*> newToScript;
    for (SceneClip& clip : scene.clips)
        if (clip.isNewToScript && clip.id == 0)
            newToScript.push_back(&clip);
    const auto give = [&](SceneClip& clip, int& next) {
        if (clip.isAddition)
            return;
        // Skips numbers in use. The counter isn't moved after a number is given, because that
        // number is then found taken: with 2 fixed elsewhere, three goals get 1, 3 and 4.
        while (clip.id == 0 && std::ranges::count(scene.clips, next, &SceneClip::id) > 0)
            ++next;
        clip.id = clip.id == 0 ? next : clip.id;
    };
    int next = 1;
    for (SceneClip* goal : scene.goals)
        give(*goal, next);
    // Other clips start at 101, or later if the goals got beyond that.
    next = std::max(next, FirstPlainID);
    // Counters, which have no element in the drawing, count as nameless too.
    const auto isNameless = [](const SceneClip& clip) {
        return clip.kind != SceneClip::Kind::Helper && !(clip.element && clip.element->Has("id"));
    };
    // Where the dialect asks for it, nameless clips wait for the second loop, so that adding one
    // doesn't shift the numbers of named ones. Clips that have a number by then keep it.
    for (SceneClip& clip : scene.clips)
        if (!scene.dialect.numbersNamelessLast || !isNameless(clip))
            give(clip, next);
    for (SceneClip& clip : scene.clips)
        give(clip, next);
    lastHelperID = std::max(lastHelperID, next);

    // Whatever else is added later, saves know such a clip by the same number. One that moved by itself before leaves
    // its old number behind: under that, saves hold it as it was when nothing could touch it.
    for (SceneClip* clip : newToScript) {
        // Replaces the number given above, which stays unused. A number fixed by the script was
        // left out of the list and remains.
        clip->id = NumberOf(clip->name);
        if (std::ranges::count(scene.clips, clip->id, &SceneClip::id) > 1)
            throw scene.drawing->Error(*clip->element, "its id gives the number of another clip");
    }
}

void SceneScript::ReadRule(const Sentence& sentence) {
    Words words(sentence);
    const bool isFirst = words.Take("first");
    const bool isStep = isFirst || words.Take("then");
    // "every" and "after" are only looked at, since ReadCause needs them to tell what the cause
    // is.
    if (!isStep && !words.Take("when") && words.Peek() != "every" && words.Peek() != "after")
        throw words.Expected("a rule (when, first, then, every, after) or a declaration");
    Cause cause = ReadCause(words);
    words.ExpectEnd();
    AddRule(sentence, cause, isFirst, isStep);
    // One sentence can speak for several clips. Each gets its own rule, and the block is read anew
    // with that clip as subject.
    for (SceneClip* other : cause.alike) {
        cause.subject = other;
        AddRule(sentence, cause, isFirst, isStep);
    }
}

void SceneScript::AddRule(const Sentence& sentence, const Cause& cause, bool isFirst, bool isStep) {
    SceneClip& subject = *cause.subject;
    if (isStep && !cause.alike.empty())
        throw sentence.Error("a step is one clip's");
    if (isAddition && isStep)
        throw sentence.Error("below \"added\" a clip gets no further steps");
    Behaviour& behaviour = behaviours[&subject];

    Rule rule{sentence.Reworded(sentence.text), cause.event, {cause.condition, {}}, cause.underFinger};
    if (isStep || cause.happensOnce) {
        // The number of steps so far is the next step's number: "first" gets 0 and the two "then"
        // after it 1 and 2. A rule that happens once takes up a step as well.
        rule.step = static_cast<int>(std::ranges::count_if(behaviour.rules, [](auto& r) { return r.step >= 0; }));
        // Read has counted the "first" and "then" sentences already, but not the rules that happen
        // once, which may raise the number here.
        behaviour.steps = std::max(behaviour.steps, rule.step + 1);
        if (isStep && isFirst != (rule.step == 0))
            throw sentence.Error("the steps of \"" + subject.name + "\" are one \"first\" and then any \"then\"");
        if (cause.times > 1)
            throw sentence.Error("only a \"when\" rule can count");
    }

    std::vector<Sentence> block;
    Json::Array following;
    for (const Sentence& line : sentence.below)
        if (Words lineWords(line); lineWords.Take("meanwhile"))
            following.push_back(ReadFollowing(lineWords));
        else
            block.push_back(line);
    // A dropped clip goes home by default, unless the block says where it ends up. The line is put
    // last, so it comes after any "wait" in the block.
    if (KindOf(cause.event) == ActionType::EndDrag && !behaviour.carrying.IsNull() && !behaviour.staysWhereDropped &&
        !Mentions(block, {"move", "leave", "return", "attach"}, subject.name))
        block.push_back(sentence.Reworded("return " + subject.name));

    // The event's own conditions become part of it, so two rules with the same gesture but
    // different conditions have different events in WriteEvents.
    rule.event.Set("additionActions", following).Set("conditions", cause.condition.ofTheEvent);
    // Set only while the block is read, so that it can't reach into the next sentence.
    scene.it = &subject;
    rule.branch.results = Counted(cause, ReadBlock(block, {subject.room}));
    scene.it = nullptr;
    const auto place = isAddition ? behaviour.rules.begin() + behaviour.additions++ : behaviour.rules.end();
    behaviour.rules.insert(place, std::move(rule));
}

// Wraps results so that they come at the last of several times. A helper clip keeps the count,
// which rises first and is tested after. At the full count it goes back to 0, so that counting can
// begin again.
Results SceneScript::Counted(const Cause& cause, Results results) {
    if (cause.times <= 1 && !cause.wornAway)
        return results;
    const SceneClip& counter = AddHelper("count");
    Branch last{{.values = {ValueTest(counter, GreaterEquals, cause.times)}}, {ChangeValue(counter, Set, 0)}};
    std::vector<Branch> branches;
    if (SceneClip* worn = cause.wornAway) {
        // With three strokes, the first leaves an opacity of about 0.72 and the second 0.43. The
        // third hides the clip.
        for (int stroke = 1; stroke < cause.times; ++stroke)
            branches.push_back({{.values = {ValueTest(counter, Equals, stroke)}},
                                Paint(*worn, Opacity(1 - 0.85 * stroke / cause.times))});
        last.results.push_back(ShowAndHide({}, {worn}));
        // The opacity is restored after hiding, so the clip is whole if it is shown again.
        Append(last.results, Paint(*worn, Opacity(worn->opacity)));
    } else if (KindOf(cause.event) == ActionType::Click) {
        // A tap that doesn't complete the count still gets an answer: the clip bounces.
        branches.push_back({{.values = {ValueTest(counter, Less, cause.times)}}, {Bounce(*cause.subject)}});
    }
    Append(last.results, results);
    branches.push_back(std::move(last));

    Results counted{ChangeValue(counter, Add, 1)};
    Append(counted, Choose(std::move(branches)));
    return counted;
}

// Serves as a sign of change for Read. That works as long as rules and results are added and not
// replaced.
size_t SceneScript::Behaviour::Size() const {
    size_t size = rules.size();
    for (const auto* kinds : {&always, &unheeded, &atLast})
        for (const auto& [kind, results] : *kinds)
            size += results.size();
    return size;
}

void SceneScript::WriteTrigger(SceneClip& clip) {
    behaviours[&clip].writtenSize = behaviours[&clip].Size();
    Json::Array clauses;
    // There is one clause more than there are steps. The last one holds after all steps are done
    // and has only the rules that belong to no step.
    for (int step = 0; step <= behaviours[&clip].steps; ++step)
        clauses.push_back(
            Json::Object({{"failBreak", behaviours[&clip].failureMovesOn}, {"events", WriteEvents(clip, step)}}));
    clip.trigger.Set("clauses", clauses);
}

Json::Array SceneScript::WriteEvents(SceneClip& clip, int step) {
    const Behaviour& behaviour = behaviours[&clip];
    std::vector<std::pair<Json, std::vector<const Rule*>>> groups;
    const auto findKind = [&](ActionType kind) {
        return std::ranges::find(groups, kind, [](const auto& group) { return KindOf(group.first); });
    };
    // The step's own rule goes before those of every step.
    for (const int wanted : {step, -1})
        for (const Rule& rule : behaviour.rules) {
            if (rule.step != wanted)
                continue;
            // Rules with equal events share one event and become its branches, in the order in
            // which they are found.
            const auto same = std::ranges::find(groups, rule.event, [](const auto& group) { return group.first; });
            if (same != groups.end())
                same->second.push_back(&rule);
            else if (findKind(KindOf(rule.event)) == groups.end() || MayRepeat.Has(KindOf(rule.event)))
                groups.push_back({rule.event, {&rule}});
            else
                throw rule.source.Error("\"" + clip.name + "\" answers another form of this gesture already");
        }
    // Kinds that have results but no rule get an empty group, or those results would never be
    // written.
    for (const auto* kinds : {&behaviour.always, &behaviour.unheeded, &behaviour.atLast})
        for (const auto& [kind, results] : *kinds)
            if (findKind(kind) == groups.end())
                groups.push_back({Record(kind), {}});

    Json::Array events;
    for (const auto& [event, rules] : groups)
        events.push_back(WriteEvent(clip, step, event, rules));
    return events;
}

// Orders an event's results: those that come always, then a choice among the rules' branches, then
// those that come last.
Json SceneScript::WriteEvent(SceneClip& clip, int step, Json event, const std::vector<const Rule*>& rules) {
    Behaviour& behaviour = behaviours[&clip];
    const auto resultsIn = [&](const std::map<ActionType, Results>& table) {
        const auto found = table.find(KindOf(event));
        return found == table.end() ? Results{} : found->second;
    };
    // A trigger moves on by itself after any event. To stay, it is first put back a step.
    const Results stay = behaviour.steps == 0 ? Results{} : GoToStep(clip, step == 0 ? behaviour.steps : step - 1);
    Results results = resultsIn(behaviour.always);
    Results unheeded = resultsIn(behaviour.unheeded);
    const Results atLast = resultsIn(behaviour.atLast);

    std::vector<Branch> branches;
    for (const Rule* rule : rules) {
        // A rule without a condition applies in any case, so no later one could get its turn.
        if (!branches.empty() && branches.back().condition.IsEmpty())
            break;
        branches.push_back(rule->branch);
        // Rules without a step leave the trigger where it is. A step's own rule lets it move on.
        if (rule->step < 0)
            Append(branches.back().results, stay);
    }
    // Some players aim with the thing, and some with the finger below it. The thing goes first.
    if (!behaviour.staysWhereDropped && !branches.empty() && !branches.back().condition.IsEmpty())
        for (size_t index = 0; index < rules.size(); ++index)
            if (!rules[index]->underFinger.IsNull()) {
                // A copy of the branch, with its first test replaced by the one for the finger.
                // Indices of rules and branches agree here, because the loop above stops early
                // only behind an empty condition, which is ruled out.
                Branch branch = branches[index];
                branch.condition.others.front() = rules[index]->underFinger;
                branches.push_back(std::move(branch));
            }
    // A lone rule needs no choice. Its conditions join those of the event, and if they fail, none
    // of the results are carried out.
    if (branches.size() == 1 && results.empty() && unheeded.empty() && atLast.empty()) {
        Json::Array conditions = branches[0].condition.Records();
        Append(conditions, event["conditions"].Items());
        event.Set("conditions", conditions);
        results = branches[0].results;
    } else {
        Append(unheeded, stay);
        // When no condition holds, the unheeded results follow and the trigger stays. Behind an
        // unconditional branch this could not be reached and is left out.
        if (branches.empty() || !branches.back().condition.IsEmpty())
            branches.push_back({{}, unheeded});
        Append(results, Choose(std::move(branches)));
        Append(results, atLast);
    }
    // Fills in a single tap, unless the cause has set a count of its own.
    if (KindOf(event) == ActionType::Click && !event.Find("clickCount"))
        event.Set("clickCount", 1).Set("clickInterval", 0.2).Set("clickSound", "");
    return event.Set("results", results);
}

} // namespace vistrel::tools

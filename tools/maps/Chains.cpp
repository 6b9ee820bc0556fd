#include "maps/Chains.h"

#include "maps/Map.h"

#include <array>

namespace vistrel::tools {
namespace {

using Step = maps::TriggerOperateType;
using enum Step;
using maps::TargetGet;

struct Chain {
    const Sentence* sentence = nullptr;
    std::string owner;
    std::string after;
    std::string group;
    std::string target; // its own, or that of the chain that waits for it
    TargetGet get = TargetGet::None;
    bool isAwaited = false;
    Json::Array steps;

    bool Has(std::initializer_list<Step> kinds) const {
        return std::ranges::any_of(steps, [&](const Json& step) { return std::ranges::count(kinds, KindOf(step)); });
    }

    static Step KindOf(const Json& step) { return static_cast<Step>(step["OpTyps"].AsInt()); }
};

Json Vec3(double x, double y, double z) {
    return Json::Array{x, y, z};
}

Json ToScene(Point point) {
    return Map::ToWorld(point, MiniMapBounds.Centre());
}

class ChainReader {
public:
    explicit ChainReader(MiniObjects& objects) : objects(objects) {}

    Json Read(const Sentence& section) {
        for (const Sentence& line : section.below)
            ReadChain(line);
        for (const Chain& chain : chains)
            if (chain.get != TargetGet::None)
                LinkHelpers(chain);
        for (const Chain& chain : chains)
            Check(chain);
        // Saves count the chains with a target, and the game counts them all: the two agree when those come first.
        std::ranges::stable_sort(
            chains, {}, [](const Chain& chain) { return chain.target.empty() + (chain.get == TargetGet::None); });
        Json::Array list;
        for (const Chain& chain : chains)
            list.push_back(
                Json::Object({{"ChildName", chain.owner},
                              {"TargetName", chain.target},
                              {"TargetResName", chain.target},
                              {"GType", static_cast<int>(chain.get)},
                              {"DefaultState", int{!chain.target.empty() && objects[chain.target].startsHidden}},
                              {"EventTag", chain.isAwaited ? chain.owner : ""},
                              {"EventTagCheck", chain.after},
                              {"TriggerEvents", chain.steps}}));
        return list;
    }

private:
    std::string Object(Words& words) const {
        if (!objects.contains(words.Peek()))
            throw words.Expected("the id of an element of the mini-map");
        return words.Word("an object");
    }

    std::string ObjectOr(Words& words, const std::string& owner) const {
        return objects.contains(words.Peek()) ? Object(words) : owner;
    }

    Point Place(Words& words) const {
        return words.IsAtNumber() ? Point{words.Number(), words.Number()} : objects.at(Object(words)).middle;
    }

    // Where the steps so far have left it.
    Point& PlaceOf(const std::string& object) {
        return places.try_emplace(object, objects[object].place).first->second;
    }

    void ReadChain(const Sentence& line) {
        const Sentence unfolded = line.Unfolded();
        Words head(unfolded);
        Chain chain{&line, Object(head)};
        chain.after = head.Take("after") ? Object(head) : "";
        head.ExpectEnd();
        if (std::exchange(objects[chain.owner].isOwner, true))
            throw line.Error(chain.owner + " has a chain already");
        for (const Sentence& sentence : unfolded.below) {
            Words words(sentence);
            if (chain.get != TargetGet::None || chain.Has({Callback, Display}))
                throw sentence.Error("nothing can follow give, reveal, call or display");
            if (words.Peek() == "give" || words.Peek() == "reveal")
                ReadEnd(words, chain);
            else
                chain.steps.push_back(ReadStep(words, chain));
            words.ExpectEnd();
        }
        chains.push_back(std::move(chain));
    }

    void ReadEnd(Words& words, Chain& chain) {
        chain.get = words.Word("a step") == "give" ? TargetGet::Direct : TargetGet::Touch;
        chain.target = Object(words);
        MiniObject& target = objects[chain.target];
        if (std::exchange(target.isTarget, true))
            throw words.Error(chain.target + " is the target of another chain");
        target.startsHidden |= chain.get == TargetGet::Touch;
    }

    Json ReadStep(Words& words, Chain& chain) {
        Json step;
        const auto is = [&](std::string_view verb, Step kind) {
            const bool matches = words.Take(verb);
            if (matches)
                step.Set("OpTyps", static_cast<int>(kind));
            return matches;
        };
        const auto actsOn = [&] {
            const std::string object = ObjectOr(words, chain.owner);
            step.Set("ChildName", object);
            return object;
        };
        const auto takesTime = [&] {
            words.Expect("in");
            step.Set("Duration", words.Seconds());
        };
        const std::string verb = words.Peek();

        if (is("tap", Touch) || is("display", Display)) {
        } else if (is("hold", Press)) {
            step.Set("PressTime", words.Seconds());
            step.Set("GroupName", words.Take("or restart") ? chain.owner : "");
        } else if (is("drag", Drag) || is("gather", DragGroup)) {
            if (verb == "gather" && !chain.steps.empty())
                throw words.Error("gather must be the first step");
            if (verb == "gather")
                step.Set("GroupName", chain.group = words.Word("the name of a group"));
            words.Expect("to");
            step.Set("DragPoint_Start", ToScene(PlaceOf(chain.owner)));
            step.Set("DragPoint_End", ToScene(PlaceOf(chain.owner) = Place(words)));
            if (words.Take("within"))
                step.Set("Drage_Range", words.Number() / Map::UnitsPerWorldUnit);
        } else if (is("wait", Delay)) {
            step.Set("DelayTime", words.Seconds());
        } else if (is("call", Callback)) {
            step.Set("ActionName", words.Word("a name"));
        } else if (is("show", Show) || is("hide", Show)) {
            actsOn();
            step.Set("Show", verb == "show");
        } else if (is("become", ChangeSprite) || is("change", ChangeSprite)) {
            const std::string object = verb == "change" ? actsOn() : chain.owner;
            words.Take("to");
            const std::string look = Object(words);
            if (look != object)
                objects[look].lookOf = object;
            step.Set("SpriteName", look);
        } else if (is("play", AnimatorAnimation)) {
            std::vector<std::string>& animations = objects[actsOn()].animations;
            step.Set("AnimationName", animations.emplace_back(words.Word("an animation")));
            step.Set("AnimationNameDefault", "idle");
        } else if (is("attach", ParentChange)) {
            actsOn();
            words.Expect("to");
            step.Set("ParentName", Object(words));
        } else if (is("layer", LayerChange)) {
            actsOn();
            step.Set("Layer", words.Integer());
        } else if (is("move", Position)) {
            Point& place = PlaceOf(actsOn());
            const bool isRelative = words.Take("by");
            if (!isRelative)
                words.Expect("to");
            place = isRelative ? Point{place.x + words.Number(), place.y + words.Number()} : Place(words);
            step.Set("Vec3", Vec3(ToScene(place).At(0).AsDouble(), ToScene(place).At(1).AsDouble(), 0));
            takesTime();
        } else if (is("turn", Rotate)) {
            actsOn();
            step.Set("Vec3", Vec3(0, 0, -words.Number()));
            takesTime();
        } else if (is("scale", Scale)) {
            const bool isMirrored = objects[actsOn()].isMirrored;
            const double factor = words.Number();
            step.Set("Vec3", Vec3(isMirrored ? -factor : factor, factor, 1));
            takesTime();
        } else if (is("fade", Fade)) {
            actsOn();
            step.Set("Fade", words.Number());
            takesTime();
        } else {
            throw words.Expected("a step");
        }
        return step;
    }

    // Those that a chain waits for share its target, so that a hint leads through them and they go when it is found.
    void LinkHelpers(const Chain& chain) {
        if (chain.after.empty())
            return;
        const auto helper = std::ranges::find(chains, chain.after, &Chain::owner);
        if (helper == chains.end() || !helper->target.empty())
            throw chain.sentence->Error("after must name a chain without a target, which no other waits for");
        helper->target = chain.target;
        helper->isAwaited = true;
        LinkHelpers(*helper);
    }

    void Check(const Chain& chain) const {
        const auto refuse = [&](bool isWrong, const std::string& message) {
            if (isWrong)
                throw chain.sentence->Error(message);
        };
        const MiniObject& owner = objects.at(chain.owner);
        const Step first = chain.steps.empty() ? Delay : Chain::KindOf(chain.steps[0]);
        refuse(std::ranges::count(std::array{Touch, Drag, Press, DragGroup}, first) == 0,
               "a chain begins with tap, hold, drag or gather");
        refuse(!chain.after.empty() && chain.target.empty(), "a chain that waits must lead to a target");
        refuse(chain.isAwaited && chain.Has({Callback, Display}), "a chain that is waited for cannot call or display");
        refuse(!owner.lookOf.empty(), "another look of an object has no chain of its own");
        // The game collects a target that takes taps whenever its chain is not waiting for the player.
        refuse(owner.isTarget && (chain.target != chain.owner || chain.get != TargetGet::Direct ||
                                  !chain.after.empty() || chain.Has({Delay, Rotate, Position, Scale, Fade})),
               "a target can only own a chain that gives it, and that waits for nothing but the player");
        refuse(owner.startsHidden &&
                   std::ranges::none_of(chains, [&](const Chain& other) { return Shows(other, chain.owner); }),
               chain.owner + " is hidden, and nothing shows it");
        if (chain.get != TargetGet::None)
            refuse(!objects.at(chain.target).animations.empty() || !objects.at(chain.target).lookOf.empty(),
                   "a target can be neither a character nor another look of an object");
        if (!chain.group.empty()) {
            const auto isKey = [&](const Chain& other) { return other.group == chain.group && !other.target.empty(); };
            refuse(std::ranges::count_if(chains, isKey) != 1 || (!isKey(chain) && chain.steps.size() > 1),
                   "of those that are gathered, exactly one goes on, and it leads to a target");
        }
    }

    static bool Shows(const Chain& chain, const std::string& object) {
        return std::ranges::any_of(chain.steps, [&](const Json& step) {
            return step["Show"].AsBool() && step["ChildName"].AsString() == object;
        });
    }

    MiniObjects& objects;
    std::vector<Chain> chains;
    std::map<std::string, Point> places;
};

} // namespace

Json ReadChains(const Sentence& section, MiniObjects& objects) {
    return ChainReader(objects).Read(section);
}

} // namespace vistrel::tools

#include "levels/LevelChecker.h"

#include "base/Strings.h"
#include "levels/LevelPicture.h"
#include "levels/Targets.h"

namespace vistrel::tools {
namespace {

using Search = LevelRules::Search;

// The floors that make a level a search, and the ceilings that keep it fair.
struct Difficulty {
    const char* name;
    int leastThings; // in a play area of 1080 x 1440
    double leastCoveredShare;
    int mostAlone;
    double mostRelativeSize;
    double leastContrast;
    int leastSize; // units, on the longer side
};

constexpr Difficulty Difficulties[] = {
    {"gentle", 60, 0, 14, 2.0, 0.45, 56},
    {"easy", 90, 1.0 / 6, 4, 1.3, 0.40, 52},
    {"middle", 120, 1.0 / 3, 1, 1.0, 0.35, 48},
    {"hard", 160, 1.0 / 2, 0, 1.0, 0.35, 44},
    // For the pictures that state none.
    {"", 40, 0, 14, 99, 0.25, 48},
};

constexpr int EdgeMargin = 30;
constexpr double PartlyCovered = 0.10;
constexpr double MostCovered = 0.25;
constexpr double MostCoveredInScenery = 0.10;
constexpr int LeastNeighbours = 2;
constexpr int LeastChangedArea = 500; // square units
constexpr int LeastAreaWithoutRedAndGreen = 100;
constexpr int LeastChangeSize = 36;
constexpr int MostChangeSize = 420;
constexpr int AllowedOverlap = 24;

int Percents(double share) {
    return Round(share * 100);
}

std::string Percent(double share) {
    return std::to_string(Percents(share)) + "%";
}

// Bundles use these names for other things.
bool IsReserved(const std::string& id) {
    const auto holds = [&](const char* part) { return id.find(part) != id.npos; };
    return id == "config" || id == "main" || id == "puzzle" || id == "tips" || holds("maintexture") || holds("_tex") ||
           holds("_ske");
}

std::vector<std::string> FaultsOfIdentity(const Svg& svg, const Sheet& target, const LevelRules& rules) {
    std::vector<std::string> faults;
    if (target.id.size() < 2 ||
        target.id.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_") != std::string::npos)
        faults.push_back("needs an id of two or more small letters, digits or \"_\"");
    if (IsReserved(target.id))
        faults.push_back("needs another id: this one means something else in a bundle");
    if (const XmlNode* first = svg.Find(target.id); first != target.element)
        faults.push_back("shares its id with line " + std::to_string(first->line));
    if (!rules.HasNamedTargets())
        return faults;
    if (rules.search == LevelRules::Search::InScenery && !svg.FindObject(*target.element) &&
        !target.element->Has("data-icon"))
        faults.push_back("needs a data-icon, which shows it in its own colours");
    for (const Svg::Object& other : svg.Objects())
        if (!other.isDefinition && other.group != target.element && PlainEmoji(other.emoji) == PlainEmoji(target.emoji))
            faults.push_back("appears twice, also on line " + std::to_string(other.group->line));
    return faults;
}

std::vector<std::string> FaultsOfLook(const TargetMeasures& target, Search search, const Difficulty& difficulty) {
    std::vector<std::string> faults;
    if (const int size = target.box.LongerSide(); size < difficulty.leastSize)
        faults.push_back("is too small: " + std::to_string(size) + " units, at least " +
                         std::to_string(difficulty.leastSize));
    const double mostCovered = search == Search::InScenery && *difficulty.name ? MostCoveredInScenery : MostCovered;
    if (Percents(target.covered) > Percents(mostCovered))
        faults.push_back("is too covered: " + Percent(target.covered) + ", at most " + Percent(mostCovered));
    else if (Percents(target.contrast) < Percents(difficulty.leastContrast))
        faults.push_back("has too little contrast: " + Percent(target.contrast) + " of " +
                         (search == Search::InScenery ? "its outline" : "it") + " stands out, at least " +
                         Percent(difficulty.leastContrast) + "; put a lighter or darker patch behind it");
    return faults;
}

std::vector<std::string> FaultsOfChange(const TargetMeasures& target, const std::vector<TargetMeasures>& all) {
    if (target.sheet->change.IsEmpty())
        return {"is the same in both copies"};
    std::vector<std::string> faults;
    if (target.area < LeastChangedArea || target.box.LongerSide() < LeastChangeSize)
        faults.push_back("changes too little: " + std::to_string(target.area) + " square units over a length of " +
                         std::to_string(target.box.LongerSide()) + " differ clearly, at least " +
                         std::to_string(LeastChangedArea) + " over " + std::to_string(LeastChangeSize) +
                         "; make it larger, or its colours further apart");
    else if (target.areaWithoutRedAndGreen < LeastAreaWithoutRedAndGreen)
        faults.push_back("differs only in red and green, which one man in twelve sees alike; make one of them blue, "
                         "yellow, or much lighter");
    if (target.sheet->change.LongerSide() > MostChangeSize)
        faults.push_back("spreads over more than " + std::to_string(MostChangeSize) +
                         " units, so any tap would find it");
    for (const TargetMeasures& other : all)
        if (&other < &target && other.box.Grown(-AllowedOverlap / 2).Overlaps(target.box.Grown(-AllowedOverlap / 2)))
            faults.push_back("overlaps \"" + other.sheet->id + "\", so one tap could mean either");
    return faults;
}

std::vector<std::string> FaultsOfPlace(const TargetMeasures& target, const LevelRules& rules) {
    std::vector<std::string> faults;
    if (rules.playArea.Grown(-EdgeMargin).Intersection(target.box) != target.box)
        faults.push_back("is outside the play area, or within " + std::to_string(EdgeMargin) + " units of its edge");
    for (const Box& corner : rules.buttonCorners)
        if (corner.Overlaps(target.box))
            faults.push_back("is in a lower corner, under the buttons");
    if (!rules.canCover && target.covered > 0)
        faults.push_back("is covered, which this mode cannot show; draw it in front");
    return faults;
}

class Checker {
public:
    explicit Checker(const LevelPicture& picture)
        : svg(picture.Source()), rules(picture.Rules()), findings{MeasureLevel(picture)} {}

    LevelFindings Run() && {
        const Difficulty& difficulty = ReadDifficulty();
        CheckSource(svg.Root(), false);
        for (TargetMeasures& target : findings.targets)
            CheckTarget(target, difficulty);
        CheckCounts(difficulty);
        if (rules.search == Search::AmongThings) {
            CheckCover(difficulty);
            CheckCompany(difficulty);
        }
        return std::move(findings);
    }

private:
    void Fault(const XmlNode& where, const std::string& message) {
        findings.faults.push_back(svg.Error(where, message).what());
    }

    const Difficulty& ReadDifficulty() const {
        for (const Difficulty& difficulty : Difficulties)
            if (svg.Root().Get("data-difficulty") == difficulty.name)
                return difficulty;
        throw svg.Error(svg.Root(), "data-difficulty must be gentle, easy, middle or hard");
    }

    void CheckSource(const XmlNode& node, bool isInTarget) {
        const std::string style = node.name == "style" ? node.InnerText() : node.Get("style");
        if (node.Has("mix-blend-mode") || style.find("mix-blend-mode") != style.npos)
            Fault(node, "mix-blend-mode cannot be cut into clips: use a translucent shape");
        isInTarget |=
            std::ranges::any_of(findings.targets, [&](const auto& target) { return target.sheet->element == &node; });
        if (MarksDifference(node) && (!isInTarget || rules.search != Search::Differences))
            Fault(node, "data-copy and data-other belong in a pair of differences, on or inside an element with an id");
        for (const XmlNode& child : node.children)
            if (!child.name.empty())
                CheckSource(child, isInTarget);
    }

    void CheckTarget(TargetMeasures& target, const Difficulty& difficulty) {
        const Sheet& sheet = *target.sheet;
        const auto look = rules.search == Search::Differences ? FaultsOfChange(target, findings.targets)
                                                              : FaultsOfLook(target, rules.search, difficulty);
        const std::string name = Concat("the target \"", sheet.id, "\" ", sheet.emoji, sheet.emoji.empty() ? "" : " ");
        for (const auto& faults : {look, FaultsOfPlace(target, rules), FaultsOfIdentity(svg, sheet, rules)}) {
            target.refused |= !faults.empty();
            for (const std::string& fault : faults)
                Fault(*sheet.element, name + fault);
        }
    }

    void CheckCounts(const Difficulty& difficulty) {
        if (const auto count = std::ssize(findings.targets); count < rules.leastTargets || count > rules.mostTargets)
            Fault(svg.Root(), std::to_string(count) + " targets: there must be " + std::to_string(rules.leastTargets) +
                                  " to " + std::to_string(rules.mostTargets));
        const int least = difficulty.leastThings * rules.playArea.Height() / 1440;
        if (std::ssize(findings.things) < least)
            Fault(svg.Root(), std::to_string(findings.things.size()) + " things in the play area, at least " +
                                  std::to_string(least) +
                                  ": each <use>, emoji and group of plain shapes counts as one");
    }

    template <class Test> std::vector<std::string> Ids(Test test) const {
        std::vector<std::string> ids;
        for (const TargetMeasures& target : findings.targets)
            if (test(target))
                ids.push_back(target.sheet->id);
        return ids;
    }

    static std::string List(const std::vector<std::string>& ids) {
        std::string list;
        for (const std::string& id : ids)
            list += (list.empty() ? "" : ", ") + id;
        return list;
    }

    void CheckCover(const Difficulty& difficulty) {
        const auto open = Ids([](const auto& target) { return Percents(target.covered) < Percents(PartlyCovered); });
        const size_t covered = findings.targets.size() - open.size();
        const auto least =
            static_cast<size_t>(std::ceil(findings.targets.size() * difficulty.leastCoveredShare - 1e-6));
        if (covered < least)
            Fault(svg.Root(), std::to_string(covered) + " targets are partly covered, at least " +
                                  std::to_string(least) + ": draw something over 10 to 25% of more of " + List(open));
    }

    void CheckCompany(const Difficulty& difficulty) {
        const auto alone = Ids([](const auto& target) { return target.neighbours < LeastNeighbours; });
        if (std::ssize(alone) > difficulty.mostAlone)
            Fault(svg.Root(), std::to_string(alone.size()) + " targets stand alone, at most " +
                                  std::to_string(difficulty.mostAlone) + ": put two things of like size right beside " +
                                  List(alone));
        const auto large =
            Ids([&](const auto& target) { return target.relativeSize > difficulty.mostRelativeSize + 0.05; });
        if (2 * large.size() > findings.targets.size())
            Fault(svg.Root(), "most targets are larger than their neighbours: shrink " + List(large) +
                                  ", or enlarge what lies around them");
    }

    const Svg& svg;
    const LevelRules& rules;
    LevelFindings findings;
};

} // namespace

LevelFindings CheckLevel(const LevelPicture& picture) {
    return Checker(picture).Run();
}

} // namespace vistrel::tools

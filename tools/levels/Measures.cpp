#include "levels/Measures.h"

#include "levels/LevelPicture.h"
#include "picture/Sight.h"

#include <array>
#include <numbers>

namespace vistrel::tools {
namespace {

constexpr uint8_t SolidAlpha = 128;      // shadows and washes of light stay below this
constexpr double SurroundingsReach = 14; // units
constexpr int SectorCount = 8;

constexpr int SmallestThing = 14; // units, on its longer side
constexpr int LargestThing = 700;
constexpr int NeighbourGap = 20;
constexpr size_t ComparedNeighbours = 6;

// The mean colour around a target, for each direction from its centre.
class Surroundings {
public:
    Surroundings(const LevelPicture& picture, const Image& target, Box solid) : centre(solid.Centre()) {
        const Box area = solid.Grown(Round(SurroundingsReach * picture.PixelsPerUnit())).Intersection(picture.Bounds());
        for (int y = area.top; y < area.bottom; ++y) {
            for (int x = area.left; x < area.right; ++x) {
                if (target.AlphaAt(x, y) >= SolidAlpha)
                    continue;
                const Lab colour = ToLab(picture.Whole().At(x, y));
                auto& [sum, count] = sectors[SectorOf(x, y)];
                sum = {sum.lightness + colour.lightness, sum.a + colour.a, sum.b + colour.b};
                ++count;
            }
        }
    }

    double Difference(Lab colour, int x, int y) const {
        const auto& [sum, count] = sectors[SectorOf(x, y)];
        const double share = 1.0 / std::max(count, 1);
        return std::hypot(colour.lightness - sum.lightness * share, colour.a - sum.a * share, colour.b - sum.b * share);
    }

private:
    int SectorOf(int x, int y) const {
        const double turns = std::atan2(y - centre.y, x - centre.x) / (2 * std::numbers::pi) + 1;
        return static_cast<int>(turns * SectorCount) % SectorCount;
    }

    Point centre;
    std::array<std::pair<Lab, int>, SectorCount> sectors{};
};

// The share of a target's outline across which the picture changes clearly, be it by a line or by a colour.
double OutlineContrast(const Image& whole, const Image& target, Box solid) {
    constexpr int Outside = 3, Inside = 4; // pixels
    const Box area = solid.Intersection(whole.Bounds().Grown(-Inside));
    int all = 0, distinct = 0;
    for (int y = area.top; y < area.bottom; ++y) {
        for (int x = area.left; x < area.right; ++x) {
            for (const auto& [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
                if (target.At(x, y).alpha < SolidAlpha || target.AlphaAt(x + dx, y + dy) >= SolidAlpha)
                    continue;
                const Pixel beside = whole.At(x + dx * Outside, y + dy * Outside);
                bool isClear = false;
                for (int step = 0; step <= Inside && !isClear; ++step)
                    isClear = Distance(whole.At(x - dx * step, y - dy * step), beside) >= ClearDifference;
                ++all;
                distinct += isClear;
            }
        }
    }
    return 1.0 * distinct / std::max(all, 1);
}

void MeasureLook(const LevelPicture& picture, TargetMeasures& target) {
    const Sheet& sheet = *target.sheet;
    const Box solid = target.box = sheet.image.InkBounds(SolidAlpha).Intersection(picture.Bounds());
    Image front(solid);
    for (const Sheet& other : picture.Sheets())
        if (&other > &sheet)
            front.Draw(other.image);
    const Surroundings surroundings(picture, sheet.image, solid);

    int all = 0, distinct = 0;
    for (int y = solid.top; y < solid.bottom; ++y) {
        for (int x = solid.left; x < solid.right; ++x) {
            if (sheet.image.At(x, y).alpha < SolidAlpha)
                continue;
            ++all;
            if (front.At(x, y).alpha >= SolidAlpha)
                continue;
            ++target.area;
            distinct += surroundings.Difference(ToLab(picture.Whole().At(x, y)), x, y) >= ClearDifference;
        }
    }
    target.covered = 1.0 * (all - target.area) / std::max(all, 1);
    target.contrast = picture.Rules().search == LevelRules::Search::InScenery
                          ? OutlineContrast(picture.Whole(), sheet.image, solid)
                          : 1.0 * distinct / std::max(target.area, 1);
}

void MeasureChange(const LevelPicture& picture, TargetMeasures& target) {
    const Box change = target.sheet->change;
    int changed = 0;
    for (int y = change.top; y < change.bottom; ++y) {
        for (int x = change.left; x < change.right; ++x) {
            const Pixel first = picture.Whole().At(x, y), second = picture.SecondCopy().At(x, y);
            if (!first.DiffersFrom(second))
                continue;
            ++changed;
            target.areaWithoutRedAndGreen += DistanceWithoutRedAndGreen(first, second) >= ClearDifference;
            if (Distance(first, second) >= ClearDifference) {
                ++target.area;
                target.box = target.box.Union({x, y, x + 1, y + 1});
            }
        }
    }
    target.contrast = 1.0 * target.area / std::max(changed, 1);
}

// A thing is what is placed as one: a <use>, an emoji, or a group of nothing but shapes.
void CollectThings(const Svg& svg, const XmlNode& parent, std::vector<const XmlNode*>& things) {
    const auto holdsThings = [](const XmlNode& child) {
        return child.name == "g" || child.name == "use" || (Svg::IsDrawn(child) && child.Has("id"));
    };
    for (const XmlNode& node : parent.children) {
        if (!Svg::IsDrawn(node) || node.Get("href").ends_with("shadow"))
            continue;
        if (node.name == "use" || (node.name == "g" && std::ranges::none_of(node.children, holdsThings)))
            things.push_back(&node);
        else
            CollectThings(svg, node, things);
    }
}

void MeasureCompany(const Svg& svg, const std::vector<Thing>& things, TargetMeasures& target) {
    const auto isPartOfTarget = [&](const XmlNode* node) {
        while (node && node != target.sheet->element)
            node = svg.Parent(*node);
        return node != nullptr;
    };
    const int size = target.box.LongerSide();
    std::vector<Box> others;
    for (const Thing& thing : things)
        if (!isPartOfTarget(thing.element))
            others.push_back(thing.box);

    // Neither a crumb nor the wall behind it keeps a target company.
    target.neighbours = static_cast<int>(std::ranges::count_if(others, [&](const Box& box) {
        return box.Overlaps(target.box.Grown(NeighbourGap)) && 3 * box.LongerSide() >= size &&
               box.LongerSide() <= 5 * size;
    }));

    std::ranges::sort(others, {}, [&](const Box& box) {
        return std::hypot(box.Centre().x - target.box.Centre().x, box.Centre().y - target.box.Centre().y);
    });
    others.resize(std::min(others.size(), ComparedNeighbours));
    std::ranges::sort(others, {}, &Box::LongerSide);
    target.relativeSize = others.empty() ? 1 : 1.0 * size / others[others.size() / 2].LongerSide();
}

} // namespace

LevelMeasures MeasureLevel(const LevelPicture& picture) {
    const Svg& svg = picture.Source();
    LevelMeasures measures;
    std::vector<const XmlNode*> elements;
    CollectThings(svg, svg.Root(), elements);
    const std::vector<Box> boxes = svg.Measure(elements);
    for (size_t index = 0; index < elements.size(); ++index) {
        const Box& box = boxes[index];
        if (box.LongerSide() >= SmallestThing && box.LongerSide() <= LargestThing &&
            picture.PlayArea().Contains(box.Centre().x, box.Centre().y))
            measures.things.push_back({elements[index], box});
    }
    for (const Sheet* sheet : picture.TargetsInOrder()) {
        TargetMeasures& target = measures.targets.emplace_back(TargetMeasures{sheet});
        if (picture.Rules().search == LevelRules::Search::Differences)
            MeasureChange(picture, target);
        else
            MeasureLook(picture, target);
        MeasureCompany(svg, measures.things, target);
    }
    return measures;
}

} // namespace vistrel::tools

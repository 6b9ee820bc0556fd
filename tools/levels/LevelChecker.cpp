#include "levels/LevelChecker.h"

#include "base/Strings.h"
#include "levels/LevelPicture.h"

#include <array>
#include <numbers>

namespace vistrel {
namespace {

constexpr int MinTargetSize = 48;
constexpr int EdgeMargin = 30;
constexpr double MaxCovered = 0.25;
constexpr double MinContrast = 0.25;

constexpr uint8_t SolidAlpha = 128;      // shadows and washes of light stay below this
constexpr double ClearDifference = 22;   // in CIELAB, where about 2 is the least that can be told apart
constexpr double SurroundingsReach = 14; // units
constexpr int SectorCount = 8;

// A colour in CIELAB, where distance is about the difference that the eye sees.
struct Lab {
    double lightness = 0;
    double a = 0;
    double b = 0;
};

Lab ToLab(Pixel pixel) {
    const auto linear = [](uint8_t value) { return std::pow(value / 255.0, 2.2); };
    const auto perceived = [](double value) {
        return value > 0.008856 ? std::cbrt(value) : 7.787 * value + 16.0 / 116;
    };
    const double red = linear(pixel.red), green = linear(pixel.green), blue = linear(pixel.blue);
    const double x = perceived(0.4339 * red + 0.3762 * green + 0.1899 * blue);
    const double y = perceived(0.2126 * red + 0.7152 * green + 0.0722 * blue);
    const double z = perceived(0.0177 * red + 0.1095 * green + 0.8728 * blue);
    return {116 * y - 16, 500 * (x - y), 200 * (y - z)};
}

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

TargetMeasures Measure(const LevelPicture& picture, size_t index) {
    const Sheet& sheet = picture.Sheets()[index];
    const Box solid = sheet.image.InkBounds(SolidAlpha);
    Image front(solid);
    for (size_t later = index + 1; later < picture.Sheets().size(); ++later)
        front.Draw(picture.Sheets()[later].image);
    const Surroundings surroundings(picture, sheet.image, solid);

    int all = 0, showing = 0, distinct = 0;
    for (int y = solid.top; y < solid.bottom; ++y) {
        for (int x = solid.left; x < solid.right; ++x) {
            if (sheet.image.At(x, y).alpha < SolidAlpha)
                continue;
            ++all;
            if (front.At(x, y).alpha >= SolidAlpha)
                continue;
            ++showing;
            distinct += surroundings.Difference(ToLab(picture.Whole().At(x, y)), x, y) >= ClearDifference;
        }
    }
    const auto toUnits = [&](int pixels) { return Round(pixels / picture.PixelsPerUnit()); };
    return {.sheet = &sheet,
            .units = {toUnits(solid.left), toUnits(solid.top), toUnits(solid.right), toUnits(solid.bottom)},
            .covered = 1.0 * (all - showing) / std::max(all, 1),
            .contrast = 1.0 * distinct / std::max(showing, 1)};
}

std::string Percent(double share) {
    return std::to_string(Round(share * 100)) + "%";
}

std::vector<std::string> FaultsOfLook(const TargetMeasures& target, const LevelRules& rules) {
    std::vector<std::string> faults;
    const int size = std::max(target.units.Width(), target.units.Height());
    if (size < MinTargetSize)
        faults.push_back("is too small: " + std::to_string(size) + " units, at least " + std::to_string(MinTargetSize));
    if (target.covered > MaxCovered)
        faults.push_back("is too covered: " + Percent(target.covered) + ", at most " + Percent(MaxCovered));
    else if (target.contrast < MinContrast)
        faults.push_back("has too little contrast: " + Percent(target.contrast) + " of it stands out, at least " +
                         Percent(MinContrast));
    if (rules.playArea.Grown(-EdgeMargin).Intersection(target.units) != target.units)
        faults.push_back("is outside the play area, or within " + std::to_string(EdgeMargin) + " units of its edge");
    for (const Box& corner : rules.buttonCorners)
        if (corner.Overlaps(target.units))
            faults.push_back("is in a lower corner, under the buttons");
    return faults;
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
    if (PlainEmoji(Trim(target.element->Get("data-other"))) == PlainEmoji(target.emoji))
        faults.push_back("is the same in both copies");
    for (const Svg::Object& other : svg.Objects()) {
        if (other.group == target.element)
            continue;
        const std::string place = ", also on line " + std::to_string(other.group->line);
        if (rules.namedTargets && PlainEmoji(other.emoji) == PlainEmoji(target.emoji))
            faults.push_back("appears twice" + place);
        else if (other.group->Get("id") == target.id)
            faults.push_back("shares its id" + place);
    }
    return faults;
}

} // namespace

LevelFindings CheckLevel(const LevelPicture& picture) {
    const Svg& svg = picture.Source();
    const LevelRules& rules = picture.Rules();
    LevelFindings findings;
    for (size_t index = 0; index < picture.Sheets().size(); ++index) {
        const Sheet& sheet = picture.Sheets()[index];
        if (!sheet.IsTarget())
            continue;
        TargetMeasures& target = findings.targets.emplace_back(Measure(picture, index));
        for (const auto& faults : {FaultsOfLook(target, rules), FaultsOfIdentity(svg, sheet, rules)}) {
            target.refused |= !faults.empty();
            for (const std::string& fault : faults)
                findings.faults.push_back(
                    svg.Error(*sheet.element, "the target \"" + sheet.id + "\" " + sheet.emoji + " " + fault).what());
        }
    }

    for (const Svg::Object& object : svg.Objects())
        findings.objectCount += !object.isDefinition && rules.playArea.Contains(object.Centre().x, object.Centre().y);
    const auto checkCount = [&](int count, const std::string& what, LevelRules::Range range) {
        const auto [least, most] = range;
        if (count < least || count > most)
            findings.faults.push_back(svg.Error(svg.Root(), std::to_string(count) + " " + what + ": there must be " +
                                                                std::to_string(least) + " to " + std::to_string(most))
                                          .what());
    };
    checkCount(static_cast<int>(findings.targets.size()), "targets", rules.targets);
    checkCount(findings.objectCount, "objects in the play area", rules.objects);
    return findings;
}

} // namespace vistrel

#include "levels/Preview.h"

#include "base/Files.h"
#include "levels/LevelChecker.h"
#include "levels/LevelPicture.h"
#include "levels/PuzzleBuilder.h"
#include "picture/ImageFiles.h"
#include "texts/LanguageFiles.h"

#include <cstdio>

namespace vistrel::tools {
namespace {

constexpr Pixel Black{0, 0, 0, 255};
constexpr Pixel White{255, 255, 255, 255};
constexpr Pixel Green{60, 255, 40, 255};
constexpr Pixel Red{40, 30, 255, 255};
constexpr Pixel Paper{222, 240, 250, 255};
constexpr Pixel Shade{0, 0, 0, 70};

void DrawRing(Image& image, Box around, Pixel colour) {
    const Point centre = around.Centre();
    const double radius = std::max(around.Width(), around.Height()) * 0.6 + 10;
    const Box area = Box::Around(centre).Grown(Round(radius) + 8).Intersection(image.Bounds());
    for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x)
            if (const double off = std::abs(std::hypot(x - centre.x, y - centre.y) - radius); off < 5)
                image.At(x, y) = off < 3 ? colour : Black;
}

Image MarkUp(Image image, const LevelRules& rules, const LevelFindings& findings) {
    DrawOutline(image, rules.playArea, 6, Black);
    DrawOutline(image, rules.playArea, 3, White);
    for (const Box& corner : rules.buttonCorners)
        image.Draw(Image(corner, Shade));
    for (const TargetMeasures& target : findings.targets)
        DrawRing(image, target.box, target.refused ? Red : Green);
    return image;
}

void Paste(Image& sheet, Image part, int left, int top) {
    part.MoveTo(left, top);
    sheet.Draw(part);
}

// The play area above the bar, or the two copies of a pair.
Image Blind(const LevelPicture& picture) {
    constexpr int Gap = 12, Columns = 7;
    const Box play = picture.PlayArea();
    const std::vector<const Sheet*> targets = picture.TargetsInOrder();
    const bool isPair = !picture.SecondCopy().IsEmpty();
    const int cell = play.Width() / Columns, count = static_cast<int>(targets.size());
    const int below = isPair ? play.Height() : (count + Columns - 1) / Columns * cell;
    Image sheet({0, 0, play.right, play.bottom + Gap + below}, Paper);
    sheet.Draw(picture.Whole().Cropped(play));
    if (isPair)
        Paste(sheet, picture.SecondCopy().Cropped(play), 0, play.bottom + Gap);
    for (int index = 0; !isPair && index < count; ++index)
        Paste(sheet, targets[index]->icon.Resized(cell - 2 * Gap, cell - 2 * Gap), index % Columns * cell + Gap,
              play.bottom + Gap + index / Columns * cell + Gap);
    return sheet;
}

// In the order of the bar. A difference shows both copies.
Image Closeups(const LevelPicture& picture, const LevelFindings& findings) {
    constexpr int Side = 360, Gap = 8, Columns = 4, IconSide = 84, Reach = 90;
    std::vector<Image> cells;
    for (const TargetMeasures& target : findings.targets) {
        const Box view = Box::Around(target.box.Centre()).Grown(std::max(Reach, target.box.LongerSide() * 3 / 5));
        Image& cell = cells.emplace_back(picture.Whole().Cropped(view).Resized(Side, Side));
        if (!picture.SecondCopy().IsEmpty()) {
            cells.push_back(picture.SecondCopy().Cropped(view).Resized(Side, Side));
            continue;
        }
        cell.Draw(Image({0, 0, IconSide, IconSide}, target.refused ? Red : Paper));
        cell.Draw(target.sheet->icon.Resized(IconSide, IconSide));
    }
    const int count = static_cast<int>(cells.size());
    Image sheet({0, 0, Columns * (Side + Gap), std::max(1, (count + Columns - 1) / Columns) * (Side + Gap)}, White);
    for (int index = 0; index < count; ++index)
        Paste(sheet, cells[index], index % Columns * (Side + Gap), index / Columns * (Side + Gap));
    return sheet;
}

using Names = std::map<std::string, std::string>;

void Print(const LevelFindings& findings, Names& names) {
    std::printf("%-20s %11s %10s %6s %8s %9s %11s %9s\n", "target, as in the bar", "centre", "size", "area", "covered",
                "contrast", "neighbours", "vs. them");
    for (const TargetMeasures& target : findings.targets)
        std::printf("%-21s %5.0f %5.0f  %3d x %3d %6d %7.0f%% %8.0f%% %11d %8.1fx  %s %s\n", target.sheet->id.c_str(),
                    target.box.Centre().x, target.box.Centre().y, target.box.Width(), target.box.Height(), target.area,
                    target.covered * 100, target.contrast * 100, target.neighbours, target.relativeSize,
                    target.sheet->emoji.c_str(), names["Obj_" + target.sheet->id].c_str());
    std::printf("%zu targets, %zu things in the play area: %s\n", findings.targets.size(), findings.things.size(),
                findings.faults.empty() ? "the level passes" : "the level is refused");
    std::fflush(stdout);
    for (const std::string& fault : findings.faults)
        std::fprintf(stderr, "%s\n", fault.c_str());
}

// As the player reads them. A missing name would stop the texts from being built, so the artist hears of it now.
Names ReadNames(const fs::path& level, LevelFindings& findings) {
    const fs::path content = (level.parent_path() / "../..").lexically_normal();
    try {
        if (!ListTextInputs(content).empty())
            return EnglishTexts(content);
    } catch (const ContentError& error) {
        findings.faults.push_back(error.what());
    }
    return {};
}

} // namespace

void DrawOutline(Image& image, Box box, int thickness, Pixel colour) {
    const Box outer = box.Grown(thickness);
    for (const Box side :
         {Box{outer.left, outer.top, outer.right, box.top}, Box{outer.left, box.top, box.left, box.bottom},
          Box{box.right, box.top, outer.right, box.bottom}, Box{outer.left, box.bottom, outer.right, outer.bottom}})
        image.Draw(Image(side, colour));
}

bool Preview(const fs::path& file, const fs::path& output) {
    const auto write = [&](const char* extension, const Image& image) {
        ReplaceFile(fs::path(output).replace_extension(extension), EncodeDraftPng(image));
    };
    const LevelMode* mode = IsPuzzle(file) ? nullptr : FindLevelMode(file);
    if (!mode) {
        write(".png", Svg(file, 1, Svg::Shadows::Off).Render());
        return true;
    }
    const LevelPicture picture(file, *mode, 1);
    LevelFindings findings = CheckLevel(picture);
    Names names;
    if (mode->rules.HasNamedTargets())
        names = ReadNames(file, findings);
    write(".png", picture.Whole());
    write(".blind.png", Blind(picture));
    write(".targets.png", MarkUp(picture.Whole(), picture.Rules(), findings));
    write(".closeups.png", Closeups(picture, findings));
    Print(findings, names);
    return findings.faults.empty();
}

} // namespace vistrel::tools

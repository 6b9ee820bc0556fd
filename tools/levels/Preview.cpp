#include "levels/Preview.h"

#include "base/Files.h"
#include "levels/LevelChecker.h"
#include "levels/LevelPicture.h"
#include "picture/ImageFiles.h"

#include <cstdio>

namespace vistrel {
namespace {

constexpr Pixel Black{0, 0, 0, 255};
constexpr Pixel White{255, 255, 255, 255};
constexpr Pixel Green{60, 255, 40, 255};
constexpr Pixel Red{40, 30, 255, 255};
constexpr Pixel Shade{0, 0, 0, 70};

void DrawOutline(Image& image, Box box, int thickness, Pixel colour) {
    const Box outer = box.Grown(thickness);
    for (const Box side :
         {Box{outer.left, outer.top, outer.right, box.top}, Box{outer.left, box.top, box.left, box.bottom},
          Box{box.right, box.top, outer.right, box.bottom}, Box{outer.left, box.bottom, outer.right, outer.bottom}})
        image.Draw(Image(side, colour));
}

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
        DrawRing(image, target.units, target.refused ? Red : Green);
    return image;
}

void Print(const LevelFindings& findings) {
    std::printf("%-20s %11s %10s %8s %9s\n", "target", "centre", "size", "covered", "contrast");
    for (const TargetMeasures& target : findings.targets)
        std::printf("%-20s %5.0f %5.0f  %3d x %3d %7.0f%% %8.0f%%  %s\n", target.sheet->id.c_str(),
                    target.units.Centre().x, target.units.Centre().y, target.units.Width(), target.units.Height(),
                    target.covered * 100, target.contrast * 100, target.sheet->emoji.c_str());
    std::printf("%zu targets, %d objects in the play area: %s\n", findings.targets.size(), findings.objectCount,
                findings.faults.empty() ? "the level passes" : "the level is refused");
    std::fflush(stdout);
    for (const std::string& fault : findings.faults)
        std::fprintf(stderr, "%s\n", fault.c_str());
}

} // namespace

bool PreviewLevel(const fs::path& level, fs::path output) {
    const LevelMode* mode = FindLevelMode(level);
    const LevelPicture picture(level, mode ? *mode : LevelModes().front(), 1);
    const LevelFindings findings = CheckLevel(picture);
    ReplaceFile(output, EncodeDraftPng(picture.Whole()));
    ReplaceFile(output.replace_extension(".targets.png"),
                EncodeDraftPng(MarkUp(picture.Whole(), picture.Rules(), findings)));
    Print(findings);
    return findings.faults.empty();
}

} // namespace vistrel

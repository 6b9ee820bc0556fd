#include "levels/Recurrence.h"

#include "base/Files.h"
#include "base/Strings.h"
#include "levels/LevelMode.h"
#include "levels/Targets.h"
#include "picture/Fonts.h"
#include "picture/Svg.h"

#include <cstdio>
#include <set>

namespace vistrel::tools {
namespace {

constexpr size_t LeastLevels = 3;

using Appearances = std::map<std::string, std::set<std::string>>; // the levels of each thing

void CollectThings(const XmlNode& node, const std::string& level, Appearances& things) {
    const std::string piece = fs::path(node.Get("href")).filename();
    if (piece.find(".svg#") != piece.npos && !piece.starts_with("light.svg"))
        things[piece].insert(level);
    if (const std::string text(node.name == "text" ? Trim(node.InnerText()) : ""); FindColourGlyph(text))
        things[PlainEmoji(text)].insert(level);
    for (const XmlNode& child : node.children)
        if (Svg::IsDrawn(child))
            CollectThings(child, level, things);
}

void Print(const char* what, const Appearances& appearances, size_t least) {
    std::vector<std::pair<std::string, std::set<std::string>>> rows(appearances.begin(), appearances.end());
    std::erase_if(rows, [&](const auto& row) { return row.second.size() < least; });
    std::ranges::stable_sort(rows, std::greater{}, [](const auto& row) { return row.second.size(); });
    std::printf("%zu %s in %zu levels or more\n", rows.size(), what, least);
    for (const auto& [name, levels] : rows) {
        std::printf("%4zu %s:", levels.size(), name.c_str());
        for (const std::string& level : levels)
            std::printf(" %s", level.c_str());
        std::printf("\n");
    }
}

} // namespace

void ReportRecurrence(const fs::path& content) {
    const std::vector<fs::path> files = ListByExtension(content / "levels", ".svg");
    Appearances targets, things;
    for (const fs::path& file : files) {
        const XmlNode root = ReadXml(file);
        const std::string level = file.parent_path().filename() / file.stem();
        if (const LevelMode* mode = FindLevelMode(file); mode && mode->rules.HasNamedTargets())
            for (const XmlNode* target : FindTargets(root))
                targets[target->Get("id")].insert(level);
        CollectThings(root, level, things);
    }
    Print("targets", targets, LeastLevels);
    Print("things", things, std::max(LeastLevels, files.size() / 3));
}

} // namespace vistrel::tools

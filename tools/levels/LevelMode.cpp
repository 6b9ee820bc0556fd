#include "levels/LevelMode.h"

#include "levels/Bundles.h"

namespace vistrel::tools {

const std::vector<LevelMode>& LevelModes() {
    static const LevelRules Search{.playArea = {0, 0, 1080, 1440},
                                   .buttonCorners = {{0, 1240, 200, 1440}, {820, 1180, 1080, 1440}},
                                   .leastTargets = 8,
                                   .mostTargets = 14};
    static const LevelRules Hidden{LevelRules::Search::InScenery, Search.playArea, Search.buttonCorners, 8, 14};
    static const LevelRules Uncovered{
        LevelRules::Search::InScenery, Search.playArea, Search.buttonCorners, 8, 14, false};
    // Two copies share the screen, one above the other.
    static const LevelRules Compare{
        .search = LevelRules::Search::Differences, .playArea = {0, 0, 1080, 760}, .leastTargets = 5, .mostTargets = 10};

    static const std::vector<LevelMode> Modes{
        {.folder = "findobj",
         .group = "FindObj",
         .rules = Search,
         .pixelsPerUnit = 2,
         .makeBundle = MakeFindObjectsBundle},
        {.folder = "findhide",
         .group = "FindHide",
         .rules = Hidden,
         .pixelsPerUnit = 2,
         .showsSurroundings = false,
         .makeBundle = MakeFindHiddenBundle},
        {.folder = "classicpuzzle",
         .group = "ClassicPuzzle",
         .rules = Uncovered,
         .pixelsPerUnit = 2,
         .showsSurroundings = false,
         .makeBundle = MakeFindPictureBundle,
         .bundleHead = "classicpuzzle_"},
        {.folder = "different",
         .group = "Different",
         .rules = Compare,
         .pixelsPerUnit = 2,
         .showsSurroundings = false,
         .targetsVanish = true,
         .makeBundle = MakeDifferencesBundle},
        {.folder = "pvpdifferent",
         .group = "PvpDifferent",
         .rules = Compare,
         .pixelsPerUnit = 2,
         .showsSurroundings = false,
         .targetsVanish = true,
         .hasPreview = false,
         .makeBundle = MakeDifferencesBundle,
         .alsoPlays = "different"},
    };
    return Modes;
}

const LevelMode* FindLevelMode(const std::filesystem::path& level) {
    const std::string folder = std::filesystem::absolute(level).lexically_normal().parent_path().filename();
    const auto found = std::ranges::find(LevelModes(), folder, &LevelMode::folder);
    return found == LevelModes().end() ? nullptr : &*found;
}

} // namespace vistrel::tools

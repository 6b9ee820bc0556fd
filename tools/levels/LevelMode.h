#pragma once

#include "base/Zip.h"
#include "picture/Geometry.h"

#include <filesystem>

namespace vistrel::tools {

class LevelPicture;

// What a fair picture looks like in a mode. Boxes are in units.
struct LevelRules {
    // How a mode hides its targets.
    enum class Search {
        AmongThings, // partly covered, among their like
        InScenery,   // uncovered, and known by their outline
        Differences, // unnamed, and found by comparing two copies
    };

    Search search = Search::AmongThings;
    Box playArea;                   // what every screen shows
    std::vector<Box> buttonCorners; // where buttons and their bubbles float over it
    int leastTargets = 0;
    int mostTargets = 0;
    bool canCover = true; // else the window draws a target in front of all scenery

    // The player is told what to look for, so there must be only one of each.
    bool HasNamedTargets() const { return search != Search::Differences; }
};

// A way of playing: the folder of its levels, the rules for them, and the bundle that its window reads.
struct LevelMode {
    std::string folder; // also begins the names of bundles and previews
    std::string group;  // the game's name for the mode
    LevelRules rules;
    double pixelsPerUnit = 1;      // less for a picture that would take too much memory
    bool showsSurroundings = true; // of the play area
    bool targetsVanish = false;    // if so, a target takes its shadow along
    bool hasPreview = true;
    std::vector<ZipEntry> (*makeBundle)(const LevelPicture&) = nullptr;
    std::string bundleHead; // where it is not the folder and "level_"
    std::string alsoPlays;  // the folder of a mode whose levels get a bundle for this mode, too
};

// The first is find objects.
const std::vector<LevelMode>& LevelModes();

// By the folder that a level lies in; null when no mode has that name.
const LevelMode* FindLevelMode(const std::filesystem::path& level);

} // namespace vistrel::tools

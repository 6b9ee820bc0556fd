#pragma once

#include "base/Zip.h"
#include "levels/LevelPicture.h"

namespace vistrel {

// A sprite that the game lays over the main picture.
struct Clip {
    std::string name;
    Image image;
    const Sheet* sheet = nullptr; // for a piece of scenery, the sheet that it was cut from

    std::string FrameName(size_t index) const { return name + "-frame" + std::to_string(index + 1); }
};

// A level as the game draws it: one opaque picture, and clips over it from back to front.
// Targets and animated things are clips, and so is whatever scenery has to stay in front of them.
struct ClipStack {
    Image main;
    std::vector<Clip> clips;

    // The main picture under that name, and every clip and frame under its own.
    std::vector<ZipEntry> Encode(const std::string& mainName) const;
};

enum class Motion { Kept, Frozen };

// Clips that are no targets are numbered after the prefix. It should hold a "-", which no target's id does.
ClipStack CutClips(const LevelPicture& picture, Motion motion, const std::string& sceneryPrefix);

} // namespace vistrel

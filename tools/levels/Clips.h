#pragma once

#include "base/Zip.h"
#include "levels/LevelPicture.h"

namespace vistrel::tools {

// A sprite that the game lays over the main picture.
struct Clip {
    std::string name;
    Image image;
    const Sheet* sheet = nullptr; // for a piece of scenery, the sheet that it was cut from
    int layer = 0;                // drawn after all clips of lower layers

    std::string FrameName(size_t index) const { return name + "-frame" + std::to_string(index + 1); }
};

// A level as the game draws it: one opaque picture, and clips over it from back to front.
// Targets and animated things are clips, and so is whatever scenery has to stay in front of them.
struct ClipStack {
    Image main;
    std::vector<Clip> clips;

    // The main picture under that name, every clip and frame under its own, and a target's icon as NAME-d.
    std::vector<ZipEntry> Encode(const std::string& mainName) const;
};

// The game takes taps anywhere in a target's rectangle, so a small or thin one gets a clear margin.
Image WidenForFinger(const Image& target, const LevelPicture& picture);

enum class Motion { Kept, Frozen };

// Clips that are no targets are numbered after the prefix. It should hold a "-", which no target's id does.
// For the modes whose saves know a target by its place in the list and whose bar follows that list: the targets come
// first, in the picture's own order for them, and each is wide enough for a finger. It still looks the same.
ClipStack CutClipsTargetsFirst(const LevelPicture& picture, Motion motion, const std::string& sceneryPrefix);

} // namespace vistrel::tools

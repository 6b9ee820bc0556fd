#pragma once

#include "base/Sentences.h"
#include "engine/data/Json.h"
#include "picture/Geometry.h"

#include <map>

namespace vistrel::tools {

// An element of a mini-map that its script names.
struct MiniObject {
    Point place;  // of its node
    Point middle; // of what it shows
    bool isMirrored = false;

    // What the script makes of it.
    bool isOwner = false;
    bool isTarget = false;
    bool startsHidden = false;
    std::string lookOf; // the object that takes this for its picture
    std::vector<std::string> animations;
};
using MiniObjects = std::map<std::string, MiniObject>;

// Turns the lines under "mini LEVEL" into a list of MiniData, and refuses what could not be played to its end.
Json ReadChains(const Sentence& section, MiniObjects& objects);

} // namespace vistrel::tools

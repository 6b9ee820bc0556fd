#pragma once

#include "modes/maps/data/MapPackage.h"

namespace vistrel::maps {

// The things that lie in an AI map during one play: its targets, and decoys that only look like them.
class AIMapObj : public Component {
public:
    struct Target {
        TargetData data;
        Ref<Node> node; // until it has flown to its icon
        Ref<Node> hint;
        bool isFound = false;
    };

    void Place(const AI_MapConfig& map, const MapPackage& package);

    int TotalCount() const { return static_cast<int>(targets.size()); }
    int FindCount() const { return static_cast<int>(std::ranges::count_if(targets, &Target::isFound)); }
    // The topmost that is still to be found there, or null.
    Target* TargetAt(Vec2 world);

    // In the order of the strip. Its length does not change after Place.
    std::vector<Target> targets;

private:
    void AddObj(const TargetData& data, const MapPackage& package, bool isTarget);
};

} // namespace vistrel::maps

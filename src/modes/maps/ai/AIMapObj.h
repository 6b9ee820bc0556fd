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
        Rect place; // its hit box in the world
        bool isFound = false;
    };

    void Place(const AI_MapConfig& map, const MapPackage& package);

    int TotalCount() const { return static_cast<int>(targets.size()); }
    int FindCount() const { return static_cast<int>(std::ranges::count_if(targets, &Target::isFound)); }
    // The topmost that is still to be found there, or else within reach unless a decoy is nearer. Null when there is
    // none.
    Target* TargetAt(Vec2 world, float reach);
    // A target that has been found there is still on its way to its icon, so the tap may be the second of a double tap.
    bool IsLeaving(Vec2 world, float reach) const;

    // In the order of the strip. Its length does not change after Place.
    std::vector<Target> targets;

private:
    void AddObj(const TargetData& data, const MapPackage& package, bool isTarget);

    std::vector<const SpriteRenderer*> decoys;
};

} // namespace vistrel::maps

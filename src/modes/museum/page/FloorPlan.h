#pragma once

#include "engine/base/Math.h"

namespace vistrel::museum {

// Where the floors lie on the page: above each other, or in a wide window side by side, as many as can be seen whole.
// Places are in the page's units, from the middle of the list's foot.
struct FloorPlan {
    // Of the street below the first floor and of the roof above a last one, at a floor's scale.
    static constexpr float groundHeight = 190;
    static constexpr float roofHeight = 560;

    static FloorPlan For(Vec2 page, int floors);

    int floors = 1;
    int columns = 1; // in which there are floors
    float scale = 1;
    bool isWide = false;
    bool hasPark = false; // on both sides, where a floor as wide as the page would be too high to be seen whole

    // The middle of that floor's foot. The one above the last has a place, too.
    Vec2 PlaceOf(int floorID) const;
    // How many floors stand in a column, which counts from 0.
    int StoreysOf(int column) const { return (floors + columns - 1 - column) / columns; }
    Vec2 FloorSize() const;
    // From the foot of the street to the top of the highest roof.
    float Height() const;
    // The floor that a list shows which has been scrolled to `y`: the preferred one, if it is in that row.
    int FloorAt(float y, int preferred) const;
    // Where that list shows the same floor under the new plan.
    float Carry(float y, int floorID, const FloorPlan& next) const;

    bool operator==(const FloorPlan&) const = default;
};

} // namespace vistrel::museum

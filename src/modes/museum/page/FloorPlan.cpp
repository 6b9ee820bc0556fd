#include "modes/museum/page/FloorPlan.h"

#include "engine/draw/Screen.h"
#include "modes/museum/MuseumCommon.h"

#include <algorithm>
#include <cmath>

namespace vistrel::museum {
namespace {

// A floor, the street and some room for the counters above.
constexpr float wholeStorey = 1400;
constexpr int leastColumns = 2;

} // namespace

FloorPlan FloorPlan::For(Vec2 page, int floors) {
    FloorPlan plan{.floors = std::max(floors, 1), .isWide = Screen::I().IsWide()};
    const float widest = page.x / MuseumCommon::floorSize.x;
    plan.scale = widest;
    plan.hasPark = plan.isWide || plan.FloorSize().y > page.y;
    if (plan.hasPark) {
        const float highest = page.y / wholeStorey;
        const int room = plan.isWide ? std::max(static_cast<int>(widest / highest), leastColumns) : 1;
        plan.scale = std::min(highest, widest / room);
        plan.columns = std::min(room, plan.floors);
    }
    return plan;
}

Vec2 FloorPlan::FloorSize() const {
    return MuseumCommon::floorSize * scale;
}

Vec2 FloorPlan::PlaceOf(int floorID) const {
    const int column = (floorID - 1) % columns;
    const int storey = (floorID - 1) / columns;
    return {(column - (columns - 1) / 2.f) * FloorSize().x,
            (groundHeight + MuseumCommon::floorSize.y * storey) * scale};
}

float FloorPlan::Height() const {
    return PlaceOf(StoreysOf(0) * columns + 1).y + roofHeight * scale;
}

int FloorPlan::FloorAt(float y, int preferred) const {
    const float aboveTheStreet = -y - groundHeight * scale;
    const int storey = std::clamp(static_cast<int>(std::round(aboveTheStreet / FloorSize().y)), 0, StoreysOf(0) - 1);
    return (preferred - 1) / columns == storey ? preferred : storey * columns + 1;
}

float FloorPlan::Carry(float y, int floorID, const FloorPlan& next) const {
    if (scale == next.scale && columns == next.columns)
        return y;
    return (y + PlaceOf(floorID).y) / scale * next.scale - next.PlaceOf(floorID).y;
}

} // namespace vistrel::museum

#include "levels/Scenery.h"

namespace vistrel::tools {

void AddZone(std::vector<Box>& zones, Box zone) {
    const auto overlaps = [&](const Box& other) { return other.Overlaps(zone); };
    for (auto other = std::ranges::find_if(zones, overlaps); other != zones.end();
         other = std::ranges::find_if(zones, overlaps)) {
        zone = zone.Union(*other);
        zones.erase(other);
    }
    zones.push_back(zone);
}

void TakeOut(const Image& piece, Image& scenery) {
    const Box common = piece.Bounds().Intersection(scenery.Bounds());
    for (int y = common.top; y < common.bottom; ++y)
        for (int x = common.left; x < common.right; ++x)
            if (const uint8_t alpha = piece.At(x, y).alpha; alpha > 0 && alpha < 255)
                scenery.At(x, y) = {};
}

} // namespace vistrel::tools

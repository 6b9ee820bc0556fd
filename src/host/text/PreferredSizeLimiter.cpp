/*
 * Fits its node, one axis at a time, to the preferred size of the node's graphic within two
 * bounds.
 */
#include "host/text/PreferredSizeLimiter.h"

#include "engine/ui/Graphic.h"

namespace vistrel {

void PreferredSizeLimiter::LayOut(Axis axis) {
    const auto side = axis == Axis::Horizontal ? &Vec2::x : &Vec2::y;
    const float min = minSize.*side;
    const float max = maxSize.*side;
    if (min <= 0 && max <= 0)
        return;

    Graphic* graphic = GetNode().Get<Graphic>();
    const float preferred = graphic ? graphic->PreferredSize().*side : 0;
    Vec2 size = GetNode().Size();
    // The lower bound wins a conflict: preferred 80, min 50 and max 40 give 50.
    size.*side = std::max(min, max > 0 ? std::min(preferred, max) : preferred);
    GetNode().SetSize(size);
}

} // namespace vistrel

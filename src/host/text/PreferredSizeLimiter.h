#pragma once

#include "engine/ui/Layout.h"

namespace vistrel {

// Lets a label's box follow its text between two sizes. A side of 0 sets no bound, and an axis with neither bound keeps
// its size. The engine lays out in every frame, so a change needs no announcing.
class PreferredSizeLimiter : public LayoutController {
public:
    Vec2 minSize;
    Vec2 maxSize;

    void LayOut(Axis axis) override;

    template <class F> friend void Describe(F& f, PreferredSizeLimiter& r) {
        f("minSize", r.minSize);
        f("maxSize", r.maxSize);
    }
};

} // namespace vistrel

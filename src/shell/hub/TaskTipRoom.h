#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

class ScrollView;

// On the node of a page below its bars: where the banner of a finished task rests. That is a corner in which there is
// nothing to read or to touch. Without one it rests at the node's foot, and the lists end above it meanwhile: the page
// does not move, since somebody may be about to press a button there.
class TaskTipRoom : public Component {
public:
    // The banner's upper left.
    Vec2 WorldCorner() const;
    Vec2 BannerSize() const;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    template <class F> friend void Describe(F& f, TaskTipRoom& r) {
        f("corner", r.corner);
        f("size", r.size);
        f("wideCorner", r.wideCorner);
        f("wideSize", r.wideSize);
    }

private:
    std::optional<Vec2> FreeCorner() const;
    // Whether it still ends earlier than without a banner.
    bool EndAboveFoot(ScrollView& list) const;

    std::optional<Vec2> corner; // from the node's upper left
    Vec2 size{760, 132};        // the banner's
    std::optional<Vec2> wideCorner;
    std::optional<Vec2> wideSize;
    float footHeight = 0; // by which the lists end earlier
    bool listsEndEarly = false;
};

} // namespace vistrel

#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// On the node of a page below its bars: where the banner of a finished task rests. That is a corner in which there is
// nothing to read or to touch. A page without one moves down for as long as the banner is up.
class TaskTipRoom : public Component {
public:
    float width = 620; // the banner's

    // The banner's upper left.
    Vec2 WorldCorner() const;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    template <class F> friend void Describe(F& f, TaskTipRoom& r) {
        f("width", r.width);
        f("corner", r.corner);
        f("wideCorner", r.wideCorner);
    }

private:
    std::optional<Vec2> FreeCorner() const;
    void SetHeight(float newHeight);

    std::optional<Vec2> corner; // from the node's upper left
    std::optional<Vec2> wideCorner;
    float height = 0; // by which the page has moved down
};

} // namespace vistrel

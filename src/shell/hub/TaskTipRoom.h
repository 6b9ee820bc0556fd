#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// On the node of a page below its bars: where the banner of a finished task rests. That is a corner in which there is
// nothing to read or to touch. A page without one moves down for as long as the banner is up.
class TaskTipRoom : public Component {
public:
    // The banner's upper left.
    Vec2 WorldCorner() const;
    // None: as narrow as it is elsewhere.
    std::optional<float> BannerWidth() const;

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    template <class F> friend void Describe(F& f, TaskTipRoom& r) {
        f("corner", r.corner);
        f("wideCorner", r.wideCorner);
        f("wideWidth", r.wideWidth);
    }

private:
    std::optional<Vec2> FreeCorner() const;
    void SetHeight(float newHeight);

    std::optional<Vec2> corner; // from the node's upper left
    std::optional<Vec2> wideCorner;
    std::optional<float> wideWidth;
    float height = 0; // by which the page has moved down
};

} // namespace vistrel

#pragma once

#include "engine/base/Math.h"
#include "engine/motion/Routine.h"
#include "engine/scene/Component.h"

namespace vistrel {

// The stars of a result, which slam into their places one by one. Each child of its node is one place.
class ResultStars : public Component {
public:
    // The panel shakes under each star.
    Routine Play(int starCount, Node& panel);
    // In world units.
    Vec2 PlaceOf(int index) const;

private:
    void Drop(int index, Node& panel);
};

} // namespace vistrel

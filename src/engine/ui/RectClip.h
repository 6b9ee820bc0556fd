#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// What is below its node is drawn, and takes taps, only inside the upright rectangle around that node.
class RectClip : public Component {
public:
    RectClip() : Component(Role::RectClip) {}

    Insets padding; // negative widens the rectangle

    template <class F> friend void Describe(F& f, RectClip& r) { f("padding", r.padding); }
};

} // namespace vistrel

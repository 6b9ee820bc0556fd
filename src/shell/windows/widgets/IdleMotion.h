#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// Keeps a decoration alive without any code: it turns, floats up and down, or breathes. Each adds to whatever else
// moves the node.
class IdleMotion : public Component {
public:
    float spin = 0;   // degrees a second, anticlockwise
    float bob = 0;    // units to either side
    float pulse = 0;  // share of its scale to either side
    float period = 2; // seconds
    float phase = 0;  // share of the period

    void Update() override;

    template <class F> friend void Describe(F& f, IdleMotion& r) {
        f("spin", r.spin);
        f("bob", r.bob);
        f("pulse", r.pulse);
        f("period", r.period);
        f("phase", r.phase);
    }

private:
    float wave = 0; // what has been applied, from -1 to 1
};

} // namespace vistrel

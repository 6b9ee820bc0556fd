#pragma once

#include "engine/scene/Node.h"

namespace vistrel {

// Keeps a decoration alive without any code: it turns, floats up and down, or breathes. Each adds to whatever else
// moves the node. Some seconds after the last input it comes to rest, so that a menu left alone has nothing to draw.
class IdleMotion : public Component {
public:
    float spin = 0;   // degrees a second, anticlockwise
    float bob = 0;    // units to either side
    float pulse = 0;  // share of its scale to either side
    float period = 2; // seconds
    float phase = 0;  // share of the period
    // Never rests: for what tells that something is under way, or where to tap.
    bool ceaseless = false;

    void OnEnable() override;
    void Update() override;

    template <class F> friend void Describe(F& f, IdleMotion& r) {
        f("spin", r.spin);
        f("bob", r.bob);
        f("pulse", r.pulse);
        f("period", r.period);
        f("phase", r.phase);
        f("ceaseless", r.ceaseless);
    }

private:
    bool IsTired() const;

    double shownAt = 0;
    float strength = 1; // 0: at rest
    float wave = 0;     // what has been applied, from -1 to 1
};

} // namespace vistrel

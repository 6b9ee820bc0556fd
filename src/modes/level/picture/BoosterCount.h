#pragma once

#include "engine/scene/Component.h"

namespace vistrel {

// The badge on a booster's button: how many there are, a plus when there is none, or the sign for no limit.
class BoosterCount : public Component {
public:
    std::string times = "x"; // before the number

    void Show(int count, bool unlimited = false);

    template <class F> friend void Describe(F& f, BoosterCount& r) { f("times", r.times); }
};

} // namespace vistrel

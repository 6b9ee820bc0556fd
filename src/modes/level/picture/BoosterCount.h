#pragma once

#include "engine/scene/Component.h"

namespace vistrel {

// The badge on a booster's button: how many there are, a plus when there is none, or the sign for no limit.
class BoosterCount : public Component {
public:
    void Show(int count, bool unlimited = false);
};

} // namespace vistrel

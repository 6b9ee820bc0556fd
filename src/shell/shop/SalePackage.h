#pragma once

#include "engine/scene/Component.h"

namespace vistrel {

// The button of the timed sale, which counts down and goes with it.
class SalePackage : public Component {
public:
    void Check(bool forceClose);

    void Wake() override;
    void Update() override { Check(false); }
};

} // namespace vistrel

#pragma once

#include "engine/ui/Button.h"

namespace vistrel {

// All buttons together: their clicks, for the click sound, and how they come back from under the finger.
struct Button::Any : Single<Any> {
    Signal<const Button&> onClick;
    std::optional<Curve> rebound; // none: Ease::OutElastic
};

} // namespace vistrel

#pragma once

#include "engine/scene/Node.h"

namespace vistrel::stories {

// Spares: nothing in the game uses it.

// For templates: a badge that shrinks and grows for as long as it is shown.
class RedDotEffect : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;
};

} // namespace vistrel::stories

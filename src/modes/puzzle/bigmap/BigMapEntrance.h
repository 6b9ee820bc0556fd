#pragma once

#include "engine/scene/Component.h"

namespace vistrel {

// On a button of the menu, which then opens the first classic big map; the later ones follow from its outcome. It is
// shown with the other side modes.
class BigMapEntrance : public Component {
public:
    void Wake() override;
};

} // namespace vistrel

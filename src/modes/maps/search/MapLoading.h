#pragma once

#include "engine/motion/Tween.h"
#include "modes/maps/shell/UIBase1.h"

namespace vistrel::maps {

// The panel that covers a map while it loads. Its bar creeps almost to the end and waits there, for ever when the map
// cannot be had.
class MapLoading : public UIBase1 {
public:
    // Also shows the panel.
    void ResetBar(std::string_view tipKey);
    void BarToMax(Action onFull);
    // Drops the action of BarToMax.
    void Hide();

private:
    Tween filling;
};

using AILoading = MapLoading;
using BWLoading = MapLoading;

} // namespace vistrel::maps

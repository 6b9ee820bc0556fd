#pragma once

#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"

namespace vistrel {

// Ends the guide that is running, if there is one, without its completion action.
inline void EndGuide() {
    if (UITutorialWindow* guide = GameCenterController::I().TutorialWindow())
        guide->DestoryWindow();
}

} // namespace vistrel

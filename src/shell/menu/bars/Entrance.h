#pragma once

#include "engine/ui/Button.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

// A button of the menu that leads to a window.
class Entrance {
public:
    // Without an action, a tap shows the window.
    void Bind(Owner owner, Button* entranceButton, WindowID windowID, Action open = {}) {
        button = entranceButton;
        button->onClick.Add(
            std::move(owner), open ? open : [windowID] { UICenterMasterManager::I().ShowWindow(windowID); });
    }

    // Shows or hides it, and answers which.
    bool Offer(bool wanted = true) const {
        button->SetNodeActive(wanted);
        return wanted;
    }
    void ShowRedDot(bool show) const { button->GetNode().Child("RedDot")->SetActive(show); }

    Button* button = nullptr;
};

} // namespace vistrel

#pragma once

#include "engine/ui/Button.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

// A button of the menu that leads to a window. It is there only when the game has that window.
class Entrance {
public:
    // Without an action, a tap shows the window.
    void Bind(Owner owner, Button* entranceButton, WindowID windowID, Action open = {}) {
        button = entranceButton;
        window = windowID;
        button->onClick.Add(
            std::move(owner), open ? open : [windowID] { UICenterMasterManager::I().ShowWindow(windowID); });
    }

    bool LeadsAnywhere() const { return UICenterMasterManager::I().HasWindowClass(window); }
    // Whether it is shown now.
    bool Offer(bool wanted = true) const {
        button->SetNodeActive(wanted && LeadsAnywhere());
        return button->GetNode().IsActiveSelf();
    }
    void ShowRedDot(bool show) const { button->GetNode().Child("RedDot")->SetActive(show && LeadsAnywhere()); }

    Button* button = nullptr;

private:
    WindowID window = WindowID_Invaild;
};

} // namespace vistrel

#pragma once

#include "engine/base/Signal.h"
#include "menu/MenuPanels.h"
#include "player/RedDotHelper.h"

namespace vistrel {

// A button for each family of modes, with its lock and its red dot.
class MenuBottomBar : public Component,
                      public MMEventListener<RedDotHelper::RedDotEvent>,
                      public MMEventListener<ReddotEvent> {
public:
    // Also for a locked one.
    Signal<ModeFamily> onChosen;

    void Select(ModeFamily family);
    // And the dots, which depend on them.
    void RefreshLocks();
    void ShowFindModeHint(bool show);
    Node& ButtonOf(ModeFamily family) const { return *buttons[static_cast<int>(family)]; }

    void Wake() override;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;
    void OnMMEvent(const ReddotEvent& event) override;

private:
    void RefreshRedDot(ModeFamily family);

    std::vector<Node*> buttons; // by ModeFamily
    Node* m_RightTipDialog = nullptr;
};

} // namespace vistrel

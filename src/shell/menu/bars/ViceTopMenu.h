#pragma once

#include "engine/base/Signal.h"
#include "shell/menu/MenuPanels.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

// The tabs that switch between the modes of one family. It is hidden while there is nothing to choose.
class ViceTopMenu : public Component, public MMEventListener<ReddotEvent> {
public:
    // With the PanelID, also for a locked one.
    Signal<int> onChosen;

    void Select(int panelID);
    void Refresh();
    // 0 while it is hidden.
    float Height() const;

    void Wake() override;
    void OnMMEvent(const ReddotEvent& event) override;

private:
    Node& TabOf(const PanelRow& row);

    Node* m_Tab = nullptr; // the pattern
    int selected = PanelID::None;
};

} // namespace vistrel

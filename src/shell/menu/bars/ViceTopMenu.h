#pragma once

#include "engine/base/Signal.h"
#include "host/MessageCallback.h"
#include "shell/menu/MenuPanels.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

// The tabs that switch between the modes of one family. Beside decode, the host may ask for a tab that leads to its
// other games. The bar is hidden while there is nothing to choose.
class ViceTopMenu : public Component, public MMEventListener<ReddotEvent>, public IMessageCallback {
public:
    // With the PanelID, also for a locked one.
    Signal<int> onChosen;
    // The host has added or removed its tab.
    Signal<> onResized;

    void Select(int panelID);
    void Refresh();
    // 0 while it is hidden.
    float Height() const;
    // For a guide to point at; null while that panel has no tab.
    Node* FindTab(int panelID) const;

    void Wake() override;
    void Update() override;
    void OnMMEvent(const ReddotEvent& event) override;
    void OnMessageReceived(const Message& msg) override;

    // Spares: nothing in the game calls these.

    // True until the preference "FindCatRedDotSaveKey" exists. The cats' tab shows no dot for it.
    static bool FirstEnterBlackWhite();

private:
    Node& TabOf(const PanelRow& row);

    Node* m_Tab = nullptr; // the pattern
    Node* m_MoreGameTopBtn = nullptr;
    bool showsMoreGame = false;
    int selected = PanelID::None;
    float fittedWidth = 0;
};

} // namespace vistrel

#pragma once

#include "engine/base/Signal.h"
#include "shell/menu/MenuPanels.h"
#include "shell/player/RedDotHelper.h"

namespace vistrel {

struct PetMoodEmptyEvent;

// A button for each family of modes, with its lock and its red dot.
class MenuBottomBar : public Component,
                      public MMEventListener<RedDotHelper::RedDotEvent>,
                      public MMEventListener<PetMoodEmptyEvent> {
public:
    // Also for a locked one.
    Signal<ModeFamily> onChosen;

    void Select(ModeFamily family);
    // The mode that the player has begun with stands first: decode or the find modes.
    void RefreshModeSequence();
    // And the dots that depend on them.
    void RefreshLocks();
    void ShowFindModeHint(bool show);
    // How much room it takes above the bar.
    float FindModeHintHeight() const;
    Node& ButtonOf(ModeFamily family) const { return *buttons[static_cast<int>(family)]; }

    void Wake() override;
    void OnMMEvent(const RedDotHelper::RedDotEvent& event) override;
    void OnMMEvent(const PetMoodEmptyEvent&) override;

private:
    void RefreshRedDot(ModeFamily family);

    std::vector<Node*> buttons; // by ModeFamily
    ModeFamily selectedFamily = ModeFamily::Decode;
    Node* m_HintShelf = nullptr;
    Node* m_RightTipDialog = nullptr;
};

} // namespace vistrel

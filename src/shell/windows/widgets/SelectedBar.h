#pragma once

#include "engine/ui/Button.h"

namespace vistrel {

// One star of a SelectedBar. Its child "Lit" shows while it is selected.
class SelectedBtn : public Button {
public:
    void SetLit(bool lit) { Child("Lit")->SetActive(lit); }
};

// A row of stars with which the player gives a mark, as in "Parts/SelectedBar".
class SelectedBar : public Component {
public:
    // Numbers the buttons below it from 0. The action runs on every change.
    void Init(Owner owner, Action onChange);
    // Lights all up to that number; -1 for none.
    void ChangeState(int index);
    // How many are lit.
    int Selected() const { return selected; }

private:
    std::vector<SelectedBtn*> m_Buttons;
    Signal<> onChanged;
    int selected = 0;
};

} // namespace vistrel

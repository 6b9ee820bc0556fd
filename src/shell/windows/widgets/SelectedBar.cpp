#include "shell/windows/widgets/SelectedBar.h"

namespace vistrel {

void SelectedBar::Init(Owner owner, Action onChange) {
    onChanged.Clear();
    if (onChange)
        onChanged.Add(std::move(owner), std::move(onChange));
    m_Buttons = GetNode().GetAll<SelectedBtn>();
    for (int i = 0; i < std::ssize(m_Buttons); ++i) {
        m_Buttons[i]->onClick.Remove(this);
        m_Buttons[i]->onClick.Add(this, [this, i] { ChangeState(i); });
    }
}

void SelectedBar::ChangeState(int index) {
    selected = index + 1;
    for (int i = 0; i < std::ssize(m_Buttons); ++i)
        m_Buttons[i]->SetLit(i <= index);
    onChanged.Emit();
}

} // namespace vistrel

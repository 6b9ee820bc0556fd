#include "shell/menu/unlock/UnlockPopup.h"

#include "engine/ui/Button.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/Curves.h"

namespace vistrel {
namespace {

constexpr float growSeconds = 1;

} // namespace

void UnlockPopup::InitWindowOnAwake() {
    m_Text = Child<Label>("Container/Text");
    m_ModeIcon = Child<Image>("Container/Scene/ModeIcon");
    Child<Button>("Container/Later")->onClick.Add(this, [this] { CloseWindow(); });
    Child<Button>("Container/Goto")->onClick.Add(this, [this] { GotoBtnOnClick(); });
}

void UnlockPopup::EnterAnimation(Action onComplete) {
    m_ContainerRect->SetScale(0);
    tween::Scale(*m_ContainerRect, 1, growSeconds)
        .SetEase(Curves::I().WindowEnterCurve)
        .SetUnscaled()
        .OnComplete(std::move(onComplete));
}

void UnlockPopup::OpenTargetPanel(int panelID) {
    if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->GotoTargetPanel(panelID);
}

} // namespace vistrel

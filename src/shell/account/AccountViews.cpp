#include "shell/account/AccountViews.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/WindowRoles.h"
#include "shell/windows/Curves.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"

namespace vistrel {

void NoticePanel::Wake() {
    m_InformBG = Child("Body");
    m_InformText = Child<Label>("Body/Text");
    Child<Button>("")->onClick.Add(this, [this] { stay.Complete(); });
}

void NoticePanel::Show(std::string_view key) {
    constexpr float growSeconds = 0.3f;
    constexpr float duration = 3;
    const std::string text = GameUtility::GetText(key);
    SetNodeActive(true);
    m_InformText->SetText(text);
    m_InformBG->SetScale(0);
    tween::KillAll(*m_InformBG);
    tween::Scale(*m_InformBG, 1, growSeconds).SetEase(Curves::I().WindowEnterCurve);
    stay.Kill();
    stay = tween::Delay(this, duration, {}).OnComplete([this] { SetNodeActive(false); });
}

Routine ShowWaitingText(Label& label, std::string text, float secondsPerDot) {
    for (int dots = 0;; dots = (dots + 1) % 4) {
        label.SetText(text + std::string(dots, '.'));
        co_await Seconds{secondsPerDot};
    }
}

void SetUsable(Button& button, bool usable) {
    button.interactable = usable;
    button.GetNode().Child<Image>("")->grey = !usable;
}

void SetProfileTransparent(WindowID profile, bool transparent, float delay) {
    if (UIWindowBase* window = UICenterMasterManager::I().GetGameWindow(profile))
        window->TransparencyWindow(transparent, delay);
}

IAccountMenu* FindAccountMenu() {
    return dynamic_cast<IAccountMenu*>(UICenterMasterManager::I().GetGameWindow(WindowID_Menu));
}

} // namespace vistrel

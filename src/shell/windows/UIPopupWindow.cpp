#include "shell/windows/UIPopupWindow.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "shell/windows/Curves.h"

namespace vistrel {
namespace {

constexpr float dimSeconds = 0.25f;

float ScreenHeight() {
    return Screen::I().CanvasSize().y;
}

} // namespace

void UIPopupWindow::Wake() {
    m_Backdrop = Child<Graphic>("Backdrop");
    m_ContainerRect = Child("Container");
    lockY = m_ContainerRect->Position().y;
    backdropAlpha = m_Backdrop->color.a;
    if (m_ContainerRect->Find("Close"))
        m_ContainerRect->Child<Button>("Close")->onClick.Add(this, [this] { CloseWindow(); });
    UIWindowBase::Wake();
}

void UIPopupWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    hideAction.reset();
    EnterAnimation([this] { OnEntered(); });
}

void UIPopupWindow::CloseWith(Action choice) {
    if (!IsShown() || IsClosing())
        return;
    hideAction = std::move(choice);
    CloseWindow();
}

void UIPopupWindow::HideWindow(Action onComplete) {
    Lock();
    QuitAnimation([this, onComplete] {
        const Action choice = hideAction ? *hideAction : DefaultChoice();
        UIWindowBase::HideWindow([onComplete, choice] {
            Invoke(onComplete);
            Invoke(choice);
        });
    });
    if (!hideAction)
        OnDismissed();
}

void UIPopupWindow::HideWindowDirectly() {
    ResetAnimation();
    UIWindowBase::HideWindowDirectly();
}

void UIPopupWindow::EnterAnimation(Action onComplete) {
    slide.Kill();
    m_ContainerRect->SetY(ScreenHeight());
    m_Backdrop->SetAlpha(0);
    slide = tween::Sequence(this)
                .Append(tween::MoveY(*m_ContainerRect, lockY, enterSeconds).SetEase(Curves::I().WindowEnterCurve))
                .Join(tween::Fade(*m_Backdrop, backdropAlpha, dimSeconds))
                .SetUnscaled()
                .OnComplete(std::move(onComplete));
}

void UIPopupWindow::QuitAnimation(Action onComplete) {
    slide.Kill();
    slide =
        tween::Sequence(this)
            .Append(tween::MoveY(*m_ContainerRect, -ScreenHeight(), exitSeconds).SetEase(Curves::I().WindowExitCurve))
            .Insert(exitSeconds - dimSeconds, tween::Fade(*m_Backdrop, 0, dimSeconds).SetEase(Ease::InQuad))
            .SetUnscaled()
            .OnComplete(std::move(onComplete));
}

void UIPopupWindow::ResetAnimation() {
    slide.Kill();
    m_ContainerRect->SetY(lockY);
    m_Backdrop->SetAlpha(backdropAlpha);
}

} // namespace vistrel

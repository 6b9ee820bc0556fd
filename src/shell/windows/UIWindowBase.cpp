#include "shell/windows/UIWindowBase.h"

#include "core/base/ClickGate.h"
#include "core/base/Events.h"
#include "core/reports/AdjustHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {

void UIWindowBase::Wake() {
    EventRegister::MMEventStartListening<WindowEvent>(this);
    static_cast<WindowTraits&>(*this) = InitWindowCoreData();
    InitWindowOnAwake();
}

void UIWindowBase::OnMMEvent(const WindowEvent& event) {
    if (IsRunning() && event.id == windowID)
        HandleWindowEvent(event.eventId);
}

void UIWindowBase::ShowWindow(const WindowContext&) {
    isLocked = false;
    isShown = true;
    WatchAD = false;
    PageName = WindowName(windowID);
    GetNode().GetOrAdd<CanvasGroup>().interactable = true;
    SetNodeActive(true);
    if (manager)
        manager->OnWindowShown(*this);
    if (PageType != 0)
        AdjustHelper::SendPageOpenEvent(PageName, PageType);
}

void UIWindowBase::CloseWindow() {
    if (manager) {
        if (isShown)
            manager->CloseWindow(windowID);
    } else if (isShown && !isLocked) {
        Lock();
        HideWindow({});
    }
}

Button* UIWindowBase::OnClick(std::string_view field, Action handler) {
    Button* button = GetNode().FindField(field) ? Field<Button>(field) : Child<Button>(field);
    button->onClick.Add(this, std::move(handler));
    return button;
}

Button* UIWindowBase::OnGatedClick(std::string_view field, Action handler) {
    return OnClick(field, [handler = std::move(handler)] {
        if (ClickGate::I().Pass())
            handler();
    });
}

void UIWindowBase::Lock() {
    isLocked = true;
    GetNode().GetOrAdd<CanvasGroup>().interactable = false;
}

void UIWindowBase::HideWindow(Action onComplete) {
    Hide(onComplete);
}

void UIWindowBase::HideWindowDirectly() {
    Hide({});
}

// The window has left the manager's table before the action runs, so that the action may open its id afresh.
void UIWindowBase::Hide(const Action& onComplete) {
    Conceal();
    if (!KeepWhenHidden())
        Guarded("DestroyWindow", [this] { DestroyWindow(); });
    if (onComplete)
        Guarded("HideWindow", onComplete);
    if (manager)
        manager->RunAfterClose(windowID);
}

void UIWindowBase::Conceal() {
    const bool wasShown = std::exchange(isShown, false);
    isLocked = false;
    SetNodeActive(false);
    if (manager)
        manager->OnWindowHidden(*this);
    if (wasShown && PageType != 0)
        Guarded("HideWindow", [this] { AdjustHelper::SendPageClosedEvent(PageName, PageType); });
}

void UIWindowBase::DestroyWindow() {
    if (std::exchange(isDestroyed, true))
        return;
    const bool wasClosing = isLocked;
    Guarded("BeforeDestroyWindow", [this] { BeforeDestroyWindow(); });
    Conceal();
    GetNode().Destroy();
    if (!manager)
        return;
    manager->OnWindowDestroyed(*this);
    if (wasClosing)
        manager->RunAfterClose(windowID);
}

void UIWindowBase::TransparencyWindow(bool transparent, float delay) {
    pendingTransparency.Kill();
    if (delay > 0)
        pendingTransparency = tween::Delay(this, delay, [this, transparent] { SetTransparent(transparent); });
    else
        SetTransparent(transparent);
}

void UIWindowBase::SetTransparent(bool transparent) {
    CanvasGroup& group = GetNode().GetOrAdd<CanvasGroup>();
    group.alpha = transparent ? 0 : 1;
    group.blocksTaps = !transparent;
}

bool UIWindowBase::Guarded(std::string_view method, const Action& step) const {
    try {
        step();
        return true;
    } catch (const std::exception& failure) {
        Log::Error("Vexel:", WindowName(windowID), ":", method, ":", failure.what());
        return false;
    }
}

} // namespace vistrel

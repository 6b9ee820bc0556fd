#include "shell/windows/UIManagerBase.h"
#include "shell/windows/UIWindowBase.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

bool UIManagerBase::IsControlled(WindowID id) {
    constexpr WindowID unused{37};
    return FindWindowRow(id) || (id > WindowID_Invaild && id <= WindowID_Debug && id != unused);
}

bool UIManagerBase::CheckControl(WindowID id) {
    if (!IsControlled(id))
        Log::Error("## Current UI Manager has no control power of ", WindowName(id));
    return IsControlled(id);
}

UIWindowBase* UIManagerBase::GetGameWindow(WindowID id) const {
    const auto found = madeWindows.find(id);
    return found == madeWindows.end() ? nullptr : found->second.Get();
}

UIWindowBase* UIManagerBase::ShownWindow(WindowID id) const {
    return std::ranges::count(shownWindows, id) > 0 ? GetGameWindow(id) : nullptr;
}

bool UIManagerBase::HasWindowShown(WindowID id) const {
    return ShownWindow(id) != nullptr;
}

std::vector<Ref<UIWindowBase>> UIManagerBase::ShownWindows() const {
    std::vector<Ref<UIWindowBase>> windows;
    for (const WindowID id : shownWindows)
        if (UIWindowBase* window = GetGameWindow(id))
            windows.emplace_back(window);
    return windows;
}

void UIManagerBase::ForceHide(UIWindowBase& window) {
    if (!window.Guarded("HideWindowDirectly", [&] { window.HideWindowDirectly(); }))
        window.UIWindowBase::HideWindowDirectly();
}

void UIManagerBase::HideWindowDirectly(WindowID id) {
    if (UIWindowBase* window = ShownWindow(id))
        ForceHide(*window);
}

void UIManagerBase::HideAllShownWindow(bool includeFixed) {
    for (const Ref<UIWindowBase>& window : ShownWindows())
        if (window && (includeFixed || !window->windowData.fixedWindow))
            HideWindowDirectly(window->ID());
}

void UIManagerBase::DestroyWindow(WindowID id) {
    UIWindowBase* window = GetGameWindow(id);
    if (window && !window->Guarded("DestroyWindow", [&] { window->DestroyWindow(); }))
        window->UIWindowBase::DestroyWindow();
}

void UIManagerBase::RefreshText() {
    for (const auto& entry : std::map(madeWindows))
        if (UIWindowBase* window = GetGameWindow(entry.first))
            window->Guarded("RefreshText", [&] { window->RefreshText(); });
}

} // namespace vistrel

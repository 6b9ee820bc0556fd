#pragma once

#include "engine/base/Ref.h"
#include "shell/windows/WindowData.h"

#include <map>
#include <vector>

namespace vistrel {

class UIWindowBase;

// Knows which windows are made and which are shown, and does what needs no more than that.
class UIManagerBase {
public:
    static bool IsControlled(WindowID id);

    bool HasWindowShown(WindowID id) const;
    // In the order of their showing.
    std::vector<Ref<UIWindowBase>> ShownWindows() const;

    // The window when it is made, shown or hidden; else null. Keep it in a Ref.
    UIWindowBase* GetGameWindow(WindowID id) const;
    // T may also be an interface.
    template <class T> T* GetGameWindowScript(WindowID id) const { return dynamic_cast<T*>(GetGameWindow(id)); }

    // At once, without animation.
    void HideWindowDirectly(WindowID id);
    void CloseWindowDirectly(WindowID id) { HideWindowDirectly(id); }
    void HideAllShownWindow(bool includeFixed);
    void DestroyWindow(WindowID id);

    // Of every window that is made.
    void RefreshText();

protected:
    ~UIManagerBase() = default;

    // Logs an id that is not controlled.
    static bool CheckControl(WindowID id);
    // Hides it even when its own hide fails.
    static void ForceHide(UIWindowBase& window);

    UIWindowBase* ShownWindow(WindowID id) const;

    std::map<WindowID, Ref<UIWindowBase>> madeWindows;
    std::vector<WindowID> shownWindows;
};

} // namespace vistrel

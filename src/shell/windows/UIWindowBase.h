#pragma once

#include "core/base/MMEventManager.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

class Button;
class UICenterMasterManager;
struct WindowEvent;

// The base of every window. The manager makes the window's template, named after its class, and then adds the class
// to the template's root, so everything below has woken by the time that the window does.
class UIWindowBase : public Component, public MMEventListener<WindowEvent>, public WindowTraits {
public:
    std::string PageName;
    std::function<bool()> returnPreLogic; // answers the back key in front; true: it was handled
    bool WatchAD = false;                 // a rewarded video has been asked for since the show

    // A window that needs a record hides this with its own, for `--window` and the test of all windows.
    static WindowContext SampleContext() { return {}; }

    WindowID ID() const { return windowID; }
    // From the show until the hide has run, so also while it is closing.
    bool IsShown() const { return isShown; }
    // Its exit animation runs: it takes no taps and cannot be closed again.
    bool IsClosing() const { return isLocked; }

    // Others go through the manager. Overrides call the base: ShowWindow first, the two hides last.
    virtual void ShowWindow(const WindowContext& context);
    // In place of ShowWindow, when it is asked for while it is shown.
    virtual void UpdataWindow(const WindowContext&) {}
    // Hides it, destroys it unless it is kept, and then runs the action.
    virtual void HideWindow(Action onComplete);
    virtual void HideWindowDirectly();
    virtual void DestroyWindow();
    // After it was made, and when a show asks for it.
    virtual void ResetWindow() {}
    // After a change of language.
    virtual void RefreshText() {}
    // One that is still coming in is in its place from here on.
    virtual void EndEntrance() {}
    // A transparent window takes no taps. A later call cancels one that is still waiting.
    virtual void TransparencyWindow(bool transparent, float delay = 0);

    // Closes it the ordinary way, with its exit animation.
    void CloseWindow();

    void OnMMEvent(const WindowEvent& event) override;
    void Wake() override;

protected:
    // These two run once each, in this order, when the window wakes.
    virtual WindowTraits InitWindowCoreData() const { return {}; }
    virtual void InitWindowOnAwake() {}

    virtual bool KeepWhenHidden() const { return false; }
    virtual void BeforeDestroyWindow() {}
    virtual void HandleWindowEvent(int /*eventId*/) {}

    // Binds the button with that field name, or else at that path, for InitWindowOnAwake. Throws when there is none.
    Button* OnClick(std::string_view field, Action handler);
    // The same, behind the click gate: a tap is ignored for a moment after any other gated one.
    Button* OnGatedClick(std::string_view field, Action handler);

    // For an exit animation: from here on the window is closing.
    void Lock();
    // Runs a handler that may fail. False, and logged with the window's name and the method's, when it threw.
    bool Guarded(std::string_view method, const Action& step) const;

    WindowID windowID{};

private:
    friend class UICenterMasterManager;
    friend class UIManagerBase;

    void Hide(const Action& onComplete);
    void Conceal();
    void SetTransparent(bool transparent);

    Ref<UICenterMasterManager> manager; // none for an overlay that only looks like a window
    Tween pendingTransparency;
    bool isShown = false;
    bool isLocked = false;
    bool isDestroyed = false;
};

// Animations that a window runs itself. Each ends by calling its action.
class IWindowAnimation {
public:
    virtual void EnterAnimation(Action onComplete) = 0;
    virtual void QuitAnimation(Action onComplete) = 0;
    virtual void ResetAnimation() {}

protected:
    ~IWindowAnimation() = default;
};

// A window in which a level is played.
class ILevelWindow {
public:
    virtual void Pause() = 0;
    virtual void SkipIncentiveADOnce() = 0;
    // Whether it goes on behind other windows.
    virtual bool PlaysOnBehindWindows() const { return false; }

    // Runs once, after the next return to the menu.
    Action returnAddAction;

protected:
    ~ILevelWindow() = default;
};

// A window with a list of levels, which can scroll to the first one that is still to be played.
class IFirstItemList {
public:
    virtual void MoveToFirstItemPos() = 0;

protected:
    ~IFirstItemList() = default;
};

} // namespace vistrel

#pragma once

#include "core/base/ZuSingleton.h"
#include "engine/base/Signal.h"
#include "engine/motion/Tween.h"
#include "shell/windows/NavigationStack.h"
#include "shell/windows/UIManagerBase.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

// Opens and closes the game's windows, keeps them at their depths, and knows the way back for the back key.
// Its node is the canvas; it builds the three roots below it when it wakes.
class UICenterMasterManager : public ZuSingleton<UICenterMasterManager>, public UIManagerBase {
public:
    // A window that is shown already is only updated; one that is closing is shown anew once it has closed.
    void ShowWindow(WindowID id, const ShowWindowData& data);
    void ShowWindow(WindowID id, const WindowContext& context = {}) { ShowWindow(id, ShowWindowData{context}); }
    // Kill the result, or let the owner go, and nothing is shown.
    Tween ShowWindowDelay(float seconds, WindowID id, ShowWindowData data = {}, Owner owner = Owner::None());

    // The ordinary way to close: with the exit animation, and back to the window from which the player came.
    void CloseWindow(WindowID id);
    // With the exit animation, and nothing else. The action also runs when the window is not shown.
    void HideWindow(WindowID id, Action onComplete = {});
    // The back key: the front window answers it itself, or its close button is pressed, or without one it closes.
    void PopNavigationWindow();
    // The same for the panels of the museum's page, a map, a story or a case, which are no windows: the front one's
    // button is pressed. False when none is open.
    bool AnswerBackInPanels() const { return PressBackButton(GetNode()); }
    // The one that the player has to do with. Notices do not count. Null when none is shown.
    UIWindowBase* FrontWindow() const;
    // The one from which the next window gets its way back.
    WindowID CurrentWindow() const { return currentWindow; }

    // Pauses the level that is being played, if any.
    void PauseGame();
    void CloseTootip();
    void MoveToFirstItemPos_Chapter();
    void MoveToFirstItemPos_Menu();

    Node& CanvasTf() const { return GetNode(); }
    // What else is put under these two stays in front of their windows.
    Node& UINormalWindowRoot() const { return Root(UIWindowSite::Normal); }
    Node& UITopWidowRoot() const { return Root(UIWindowSite::Top); }

    // The node of the magnifier's spotlight: made when there is none, and brought to the front.
    Node& GlassToolItem();
    // Null when there is none.
    Node* FindGlassToolItem() const;

    // Before a window's own show, and after a hide.
    Signal<> onFrontChanged;
    // The depths have been sorted since the last show began.
    bool adjustWindowDepthOver = true;
    // A level window threw while it was being shown, and has been removed: somebody must bring the menu back.
    Signal<> onLevelFailed;

    // For tests: another class for that id, or one for an id that has none.
    void ReplaceWindowClass(WindowID id, WindowClass windowClass);

    void Wake() override;

private:
    friend class UIWindowBase;

    // Every show and hide of a window ends up here, also those that a window runs itself.
    void OnWindowShown(UIWindowBase& window);
    void OnWindowHidden(UIWindowBase& window);
    void OnWindowDestroyed(UIWindowBase& window);
    void RunAfterClose(WindowID id);

    static bool PressBackButton(const Node& within);
    Node& Root(UIWindowSite site) const { return *roots[static_cast<int>(site)]; }
    UIWindowBase* MakeWindow(WindowID id);
    void ApplyShowMode(const UIWindowBase& window);
    void Navigate(const UIWindowBase& window, WindowID from, const ShowWindowData& data);
    void Discard(UIWindowBase& window);
    void RunShow(UIWindowBase& window, const WindowContext& context);
    void StepBack(UIWindowBase& window);
    void BeginHide(UIWindowBase& window, Action onComplete);
    WindowID LastNavigationWindow() const;
    std::vector<Ref<UIWindowBase>> BackToFront() const;
    void SortDepths();
    void MoveToFirstItem(WindowID id);
    void RebuildWindows();

    Node* roots[3] = {};
    std::map<WindowID, WindowClass> classes;
    NavigationStack backSequence;
    WindowID currentWindow{};
    std::map<WindowID, WindowContext> lastContexts; // to bring a window back that was destroyed when it was hidden
    std::map<WindowID, std::vector<Action>> afterClose;
    Ref<Node> glassToolItem;
};
extern template class ZuSingleton<UICenterMasterManager>;

} // namespace vistrel

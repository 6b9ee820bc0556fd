#pragma once

#include "shell/windows/UIWindowBase.h"

namespace vistrel {

class Graphic;

// A window whose body drops in from above over a dim backdrop, and leaves downward. The player's choice runs once,
// after the window has gone. Its template uses "Parts/Popup", or has a "Backdrop" and a "Container" of its own; a
// button "Container/Close" closes it without a choice.
class UIPopupWindow : public UIWindowBase, public IWindowAnimation {
public:
    static constexpr float enterSeconds = 0.6f;
    static constexpr float exitSeconds = 0.4f;

    void Wake() override;
    void ShowWindow(const WindowContext& context) override;
    void HideWindow(Action onComplete) override;
    // No slide, and no choice is run.
    void HideWindowDirectly() override;
    void EndEntrance() override { slide.Complete(); }

    void EnterAnimation(Action onComplete) override;
    void QuitAnimation(Action onComplete) override;
    void ResetAnimation() override;

protected:
    // What a button calls. Only the first call counts.
    void CloseWith(Action choice);
    // What runs when it was closed without a choice: by its close button, the back key or somebody else.
    virtual Action DefaultChoice() { return {}; }
    // The same case, but at once, as it begins to leave.
    virtual void OnDismissed() {}
    // The body has come to rest.
    virtual void OnEntered() {}

    Node* m_ContainerRect = nullptr;

private:
    Graphic* m_Backdrop = nullptr;
    std::optional<Action> hideAction;
    Tween slide;
    float lockY = 0;
    float backdropAlpha = 0;
};

} // namespace vistrel

#pragma once

#include "shell/shop/PopInWindow.h"

namespace vistrel {

// The base of the windows that show one kind of present, which has been granted already. Their one button is
// "m_CloseBtn". Automatic popups wait while one is shown, unless it says otherwise.
class AcquireWindow : public PopInWindow {
public:
    void Wake() override;
    void ShowWindow(const WindowContext& context) override;
    void OnDisable() override;

protected:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1200, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    virtual void OnCloseButtonClick() { Finish(); }
    virtual bool HoldsPopups() const { return true; }
    // Closes the window and then runs the callback. No other way of closing runs it.
    void Finish();

    Action closeCallback;
};

} // namespace vistrel

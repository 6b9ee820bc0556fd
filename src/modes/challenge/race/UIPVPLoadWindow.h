#pragma once

#include "engine/motion/Routine.h"
#include "shell/windows/UIWindowBase.h"

namespace vistrel::challenge {

// Covers the screen while the race's pictures load, and then lets the opponents arrive one by one.
class UIPVPLoadWindow : public UIWindowBase {
public:
    static WindowContext SampleContext();

    // Begins to reveal the opponents.
    void Init();
    bool flag_complete = false;

    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = fullPage, .sortID = 1001, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    Routine Reveal();

    Node* loadingItems = nullptr;
    Action closeCallback;
};

} // namespace vistrel::challenge

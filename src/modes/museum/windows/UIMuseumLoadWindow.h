#pragma once

#include "shell/windows/UIWindowBase.h"

namespace vistrel {
class Image;
}

namespace vistrel::museum {

// Covers the screen while the museum is made ready.
class UIMuseumLoadWindow : public UIWindowBase {
public:
    void ShowWindow(const WindowContext& context) override;
    // From 0 to 1. A fifth of the bar is always filled.
    void SetProcess(float value);

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1001, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;

    Image* processRect = nullptr;
};

} // namespace vistrel::museum

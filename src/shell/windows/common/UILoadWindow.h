#pragma once

#include "shell/windows/UIWindowBase.h"

namespace vistrel {

class Button;
class Image;
class Label;

// Covers the screen while a level loads. Whoever shows it drives its bar and closes it.
class UILoadWindow : public UIWindowBase {
public:
    static WindowContext SampleContext();

    // From 0 to 1. The bar never looks empty: 0 fills a fifth of it.
    void SetProcess(float value);
    // Shows or hides the arrow of a caller that has a way out.
    void OfferWayOut(bool offer);

    void ShowWindow(const WindowContext& context) override;
    // The next level takes over a loading screen that is already up, and brings its own way out.
    void UpdataWindow(const WindowContext& context) override;
    void RefreshText() override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1001, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    bool KeepWhenHidden() const override { return true; }

    Image* m_Bar = nullptr;
    Image* m_Picture = nullptr;
    Label* m_Tip = nullptr;
    Button* m_Close = nullptr;
    int index = 1;
    Action closeCallback;
};

} // namespace vistrel

#pragma once

// The windows that announce what the capsule machine and the pets have given. It is the player's already.

#include "shell/windows/UIWindowBase.h"

namespace vistrel {
class Label;
}

namespace vistrel::museum {

// Has one button, which closes it.
class PetResultWindow : public UIWindowBase {
public:
    Button* GetCloseBtn() const { return m_CloseBtn; }

    void Wake() override;

protected:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1200}; }
    void BeforeDestroyWindow() override { Invoke(onCloseCallback); }

    Action onCloseCallback;

private:
    Button* m_CloseBtn = nullptr;
};

class UIAcquirePetWindow : public PetResultWindow {
public:
    static WindowContext SampleContext();
    Label* GetContinueText() const;

    void ShowWindow(const WindowContext& context) override;
};

class UIPetMoodGetGoldWindow : public PetResultWindow {
public:
    static WindowContext SampleContext();

    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 1200, .windowData = {.windowSite = UIWindowSite::Normal}};
    }
};

class UIPet2AcquireFoodWindow : public PetResultWindow {
public:
    static WindowContext SampleContext();
    Button* GetConfirmBtn() const { return GetCloseBtn(); }

    void ShowWindow(const WindowContext& context) override;
};

} // namespace vistrel::museum

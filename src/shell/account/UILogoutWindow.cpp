#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/Engine.h"
#include "engine/ui/Button.h"
#include "host/VexelAgent.h"
#include "shell/account/AccountViews.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {

// Erases all that the game has saved on this device, and ends the game. It has nothing to do with signing out.
class UILogoutWindow : public UIPopupWindow {
protected:
    void InitWindowOnAwake() override {
        confirmBtn = OnClick("Container/confirm", [] {
            ConfigurationManager::I().DeleteAllSavedInfo();
            VexelAgent::SendMessage(SystemDefine::Logout, 0);
            Engine::I().Quit();
        });
    }

    Button* confirmBtn = nullptr;
};

// The same with a button to cancel, and time to think.
class UILogoutIosWindow : public UILogoutWindow {
    void InitWindowOnAwake() override {
        constexpr float thinkingSeconds = 5;
        UILogoutWindow::InitWindowOnAwake();
        OnClick("m_CancelBtn", [this] { CloseWindow(); });
        SetUsable(*confirmBtn, false);
        tween::Delay(this, thinkingSeconds, [this] { SetUsable(*confirmBtn, true); });
    }
};

template WindowClass ClassOf<UILogoutWindow>();
template WindowClass ClassOf<UILogoutIosWindow>();

} // namespace vistrel

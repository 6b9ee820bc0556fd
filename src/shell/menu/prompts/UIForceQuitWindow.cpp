#include "engine/Engine.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

// Blocks the game, for example until it has been updated. Its only button ends the application.
class UIForceQuitWindow : public UIPopupWindow {
private:
    void InitWindowCoreData() override {
        sortID += 1000;
        windowData.showMode = UIWindowShowMode::HideOtherWindow;
        windowData.navigationMode = UIWindowNavigationMode::IgnoreNavigation;
        PageType = 3;
    }

    void InitWindowOnAwake() override {
        OnClick("quitBtn", [] { Engine::I().Quit(); });
        returnPreLogic = [] { return true; };
    }
};

template WindowClass ClassOf<UIForceQuitWindow>();

} // namespace vistrel

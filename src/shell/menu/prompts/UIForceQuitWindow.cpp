#include "engine/Engine.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

// Blocks the game, for example until it has been updated. Its only button ends the application.
class UIForceQuitWindow : public UIPopupWindow {
private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage,
                .sortID = 2000,
                .windowData = {.showMode = UIWindowShowMode::HideOtherWindow, .navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        OnClick("quitBtn", [] { Engine::I().Quit(); });
        returnPreLogic = [] { return true; };
    }
};

template WindowClass ClassOf<UIForceQuitWindow>();

} // namespace vistrel

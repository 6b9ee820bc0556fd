#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/unlock/UnlockModeUtils.h"
#include "shell/menu/unlock/UnlockPopup.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

// Tells that a find mode or the challenge has opened.
class UIUnlockModeTipWindow : public UnlockPopup {
public:
    static WindowContext SampleContext() {
        return UnlockModeTipContextData{.mode = PanelID::FindObj, .guideStr = GameUtility::GetText("ABTestUnlock_4")};
    }

    void ShowWindow(const WindowContext& context) override {
        UnlockPopup::ShowWindow(context);
        tip = context.Get<UnlockModeTipContextData>();
        m_Text->SetText(tip.guideStr);
        m_ModeIcon->SetSprite(tip.mode == PanelID::Challenge ? "menu/challenge" : "menu/find");
    }

    void QuitAnimation(Action onComplete) override { Invoke(onComplete); }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1999, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    Action DefaultChoice() override { return tip.onCloseCallback; }

    void GotoBtnOnClick() override {
        CloseWith([tip = tip] {
            GameCenterController::I().ReturnToMenuWindow();
            OpenTargetPanel(tip.mode);
            Invoke(tip.onCloseCallback);
        });
    }

    UnlockModeTipContextData tip;
};

template WindowClass ClassOf<UIUnlockModeTipWindow>();

} // namespace vistrel

#include "core/reports/AdjustHelper.h"
#include "engine/ui/Label.h"
#include "shell/hub/GameCenterController.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/menu/prompts/MenuContexts.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowData.h"
#include "shell/windows/WindowTable.h"

namespace vistrel {

// Invites the player to the museum.
class UIMuseumTipWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        const auto tip = context.As<MuseumTipContextData>();
        onCloseCallback = tip ? tip->onCloseCallback : Action();
    }

    void RefreshText() override {
        guideText->SetText(ReplaceAll(GameUtility::GetText("Museum_tip_guide"), "\\n", "\n"));
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1999}; }

    void InitWindowOnAwake() override {
        guideText = Child<Label>("Container/Text");
        OnClick("Container/Later", [this] { CloseWindow(); });
        OnClick("Container/Goto", [this] { OnGotoButtonClick(); });
        RefreshText();
    }

    void OnDismissed() override {
        AdjustHelper::SendMuseumBtnDepthReport("art_guide_later");
        Invoke(onCloseCallback);
    }

    void OnGotoButtonClick() {
        AdjustHelper::SendMuseumBtnDepthReport("art_guide_go");
        Invoke(onCloseCallback);
        GameCenterController::I().ReturnToMenuWindow();
        if (UIMenuWindow* menu = UIMenuWindow::Find())
            menu->GotoTargetPanel(PanelID::Museum);
    }

    Label* guideText = nullptr;
    Action onCloseCallback;
};

template WindowClass ClassOf<UIMuseumTipWindow>();

} // namespace vistrel

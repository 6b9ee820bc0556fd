#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {

// The message box: a title, a text and a button that closes it.
class UICommonTipWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() {
        return CommonTipWindowContextData{.titleStr = GameUtility::GetText("TipTitle"),
                                          .desStr = GameUtility::GetText("LoadTip_Find"),
                                          .btnStr = GameUtility::GetText("Confirm")};
    }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        const auto& tip = context.Get<CommonTipWindowContextData>();
        m_Title->SetText(tip.titleStr);
        m_Text->SetText(tip.desStr);
        m_ButtonText->SetText(tip.btnStr);
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.sortID = 1010}; }

    void InitWindowOnAwake() override {
        m_Title = Child<Label>("Container/Ribbon/Title");
        m_Text = Child<Label>("Container/Text");
        m_ButtonText = Child<Label>("Container/Confirm/Text");
        Child<Button>("Container/Confirm")->onClick.Add(this, [this] { CloseWindow(); });
    }

    Label* m_Title = nullptr;
    Label* m_Text = nullptr;
    Label* m_ButtonText = nullptr;
};

template WindowClass ClassOf<UICommonTipWindow>();

} // namespace vistrel

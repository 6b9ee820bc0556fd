#include "engine/ui/Label.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel {

// Asks a question that is answered with yes or no. The back key, which opens it, does not close it.
class UIConfirmWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return ConfirmContextData{.text = GameUtility::GetText("ExitGame")}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        question = context.Get<ConfirmContextData>();
        m_Text->SetText(question.text);
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.sortID = 2100, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        m_Text = Child<Label>("Container/Text");
        OnClick("Container/Confirm", [this] { CloseWith(question.confirmCallback); });
        OnClick("Container/Cancel", [this] { CloseWindow(); });
        returnPreLogic = [] { return true; };
    }

    Action DefaultChoice() override { return question.closeCallback; }

    Label* m_Text = nullptr;
    ConfirmContextData question;
};

template WindowClass ClassOf<UIConfirmWindow>();

} // namespace vistrel

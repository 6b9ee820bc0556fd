#include "host/text/TextKeySet.h"
#include "shell/account/AccountContexts.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {

// Says what an upload or a download will replace, and asks.
class UIAccountConfirmWindow : public UIPopupWindow {
public:
    using Context = AccountConfirmWindowContextData;

    static WindowContext SampleContext() { return Context{.type = Context::upload}; }

    void ShowWindow(const WindowContext& context) override {
        UIPopupWindow::ShowWindow(context);
        question = context.Get<Context>();
        m_Des2Text->SetActive(question.type == Context::upload);
        if (question.type == Context::upload || question.type == Context::download) {
            m_DesText->SetKey(question.type == Context::upload ? "Account_26" : "Account_24");
            m_ConfirmText->SetKey(question.type == Context::upload ? "Account_27" : "Account_25");
        }
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1005}; }

    void InitWindowOnAwake() override {
        m_DesText = Field<TextKeySet>("m_DesText");
        m_Des2Text = Field("m_Des2Text");
        m_ConfirmText = Field<TextKeySet>("m_ConfirmText");
        OnClick("m_ConfirmBtn", [this] { CloseWith(question.confirmAction); });
    }

    TextKeySet* m_DesText = nullptr;
    Node* m_Des2Text = nullptr;
    TextKeySet* m_ConfirmText = nullptr;
    Context question;
};

template WindowClass ClassOf<UIAccountConfirmWindow>();

} // namespace vistrel

#include "host/text/TextKeySet.h"
#include "shell/account/AccountContexts.h"
#include "shell/account/AccountManager.h"
#include "shell/account/AccountViews.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {
namespace {

const char* UploadQuestion() {
    return !AccountManager::HasSave()              ? "Account_FirstUpload"
           : AccountManager::IsSaveFromElsewhere() ? "Account_ReplaceOther"
                                                   : "Account_26";
}

} // namespace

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
            m_DesText->SetKey(question.type == Context::upload ? UploadQuestion() : "Account_24");
            m_ConfirmText->SetKey(question.type == Context::upload ? "Account_27" : "Account_25");
        }
        // It comes with the cloud's answer, and perhaps under a finger that still clicks on the button that asked.
        constexpr float seeingSeconds = 0.8f;
        SetUsable(*m_ConfirmBtn, false);
        tween::Delay(this, seeingSeconds, [this] { SetUsable(*m_ConfirmBtn, true); });
    }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1005}; }

    void InitWindowOnAwake() override {
        m_DesText = Field<TextKeySet>("m_DesText");
        m_Des2Text = Field("m_Des2Text");
        m_ConfirmText = Field<TextKeySet>("m_ConfirmText");
        m_ConfirmBtn = OnClick("m_ConfirmBtn", [this] { CloseWith(question.confirmAction); });
    }

    TextKeySet* m_DesText = nullptr;
    Node* m_Des2Text = nullptr;
    TextKeySet* m_ConfirmText = nullptr;
    Button* m_ConfirmBtn = nullptr;
    Context question;
};

template WindowClass ClassOf<UIAccountConfirmWindow>();

} // namespace vistrel

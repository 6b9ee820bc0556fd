// The two forms in which the player says that a hint did not help.

#include "core/base/Debuger.h"
#include "core/reports/FirebaseTapper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/data/Record.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {

// The older form shows the hint, and sends all that is known about it with one button.
class UITipsFeedBackWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return TipsFeedBackContextData{.tips = GameUtility::GetText("FindItem")}; }

    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override;
    void SubmitBtnOnClick();

    Label* m_TipText = nullptr;
    TipsFeedBackContextData hint;
};

void UITipsFeedBackWindow::InitWindowOnAwake() {
    m_TipText = Field<Label>("m_TipText");
    OnClick("m_SubmitBtn", [this] { SubmitBtnOnClick(); });
}

void UITipsFeedBackWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    hint = context.Get<TipsFeedBackContextData>();
    m_TipText->SetText(hint.tips);
}

void UITipsFeedBackWindow::SubmitBtnOnClick() {
    FirebaseTapper::FirebaseReport("tip_feedback", "key", ToJsonText(hint.msg));
    PlReportHelper::TipsFeedbackReport(hint.msg.tag, hint.msg.language);
    CloseWith(hint.submitCallback);
}

// The form with reasons. Of several ticked ones the last is reported, and the remark only goes to the log.
class UITipsFeedBack2Window : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return TipsFeedBackContextData{}; }

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override { m_OtherInput->placeholder = GameUtility::GetText("Feedback_tips_9"); }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override;
    void OptionValueChanged() const;
    void SubmitBtnOnClick();

    std::vector<Toggle*> m_OptionList;
    TextField* m_OtherInput = nullptr;
    Button* m_SubmitBtn = nullptr;
    TipsFeedBackContextData hint;
};

void UITipsFeedBack2Window::InitWindowOnAwake() {
    m_OptionList = Field("m_OptionList")->GetAll<Toggle>();
    for (Toggle* option : m_OptionList)
        option->onChanged.Add(this, [this](bool) { OptionValueChanged(); });
    m_OtherInput = Field<TextField>("m_OtherInput");
    m_SubmitBtn = Field<Button>("m_SubmitBtn");
    OnClick("m_SubmitBtn", [this] { SubmitBtnOnClick(); });
}

void UITipsFeedBack2Window::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    hint = context.Get<TipsFeedBackContextData>();
    OptionValueChanged();
    RefreshText();
}

void UITipsFeedBack2Window::OptionValueChanged() const {
    m_SubmitBtn->interactable = std::ranges::any_of(m_OptionList, &Toggle::IsOn);
    m_SubmitBtn->GetNode().Get<Image>()->grey = !m_SubmitBtn->interactable;
}

void UITipsFeedBack2Window::SubmitBtnOnClick() {
    const auto last = std::find_if(m_OptionList.rbegin(), m_OptionList.rend(), std::mem_fn(&Toggle::IsOn));
    const std::string reason = Format("feedback_{0:d2}", m_OptionList.rend() - last);
    Debuger::Log(Format("Vexel关卡提示反馈：问题ID：{0}  其他：{1}", reason, m_OtherInput->Text()));
    PlReportHelper::TipsFeedbackReport(hint.msg.tag, hint.msg.language, reason);
    CloseWith(hint.submitCallback);
}

template WindowClass ClassOf<UITipsFeedBackWindow>();
template WindowClass ClassOf<UITipsFeedBack2Window>();

} // namespace vistrel

// The prompts that ask one question, and hand the answer to the host.

#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "host/VexelAgent.h"
#include "shell/player/NotifyHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {

// Asks the player to allow notifications.
class UIOpenNotifyWindow : public UIPopupWindow {
public:
    static WindowContext SampleContext() { return OpenNotifyWindowContextData{.type = 1}; }

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override;

private:
    struct Occasion {
        const char* messageKey;
        const char* reportName; // the ids of the popup and its buttons are made of it
    };

    // By the type of the context, from 1.
    static constexpr Occasion occasions[] = {
        {"Message_tips_1", "reward"}, {"Message_tips_2", "level"}, {"Message_tips_3", "art"}};

    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1010}; }
    void InitWindowOnAwake() override;
    void ReportAndClose(std::string_view answer);

    Label* m_DesText = nullptr;
    const Occasion* occasion = nullptr;
};

void UIOpenNotifyWindow::InitWindowOnAwake() {
    m_DesText = Field<Label>("m_DesText");
    OnGatedClick("m_CloseBtn", [this] { ReportAndClose("_close"); });
    OnGatedClick("m_ConfirmBtn", [this] {
        VexelAgent::SendMessage(SystemDefine::OpenNotify, 0);
        ReportAndClose("_open");
    });
}

void UIOpenNotifyWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    const auto given = context.As<OpenNotifyWindowContextData>();
    if (!given)
        return HideWindowDirectly();
    occasion = given->type >= 1 && given->type <= std::ssize(occasions) ? &occasions[given->type - 1] : nullptr;
    NotifyHelper::AddNotifyOpenCheckTime();
    RefreshText();
    if (occasion)
        PlReportHelper::WindowShowReport(Concat("notice", occasion->reportName, "_popup"));
}

void UIOpenNotifyWindow::RefreshText() {
    m_DesText->SetText(GameUtility::GetText((occasion ? *occasion : occasions[0]).messageKey));
}

void UIOpenNotifyWindow::ReportAndClose(std::string_view answer) {
    if (occasion)
        PlReportHelper::BtnClickReport(Concat(occasion->reportName, answer));
    CloseWindow();
}

// The poll on which modes should get more levels.
class UIPushmoreWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void InitWindowOnAwake() override;
    Action DefaultChoice() override { return closeCallback; }
    void CheckSubmitState() const;
    void Submit();

    std::vector<Toggle*> modes; // each is named like its token in the settings
    Button* submitBtn = nullptr;
    Image* submitImg = nullptr;
    Action closeCallback;
};

void UIPushmoreWindow::InitWindowOnAwake() {
    for (const char* name : {"findObj", "findHide", "decode", "different"}) {
        modes.push_back(m_ContainerRect->Child<Toggle>(name));
        modes.back()->onChanged.Add(this, [this](bool) { CheckSubmitState(); });
    }
    submitBtn = Field<Button>("submitButton");
    submitImg = Field<Image>("submitButton");
    OnClick("submitButton", [this] { Submit(); });
}

void UIPushmoreWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    if (const auto given = context.As<PauseContextData>())
        closeCallback = given->closeCallback;
    CheckSubmitState();
}

void UIPushmoreWindow::CheckSubmitState() const {
    submitBtn->interactable = std::ranges::any_of(modes, &Toggle::IsOn);
    submitImg->grey = !submitBtn->interactable;
}

void UIPushmoreWindow::Submit() {
    for (const Toggle* mode : modes)
        if (mode->IsOn())
            AdjustHelper::SendOccasion("poll." + mode->GetNode().name);
    CloseWindow();
    GameUtility::ShowTip(GameUtility::GetText("FeedbackSuccess"));
}

// The rating window of the settings. It stays open, and never marks the game as rated.
class UICommentWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override { labelText->SetText(GameUtility::GetFormattedText("LoveSupport", "Vistrel")); }

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override;
    Action DefaultChoice() override { return data.closeAction; }

    Label* labelText = nullptr;
    CommentWindowContextData data;
};

void UICommentWindow::InitWindowOnAwake() {
    labelText = Field<Label>("label");
    OnClick("commentButton", [this] {
        VexelAgent::SendMessage(SystemDefine::GradeCode, data.state);
        AdjustHelper::SendOccasion("rating");
    });
    OnGatedClick("feedbackButton", [] {
        Debuger::Log("Vexel:点击了反馈按钮");
        VexelAgent::SendMessage(SystemDefine::ShowCustomFeedBack, 0);
    });
}

void UICommentWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    if (const auto given = context.As<CommentWindowContextData>())
        data = *given;
    RefreshText();
}

// Leads to the host's feedback form.
class UIFeedbackWindow : public UIPopupWindow {
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage}; }
    void InitWindowOnAwake() override {
        OnClick("feedbackbutton", [] { VexelAgent::SendMessage(SystemDefine::FeedbakCode, 0); });
    }
};

// Invites the player to the public test build.
class UIIOSTestflightWindow : public UIPopupWindow {
public:
    void ShowWindow(const WindowContext& context) override;

private:
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1005}; }
    void InitWindowOnAwake() override;

    Action confirmAction;
};

void UIIOSTestflightWindow::InitWindowOnAwake() {
    OnClick("m_ConfirmBtn", [this] {
        PlReportHelper::BtnClickReport("goto_testflight");
        CloseWith(confirmAction);
    });
}

void UIIOSTestflightWindow::ShowWindow(const WindowContext& context) {
    UIPopupWindow::ShowWindow(context);
    if (const auto given = context.As<IOSTestflightWindowContextData>())
        confirmAction = given->confirmAction;
    PlReportHelper::WindowShowReport("testflight");
}

template WindowClass ClassOf<UIOpenNotifyWindow>();
template WindowClass ClassOf<UIPushmoreWindow>();
template WindowClass ClassOf<UICommentWindow>();
template WindowClass ClassOf<UIFeedbackWindow>();
template WindowClass ClassOf<UIIOSTestflightWindow>();

} // namespace vistrel

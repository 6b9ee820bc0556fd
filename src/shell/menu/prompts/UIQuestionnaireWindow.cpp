#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "shell/player/Question.h"
#include "shell/player/QuestionnaireHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UIPopupWindow.h"

namespace vistrel {

// The survey: an invitation, and then the questions. In this form the invitation is the template's own text.
class UIQuestoinnaireInlandWindow : public UIPopupWindow {
protected:
    void InitWindowOnAwake() override;
    void RefreshSubmitButton() const;

    std::vector<Question*> questionList;

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .sortID = 1001, .windowData = {.navigationMode = IgnoreNavigation}};
    }
    void Submit();

    Button* submitBtn = nullptr;
    Label* submitBtnText = nullptr;
};

void UIQuestoinnaireInlandWindow::InitWindowOnAwake() {
    submitBtn = Field<Button>("submitBtn");
    submitBtnText = Field<Label>("submitBtnText");
    questionList = GetNode().GetAll<Question>();
    for (Question* question : questionList)
        question->optionAction = [this] { RefreshSubmitButton(); };
    OnClick("submitBtn", [this] { Submit(); });
    OnClick("attendBtn", [this, invitation = Field("Title"), questions = Field("Question")] {
        invitation->SetActive(false);
        questions->SetActive(true);
        m_ContainerRect->SetHeight(questions->Size().y);
        RefreshSubmitButton();
    });
}

void UIQuestoinnaireInlandWindow::RefreshSubmitButton() const {
    const auto answered = std::ranges::count_if(questionList, &Question::Complete);
    const bool isComplete = answered == std::ssize(questionList);
    submitBtn->interactable = isComplete;
    submitBtn->GetNode().Get<Image>()->grey = !isComplete;
    submitBtnText->SetText(GameUtility::GetText("SUBMIT") +
                           (isComplete ? "" : Format("({0}/{1})", answered, questionList.size())));
}

void UIQuestoinnaireInlandWindow::Submit() {
    std::vector<int> optionIDs;
    for (const Question* question : questionList)
        std::ranges::copy(question->GetSelectedOptions(), std::back_inserter(optionIDs));
    if (QuestionnaireHelper::Submit(optionIDs))
        CloseWindow();
}

// The form that the menu opens, which words its invitation itself.
class UIQuestionnaireWindow : public UIQuestoinnaireInlandWindow {
public:
    void RefreshText() override;

private:
    void InitWindowOnAwake() override;

    Label* titleContentText = nullptr;
};

void UIQuestionnaireWindow::InitWindowOnAwake() {
    UIQuestoinnaireInlandWindow::InitWindowOnAwake();
    titleContentText = Field<Label>("titleContentText");
    RefreshText();
}

void UIQuestionnaireWindow::RefreshText() {
    titleContentText->SetText(
        GameUtility::GetFormattedText("Survey_28", GameUtility::GetText("Survey_32"),
                                      Concat("<color=red>", GameUtility::GetText("Survey_33"), "</color>")));
    std::ranges::for_each(questionList, &Question::RefreshText);
    RefreshSubmitButton();
}

template WindowClass ClassOf<UIQuestionnaireWindow>();
template WindowClass ClassOf<UIQuestoinnaireInlandWindow>();

} // namespace vistrel

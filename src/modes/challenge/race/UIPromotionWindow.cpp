#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/race/RaceContexts.h"
#include "modes/challenge/race/RaceWidgets.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::challenge {
namespace {

constexpr float MaxLength = 1214;
constexpr float itemLength = 160;
constexpr Color BGColor_normal{235 / 255.f, 216 / 255.f, 183 / 255.f, 1};
constexpr Color BGColor_player{1, 219 / 255.f, 124 / 255.f, 1};
constexpr Color BGColor_eliminated{1, 128 / 255.f, 128 / 255.f, 1};

// Fills a node of the template "PromotiionItem".
void SetInfo(Node& row, const AIPerson& person, Color ground, int maxCount) {
    row.SetActive(true);
    row.Get<Image>()->color = ground;
    ShowHead(row, person.Head());
    row.Child<Label>("Name")->SetText(person.Name());
    row.Child<Label>("Found")->SetText(Format("{0}/{1}", person.foundItemCount, maxCount));
    row.Child<Label>("Score")->SetText(Format("{0}：{1}", GameUtility::GetText("Score"), person.score));
}

void Eliminated(Node& row) {
    constexpr float fadeSeconds = 0.3f;
    tween::Tint(*row.Get<Image>(), BGColor_normal, 0.4f).SetLoops(7, LoopType::Yoyo).OnComplete([&row] {
        tween::Fade(row.GetOrAdd<CanvasGroup>(), 0, fadeSeconds);
        tween::Scale(row, 0.2f, fadeSeconds);
    });
}

} // namespace

// The standing between two rounds of a race. It closes by itself.
class UIPromotionWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() {
        PVPAIHelper& field = PVPAIHelper::I();
        field.CreateNewAIPersons(PVPAIHelper::mostOpponents);
        for (AIPerson& person : field.activedAIPersons)
            person.foundItemCount = 5 - person.id;
        field.DecideRound(0);
        return PromotionContextData{.maxCount = 5};
    }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        HoldPopups();
        const PromotionContextData& given = context.Get<PromotionContextData>();
        OnCloseCallback = given.OnCloseCallback;
        RefreshPersonInfo(given.maxCount);
        StartRoutine(CountDown());
    }

    void HideWindowDirectly() override {
        Invoke(std::exchange(OnCloseCallback, {}));
        ChallengePopup::HideWindowDirectly();
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        m_TipText = Field<Label>("TipText");
        m_PersonRect = Field("PersonRect");
    }

    void OnEntered() override {
        ChallengePopup::OnEntered();
        Celebrate();
    }

    Action DefaultChoice() override { return OnCloseCallback; }

    // Those who stay are in the order of their finds since the round's decision.
    void RefreshPersonInfo(int maxCount) {
        const PVPAIHelper& field = PVPAIHelper::I();
        int count = 0;
        for (const AIPerson& person : field.activedAIPersons) {
            SetInfo(m_PersonRect->ChildAt(count), person, count == 0 ? BGColor_player : BGColor_normal, maxCount);
            ++count;
        }
        if (field.eliminatedAIPerson) {
            Node& row = m_PersonRect->ChildAt(count++);
            SetInfo(row, *field.eliminatedAIPerson, BGColor_eliminated, maxCount);
            Eliminated(row);
        }
        m_ContainerRect->SetHeight(MaxLength - (m_PersonRect->ChildCount() - count) * itemLength);
        // Once the last row has faded, the others move to the middle.
        tween::MoveY(*m_PersonRect, m_PersonRect->Position().y - 96, 0.3f).SetDelay(3);
    }

    Routine CountDown() {
        for (int countdownTime = 5; countdownTime >= 0; --countdownTime) {
            m_TipText->SetText(GameUtility::GetFormattedText("Promotion_Countdown", countdownTime));
            co_await Seconds{1};
        }
        CloseWindow();
    }

    Label* m_TipText = nullptr;
    Node* m_PersonRect = nullptr;
    Action OnCloseCallback;
};

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UIPromotionWindow>();

#include "core/audio/AudioManager.h"
#include "engine/base/Random.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/race/RaceContexts.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "modes/level/views/StarBonusBar.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/Curves.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::challenge {

// Shows what a won race has brought: stars, score and rank, one after the other. Its buttons wait for that.
class UIPVPSuccessWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() {
        return PVPGameSuccessContextData{.starCount = 3, .score = 830, .rankBefore = 24, .rankAfter = 17};
    }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        HoldPopups();
        UnaskedQueue::I().OnResult(GetNode());
        win = context.Get<PVPGameSuccessContextData>();
        m_Bar->Show(std::max(0, GameCenterController::I().GetStarCount() - win.starCount));
        AudioManager::I().PlaySound(AudioName::EndLevel);
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        m_Stars = Field("stars");
        m_Bar = Field<StarBonusBar>("process");
        m_ScoreLine = Field("ScoreTextTitle");
        m_RankLine = Field("RankTextTitle");
        m_AgainBtn = Field("againBtn");
        m_Mask = Field("maskImg");
        OnClick("againBtn", [this] { CloseWith(win.callback.callback_1); });
    }

    Action DefaultChoice() override { return win.callback.closeCallback; }

    void OnEntered() override {
        ChallengePopup::OnEntered();
        Celebrate();
        StartRoutine(Play());
    }

    Routine Play() {
        co_await ShowStars();
        co_await ShowScore();
        co_await ShowRank();
        m_AgainBtn->SetActive(true);
        m_Mask->SetActive(false);
    }

    Routine ShowStars() {
        constexpr float growSeconds = 0.7f;
        constexpr float delaytime = 0.1f;
        constexpr float collectSeconds = 0.8f;
        std::vector<Vec2> places;
        for (int i = 0; i < std::min(win.starCount, m_Stars->ChildCount()); ++i) {
            Node& star = *m_Stars->ChildAt(i).Child("Lit");
            places.insert(places.begin(), star.WorldPosition());
            star.SetActive(true);
            star.SetScale(0);
            tween::Scale(star, 1, growSeconds).SetEase(Curves::I().WindowEnterCurve).SetDelay(delaytime * i);
        }
        co_await Seconds{growSeconds};
        m_Bar->Collect(places, GameCenterController::I().GetStarCount());
        co_await Seconds{collectSeconds};
    }

    // Gives the label for its value.
    static Label& FadeIn(Node& line) {
        tween::Fade(*line.Get<CanvasGroup>(), 1, 0.2f);
        return *line.Child<Label>("Value");
    }

    Routine ShowScore() {
        Label& text = FadeIn(*m_ScoreLine);
        text.SetText("0");
        co_await Seconds{0.3};
        tween::Value(this, 0, win.score, 1, [&text](float score) {
            text.SetText(Concat(static_cast<int>(score)));
        }).SetEase(Ease::Linear);
        co_await Seconds{0.9};
    }

    // Beyond the list's end nobody knows the true rise, so one is made up.
    Routine ShowRank() {
        const bool isListed = win.rankAfter <= RankHelper::maxRankCount;
        const std::string place = isListed ? Concat(win.rankAfter) : Concat(RankHelper::maxRankCount, "+");
        const int rise = isListed ? std::max(0, win.rankBefore - win.rankAfter) : Random::Range(1, 13);
        Label& text = FadeIn(*m_RankLine);
        for (int step = 0; step <= rise; ++step) {
            text.SetText(Format("{0}<color=green><size=35>(↑{1})</size></color>", place, step));
            co_await Seconds{step == 0 ? 0.4 : 0.1};
        }
    }

    Node* m_Stars = nullptr;
    StarBonusBar* m_Bar = nullptr;
    Node* m_ScoreLine = nullptr;
    Node* m_RankLine = nullptr;
    Node* m_AgainBtn = nullptr;
    Node* m_Mask = nullptr;
    PVPGameSuccessContextData win;
};

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UIPVPSuccessWindow>();

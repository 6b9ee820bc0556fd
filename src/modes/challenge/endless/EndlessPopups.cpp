// The windows between two levels of the endless mode and at its end.

#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/endless/EndlessContexts.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "shell/ads/AdDefine.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"

namespace vistrel::challenge {

class UIFifthLevelIntervalWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() {
        return LevelIntervalContextData{.nextCount = 4, .bonusTime = 25, .score = 180};
    }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        HoldPopups();
        const auto& interval = context.Get<LevelIntervalContextData>();
        closeCallback = interval.closeCallback;
        Field<Label>("findItemText")
            ->SetText(GameUtility::GetFormattedText("Findobjnext", Format("<size=60>{0}</size>", interval.nextCount)));
        Field<Label>("bonusTimeText")
            ->SetText(GameUtility::GetText("TimeBonus") + Format(":<size=54>{0}</size>s", interval.bonusTime));
        Field<Label>("scoreText")->SetText(Concat(interval.score));
        Field("newImg")->SetActive(PVPDataHelper::GetChallengeScore(true) < interval.score);
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        OnClick("continueBtn", [this] { CloseWindow(); });
        OnClick("nextBtn", [this] { CloseWindow(); });
        OnClick("getItemBtn", GetItemBtnOnClick);
    }

    static void GetItemBtnOnClick() {
        constexpr std::string_view adId = "magnitier";
        AdjustHelper::SendADEventNew(adId, AdjustHelper::OfferedReady);
        if (!VideoOffer{.video = AdDefine::AD_ShopGlass, .contexts = {AdjustHelper::GetADEventMsg(adId)}}.Ask())
            AdjustHelper::SendADEventNew(adId, AdjustHelper::NoAd);
    }

    Action DefaultChoice() override { return closeCallback; }

    Action closeCallback;
};

class UIFifthGameOverWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() {
        return FifthGameOverContextData{.currentScore = 1260, .historyScore = 900, .rankIndex = 62.4f};
    }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        HoldPopups();
        if (const auto outcome = context.As<FifthGameOverContextData>())
            ShowScores(*outcome);
        ShowOffer(revival, *m_AdBtn);
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = popupPage, .windowData = {.navigationMode = IgnoreNavigation}};
    }

    void InitWindowOnAwake() override {
        const auto revive = [this] {
            AdjustHelper::SendOccasion("revive");
            CloseWith(actions.callback_1);
        };
        m_AdBtn = OnClick("adBtn", [this, revive] { Ask(revival, {.show = WhileAlive(this, revive)}); });
        OnClick("returnBtn", [this] { CloseWith(actions.callback_2); });
    }

    void ShowScores(const FifthGameOverContextData& outcome) {
        actions = outcome.callback;
        const std::string title = GameUtility::GetText("HighestScore");
        const int best = std::max(outcome.historyScore, outcome.currentScore);
        Field<Label>("currentScoreText")->SetText(Concat(outcome.currentScore));
        Field<Label>("historyScoreText")
            ->SetText(Screen::I().rightToLeft ? Concat(best, ":", title) : Concat(title, ":", best));
        Field<Label>("rankText")
            ->SetText(GameUtility::GetFormattedText("Morethan", Format("{0:0.0}", outcome.rankIndex)));

        isNewRecord = outcome.historyScore < outcome.currentScore;
        Field("newImg")->SetActive(isNewRecord);
        Field<Label>("Title")->SetText(GameUtility::GetText(isNewRecord ? "Perfert" : "Clearance"));
    }

    void OnEntered() override {
        ChallengePopup::OnEntered();
        if (isNewRecord)
            Celebrate();
    }

    Action DefaultChoice() override { return actions.closeCallback; }

    const VideoOffer revival =
        ChallengeVideo(AdDefine::AD_Comeback, "resurgence", {.stage_type = 5, .type_sub = 3, .reward_type = 6});
    Button* m_AdBtn = nullptr;
    CallbackContextData actions;
    bool isNewRecord = false;
};

} // namespace vistrel::challenge

namespace vistrel {

template WindowClass ClassOf<challenge::UIFifthLevelIntervalWindow>();
template WindowClass ClassOf<challenge::UIFifthGameOverWindow>();

} // namespace vistrel

#include "core/config/PlayerStore.h"
#include "core/config/RaceStore.h"
#include "core/content/SpriteManager.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/Samples.h"
#include "modes/challenge/ranking/RankGifts.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::challenge {
namespace {

constexpr Color CanAcquireColor{1, 0.32f, 0.026666667f, 1};
constexpr Color AcquiredColor{0.6977778f, 0.6133333f, 0.48f, 1};
constexpr Color acquireBG{1, 0.86f, 0.49f, 1};
constexpr Color normalBG{0.96f, 0.88f, 0.74f, 1};
constexpr float raisedTextY = 30;

// What a span of places wins.
class RankGiftItem : public Component {
public:
    void SetInfo(RankGiftCfg gifts) {
        cfg = std::move(gifts);
        RefreshShowing();
        Node& badges = *Child("Gifts");
        for (const Gift& gift : cfg.gifts) {
            if (RankGifts::IsOwnedAppearance(gift))
                continue;
            Node& badge = Templates::I().Instantiate("UIPrefab/challenge/RankGift", badges);
            badge.Get<Image>()->sprite = SpriteManager::I().GetRankGiftSprite(gift.iconName);
            badge.Child<Label>("Text")->SetText(gift.once ? "" : Concat("x", gift.count));
        }
    }

    void Wake() override {
        GetNode().Get<Button>()->onClick.Add(this, [this] { OnAcquireButtonClick(); });
    }

private:
    bool IsAcquired() const { return std::ranges::count(PlayerStore::I().props.rankGiftCache, cfg.id) > 0; }

    void RefreshShowing() const {
        const bool acquired = IsAcquired(), canAcquire = RankGifts::CanClaim(cfg);
        Label& condition = *Child<Label>("ConditionText");
        condition.SetText(cfg.minRankIndex == cfg.maxRankIndex
                              ? GameUtility::GetFormattedText("Rank_Place", cfg.minRankIndex)
                              : GameUtility::GetFormattedText("Rank_Places", cfg.minRankIndex, cfg.maxRankIndex));
        condition.GetNode().SetY(acquired || canAcquire ? raisedTextY : 0);

        Label& state = *Child<Label>("AcquireText");
        state.SetNodeActive(acquired || canAcquire);
        state.SetText(GameUtility::GetText(acquired ? "Personal_Acquired" : "Personal_CanAcquire"));
        state.color = acquired ? AcquiredColor : CanAcquireColor;
        Child("AcquiredIcon")->SetActive(acquired);
        GetNode().Get<Image>()->color = canAcquire ? acquireBG : normalBG;
        GetNode().Get<Button>()->interactable = canAcquire;
    }

    void OnAcquireButtonClick() {
        if (!RankGifts::CanClaim(cfg))
            return;
        const Action show = RankGifts::Claim(cfg);
        RefreshShowing();
        show();
    }

    RankGiftCfg cfg;
};

} // namespace

// The gifts for places in the weekly ranking.
class UIRankGiftWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() { return SampleWithTables(); }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        if (const auto given = context.As<CallbackContextData>())
            onCloseCallback = given->closeCallback;
        RankHelper::I().RefreshCompletelyRankInfos_Different();
        for (const RankGiftCfg& gifts : RaceStore::I().RankGiftConfigs) {
            Node& row = Templates::I().Instantiate("UIPrefab/challenge/RankGiftItem", *m_Rows);
            row.name = Concat("Gift_", gifts.id);
            row.Add<RankGiftItem>().SetInfo(gifts);
        }
    }

private:
    void InitWindowOnAwake() override { m_Rows = Field("Rows"); }
    Action DefaultChoice() override { return onCloseCallback; }

    Node* m_Rows = nullptr;
    Action onCloseCallback;
};

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UIRankGiftWindow>();

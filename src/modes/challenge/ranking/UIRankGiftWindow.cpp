#include "core/config/MuseumStore.h"
#include "core/config/PlayerStore.h"
#include "core/config/RaceStore.h"
#include "core/content/SpriteManager.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/Samples.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/player/PropsHelper.h"
#include "shell/shop/RewardContexts.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/MuseumContexts.h"

namespace vistrel::challenge {
namespace {

constexpr Color CanAcquireColor{1, 0.32f, 0.026666667f, 1};
constexpr Color AcquiredColor{0.6977778f, 0.6133333f, 0.48f, 1};
constexpr Color acquireBG{1, 0.86f, 0.49f, 1};
constexpr Color normalBG{0.96f, 0.88f, 0.74f, 1};
constexpr float raisedTextY = 30;

bool IsOwnedAppearance(const Gift& gift) {
    return gift.once && MuseumStore::I().IsAcquiredRankBonusItem(gift.type);
}

// What a span of places wins. Any place as good or better may claim it, once.
class RankGiftItem : public Component {
public:
    void SetInfo(RankGiftCfg gifts, int place) {
        cfg = std::move(gifts);
        rankIndex = place;
        RefreshShowing();
        Node& badges = *Child("Gifts");
        for (const Gift& gift : cfg.gifts) {
            if (IsOwnedAppearance(gift))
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
    bool CanAcquire() const { return !IsAcquired() && rankIndex <= cfg.maxRankIndex; }

    void RefreshShowing() const {
        const bool acquired = IsAcquired(), canAcquire = CanAcquire();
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

    // The claim and all its goods are saved in this one frame; the windows only show them.
    void OnAcquireButtonClick() {
        if (!CanAcquire())
            return;
        PlayerStore::I().props.rankGiftCache.push_back(cfg.id);
        PlayerStore::I().WriteProps();

        std::vector<Gift> appearances;
        std::vector<AcquirePropInfo> boosters;
        for (const Gift& gift : cfg.gifts) {
            if (gift.once && !IsOwnedAppearance(gift)) {
                MuseumStore::I().WriteMuseumAppearanceByID(gift.type, true);
                AdjustHelper::SendMuseumDepthReport("unlockItem", {}, Concat(gift.type));
                appearances.push_back(gift);
            }
        }
        for (const auto& [type, id] : {std::pair<int, int>{1, PropID::Glass}, {2, PropID::Timer}}) {
            if (const int count = CountOf(type); count > 0) {
                PropsHelper::ChangeProp(id, count);
                boosters.push_back({.id = id, .num = count});
            }
        }
        RefreshShowing();

        const Action showBoosters = [boosters] { PropsHelper::ShowAcquirePropWindow(boosters); };
        if (appearances.empty())
            return showBoosters();
        UICenterMasterManager::I().ShowWindow(
            WindowID_AcquireTable, AcquireAppearanceContextData{.gifts = appearances, .closeCallback = showBoosters});
    }

    int CountOf(int boosterType) const {
        int count = 0;
        for (const Gift& gift : cfg.gifts)
            count += !gift.once && gift.type == boosterType ? gift.count : 0;
        return count;
    }

    RankGiftCfg cfg;
    int rankIndex = 0;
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
            row.Add<RankGiftItem>().SetInfo(gifts, RankHelper::I().currentRankIndex_different);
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

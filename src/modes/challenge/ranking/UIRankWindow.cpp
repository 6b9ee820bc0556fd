#include "core/content/SpriteManager.h"
#include "engine/base/Time.h"
#include "engine/scene/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "modes/challenge/ChallengePopup.h"
#include "modes/challenge/Samples.h"
#include "modes/challenge/race/RaceWidgets.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"

namespace vistrel::challenge {
namespace {

constexpr float intervalTime = 5;
constexpr float CellHeight = 180;
constexpr float Spacing = 15;
constexpr float rowPitch = CellHeight + Spacing;
constexpr int rowsInView = 7;

// Fills a node of the template "RankItem".
void SetInfo(Node& row, const RankInfo& entry, int place) {
    constexpr int medalCount = 3;
    const bool hasMedal = place <= medalCount;
    row.Child<Image>("Rank")->sprite = SpriteManager::I().GetRankBG(hasMedal ? place : 0);
    Label& number = *row.Child<Label>("Rank/Text");
    number.SetNodeActive(!hasMedal);
    number.SetText(place > RankHelper::maxRankCount ? Format("{0}+", RankHelper::maxRankCount) : Concat(place));

    ShowHead(row, SpriteManager::I().GetHead(entry.headIndex));
    row.Child<Label>("Name")->SetText(entry.name);
    row.Child<Label>("Score")->SetText(Concat(GameUtility::GetText("Rank_HightestScore"), "：", entry.score));
}

} // namespace

// The weekly ranking, with the player's own row pinned below it.
class UIRankWindow : public ChallengePopup {
public:
    static WindowContext SampleContext() { return SampleWithTables(); }

    void ShowWindow(const WindowContext& context) override {
        ChallengePopup::ShowWindow(context);
        RankHelper& ranking = RankHelper::I();
        ranking.Check_OpenRankingList();
        SetInfo(*m_SelfRankItem, RankHelper::GetCurrentSelfRankInfo_Different(), ranking.currentRankIndex_different);
        RefreshLevelItems(true);
        RefreshRemainText();
    }

    void Update() override {
        timer += Time::Delta();
        if (timer >= intervalTime)
            RefreshRemainText();
    }

private:
    void InitWindowOnAwake() override {
        m_SelfRankItem = Field("SelfRankItem");
        m_RefreshTimeText = Field<Label>("RefreshTimeText");
        m_Switch_DifferentBG = Field<Image>("Switch_Different");
        m_Switch_InfiniteBG = Field<Image>("Switch_Infinite");
        ScrollView& list = *Field<ScrollView>("List");
        m_ScrollRect = &list.Content();
        list.onMoved.Add(this, [this] { RefreshLevelItems(false); });
        OnClick("Switch_Different", [this] { SwitchTab(*m_Switch_DifferentBG, *m_Switch_InfiniteBG); });
        OnClick("Switch_Infinite", [this] { SwitchTab(*m_Switch_InfiniteBG, *m_Switch_DifferentBG); });
        OnClick("GiftBtn", [this] { OnGiftButtonClick(); });
    }

    // Only the race has a ranking, so the list stays as it is.
    static void SwitchTab(Image& active, Image& inactive) {
        active.SetSprite("ui/button_small_orange");
        inactive.SetSprite("ui/button_small_grey");
        active.GetNode().MoveToFront();
    }

    void OnGiftButtonClick() {
        TransparencyWindow(true);
        UICenterMasterManager::I().ShowWindow(
            WindowID_RankGift,
            CallbackContextData{.closeCallback = WhileAlive(this, [this] { TransparencyWindow(false); })});
    }

    void RefreshLevelItems(bool force) {
        const int hidden = std::max(0, static_cast<int>(m_ScrollRect->Position().y / rowPitch));
        if (std::exchange(lasthidecount, hidden) == hidden && !force)
            return;
        const std::vector<RankInfo>& ranking = RankHelper::I().GetCompletelyRankInfos_Different(true);
        const int count = std::min<int>(ranking.size(), RankHelper::maxRankCount);
        m_ScrollRect->SetHeight(count * rowPitch);
        for (int slot = 0; slot < rowsInView; ++slot) {
            if (slot == m_ScrollRect->ChildCount())
                Templates::I().Instantiate("UIPrefab/challenge/RankItem", *m_ScrollRect);
            Node& row = m_ScrollRect->ChildAt(slot);
            const int index = hidden + slot;
            row.SetActive(index < count);
            if (index >= count)
                continue;
            row.SetY(-rowPitch * index);
            SetInfo(row, ranking[index], index + 1);
        }
    }

    void RefreshRemainText() {
        timer = 0;
        if (RankHelper::GetWeekRemainTime() <= 0)
            RankHelper::I().Check_OpenGame();
        const auto minutes = static_cast<int64_t>(std::max(RankHelper::GetWeekRemainTime(), 0.0) / 60);
        m_RefreshTimeText->SetText(
            RankHelper::IsSeasonClearing()
                ? GameUtility::GetText("Rank_Clearing")
                : GameUtility::GetFormattedText("Rank_Remain", minutes / 60 / 24, minutes / 60 % 24, minutes % 60));
    }

    Node* m_ScrollRect = nullptr;
    Node* m_SelfRankItem = nullptr;
    Label* m_RefreshTimeText = nullptr;
    Image* m_Switch_DifferentBG = nullptr;
    Image* m_Switch_InfiniteBG = nullptr;
    float timer = 0;
    int lasthidecount = 0;
};

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UIRankWindow>();

// The list of the festivals, the lists of their levels, and the prompt that announces them.

#include "core/audio/AudioManager.h"
#include "core/config/LevelStore.h"
#include "core/content/DownloadManager.h"
#include "core/content/TexturePool.h"
#include "engine/base/Time.h"
#include "engine/ui/Label.h"
#include "modes/finding/festivals/FestivalItems.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/FestivalStyleTool.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UIPopupWindow.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/effects/EffectAnim.h"
#include "shell/windows/widgets/RiseIn.h"

namespace vistrel {

// A page of cards under a scene, which rises into view. Its template uses "festivals/Page".
class FestivalPage : public UIWindowBase {
public:
    void ShowWindow(const WindowContext& context) override {
        UIWindowBase::ShowWindow(context);
        DownloadManager::I().ClearStack();
        RiseIn(this, grid->GetNode());
    }

    void HideWindow(Action onComplete) override {
        ReleasePreviews();
        UIWindowBase::HideWindow([onComplete, next = WayBack()] {
            Invoke(onComplete);
            next();
        });
    }

    void HideWindowDirectly() override {
        ReleasePreviews();
        UIWindowBase::HideWindowDirectly();
    }

protected:
    void InitWindowOnAwake() override {
        grid = Field<LevelGrid>("List");
        OnClick("m_CloseBtn", [this] { UICenterMasterManager::I().HideWindow(ID()); });
    }

    // Shows what lies behind it, once it has gone.
    virtual Action WayBack() const {
        return [] { UICenterMasterManager::I().ShowWindow(WindowID_Menu); };
    }

    LevelGrid* grid = nullptr;

private:
    void ReleasePreviews() {
        grid->Clear();
        TexturePool::ClearPool();
    }
};

// Scripts find a card as "Chapter_1".
class UIFestivalChapterWindow : public FestivalPage {
public:
    void ShowWindow(const WindowContext& context) override {
        constexpr Vec2 rowSize{960, 640};
        FestivalPage::ShowWindow(context);
        std::vector<FestivalChapterConfig> chapters = LevelStore::I().festivalChapterConfigs;
        std::ranges::sort(chapters, {}, &FestivalChapterConfig::chapterID);
        std::vector<LevelGrid::Cell> cells;
        for (const FestivalChapterConfig& chapter : chapters) {
            Node& row = GameUtility::LoadUIResource("Item/FestivalChapterItem")->Clone(grid->Cells());
            row.name = Concat("Chapter_", chapter.chapterID);
            row.Child("Card")->Add<FestivalChapterItem>().SetInfo(chapter.modeType);
            cells.push_back(LevelGrid::Cell::Of(row, rowSize));
        }
        grid->SetCells(std::move(cells));
    }

private:
    WindowTraits InitWindowCoreData() const override {
        return {.PageType = fullPage,
                .sortID = 1001,
                .preWindowID = WindowID_Menu,
                .windowData = {.windowSite = UIWindowSite::Normal}};
    }
};

// The levels of one festival. Scripts find a card as "Level_1".
class FestivalWindow : public FestivalPage {
public:
    FestivalWindow(const Festival& festival, const char* rowPattern) : festival(festival), rowPattern(rowPattern) {}

    void ShowWindow(const WindowContext& context) override;
    void RefreshText() override { Refresh(); }
    // Reads the saves again and redraws the cards.
    void Refresh();
    void Update() override;

private:
    void InitWindowOnAwake() override {
        FestivalPage::InitWindowOnAwake();
        AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage&) { Refresh(); });
    }

    WindowTraits InitWindowCoreData() const override {
        return {.PageType = fullPage,
                .sortID = 1010,
                .preWindowID = WindowID_FestivalChapter,
                .windowData = {.windowSite = UIWindowSite::Normal}};
    }

    Action WayBack() const override;

    const Festival& festival;
    const char* const rowPattern;
    std::vector<LevelItemData> levelItemDatas;
    bool needCountDown = false; // the festival as a whole is not free yet
    double nextTickTime = 0;
};

void FestivalWindow::ShowWindow(const WindowContext& context) {
    FestivalPage::ShowWindow(context);
    festival.Visit();
    needCountDown = festival.SecondsUntilFree() > 0;
    if (UIWindowBase* chapters = UICenterMasterManager::I().GetGameWindow(WindowID_FestivalChapter))
        chapters->TransparencyWindow(true);
    Refresh();
}

Action FestivalWindow::WayBack() const {
    return [] {
        if (UIWindowBase* chapters = UICenterMasterManager::I().GetGameWindow(WindowID_FestivalChapter))
            chapters->TransparencyWindow(false);
        UICenterMasterManager::I().ShowWindow(WindowID_FestivalChapter);
    };
}

void FestivalWindow::Refresh() {
    constexpr Vec2 rowSize{960, 400};
    if (!IsShown())
        return;
    festival.CheckUnlockNextLevel();
    levelItemDatas = festival.ReadLevels();
    std::vector<LevelGrid::Cell> cells;
    for (const LevelItemData& level : levelItemDatas)
        cells.push_back(
            {.name = LevelCard::NameOf(level.m_LevelID),
             .pattern = rowPattern,
             .bind = [level](Node& row) { row.Child("Card")->GetOrAdd<FestivalLevelItem>().SetInfo(level, {}); },
             .size = rowSize});
    grid->SetCells(std::move(cells));
}

// The times are asked of the trusted clock at each tick, so they are right after the game has been in the background.
void FestivalWindow::Update() {
    if (Time::UnscaledNow() < nextTickTime)
        return;
    nextTickTime = Time::UnscaledNow() + 1;
    const bool becomesFree = needCountDown && festival.SecondsUntilFree() == 0;
    if (becomesFree) {
        needCountDown = false;
        festival.CompleteCountdown();
    }
    const auto isDue = [this](const LevelItemData& level) { return festival.SecondsUntilOpen(level) == 0; };
    if (becomesFree || std::ranges::any_of(levelItemDatas, isDue))
        Refresh();
    for (FestivalLevelItem* card : grid->Cells().GetAll<FestivalLevelItem>(false))
        card->RefreshTimeText();
}

class UIHalloweenThemeWindow : public FestivalWindow {
public:
    UIHalloweenThemeWindow() : FestivalWindow(Festival::halloween, "Item/HalloweenItem") {}
};

// Its music goes on in its levels, which hide it directly.
class UIChristmasThemeWindow : public FestivalWindow {
public:
    UIChristmasThemeWindow() : FestivalWindow(Festival::christmas, "Item/ChristmasItem") {}

    void ShowWindow(const WindowContext& context) override {
        FestivalWindow::ShowWindow(context);
        AudioManager::I().PlayMusic(AudioName::BGM_Christmas);
        GetNode().Get<FestivalStyleTool>()->ShowAnim(FestivalStyleTool::christmasType, true);
        SnowAnim& snow = *Child<SnowAnim>("Snow");
        snow.GetNode().SetSiblingIndex(1); // in front of the scene, behind the cards
        snow.Show();
    }

    void HideWindow(Action onComplete) override {
        AudioManager::I().PlayMusic(AudioName::BGM);
        FestivalWindow::HideWindow(std::move(onComplete));
    }
};

class UIFestivalGuidWindow : public UIPopupWindow {
    WindowTraits InitWindowCoreData() const override { return {.PageType = popupPage, .sortID = 1100}; }

    void InitWindowOnAwake() override {
        OnClick("m_ConfirmBtn", [this] { CloseWith([] { GameCenterController::I().ReturnToMenuWindow(); }); });
    }
};

template WindowClass ClassOf<UIFestivalChapterWindow>();
template WindowClass ClassOf<UIHalloweenThemeWindow>();
template WindowClass ClassOf<UIChristmasThemeWindow>();
template WindowClass ClassOf<UIFestivalGuidWindow>();

} // namespace vistrel

#include "modes/finding/hidden/UIChapterWindow.h"

#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/content/DownloadManager.h"
#include "core/content/TexturePool.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "modes/finding/hidden/FindHideChapters.h"
#include "modes/level/lists/HouseAdCards.h"
#include "modes/level/lists/LevelCard.h"
#include "modes/level/lists/LevelList.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/menu/panels/LevelGrid.h"
#include "shell/player/RedDotHelper.h"
#include "shell/shop/SalePackage.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/widgets/RiseIn.h"

namespace vistrel {
namespace {

constexpr int mostWithoutTopButton = 7; // open levels
constexpr float moveSeconds = 0.3f;

// A daily picture is listed once its timer has started.
bool IsListed(const LevelItemData& level) {
    return !level.m_Free || level.GetAcquireState() != AcquireState::NotStart;
}

} // namespace

WindowContext UIChapterWindow::SampleContext() {
    return ChapterContextData{.chapterId = FindHideChapters::firstOrdinary};
}

WindowTraits UIChapterWindow::InitWindowCoreData() const {
    return {.PageType = fullPage, .preWindowID = WindowID_Menu, .windowData = {.windowSite = UIWindowSite::Normal}};
}

void UIChapterWindow::InitWindowOnAwake() {
    grid = Field<LevelGrid>("List");
    titleImg = Field<Image>("title");
    titleText = Field<Label>("titleText");
    salePackage = Field<SalePackage>("SalePackage");
    adCards = &grid->GetNode().Add<HouseAdCards>();
    adCards->onChanged = [this] { Refresh(); };
    grid->onBottomButton = [this] { MoveToFirstItemPos(); };
    OnClick("close", [this] { Leave(); });
    AdManager::I().onVideoGranted.Add(this, [this](const IncentiveVideoMessage& video) {
        Refresh();
        if (video.VideoName == AdDefine::AD_UnlockHideLevel && IsShown())
            EnterLevelOfVideo(video, levelItemDatas);
    });
}

void UIChapterWindow::ShowWindow(const WindowContext& context) {
    UIWindowBase::ShowWindow(context);
    UpdataWindow(context);
}

void UIChapterWindow::UpdataWindow(const WindowContext& context) {
    LevelStore& store = LevelStore::I();
    if (const auto chapter = context.As<ChapterContextData>()) {
        const ChapterConfig* found = store.GetChapterConfig_FindHide(chapter->chapterId);
        currentChapterConfig = found ? *found : ChapterConfig{.chapterID = chapter->chapterId};
    }
    store.CheckFindHideChapterUnlock();
    salePackage->Check(false);
    DownloadManager::I().ClearStack();
    LoadInfo();
    adCards->style = {.tag = SystemDefine::adlist_chapter,
                      .pattern = "FindHideADItem",
                      .logText = "找隐藏广告位置:{0}",
                      .showvice = !currentChapterConfig.adUnlock,
                      .look = LookOf(currentChapterConfig.free, currentChapterConfig.adUnlock)};
    adCards->SetBlockADItems(std::ranges::count_if(levelItemDatas, IsListed));
    Arrange();
    EnterAnimation();
    MoveToFirstItemPos();
}

void UIChapterWindow::EnterAnimation() {
    Node& list = grid->GetNode();
    tween::KillAll(list);
    RiseIn(list, list);
}

void UIChapterWindow::HideWindow(Action onComplete) {
    ReleasePreviews();
    UIWindowBase::HideWindow(std::move(onComplete));
}

void UIChapterWindow::HideWindowDirectly() {
    ReleasePreviews();
    UIWindowBase::HideWindowDirectly();
}

void UIChapterWindow::ReleasePreviews() {
    grid->Clear();
    TexturePool::ClearPool();
}

void UIChapterWindow::Leave() {
    UICenterMasterManager& manager = UICenterMasterManager::I();
    manager.HideWindowDirectly(ID());
    manager.ShowWindow(WindowID_Menu);
}

// The list

void UIChapterWindow::Refresh() {
    if (!IsShown())
        return;
    LoadInfo();
    Arrange();
}

void UIChapterWindow::LoadInfo() {
    if (currentChapterConfig.free)
        AcquirePicHelper::CalculateFindHideAcquiredPicture();
    levelItemDatas = FindHideChapters::LevelsOf(currentChapterConfig);
    RefreshTitle();
}

void UIChapterWindow::RefreshTitle() {
    titleImg->color = ColorOf(LookOf(currentChapterConfig.free, currentChapterConfig.adUnlock));
    titleText->SetText(FindHideChapters::Title(currentChapterConfig));
}

void UIChapterWindow::Arrange() {
    std::vector<LevelGrid::Cell> cells;
    for (const LevelItemData& level : levelItemDatas)
        if (IsListed(level))
            cells.push_back(LevelCard::CellFor("FindHideItem", level, WhileAlive(this, [this] { Refresh(); })));
    adCards->InsertInto(cells);
    grid->SetCells(std::move(cells));
}

bool UIChapterWindow::IsSpecialChapter() const {
    return currentChapterConfig.chapterID < FindHideChapters::firstOrdinary;
}

// The daily and the special chapter have no order of play, so they go to their last open level.
void UIChapterWindow::MoveToFirstItemPos() {
    if (!IsSpecialChapter())
        return MoveToNextLevel(*grid, levelItemDatas, mostWithoutTopButton);
    grid->InitMoveBtn();
    const auto last =
        std::find_if(levelItemDatas.rbegin(), levelItemDatas.rend(), std::mem_fn(&LevelItemData::m_Unlock));
    if (last != levelItemDatas.rend())
        grid->MoveTo(LevelCard::NameOf(last->m_LevelID),
                     std::ranges::count_if(levelItemDatas, &LevelItemData::m_Unlock) > mostWithoutTopButton);
}

// The hub saves them afterwards.
void UIChapterWindow::UnlockAllADLevel() {
    for (LevelItemData& level : levelItemDatas)
        if (level.m_AdUnlock)
            level.Unlock();
    Refresh();
}

template WindowClass ClassOf<UIChapterWindow>();

// Spares: nothing in the game calls these.
void UIChapterWindow::ShowFreeLevel(std::string_view assetName) {
    constexpr float restSeconds = 0.2f;
    const auto level = std::ranges::find(levelItemDatas, assetName, &LevelItemData::m_AssetName);
    if (level == levelItemDatas.end())
        return;
    const std::string name = LevelCard::NameOf(level->m_LevelID);
    level->UnlockAndSave();
    Refresh();
    grid->MoveTo(name, false, WhileAlive(this, [this, name] {
                     if (Node* card = grid->Cells().Find(name)) {
                         card->SetScale(0);
                         tween::Scale(*card, 1, moveSeconds).SetDelay(restSeconds).SetEase(Ease::OutBack);
                     }
                 }));
}

} // namespace vistrel

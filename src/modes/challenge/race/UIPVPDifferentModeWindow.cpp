#include "modes/challenge/race/UIPVPDifferentModeWindow.h"

#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "core/config/RaceStore.h"
#include "core/content/DownloadManager.h"
#include "core/content/ResourcesUtils.h"
#include "core/content/TextureManager.h"
#include "engine/base/Time.h"
#include "engine/draw/Screen.h"
#include "modes/challenge/race/PVPFailHelper.h"
#include "modes/challenge/race/RaceContexts.h"
#include "modes/challenge/race/RaceWidgets.h"
#include "modes/challenge/race/UIPVPLoadWindow.h"
#include "modes/challenge/ranking/PVPDataHelper.h"
#include "modes/challenge/ranking/RankHelper.h"
#include "modes/level/picture/PicturePair.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/SpriteClip.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/guides/EndGuide.h"
#include "shell/guides/UITutorialWindow.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/ClassOf.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"

namespace vistrel::challenge {
namespace {

constexpr int tutorialFlag = 3;
constexpr int guideId = 10;
constexpr int continuesErrorThreshold = 3;
constexpr double errorInterval = 2.01; // the frames of two seconds add up to slightly more
constexpr float enterZoom = 2;
constexpr float markSeconds = 0.25f;

// A race takes a picture's differences from the last one backwards, as many as its row of the table says.
std::optional<SitePicture> ReadPicture(const SublevelSet& set, const SpriteList& sprites,
                                       const LevelTextureConfig& config) {
    std::optional<SitePicture> picture = SitePicture::Read(set.SublevelName, sprites, config, false);
    if (!picture || picture->pieces.empty() || set.TargetNum < 1)
        return {};
    std::vector<SitePicture::Piece>& pieces = picture->pieces;
    std::ranges::reverse(pieces);
    pieces.resize(std::min<size_t>(pieces.size(), set.TargetNum));
    for (int id = 0; SitePicture::Piece & piece : pieces)
        piece.id = ++id;
    return picture;
}

PVPGameSuccessContextData RecordWin(const AIPerson& player) {
    RankHelper& ranking = RankHelper::I();
    ranking.RefreshCompletelyRankInfos_Different();
    PVPGameSuccessContextData win{
        .starCount = player.star, .score = player.score, .rankBefore = ranking.currentRankIndex_different};

    PlayerStore::I().AddPVPModeStarCount(player.star);
    PlayerDataHelper::AddStars(player.star);
    PVPAIHelper::SetLevelID(-1);
    PVPDataHelper::AddDifferentScore(player.score, true);
    if (!RankHelper::IsSeasonClearing())
        PVPDataHelper::AddDifferentWeekRankScore(player.score);
    TaskHelper::UpdateTaskProcess(TaskTarget::RaceWon);

    ranking.RefreshCompletelyRankInfos_Different();
    win.rankAfter = ranking.currentRankIndex_different;
    return win;
}

} // namespace

std::string UIPVPDifferentModeWindow::AdjustLevelContext() const {
    return Format("pvpdifferent-{0}", levelid);
}

void UIPVPDifferentModeWindow::InitWindowOnAwake() {
    ChallengeGameWindow::InitWindowOnAwake();
    m_Pair = Field<PicturePair>("MainContainer");
    views = GetNode().GetAll<PictureView>();
    m_PersonItems = Field<PersonItems>("PersonItems");
    m_FoundItemsBar = Field<PVPDifferentFoundItemsBar>("FoundItemsBar");
    m_PersonItems->onOpponentFinished.Add(this, [this] { CheckStepResult(); });
}

// Opening

void UIPVPDifferentModeWindow::ShowWindow(const WindowContext& context) {
    ChallengeGameWindow::ShowWindow(context);
    BeginPlay();
    Initialize();
    levelid = PVPAIHelper::GetLevelID();
    current = 0;
    round = continuesErrorAmount = 0;
    chance = fullChances;
    win.reset();
    if (SystemDefine::HasTutorial(tutorialFlag))
        GameCenterController::I().CanPopWindowTwo.Hold(play.get());

    const LevelSet* set = RaceStore::I().GetPVPLevelSet(levelid);
    PVPAIHelper::I().CreateNewAIPersons(set ? set->turnNum : 0);
    RequestPictures();
    Routines::I().Start(play.get(), Match());
}

// For each picture.
void UIPVPDifferentModeWindow::Initialize() {
    ChallengeGameWindow::Initialize();
    duration = foundItemCount = 0;
    dataBackTimer = 0;
    dataBackClips.clear();
}

void UIPVPDifferentModeWindow::RequestPictures() {
    RaceStore& store = RaceStore::I();
    for (const LevelSetInfo& info : store.GetPVPLevelNames(levelid)) {
        for (const int id : info.ids) {
            const auto onRead = [this, index = loaders.size()](const SpriteList& sprites,
                                                               std::shared_ptr<const LevelTextureConfig> config) {
                PictureLoader& loader = loaders[index];
                loader.flag = true;
                if (config)
                    loader.picture = ReadPicture(*loader.set, sprites, *config);
            };
            PictureLoader& loader = loaders.emplace_back(store.GetPvPSublevelSetForSublevelId(id), info.round);
            loader.asset = TextureManager::I().GetLevelAsset(play.get(), loader.set->SublevelName,
                                                             ResourcesUtils::GroupType_PvpDifferent, onRead);
            loader.asset->StartDownload();
        }
    }
}

Routine UIPVPDifferentModeWindow::Match() {
    constexpr double secondsToSeeTheField = 2;
    UICenterMasterManager& windows = UICenterMasterManager::I();
    DownloadManager::I().Pause();
    GameCenterController::I().CanPopWindow.Hold(play.get());
    windows.ShowWindow(WindowID_PVPLoad,
                       LoadContextData{.index = static_cast<int>(PVPAIHelper::I().activedAIPersons.size()),
                                       .closeCallback = [] { GameCenterController::I().ReturnToMenuWindow(); }});
    co_await NextFrame{};
    // A download that was stopped never calls back.
    co_await WaitUntil([this] {
        return std::ranges::all_of(loaders, [](const PictureLoader& loader) {
            return loader.flag || loader.asset->State() == AssetState::LoadFail;
        });
    });
    DownloadManager::I().Resume();
    if (loaders.empty() || std::ranges::any_of(loaders, [](const PictureLoader& loader) { return !loader.picture; })) {
        GiveUpLoading();
        co_return;
    }

    const Ref<UIPVPLoadWindow> matching = windows.GetGameWindowScript<UIPVPLoadWindow>(WindowID_PVPLoad);
    if (matching)
        matching->Init();
    ScheduleOpponents();
    m_PersonItems->Init();
    openRound = std::make_unique<Object>();
    LoadImage();
    co_await WaitUntil([&matching] { return !matching || matching->flag_complete; });
    co_await Seconds{secondsToSeeTheField};
    windows.CloseWindow(WindowID_PVPLoad);
    co_await EnterAnimation();
    GameCenterController::I().CanPopWindow.Release(play.get());
}

void UIPVPDifferentModeWindow::GiveUpLoading() {
    for (const PictureLoader& loader : loaders)
        if (loader.flag && !loader.picture && loader.asset->IsValid())
            loader.asset->Discard();
    GameCenterController::I().ReturnToMenuWindow();
    GameUtility::ShowTip(GameUtility::GetText("LoadFail"));
}

void UIPVPDifferentModeWindow::ScheduleOpponents() const {
    std::vector<PVPAIHelper::Stage> stages;
    for (const PictureLoader& loader : loaders)
        stages.push_back({loader.round, loader.set, static_cast<int>(loader.picture->pieces.size())});
    const double difficultyCoe = RaceStore::I().GetPVPLevelSet(levelid)->difficultyCoe;
    PVPAIHelper::I().SetClipToAIPersons(stages, static_cast<float>(difficultyCoe));
}

Routine UIPVPDifferentModeWindow::EnterAnimation() {
    PlayerStore::I().NeedAdjustPvpLevel(levelid);
    ShrinkPictures();
    const Tween entering = EnterBars();
    co_await entering;
    SetPhase(openRound ? Phase::Playing : Phase::Over);
    if (SystemDefine::HasTutorial(tutorialFlag)) {
        SystemDefine::WriteTutorial(tutorialFlag);
        GameCenterController::I().GetTutorialWindow().ShowWindow({.index = guideId});
    }
    GameCenterController::I().CanPopWindowTwo.Release(play.get());
}

// Pictures

void UIPVPDifferentModeWindow::LoadImage() {
    Initialize();
    GetErrorItem().Hide();
    spriteClips_1 = m_Pair->Build(*loaders[current].picture);
    m_FoundItemsBar->SetActiveItemCount(static_cast<int>(spriteClips_1.size()));
    m_FoundItemsBar->Show(0);
    m_PersonItems->SetNeedFindItemCount(RoundTotal());
}

void UIPVPDifferentModeWindow::ShrinkPictures() {
    for (PictureView* view : views) {
        view->SetZoom(enterZoom);
        view->GlideTo(1, {}, LevelFrame::enterSeconds);
    }
}

Routine UIPVPDifferentModeWindow::ChangePicture() {
    constexpr double secondsToMask = 1; // until then a wrong tap still counts
    constexpr double secondsMasked = 0.5;
    constexpr double secondsAfter = 1;
    co_await Seconds{secondsToMask};
    SetPhase(Phase::Opening);
    co_await Seconds{secondsMasked};
    if (current >= loaders.size() || loaders[current].round != round) {
        Debuger::Log(current >= loaders.size() ? "loaders数量不足" : "loader was null");
        GameCenterController::I().ReturnToMenuWindow();
        co_return;
    }
    LoadImage();
    ShrinkPictures();
    co_await Seconds{secondsAfter};
    SetPhase(Phase::Playing);
}

bool UIPVPDifferentModeWindow::IsLastPicture() const {
    return current + 1 == loaders.size() || loaders[current + 1].round != round;
}

int UIPVPDifferentModeWindow::RoundTotal() const {
    size_t total = 0;
    for (const PictureLoader& loader : loaders)
        total += loader.round == round ? loader.picture->pieces.size() : 0;
    return static_cast<int>(total);
}

// Taps

void UIPVPDifferentModeWindow::Update() {
    ChallengeGameWindow::Update();
    dataBackTimer += Time::Delta();
    m_PersonItems->Hold(Screen::I().isMinimized); // on a phone a game in the background stops by itself
}

void UIPVPDifferentModeWindow::OnClick(const PointerEvent& event) {
    if (!IsInGame() || !event.pressed)
        return;
    if (GetErrorItem().Activate() || event.pressed->tag == "SpriteInvalidArea")
        return ClickFailHandle(event.screenPixel);
    if (event.pressed->tag == SpriteClip::tapAreaTag)
        if (SpriteClip& target = *event.pressed->GetAbove<SpriteClip>(); !target.completed)
            ClickSuccessHandle(target);
}

void UIPVPDifferentModeWindow::ClickSuccessHandle(SpriteClip& target) {
    CheckCloseGlassToolView(target);
    CheckCloseGlassToolView(*m_Pair->GetOtherSpriteClip(target));
    m_Pair->SetSuccessTip(target, true);
    // It counts at once, and is shown when its star lands: nobody takes a round away meanwhile, nor does a closed game.
    PVPAIHelper::I().AddFind(AIPerson::playerId);
    if (IsLastPicture() && std::ranges::all_of(spriteClips_1, &SpriteClip::completed))
        DecideRound();
    const Vec2 place = target.GetCenterWorldPosition();
    const Action land = [this] { LandStar(); };
    Celebration::Found({place});
    Celebration::Fly(
        {.from = place, .to = m_FoundItemsBar->GetNextItemPos(), .owner = openRound.get(), .onLanded = land});
}

void UIPVPDifferentModeWindow::LandStar() {
    m_FoundItemsBar->Show(++foundItemCount);
    m_PersonItems->ShowPlayerFinds();
    dataBackClips.push_back(static_cast<int>(std::exchange(dataBackTimer, 0)));
    if (foundItemCount < std::ssize(spriteClips_1))
        return;
    SendDataBack();
    if (IsLastPicture())
        return CheckStepResult();
    ++current;
    Routines::I().Start(openRound.get(), ChangePicture());
}

void UIPVPDifferentModeWindow::SendDataBack() {
    const int sublevelid = loaders[current].set->SublevelId;
    if (PlayerStore::I().HasSublevelCache(sublevelid))
        return;
    const Json report = Json::Object({{"sublevelid", sublevelid}, {"clips", ToJson(dataBackClips)}});
    GameUtility::UmengAdjust("PVPUserBack", "Defualt", report.Dump());
}

void UIPVPDifferentModeWindow::ClickFailHandle(Vec2 screenPixel) {
    SoundMiss();
    GetErrorItem().Show(screenPixel);
    const bool isInRow = Time::Now() - std::exchange(lastTime, Time::Now()) <= errorInterval;
    continuesErrorAmount = isInRow ? continuesErrorAmount + 1 : 1;
    if (continuesErrorAmount >= continuesErrorThreshold)
        LoseChance();
}

void UIPVPDifferentModeWindow::LoseChance() {
    continuesErrorAmount = 0;
    if (win) // only its last star still flies
        return;
    if (--chance >= 0)
        return UICenterMasterManager::I().ShowWindow(WindowID_PVPError, PVPErrorContextData{.remianCount = chance});
    PVPFailHelper::SaveFailTime();
    const Action playOn = WhileAlive(play.get(), [this] {
        chance = fullChances;
        PVPFailHelper::ClearFailTime();
    });
    UICenterMasterManager::I().ShowWindow(WindowID_PVPErrorFail,
                                          PromotionContextData{.maxCount = RoundTotal(), .OnCloseCallback = playOn});
}

// The magnifier, and the guide

ItemBase* UIPVPDifferentModeWindow::FindOneItem() {
    const auto open = std::ranges::find(spriteClips_1, false, &SpriteClip::completed);
    if (open == spriteClips_1.end())
        return nullptr;
    boosters.currentTagetID = (*open)->targetSpriteName;
    return *open;
}

void UIPVPDifferentModeWindow::MarkItem(ItemBase& item) {
    boosters.targetGlassItem = item;
    item.GetNode().MoveToFront();
    GetErrorItem().Hide();
    CloseZoom(true);
    CloseScroll(true);
    const float zoom = views[0]->Zoom();
    for (PictureView* view : views)
        view->GlideTo(zoom, item.GetCenterAnchorPosition(), markSeconds);
    tween::Delay(openRound.get(), markSeconds, [this, zoom] { ShowSpotlight(views[0]->RestScale() * zoom); });
}

void UIPVPDifferentModeWindow::CloseGlassToolView() {
    ChallengeGameWindow::CloseGlassToolView();
    CloseZoom(false);
    CloseScroll(false);
}

void UIPVPDifferentModeWindow::CloseZoom(bool close) {
    views[0]->AllowZoom(!close);
}

void UIPVPDifferentModeWindow::CloseScroll(bool close) {
    for (PictureView* view : views)
        view->AllowPan(!close);
}

void UIPVPDifferentModeWindow::Tutor_Zoom(float seconds) {
    for (PictureView* view : views)
        view->DemonstrateZoom(seconds);
}

const Node* UIPVPDifferentModeWindow::Tutor_Picture() const {
    return &views.front()->GetNode();
}

// Outcomes

void UIPVPDifferentModeWindow::CheckStepResult() {
    if (!std::exchange(openRound, nullptr))
        return;
    UICenterMasterManager::I().CloseWindowDirectly(WindowID_PVPError);
    ClosePauseWindow();
    CloseOtherWindows();
    SetPhase(Phase::Over);
    CloseGlassToolView();
    EndGuide();
    DecideRound();
    if (PVPAIHelper::I().eliminatedAIPerson->IsPlayer())
        return ShowFailure();
    if (win)
        return ShowSuccess();
    UICenterMasterManager::I().ShowWindow(
        WindowID_Promotion, PromotionContextData{.maxCount = RoundTotal(),
                                                 .OnCloseCallback = WhileAlive(play.get(), [this] { NextRound(); })});
}

// Once: by the player's last find, or else by an opponent's. A win is saved here, and shown when its star has landed.
void UIPVPDifferentModeWindow::DecideRound() {
    PVPAIHelper& field = PVPAIHelper::I();
    if (field.eliminatedAIPerson)
        return;
    m_PersonItems->Stop();
    field.DecideRound(round);
    if (field.eliminatedAIPerson->IsPlayer() || field.activedAIPersons.size() > 1)
        return;
    PVPFailHelper::ClearFailTime();
    win = RecordWin(field.activedAIPersons.front());
}

// Such as the shop, behind which the race has gone on. Whoever has no chance left still has to answer for it.
void UIPVPDifferentModeWindow::CloseOtherWindows() const {
    UICenterMasterManager& windows = UICenterMasterManager::I();
    for (const Ref<UIWindowBase>& window : windows.ShownWindows())
        if (window && window != this && window->ID() != WindowID_PVPErrorFail && !window->windowData.isNotice)
            windows.HideWindow(window->ID());
}

void UIPVPDifferentModeWindow::NextRound() {
    ++round;
    while (current < loaders.size() && loaders[current].round < round)
        ++current;
    openRound = std::make_unique<Object>();
    m_PersonItems->RefreshItems();
    m_FoundItemsBar->Show(0);
    Routines::I().Start(openRound.get(), ChangePicture());
}

void UIPVPDifferentModeWindow::ShowFailure() {
    // Playing on is no longer to be had.
    UICenterMasterManager::I().CloseWindowDirectly(WindowID_PVPErrorFail);
    HoldTasks(false);
    PVPFailHelper::SaveFailTime();
    PVPAIHelper::AddContinuousFailuresAmount();
    UICenterMasterManager::I().ShowWindow(
        WindowID_PVPFail, CallbackContextData{.closeCallback = WhileShown(&BaseGameWindow::ReturnMenu)});
}

void UIPVPDifferentModeWindow::ShowSuccess() {
    constexpr float outcomeDelay = 0.5f;
    HoldTasks(false);
    currentStarCount = StarRule::maxStars;
    win->callback = {.callback_1 = WhileShown(&BaseGameWindow::RestartLevel),
                     .closeCallback = WhileShown(&BaseGameWindow::ReturnMenu)};
    UICenterMasterManager::I().ShowWindowDelay(outcomeDelay, WindowID_PVPSuccess, {*win}, play.get());
}

// Leaving

void UIPVPDifferentModeWindow::RealRestartLevel() {
    HideBanner();
    ShowWindow(m_LevelData);
}

// Before the interstitial, during which no opponent may decide the race a second time.
void UIPVPDifferentModeWindow::Forfeit() {
    SetPhase(Phase::Over);
    openRound.reset();
    m_PersonItems->Stop();
    if (!win)
        PVPFailHelper::SaveFailTime();
}

void UIPVPDifferentModeWindow::LeaveOn() {
    Forfeit();
    ChallengeGameWindow::LeaveOn();
}

void UIPVPDifferentModeWindow::RealLeaveOn() {
    GameCenterController::I().ReturnToMenuWindow();
}

void UIPVPDifferentModeWindow::EndPlay() {
    ChallengeGameWindow::EndPlay();
    openRound.reset();
    m_PersonItems->Clear();
    spriteClips_1.clear();
    m_Pair->Clear();
    DownloadManager::I().Resume();
    for (const PictureLoader& loader : std::exchange(loaders, {})) {
        loader.asset->StopDownload();
        ResourcesUtils::RemoveAssetBundle(loader.asset);
    }
}

// Spares: nothing in the game calls these.
void UIPVPDifferentModeWindow::LeaveClick() {
    Forfeit();
    if (!GameCenterController::I().CanSendAD() || !MessageManager::GetIncentiveVideoButtons().Leave)
        return RealLeaveOn();
    TableADHelper::ShowAdIns(TableADHelper::GetADID(TableADHelper::StageList), TableADHelper::GetScenID(area_id),
                             defaultAdScene, WhileAlive(this, [this] { RealLeaveOn(); }));
}

} // namespace vistrel::challenge

template vistrel::WindowClass vistrel::ClassOf<vistrel::challenge::UIPVPDifferentModeWindow>();

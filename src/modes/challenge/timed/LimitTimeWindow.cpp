#include "modes/challenge/timed/LimitTimeWindow.h"

#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "modes/challenge/timed/TimedViews.h"
#include "modes/level/picture/PictureView.h"
#include "modes/level/views/Celebration.h"
#include "modes/level/views/FailTip.h"
#include "modes/level/views/ShowingItem.h"
#include "modes/level/views/TargetRings.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PlayerDataHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/widgets/ProcessOverlay.h"

namespace vistrel::challenge {
namespace {

constexpr int timerBoosterSeconds = 30;
constexpr float missSeconds = 5;
constexpr StarRule passRule{LimitTimeWindow::findCount, 3, 1, 0};
constexpr float enterZoom = 2;
constexpr float markSeconds = 0.25f;
constexpr float outcomeDelay = 0.5f;

} // namespace

LimitTimeWindow::LimitTimeWindow(const TimedLevel& level)
    : ClockGameWindow(maxFindTime, timerBoosterSeconds), level(level) {}

std::string LimitTimeWindow::AdjustLevelContext() const {
    return level.Label();
}

std::string LimitTimeWindow::TimeText(int seconds) const {
    return Concat(seconds);
}

void LimitTimeWindow::InitWindowOnAwake() {
    ClockGameWindow::InitWindowOnAwake();
    m_View = Field<PictureView>("view");
    m_Bar = Field<TimedBar>("bar");
    m_Rings = Field("rings");
    processOverlay = Field<ProcessOverlay>("processOverlay");
    spriteClips = Field("clips")->GetAll<SpriteClip>();
    for (int id = 0; SpriteClip * clip : spriteClips)
        clip->id = id++;
    m_View->AllowZoom(false);
}

void LimitTimeWindow::SavePackageAcquired() {
    LevelStore::I().WritePacakgeAcquired("LimitTime", level.assetName);
}

// Opening

void LimitTimeWindow::ShowWindow(const WindowContext& context) {
    ClockGameWindow::ShowWindow(context);
    Initialize();
    LoadImage();
    loader.Start({.onLoaded = [this] { Routines::I().Start(play.get(), EnterAnimation()); }});
    SendGameState(GameState::Started, 0, StartLabel());
}

void LimitTimeWindow::Initialize() {
    ClockGameWindow::Initialize();
    if (ResetsDuration())
        duration = 0;
    starRule = passRule;
    offers->Begin(LimitTimeAD::Magnifiers, AdjustLevelContext(), GetVideoADAdjust());
    m_Rings->DestroyChildren();
    m_View->SetPicture(m_View->Content().Size(), Field("back")->Size());
    ResetBoard();

    m_LevelInfo = level.Record();
    m_LevelInfo->foundClips.clear();
    m_LevelInfo->sendAdjust_enter = true;
    TimedLevel::WriteRecords();
    oldStarCount = m_LevelInfo->starCount;
}

SpritePtr LimitTimeWindow::IconOf(const SpriteClip& clip) const {
    return clip.GetSprite();
}

void LimitTimeWindow::LoadImage() {
    for (SpriteClip* clip : spriteClips)
        clip->Complete();
    std::vector<std::pair<int, SpritePtr>> targets;
    for (const int id : GameUtility::GetRandomRangeIndex(0, static_cast<int>(spriteClips.size()), findCount)) {
        spriteClips[id]->UnComplete();
        targets.emplace_back(id, IconOf(*spriteClips[id]));
    }
    m_Bar->Show(targets);
    processOverlay->Init(findCount, starRule.oneStarRemianCount, starRule.twoStarRemianCount,
                         starRule.threeStarRemianCount);
}

Routine LimitTimeWindow::EnterAnimation() {
    m_View->SetZoom(enterZoom);
    m_View->GlideTo(1, {}, LevelFrame::enterSeconds);
    const Tween entering = EnterBars();
    co_await entering;
    SetPhase(Phase::Playing);
    m_Bar->CheckShowingItemsOnCenter();
}

// Playing

void LimitTimeWindow::Update() {
    ClockGameWindow::Update();
    offers->Step(false);
}

void LimitTimeWindow::OnClick(const PointerEvent& event) {
    if (!IsInGame() || !event.pressed)
        return;
    if (event.pressed->tag == SpriteClip::tapAreaTag) {
        SpriteClip& clip = *event.pressed->GetAbove<SpriteClip>();
        if (!CanBeTaken(clip))
            ClickFailHandle(event.screenPixel);
        else if (!clip.completed)
            ClickSuccessHandle(clip);
    } else if (event.pressed->tag == "SpriteInvalidArea") {
        ClickFailHandle(event.screenPixel);
    }
}

void LimitTimeWindow::ClickFailHandle(Vec2 screenPixel) {
    SoundMiss();
    GameCenterController::I().ShowFailTip_5s(screenPixel, &GetNode());
    TakeTime(missSeconds);
}

void LimitTimeWindow::ClickSuccessHandle(SpriteClip& clip) {
    clip.Complete();
    RecordFind(clip.id);
    CheckCloseGlassToolView(clip);
    OnFound();

    clip.GetNode().MoveToFront();
    Celebration::Found({clip.GetCenterWorldPosition()});
    FindItem::Show(*m_Rings, clip);
    ShowingItem& entry = *m_Bar->GetShowingItemForID(clip.id);
    m_Bar->MoveShowingItemToCenter(entry);
    Celebration::Fly({.from = clip.GetCenterWorldPosition(),
                      .to = m_Bar->LandingPoint(entry),
                      .owner = play.get(),
                      .onLanded = [this, &entry] { CheckComplete(entry); }});
}

// The sixth find wins at once, so that neither the clock nor a miss can take the win away while its star flies.
void LimitTimeWindow::RecordFind(int id) {
    LimitTimeLevelInfo& record = *m_LevelInfo;
    record.foundClips.push_back(id);
    TaskHelper::UpdateTaskProcess(TaskTarget::TargetFound);

    const int found = static_cast<int>(record.foundClips.size());
    if (const int gained = ComputeStarCount(found) - record.starCount; gained > 0) {
        record.starCount = currentStarCount;
        TaskHelper::UpdateTaskProcess(TaskTarget::StarsGained, Concat(gained));
        PlayerDataHelper::AddStars(gained);
    }
    if (found >= findCount) {
        SetPhase(Phase::Over);
        const int used = static_cast<int>(maxFindTime - SecondsLeft());
        if (record.passLevelTime < 0 || used < record.passLevelTime)
            record.passLevelTime = used;
        if (!std::exchange(record.passLevel, true)) {
            TaskHelper::UpdateTaskProcess(TaskTarget::LimitTimePassed, "1");
            VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
        }
    }
    TimedLevel::WriteRecords();
}

void LimitTimeWindow::CheckComplete(ShowingItem& entry) {
    entry.Complete(true);
    processOverlay->RefreshShowing(m_Bar->CompletedCount());
    m_Bar->CheckShowingItemsOnCenter();
    if (m_Bar->CompletedCount() == findCount)
        ShowCompleteWindow();
}

// The magnifier

ItemBase* LimitTimeWindow::FindOneItem() {
    const auto found = std::ranges::find_if(
        spriteClips, [this](const SpriteClip* clip) { return !clip->completed && CanBeMarked(*clip); });
    if (found == spriteClips.end())
        return nullptr;
    boosters.currentTagetID = (*found)->targetSpriteName;
    return *found;
}

void LimitTimeWindow::MarkItem(ItemBase& item) {
    boosters.targetGlassItem = item;
    item.GetNode().MoveToFront();
    OnMarked();
    HoldTaps(true);
    CloseScroll(true);
    m_View->GlideTo(1, item.GetCenterAnchorPosition(), markSeconds);
    tween::Delay(play.get(), markSeconds, [this] {
        HoldTaps(false);
        ShowSpotlight(m_View->RestScale());
    });
}

void LimitTimeWindow::CloseGlassToolView() {
    ClockGameWindow::CloseGlassToolView();
    CloseScroll(false);
}

// The board cannot be moved while something is marked.
void LimitTimeWindow::Adapt() {
    if (const ItemBase* marked = boosters.targetGlassItem.Get())
        m_View->GlideTo(1, marked->GetCenterAnchorPosition(), markSeconds);
}

// Ending

void LimitTimeWindow::PauseBtnOnClick() {
    SkipIncentiveADOnce();
    ClockGameWindow::PauseBtnOnClick();
}

void LimitTimeWindow::ShowCompleteWindow() {
    constexpr int modeCode = 61;
    GameSuccessCallback ways = OutcomeActions({});
    ways.NextAction = WhileAlive(play.get(), [this] {
        SendGameState(GameState::Ended, duration);
        CheckShowComment(WhileShown(&BaseGameWindow::RestartLevel));
    });
    ways.CloseAction = WhileAlive(play.get(), [this] { CheckShowComment(WhileShown(&BaseGameWindow::ReturnMenu)); });

    const GameSuccessContextData outcome{.oldStarCount = oldStarCount,
                                         .starCount = currentStarCount,
                                         .callback = ways,
                                         .levelStr = Format("{0}-{1}-{2}", modeCode, 0, 0),
                                         .packageStr = m_LevelInfo->packageAcquired ? "" : AdjustLevelContext(),
                                         .topButtonStr = GameUtility::GetText("Restart"),
                                         .area_id = static_cast<int>(area_id)};
    UICenterMasterManager::I().ShowWindowDelay(outcomeDelay, WindowID_GameSuccessB, {outcome}, play.get());
}

void LimitTimeWindow::OnTimeOut() {
    SetPhase(Phase::Over);
    UICenterMasterManager::I().ShowWindow(WindowID_LimitTimeFailWindow);
}

void LimitTimeWindow::RestartLevel_action() {
    SendGameState(GameState::Ended, duration);
    RestartLevel();
}

void LimitTimeWindow::LeaveAfterFailed() {
    PlReportHelper::LevelFailedReport(duration);
    GameCenterController::I().ReturnToMenuWindow();
}

// For guides

void LimitTimeWindow::Tutor_Zoom(float seconds) {
    m_View->DemonstrateZoom(seconds);
}

void LimitTimeWindow::CloseScroll(bool close) {
    m_View->AllowPan(!close);
}

// Spares: nothing in the game calls these.
bool LimitTimeWindow::Tutor_ClickTargetItem(int id) const {
    return m_LevelInfo && std::ranges::count(m_LevelInfo->foundClips, id) > 0;
}

void LimitTimeWindow::Tutor_Move(float seconds, Node* hand) {
    constexpr float rise = 200;
    m_View->DemonstratePan({0, rise}, seconds);
    if (!hand)
        return;
    const float y = hand->Position().y;
    tween::Sequence(*hand)
        .Append(tween::MoveY(*hand, y + rise, seconds))
        .Wait(seconds)
        .Append(tween::MoveY(*hand, y, seconds));
}

} // namespace vistrel::challenge

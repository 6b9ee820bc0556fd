#include "modes/level/BaseGameWindow.h"

#include "core/audio/AudioManager.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/StringExtension.h"
#include "core/base/SystemDefine.h"
#include "core/content/ResourcesUtils.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Templates.h"
#include "engine/ui/CanvasGroup.h"
#include "host/VexelAgent.h"
#include "modes/level/views/ErrorItem.h"
#include "shell/ads/AdManager.h"
#include "shell/guides/EndGuide.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/hub/TaskTipManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/effects/EffectManager.h"

namespace vistrel {
namespace {

enum AdType { RewardedVideo = 1, Banner = 3 };

constexpr int glassTutorial = 5;
constexpr float warningSeconds = 10;
constexpr float warningPulseSeconds = 0.5f;

std::string DurationKey(GameType gameType, int chapter, int level) {
    return Format("GameDurationRecord_{0}_{1}_{2}", gameType, chapter, level);
}

// As the reports of timers and scanners name it. A mode against the clock may have no level.
std::string PlaceOf(GameType gameType, const LevelContextData& level) {
    const bool hasLevel = level.levelID > 0 || !level.assetName.empty();
    return hasLevel ? Concat(gameType, "_", level.chapterID, "_", level.levelID) : Concat(gameType);
}

} // namespace

void BaseGameWindow::InitWindowOnAwake() {
    returnPreLogic = [this] { return ReturnLogic(); };
    frame.emplace(GetNode());
    if (const Node* badge = GetNode().FindField("limitTimeAD"))
        offers.emplace(*badge->Get<LimitTimeAD>());
    if (const Node* warning = GetNode().FindField("countdownDA"))
        countdownDA = warning->Get<CanvasGroup>();
}

bool BaseGameWindow::ReturnLogic() {
    Pause();
    return true;
}

void BaseGameWindow::OnEnable() {
    GameCenterController::I().InGameWindow = this;
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
    EventRegister::MMEventStartListening<MessageFlowEvent>(this);
}

void BaseGameWindow::OnDisable() {
    if (GameCenterController* hub = GameCenterController::Find(); hub && hub->InGameWindow == this)
        hub->InGameWindow = nullptr;
    EventRegister::MMEventStopListening<PropChangeEvent>(this);
    EventRegister::MMEventStopListening<MessageFlowEvent>(this);
}

void BaseGameWindow::OnMMEvent(const MessageFlowEvent& event) {
    if (event.VideoName == MessageManager::RefreshPackageAcquired)
        SavePackageAcquired();
}

// Opening and hiding

void BaseGameWindow::ShowWindow(const WindowContext& context) {
    m_LevelData = context.As<LevelContextData>();
    if (!m_LevelData)
        m_LevelData = std::make_shared<LevelContextData>();

    SystemDefine& current = SystemDefine::I();
    current.CurrentGameType = GameType();
    current.CurrentChapterID = m_LevelData->chapterID;
    current.CurrentLevelID = m_LevelData->levelID;
    area_id = PlReportHelper::GetAreaIDByModeType(m_LevelData->modeType, static_cast<int>(GameType()));
    GameCenterController::I().ReleaseOtherMode(area_id);

    ReportOpening();
    UIWindowBase::ShowWindow(context);
    PlReportHelper::LevelStartReport();

    PLPasslevelSaveKey = Concat(GameType());
    if (!m_LevelData->assetName.empty())
        PLPasslevelSaveKey += "_" + StringExtension::Head(m_LevelData->assetName);
    Debuger::Log("PLPasslevelSaveKey ", PLPasslevelSaveKey);
}

void BaseGameWindow::ReportOpening() {
    const std::string& name = m_LevelData->assetName;
    PlReportHelper::PublicContentReport(area_id, name, name.empty() ? -1 : LevelNumber());
}

// Phases

void BaseGameWindow::SetPhase(Phase next) {
    phase = next;
    HoldTaps(false);
}

void BaseGameWindow::HoldTaps(bool hold) {
    frame->SetMasked(hold || phase == Phase::Opening || phase == Phase::Over);
}

void BaseGameWindow::BeginPlay() {
    EndPlay();
    play = std::make_unique<Object>();
    frame->Fit();
    Adapt();
    RefreshPropsCount();
}

void BaseGameWindow::EndPlay() {
    play.reset();
    Resume();
    SetPhase(Phase::Opening);
    EffectManager::I().Clear();
}

Tween BaseGameWindow::EnterBars() {
    if (frame->BannerHeight() > 0)
        ShowBanner();
    return frame->Enter(*play);
}

void BaseGameWindow::Initialize() {
    HoldTasks(true);
    SetPhase(Phase::Opening);
    showedCommentWindow = false;
    duration = GetGameDuration(GameType(), m_LevelData->chapterID, m_LevelData->levelID);
    timer = 0;
    stageRecord.Begin();
    boosters.Begin(PlaceOf(GameType(), *m_LevelData));
    currentStarCount = 0;
    skipFinishType = 0;
    hastutorial = false;
    skipIncentiveAD = false;
    onEnterNextLevel = false;
}

void BaseGameWindow::HoldTasks(bool hold) {
    TaskTipManager::I().CanShowTip = !hold;
    TaskHelper::SetCanEnterNextTaskGroup(!hold);
}

void BaseGameWindow::HideWindow(Action onComplete) {
    ReleaseLevel();
    UIWindowBase::HideWindow(std::move(onComplete));
}

void BaseGameWindow::HideWindowDirectly() {
    ReleaseLevel();
    UIWindowBase::HideWindowDirectly();
}

void BaseGameWindow::ReleaseLevel() {
    EndPlay();
    HoldTasks(false);
    EndGuide();
    AudioManager::I().StopSound(AudioName::RedTime);
    HideBanner();
    ResourcesUtils::ClearAssetDic();
    AudioManager::I().UnloadABAudioClip();
}

// Play time

void BaseGameWindow::Update() {
    if (frame->TakeResize() && play)
        Adapt();
    if (!IsInGame())
        return;
    timer += Time::Delta();
    if (timer <= 1)
        return;
    timer = 0;
    ++duration;
    SaveDuration();
}

void BaseGameWindow::SaveDuration() const {
    SetGameDuration(GameType(), m_LevelData->chapterID, m_LevelData->levelID, duration);
}

int BaseGameWindow::GetGameDuration(vistrel::GameType gameType, int chapter, int level) {
    return KeyValueUtils::GetInt(DurationKey(gameType, chapter, level));
}

void BaseGameWindow::SetGameDuration(vistrel::GameType gameType, int chapter, int level, int seconds) {
    KeyValueUtils::SetCounter(DurationKey(gameType, chapter, level), seconds);
}

// Pause

void BaseGameWindow::Pause() {
    if (IsInGame())
        PauseBtnOnClick();
}

void BaseGameWindow::Interrupt() {
    isInterrupted = true;
    UICenterMasterManager::I().CloseTootip();
}

void BaseGameWindow::PauseBtnOnClick() {
    Interrupt();
    SendGameState(GameState::Paused, 0);
    const Action restart = CanRestart() ? WhileShown(&BaseGameWindow::RestartLevel) : Action();
    UICenterMasterManager::I().ShowWindow(WindowID_Pause,
                                          PauseContextData{.closeCallback = WhileShown(&BaseGameWindow::PauseCallback),
                                                           .restartCallback = restart,
                                                           .backCallback = WhileShown(&BaseGameWindow::LeaveOn),
                                                           .playsOn = PlaysOnBehindWindows()});
    ResumeUnlessShown(WindowID_Pause);
}

void BaseGameWindow::PauseCallback() {
    Resume();
    SendGameState(GameState::Resumed, 0);
}

void BaseGameWindow::ResumeUnlessShown(WindowID id) {
    if (!UICenterMasterManager::I().HasWindowShown(id))
        PauseCallback();
}

Action BaseGameWindow::WhileShown(void (BaseGameWindow::*step)()) {
    return WhileAlive(this, [this, step] {
        if (IsShown())
            (this->*step)();
    });
}

// Boosters

void BaseGameWindow::GlassToolOnClick(int id, bool canUseInfiniteGlass) {
    if (Input::I().Touches().size() > 1 || boosters.GlassToolUsed)
        return;
    if (!Boosters::HasGlass(canUseInfiniteGlass))
        return OnUseGlassToolFail();
    if (ItemBase* target = id < 0 ? FindOneItem() : FindTargetItem(id))
        OnUseGlassToolSuccess(*target, canUseInfiniteGlass);
}

void BaseGameWindow::OnUseGlassToolSuccess(ItemBase& item, bool canUseInfiniteGlass) {
    boosters.SpendGlass(canUseInfiniteGlass);
    boosters.usedToolsInLevel = boosters.GlassToolUsed = true;
    AudioManager::I().PlaySound(AudioName::GlassTool);
    MarkItem(item);
}

void BaseGameWindow::CheckCloseGlassToolView(const ItemBase& item) {
    if (boosters.targetGlassItem == &item)
        CloseGlassToolView();
}

void BaseGameWindow::TimerToolOnClick() {
    if (PropsHelper::GetProp_Timer() > 0)
        OnUseTimerToolSuccess();
    else
        OnUseTimerToolFail();
}

void BaseGameWindow::OpenShop() {
    Interrupt();
    AudioManager::I().StopSound(AudioName::RedTime);
    const ShopContextData shop{.CloseCallback = WhileShown(&BaseGameWindow::PauseCallback),
                               .GameType = static_cast<int>(GameType()),
                               .AdjustLevelContext = AdjustLevelContext(),
                               .ADEvent = GetVideoADAdjust(),
                               .area_id = static_cast<int>(area_id)};
    GameCenterController::I().ShowShopWindow({.contextData = shop});
    ResumeUnlessShown(WindowID_Shop2Window);
}

// What modes show

void BaseGameWindow::ShowHoldbackTootip(Node& nextBtn) const {
    UICenterMasterManager::I().ShowWindow(
        WindowID_Tooltip,
        TooltipContextData{.context = GameUtility::GetFormattedText("M_29", starRule.GetClipCountByStar(1)),
                           .targetTf = nextBtn,
                           .type = TooltipContextData::pointing,
                           .beside = true});
}

ErrorItem& BaseGameWindow::GetErrorItem() {
    if (!errorItem)
        errorItem = Templates::I().Instantiate("UIPrefab/ErrorItem", GetNode()).Get<ErrorItem>();
    return *errorItem;
}

void BaseGameWindow::SetTimerBarColor(float secondsLeft) {
    const bool warns = secondsLeft <= warningSeconds;
    if (warns)
        AudioManager::I().PlaySound(AudioName::RedTime, true);
    else
        AudioManager::I().StopSound(AudioName::RedTime);

    if (!countdownDA || countdownDA->GetNode().IsActiveSelf() == warns)
        return;
    tween::KillAll(countdownDA->GetNode());
    countdownDA->SetNodeActive(warns);
    countdownDA->alpha = 0;
    if (warns)
        tween::Fade(*countdownDA, 1, warningPulseSeconds).SetEase(Ease::InOutSine).SetLoops(Forever, LoopType::Yoyo);
}

void BaseGameWindow::CheckTutorial5() {
    if (SystemDefine::HasTutorial(glassTutorial))
        SystemDefine::WriteTutorial(glassTutorial);
}

void BaseGameWindow::ShowBanner() const {
    AdManager::I().ShowBanner(GetBannerADEvent());
}

void BaseGameWindow::HideBanner() {
    AdManager::I().HideBanner();
}

void BaseGameWindow::HideNativeAd() {
    GameCenterController::I().HideNativeAd(GameCenterController::NativeADID_1());
}

// Reports

void BaseGameWindow::SendGameState(GameState state, int time, std::string_view label) const {
    const std::string level = label.empty() ? AdjustLevelContext() : std::string(label);
    const UmengAdjustModel model{"GameState", {{"level", level}, {"time", Concat(time)}}};
    VexelAgent::SendMessage(SystemDefine::SendGameState, static_cast<int>(state), ToJson(model).Dump());
}

void BaseGameWindow::SendAdjust(int result, int score) const {
    if (GameType() > vistrel::GameType::Infinite)
        return;
    AdjustHelper::StageEvent_Old event{.stage_type = static_cast<int>(GameType()),
                                       .stage = m_LevelData->levelID,
                                       .stage_sub = m_LevelData->chapterID,
                                       .play_time = duration,
                                       .steps_design = starRule.maxClipCount,
                                       .score = score,
                                       .result = result};
    stageRecord.WriteTo(event);
    AdjustHelper::SendStageEvent(event);
}

AdjustHelper::ADEvent_Old BaseGameWindow::GetADEvent(int type) const {
    return {.stage_type = static_cast<int>(GameType()),
            .stage = m_LevelData->levelID,
            .stage_sub = m_LevelData->chapterID,
            .type = type,
            .type_sub = 2,
            .channel = 4};
}

std::string BaseGameWindow::GetBannerADEvent() const {
    return GetADEvent(Banner).ToText();
}

AdjustHelper::ADEvent_Old BaseGameWindow::GetVideoADAdjust() const {
    AdjustHelper::ADEvent_Old event = GetADEvent(RewardedVideo);
    event.reward_num_sub = "";
    return event;
}

} // namespace vistrel

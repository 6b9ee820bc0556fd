#include "modes/level/StarLevelWindow.h"

#include "core/audio/AudioManager.h"
#include "core/base/Debuger.h"
#include "core/base/KeyValueUtils.h"
#include "core/base/Search.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/config/RuleTables.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "modes/level/DecodeSequence.h"
#include "modes/level/picture/BoosterCount.h"
#include "modes/level/views/ErrorItem.h"
#include "modes/level/views/Surroundings.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/TaskHelper.h"
#include "shell/shop/AdRemovalOffer.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/effects/EffectManager.h"
#include "shell/windows/widgets/ProcessOverlay.h"

namespace vistrel {
namespace {

constexpr int goalTipTutorial = 4;
constexpr float passedTipSeconds = 3;
constexpr float outcomeDelay = 0.5f;
constexpr int nativeAdScene = 35;

} // namespace

void StarLevelWindow::InitWindowOnAwake() {
    BaseGameWindow::InitWindowOnAwake();
    processOverlay = Field<ProcessOverlay>("processOverlay");
    surroundings = Field<Surroundings>("surroundings");
    m_GlassCount = Field<BoosterCount>("glassCount");
    m_TakeoutADBtn = Field("m_TakeoutADBtn");
    btn_next = Field("btn_next");
    BindButton("pauseBtn", [this] { PauseBtnOnClick(); });
    BindButton("btn_next", [this] { NextButtonOnclick(); });
    BindButton("m_TakeoutADBtn", [this] {
        AdRemovalOffer::OpenWindow(AdRemovalOffer::InLevel, WhileAlive(this, [this] { TopMenuRefreshShow(); }));
    });
}

void StarLevelWindow::BindButton(std::string_view field, Action handler) {
    OnClick(field, [this, handler] {
        if (IsInGame())
            handler();
    });
}

void StarLevelWindow::SavePackageAcquired() {
    LevelStore::I().WritePacakgeAcquired(ModeName(), m_LevelData->assetName);
}

// Opening

void StarLevelWindow::ShowWindow(const WindowContext& context) {
    BaseGameWindow::ShowWindow(context);
    Initialize();
    TopMenuRefreshShow();
    SetPassLevelConfig();
    loader.Start({.bundle = RequestLevel(play.get()),
                  .assetName = m_LevelData->assetName,
                  .area = area_id,
                  .tipIndex = loadTip,
                  .onLoaded = [this] { OnLoaded(); },
                  .leave = [this] { LeaveUnloaded(); }});
    SendGameState(GameState::Started, 0);
}

void StarLevelWindow::LeaveUnloaded() {
    if (IsFestival(*m_LevelData))
        GameCenterController::I().ReturnToMenuWindow();
    else
        ReturnToLevelList();
}

void StarLevelWindow::Initialize() {
    BaseGameWindow::Initialize();
    BeginPlay();
    showedCompletion = false;
    offers->Begin(timedOffer, AdjustLevelContext(), GetVideoADAdjust());
}

void StarLevelWindow::SetPassLevelConfig() {
    const PassLevelCondition* condition = RuleTables::I().GetPasscfgForID(starTable, m_LevelData->assetName);
    if (!condition)
        return Debuger::LogWarning("未找到合适的过关条件配置: no star thresholds for level ", m_LevelData->assetName);
    starRule = {0, condition->oneValue, condition->twoValue, condition->threeValue};
}

void StarLevelWindow::BeginProgress(int found) {
    shownCount = found;
    ComputeStarCount(found);
    processOverlay->Init(starRule.maxClipCount, starRule.oneStarRemianCount, starRule.twoStarRemianCount,
                         starRule.threeStarRemianCount);
    ShowProgress();
    SendAdjust(Loaded, 0);
}

void StarLevelWindow::OnLoaded() {
    EnterBars();
    Routines::I().Start(play.get(), EnterAnimation());
}

// Playing

void StarLevelWindow::ClickFailHandle(Vec2 screenPixel) {
    AudioManager::I().PlaySound(AudioName::SecondError);
    AudioManager::I().PlayVibrate();
    if (ErrorItem& mark = GetErrorItem(); mark.Activate())
        mark.Shake();
    else
        mark.Show(screenPixel);
}

void StarLevelWindow::CountShownFind() {
    const int litBefore = processOverlay->LitMarks();
    MoveProgressOn();
    if (const int lit = processOverlay->LitMarks(); lit > litBefore)
        EffectManager::I().PlayStarBoomParticle(processOverlay->Mark(lit - 1).WorldPosition());
    if (hasNativeAds && !isFirstLevel &&
        (shownCount == starRule.GetClipCountByStar(1) || shownCount == starRule.GetClipCountByStar(2)))
        GameCenterController::I().ShowNativeAd(GameCenterController::NativeADID_1(), nativeAdScene,
                                               static_cast<int>(frame->TopBarHeight()));
}

void StarLevelWindow::MoveProgressOn() {
    ++shownCount;
    ShowProgress();
}

void StarLevelWindow::ShowProgress() {
    processOverlay->RefreshShowing(shownCount);
}

void StarLevelWindow::HoldBackFirstLevel(bool isPassed) {
    const bool isHeldBack = !IsFestival(*m_LevelData) && m_LevelData->levelID == 1 && !isPassed;
    btn_next->GetOrAdd<Button>().interactable = !isHeldBack;
    btn_next->GetOrAdd<CanvasGroup>().alpha = isHeldBack ? heldBackAlpha : 1;
}

bool StarLevelWindow::TakeGoalTip() {
    const bool isDue = SystemDefine::HasTutorial(goalTipTutorial);
    if (isDue)
        SystemDefine::WriteTutorial(goalTipTutorial);
    return isDue;
}

void StarLevelWindow::ShowPassedTip() const {
    UICenterMasterManager::I().ShowWindow(WindowID_Tooltip, TooltipContextData{.context = GameUtility::GetText("M_31"),
                                                                               .targetTf = btn_next,
                                                                               .type = TooltipContextData::pointing,
                                                                               .duration = passedTipSeconds,
                                                                               .beside = true});
}

void StarLevelWindow::RefreshPropsCount() {
    m_GlassCount->Show(PropsHelper::GetProp_Glass(), PropsHelper::HasInfiniteGlass());
}

void StarLevelWindow::TopMenuRefreshShow() {
    const bool offersTakeout = AdRemovalOffer::IsPresented();
    m_TakeoutADBtn->SetActive(offersTakeout);
    if (offersTakeout)
        AdRemovalOffer::ReportShown(AdRemovalOffer::InLevel);
}

// Ending

void StarLevelWindow::ShowSkipLevelWindow(Action pass) {
    Interrupt();
    const std::function<void(int)> show = WhileAlive(play.get(), [this](int paidBy) {
        const bool byVideo = paidBy == SkipLevelContextData::paidByVideo;
        skipFinishType = byVideo ? PlReportHelper::SkipAd : PlReportHelper::SkipTools;
        Resume();
        ShowOutcomeSoon();
    });
    UICenterMasterManager::I().ShowWindow(
        WindowID_SkipLevel, SkipLevelContextData{.remainCount = starRule.GetClipCountByStar(1),
                                                 .ADEvent = GetVideoADAdjust(),
                                                 .passCallback = std::move(pass),
                                                 .completeCallback = show,
                                                 .closeCallback = WhileAlive(play.get(), [this] { Resume(); }),
                                                 .area_id = static_cast<int>(area_id)});
    ResumeUnlessShown(WindowID_SkipLevel);
}

void StarLevelWindow::ShowOutcomeSoon() {
    Routines::I().Start(play.get(), WaitAndShowOutcome());
}

Routine StarLevelWindow::WaitAndShowOutcome() {
    co_await WaitUntil([this] { return IsInGame(); });
    // The player may have pressed Next while the last star was flying.
    if (showedCompletion)
        co_return;
    SetPhase(Phase::Over);
    co_await Seconds{outcomeDelay};
    ShowCompleteWindow(false);
}

GameSuccessCallback StarLevelWindow::OutcomeActions() {
    return BaseGameWindow::OutcomeActions([this] { TopMenuRefreshShow(); });
}

void StarLevelWindow::ShowOutcome(GameSuccessContextData outcome, bool immediate) {
    Interrupt();
    SetPhase(Phase::Playing); // for whoever closes the outcome to go on
    isNextBtnClicked = false;
    offers->Hide();
    TaskHelper::UpdateTaskProcess();
    HoldTasks(false);

    const LevelContextData& level = *m_LevelData;
    outcome.starCount = currentStarCount;
    outcome.packageStr = immediate ? "" : AdjustLevelContext();
    outcome.gameType = static_cast<int>(GameType());
    outcome.currentLevelID = level.levelID;
    outcome.area_id = static_cast<int>(area_id);
    UICenterMasterManager::I().ShowWindow(WindowID_GameSuccessB, std::move(outcome));
    ResumeUnlessShown(WindowID_GameSuccessB);
}

void StarLevelWindow::RealEnterNextLevel() {
    const std::vector<NormalLevelConfig> levels = LevelsInOrder();
    const NormalLevelConfig* next = FindRow(levels, &NormalLevelConfig::levelID, m_LevelData->levelID + 1);
    const auto saved = next ? mode.SaveOf(next->assetName).info : nullptr;
    if (hasNativeAds)
        HideNativeAd();
    onEnterNextLevel = saved && saved->unlockLevel; // only then is this window kept
    if (!onEnterNextLevel)
        return ReturnToLevelList();
    UICenterMasterManager::I().HideAllShownWindow(true);
    m_LevelData->levelID = next->levelID;
    m_LevelData->assetName = next->assetName;
    UICenterMasterManager::I().ShowWindow(ID(), m_LevelData);
}

void StarLevelWindow::EndPlay() {
    BaseGameWindow::EndPlay();
    loader.Release();
    surroundings->Clear();
    offers->Hide();
}

} // namespace vistrel

// What follows a find once its star has landed, the success window, and the ways on from it.

#include "modes/level/picture/PictureGameWindow.h"
#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/ui/CanvasGroup.h"
#include "modes/level/picture/PictureTraits.h"
#include "modes/level/picture/TargetBar.h"
#include "modes/level/picture/TargetTip.h"
#include "shell/hub/GameCenterController.h"
#include "shell/player/TaskHelper.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/contexts/CommonContexts.h"
#include "shell/windows/contexts/LevelContexts.h"
#include "shell/windows/effects/EffectManager.h"
#include "shell/windows/widgets/ProcessOverlay.h"

namespace vistrel {
namespace {

constexpr int findFiveTutorial = 4;
constexpr int findsBeforeGoalTip = 3;
constexpr float passedTipSeconds = 3;
constexpr float outcomeDelay = 0.5f;
constexpr float heldBackAlpha = 0.5f;
constexpr int nativeAdScene = 35;

} // namespace

// The save is ahead of this: it counts the stars that have landed.
void PictureGameWindow::CheckComplete(bool passed) {
    const int landed = m_Bar->CompletedCount();
    const int litBefore = processOverlay->LitMarks();
    ShowProgress();
    if (const int lit = processOverlay->LitMarks(); lit > litBefore)
        EffectManager::I().PlayStarBoomParticle(processOverlay->Mark(lit - 1).WorldPosition());

    if (IsInGame && !progress->IsComplete())
        ShowNextTip(landed, passed);
    if (!isFirstLevel && (landed == starRule.GetClipCountByStar(1) || landed == starRule.GetClipCountByStar(2)))
        GameCenterController::I().ShowNativeAd(GameCenterController::NativeADID_1(), nativeAdScene,
                                               static_cast<int>(m_TopContainer->Size().y));
    CheckAllFound();
}

void PictureGameWindow::ShowProgress() {
    processOverlay->RefreshShowing(m_Bar->CompletedCount());
    btn_next->GetOrAdd<CanvasGroup>().alpha = progress->GetInteractable() ? 1 : heldBackAlpha;
}

void PictureGameWindow::ShowNextTip(int landed, bool passed) {
    if (landed >= findsBeforeGoalTip && SystemDefine::HasTutorial(findFiveTutorial)) {
        SystemDefine::WriteTutorial(findFiveTutorial);
        if (!progress->GetInteractable())
            ShowHoldbackTootip(*btn_next);
    }
    if (passed)
        UICenterMasterManager::I().ShowWindow(WindowID_Tooltip,
                                              TooltipContextData{.context = GameUtility::GetText("M_31"),
                                                                 .targetTf = btn_next,
                                                                 .type = TooltipContextData::pointing,
                                                                 .duration = passedTipSeconds});
}

void PictureGameWindow::CheckAllFound() {
    if (m_Bar->CompletedCount() == starRule.maxClipCount)
        Routines::I().Start(play.get(), ShowOutcomeSoon());
}

Routine PictureGameWindow::ShowOutcomeSoon() {
    co_await WaitUntil([this] { return IsInGame; });
    if (showedCompletion)
        co_return;
    IsInGame = false;
    co_await Seconds{outcomeDelay};
    ShowCompleteWindow(false);
}

void PictureGameWindow::NextButtonOnclick() {
    if (progress->GetInteractable())
        ShowCompleteWindow(true);
    else
        ShowHoldbackTootip(*btn_next);
}

void PictureGameWindow::ShowCompleteWindow(bool immediate) {
    IsInGame = false;
    isNextBtnClicked = false;
    showedCompletion = progress->IsComplete();
    m_Tip->CloseTipWindow();
    limitTimeAD->Hide();
    TaskHelper::UpdateTaskProcess();
    HoldTasks(false);

    UICenterMasterManager& windows = UICenterMasterManager::I();
    windows.CloseTootip();
    windows.ShowWindow(
        WindowID_GameSuccessB,
        GameSuccessContextData{.oldStarCount = std::exchange(oldStarCount, progress->SavedStars()),
                               .starCount = currentStarCount,
                               .callback = OutcomeActions(currentStarCount),
                               .levelStr = OutcomeLabel(),
                               .packageStr = immediate ? "" : AdjustLevelContext(),
                               .topButtonStr = NextOpenLevel() ? "" : GameUtility::GetText("ReturnCatalog"),
                               .itemNum = 1,
                               .area_id = static_cast<int>(area_id),
                               .foundCount = FoundCount(),
                               .targetCount = starRule.maxClipCount,
                               .nextStarCount = starRule.GetClipCountByStar(currentStarCount + 1)});
    ResumeUnlessShown(WindowID_GameSuccessB);
}

GameSuccessCallback PictureGameWindow::OutcomeActions(int stars) {
    const auto inThisPlay = [this](Action action) -> Action { return WhileAlive(play.get(), std::move(action)); };
    const auto end = [=, this](void (BaseGameWindow::*way)()) {
        return inThisPlay([=, this] {
            SendGameState(GameState::Ended, duration);
            if (way != &BaseGameWindow::ReturnMuseum)
                SendAdjust(stars, 0);
            CheckShowComment(WhileShown(way));
        });
    };
    return {.NextAction = inThisPlay([this, goOn = end(&BaseGameWindow::EnterNextLevel)] {
                isNextBtnClicked = true;
                goOn();
            }),
            .TaskAciton = [] { UICenterMasterManager::I().ShowWindow(WindowID_Task); },
            .MenuAction = end(&BaseGameWindow::ReturnMenu),
            .MuseumAction = end(&BaseGameWindow::ReturnMuseum),
            .CloseAction = inThisPlay([this] {
                CheckShowComment({});
                IsInGame = true;
                TopMenuRefreshShow();
            })};
}

const NormalLevelConfig* PictureGameWindow::NextOpenLevel() const {
    const NormalLevelConfig* next = NextLevel();
    const auto info = next ? (ConfigurationManager::I().*traits.progress).Find(next->assetName) : nullptr;
    return info && info->unlockLevel ? next : nullptr;
}

void PictureGameWindow::RealEnterNextLevel() {
    if (!onEnterNextLevel)
        return;
    HideNativeAd();
    const NormalLevelConfig* next = NextOpenLevel();
    if (!next) {
        onEnterNextLevel = false;
        return ReturnToLevelList();
    }
    UICenterMasterManager::I().HideAllShownWindow(true);
    m_LevelData->levelID = next->levelID;
    m_LevelData->assetName = next->assetName;
    UICenterMasterManager::I().ShowWindow(ID(), m_LevelData);
}

void PictureGameWindow::RealRestartLevel() {
    if (!onRestartLevel)
        return;
    HideNativeAd();
    SendGameState(GameState::Left, duration);
    HideBanner();
    m_LevelData->restart = true;
    UICenterMasterManager::I().ShowWindow(ID(), m_LevelData);
}

} // namespace vistrel

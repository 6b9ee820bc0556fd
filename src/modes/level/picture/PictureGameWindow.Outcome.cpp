// What follows a find once it has been shown, the success window, and the move to the next level.

#include "modes/level/picture/PictureGameWindow.h"

#include "core/base/SystemDefine.h"
#include "core/config/ConfigurationManager.h"
#include "engine/ui/CanvasGroup.h"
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
constexpr float passedTipSeconds = 3;
constexpr float outcomeDelay = 0.5f;
constexpr float heldBackAlpha = 0.5f;
constexpr int nativeAdScene = 35;

} // namespace

void PictureGameWindow::CheckComplete(bool passed) {
    ++shownCount;
    const int litBefore = processOverlay->LitMarks();
    ShowProgress();
    if (const int lit = processOverlay->LitMarks(); lit > litBefore)
        EffectManager::I().PlayStarBoomParticle(processOverlay->Mark(lit - 1).WorldPosition());
    if (IsInGame && !progress->IsComplete())
        ShowNextTip(passed);
    if (!isFirstLevel && (shownCount == starRule.GetClipCountByStar(1) || shownCount == starRule.GetClipCountByStar(2)))
        GameCenterController::I().ShowNativeAd(GameCenterController::NativeADID_1(), nativeAdScene,
                                               static_cast<int>(m_TopContainer->Size().y));
    if (shownCount == starRule.maxClipCount)
        Routines::I().Start(play.get(), ShowOutcomeSoon());
}

void PictureGameWindow::ShowProgress() {
    processOverlay->RefreshShowing(shownCount);
    btn_next->GetOrAdd<CanvasGroup>().alpha = progress->GetInteractable() ? 1 : heldBackAlpha;
}

void PictureGameWindow::ShowNextTip(bool passed) {
    const bool isGoalTipDue = traits.findsBeforeGoalTip > 0 && shownCount >= traits.findsBeforeGoalTip;
    if (isGoalTipDue && SystemDefine::HasTutorial(findFiveTutorial)) {
        SystemDefine::WriteTutorial(findFiveTutorial);
        if (!progress->GetInteractable())
            ShowHoldbackTootip(*btn_next);
    }
    if (passed)
        UICenterMasterManager::I().ShowWindow(WindowID_Tooltip,
                                              TooltipContextData{.context = GameUtility::GetText("M_31"),
                                                                 .targetTf = btn_next,
                                                                 .type = TooltipContextData::pointing,
                                                                 .duration = passedTipSeconds,
                                                                 .beside = true});
}

Routine PictureGameWindow::ShowOutcomeSoon() {
    co_await WaitUntil([this] { return IsInGame; });
    // The player may have pressed Next while the last star was flying.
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
    maskObj->SetActive(false);
    CloseTipWindow();
    limitTimeAD->Hide();
    TaskHelper::UpdateTaskProcess();
    HoldTasks(false);

    UICenterMasterManager& windows = UICenterMasterManager::I();
    windows.CloseTootip();
    windows.ShowWindow(WindowID_GameSuccessB,
                       GameSuccessContextData{
                           .oldStarCount = std::exchange(oldStarCount, progress->SavedStars()),
                           .starCount = currentStarCount,
                           .callback = OutcomeActions(play.get(), currentStarCount, [this] { TopMenuRefreshShow(); }),
                           .levelStr = OutcomeLabel(),
                           .packageStr = immediate ? "" : AdjustLevelContext(),
                           .itemNum = OutcomeItemCount(),
                           .area_id = static_cast<int>(area_id)});
    ResumeUnlessShown(WindowID_GameSuccessB);
}

void PictureGameWindow::RealEnterNextLevel() {
    if (!onEnterNextLevel)
        return;
    HideNativeAd();
    const NormalLevelConfig* next = NextLevel();
    const auto info = next ? (ConfigurationManager::I().*traits.progress).Find(next->assetName) : nullptr;
    if (!info || !info->unlockLevel) {
        onEnterNextLevel = false;
        return ReturnToLevelList();
    }
    UICenterMasterManager::I().HideAllShownWindow(true);
    m_LevelData->levelID = next->levelID;
    m_LevelData->assetName = next->assetName;
    UICenterMasterManager::I().ShowWindow(ID(), m_LevelData);
}

} // namespace vistrel

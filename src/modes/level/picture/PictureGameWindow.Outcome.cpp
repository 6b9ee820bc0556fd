// What follows a find once it has been shown, and the success window.

#include "modes/level/picture/PictureGameWindow.h"

#include "engine/ui/CanvasGroup.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {

void PictureGameWindow::CheckComplete(bool passed) {
    CountShownFind();
    if (IsInGame() && !progress->IsComplete())
        ShowNextTip(passed);
    if (ShownCount() == starRule.maxClipCount)
        ShowOutcomeSoon();
}

void PictureGameWindow::ShowProgress() {
    StarLevelWindow::ShowProgress();
    btn_next->GetOrAdd<CanvasGroup>().alpha = progress->GetInteractable() ? 1 : heldBackAlpha;
}

void PictureGameWindow::ShowNextTip(bool passed) {
    const bool isGoalTipDue = traits.findsBeforeGoalTip > 0 && ShownCount() >= traits.findsBeforeGoalTip;
    if (isGoalTipDue && TakeGoalTip())
        ShowHoldbackTootip(*btn_next);
    if (passed)
        ShowPassedTip();
}

void PictureGameWindow::NextButtonOnclick() {
    if (progress->GetInteractable())
        ShowCompleteWindow(true);
    else
        ShowHoldbackTootip(*btn_next);
}

void PictureGameWindow::ShowCompleteWindow(bool immediate) {
    showedCompletion = progress->IsComplete();
    CloseTipWindow();
    ShowOutcome({.oldStarCount = std::exchange(oldStarCount, progress->SavedStars()),
                 .callback = OutcomeActions(),
                 .levelStr = OutcomeLabel()},
                immediate);
}

} // namespace vistrel

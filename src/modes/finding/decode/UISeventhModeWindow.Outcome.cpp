// What follows a find once it has been shown, the success and skip windows, and the move to the next level.

#include "modes/finding/decode/UISeventhModeWindow.h"

#include "core/base/Debuger.h"
#include "core/config/LevelStore.h"
#include "core/reports/PlReportHelper.h"
#include "modes/finding/decode/GalleryReward.h"
#include "modes/level/DecodeSequence.h"
#include "modes/scenes/goals/HintPanel.h"
#include "shell/hub/GameCenterController.h"
#include "shell/windows/UICenterMasterManager.h"

namespace vistrel {
namespace {

constexpr int findsBeforeGoalTip = 3;
constexpr int outcomeCode = 21;

} // namespace

void UISeventhModeWindow::CheckComplete() {
    const bool isOrdinary = !IsFestival(*m_LevelData);
    const bool isGoalTipDue = isOrdinary && ShownCount() >= findsBeforeGoalTip && m_LevelData->levelID != 1;
    if (isGoalTipDue && IsInGame() && TakeGoalTip())
        ShowHoldbackTootip(*btn_next);
    ShowPassedTipWhenDue();

    if (ShownCount() < starRule.maxClipCount || std::exchange(isCompleted, true))
        return;
    auto goOn = WhileAlive(play.get(), [this](bool) { ShowOutcomeSoon(); });
    if (m_AcquireGalleryItem && currentStarCount == StarRule::maxStars)
        m_AcquireGalleryItem->ShowPainting(goOn);
    else
        goOn(true);
}

void UISeventhModeWindow::ShowProgress() {
    StarLevelWindow::ShowProgress();
    HoldBackFirstLevel(progress->Info().passLevel);
}

void UISeventhModeWindow::ShowCompleteWindow(bool immediate) {
    const int levelID = m_LevelData->levelID;
    showedCompletion = FoundCount() == starRule.maxClipCount;
    tips->Reset();

    GameSuccessCallback actions = OutcomeActions();
    actions.nextLevelID = levelID + 1;
    Debuger::Log("Vexel:存在前往下一关回调函数  脚本名称：", GetNode().name);
    ShowOutcome({.oldStarCount = std::exchange(oldStarCount, progress->Info().starCount),
                 .callback = std::move(actions),
                 .levelStr = Concat(outcomeCode, "-", levelID, "-", LevelStore::I().GetMaxLevel_Decode(false))},
                immediate);
}

void UISeventhModeWindow::NextButtonOnclick() {
    if (!GameCenterController::I().CanClickBtn())
        return;
    GoOnOrSkip([level = *m_LevelData, key = PLPasslevelSaveKey] {
        DecodeProgress(level).Skip();
        PlReportHelper::LevelPassedReport(2, key);
    });
}

// Going on

void UISeventhModeWindow::RealEnterNextLevel() {
    Debuger::Log("Vexel:执行进入下一关");
    HideNativeAd();
    const DecodeStep step = DecodeStep::After(*m_LevelData);
    onEnterNextLevel = step.level && step.window == ID(); // only then is this window kept
    step.Take([this] { ReturnToLevelList(); });
}

// Spares: nothing in the game calls these.
bool UISeventhModeWindow::GetInteractable() const {
    return progress && (progress->Info().starCount >= StarRule::maxStars ||
                        FoundCount() >= starRule.GetClipCountByStar(StarRule::maxStars));
}

} // namespace vistrel

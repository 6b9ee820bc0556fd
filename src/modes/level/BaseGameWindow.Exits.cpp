// The ways out of a level: on to the next, again from the start, and back to the menu, the museum or the list.

#include "modes/level/BaseGameWindow.h"
#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/config/LevelStore.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "modes/level/DecodeSequence.h"
#include "modes/level/RatingPrompt.h"
#include "shell/ads/IncentiveVideo.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/MessageManager.h"
#include "shell/menu/MenuPanels.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/LevelContexts.h"

namespace vistrel {
namespace {

bool IsSwitchedOn(TableADHelper::Exit exit) {
    const IncentiveVideoButtons buttons = MessageManager::GetIncentiveVideoButtons();
    const bool byExit[] = {buttons.NextLevel, buttons.Restart, buttons.ReturnMenu, buttons.ReturnMuseum, buttons.Leave};
    return byExit[exit - TableADHelper::NextStage];
}

void SendPassedLevelCount() {
    VexelAgent::SendMessage(SystemDefine::SendPassedLevelCount, LevelStore::I().GetPassedLevelCount());
}

} // namespace

void BaseGameWindow::EnterNextLevel() {
    onEnterNextLevel = true;
    ReportEnd(PlReportHelper::LevelExitReport);
    SendPassedLevelCount();
    PassInterstitialGate(TableADHelper::NextStage, &BaseGameWindow::RealEnterNextLevel);
}

void BaseGameWindow::RestartLevel() {
    SendAdjust(Restarted, 0);
    ReportEnd(PlReportHelper::LevelRestartReport);
    SendPassedLevelCount();
    PassInterstitialGate(TableADHelper::Replay, &BaseGameWindow::RestartFromZero);
}

void BaseGameWindow::ReturnMenu() {
    ReportEnd(PlReportHelper::LevelExitReport);
    PassInterstitialGate(TableADHelper::ReturnMenu, &BaseGameWindow::RealReturnMenu);
}

void BaseGameWindow::ReturnMuseum() {
    HideNativeAd();
    ReportEnd(PlReportHelper::LevelExitReport);
    PassInterstitialGate(TableADHelper::ReturnArt, &BaseGameWindow::RealReturnMuseum);
}

void BaseGameWindow::LeaveOn() {
    ReportEnd(PlReportHelper::LevelExitReport);
    PassInterstitialGate(TableADHelper::StageList, &BaseGameWindow::RealLeaveOn);
}

void BaseGameWindow::ReportEnd(void (*reportUnfinished)(int seconds)) const {
    const int flag = boosters.usedToolsInLevel ? PlReportHelper::Tools : PlReportHelper::Normal;
    if (currentStarCount >= 1)
        PlReportHelper::LevelCompleteReport(flag, duration, currentStarCount);
    else if (skipFinishType >= 1)
        PlReportHelper::LevelCompleteReport(skipFinishType, duration, currentStarCount);
    else
        reportUnfinished(duration);
}

void BaseGameWindow::PassInterstitialGate(TableADHelper::Exit exit, void (BaseGameWindow::*continuation)()) {
    SetPhase(Phase::Over);
    wayOut = continuation;
    const bool isSpared = std::exchange(skipIncentiveAD, false) || isFirstLevel;
    if (!isSpared && GameCenterController::I().CanSendAD() && IsSwitchedOn(exit))
        return TableADHelper::ShowAdIns(TableADHelper::GetADID(exit), TableADHelper::GetScenID(area_id), defaultAdScene,
                                        WhileShown(&BaseGameWindow::TakeWayOut));
    if (exit == TableADHelper::NextStage)
        Debuger::Log("Vexel:不看广告直接进入下一关");
    TakeWayOut();
}

// Once, however often the player or an ad asks for it.
void BaseGameWindow::TakeWayOut() {
    if (const auto way = std::exchange(wayOut, nullptr))
        (this->*way)();
}

void BaseGameWindow::RestartFromZero() {
    duration = 0;
    SaveDuration();
    RealRestartLevel();
}

void BaseGameWindow::RealRestartLevel() {
    if (hasNativeAds)
        HideNativeAd();
    SendGameState(GameState::Left, duration);
    HideBanner();
    m_LevelData->restart = true;
    UICenterMasterManager::I().ShowWindow(ID(), m_LevelData);
}

void BaseGameWindow::RealReturnMenu() {
    HideNativeAd();
    ReturnToMenuOrFestival(); // also where a mode has a page before it
    Invoke(std::exchange(returnAddAction, {}));
}

void BaseGameWindow::RealReturnMuseum() {
    GameCenterController::I().ReturnToMenuWindow();
    if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->GotoTargetPanel(PanelID::Museum);
}

void BaseGameWindow::RealLeaveOn() {
    HideNativeAd();
    SendGameState(GameState::Left, duration);
    SendAdjust(Left, 0);
    ReturnToLevelList();
}

void BaseGameWindow::ReturnToMenuOrFestival() const {
    if (IsFestival(*m_LevelData))
        GameCenterController::I().ReturnToFestivalWindow(m_LevelData->modeType);
    else
        GameCenterController::I().ReturnToMenuWindow();
}

GameSuccessCallback BaseGameWindow::OutcomeActions(Action onClose) {
    const auto inThisPlay = [this](Action action) -> Action { return WhileAlive(play.get(), std::move(action)); };
    const auto end = [&](void (BaseGameWindow::*exit)()) {
        return inThisPlay([this, stars = currentStarCount, exit] {
            SendGameState(GameState::Ended, duration);
            if (exit != &BaseGameWindow::ReturnMuseum)
                SendAdjust(stars, 0);
            CheckShowComment(WhileShown(exit));
        });
    };
    return {.NextAction = inThisPlay([this, goOn = end(&BaseGameWindow::EnterNextLevel)] {
                isNextBtnClicked = true;
                goOn();
            }),
            .TaskAciton = [] { UICenterMasterManager::I().ShowWindow(WindowID_Task); },
            .MenuAction = end(&BaseGameWindow::ReturnMenu),
            .MuseumAction = end(&BaseGameWindow::ReturnMuseum),
            .CloseAction = inThisPlay([this, onClose] {
                CheckShowComment({});
                Resume();
                Invoke(onClose);
            })};
}

void BaseGameWindow::CheckShowComment(Action callback) {
    Debuger::Log("Vexel:检查是否显示评价窗口");
    if (!std::exchange(showedCommentWindow, true)) {
        const PauseContextData ways{.closeCallback = callback,
                                    .restartCallback = WhileShown(&BaseGameWindow::RestartLevel)};
        if (m_LevelData->modeType == 0 && RatingPrompt::ShowIfDue(m_LevelData->levelID, isNextBtnClicked, ways))
            return SkipIncentiveADOnce();
        Debuger::Log("Vexel:不显示评价窗口");
    }
    Invoke(callback);
}

} // namespace vistrel

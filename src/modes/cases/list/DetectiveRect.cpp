#include "modes/cases/list/DetectiveRect.h"

#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/content/TexturePool.h"
#include "core/reports/PlReportHelper.h"
#include "engine/base/Time.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "modes/cases/play/GameMain.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/UnaskedQueue.h"

namespace vistrel::cases {

using enum Bridge::GameState;

DetectiveRect* DetectiveRect::Find() {
    const UIMenuWindow* menu = UIMenuWindow::Find();
    return menu ? dynamic_cast<DetectiveRect*>(menu->FindPanel(PanelID::Detective)) : nullptr;
}

void DetectiveRect::Wake() {
    detectiveLevelList = Child("home_list");
    m_LoadCover = Child("LoadCover");
    MMEventManager::AddListener<DetectiveGameStateEvent>(this);
    MessageFlow::Register(SystemDefine::PurchaseCode, this, Schedulers::MainFramelet());
}

void DetectiveRect::Hide() {
    // A case cannot outlive the panel, which alone brings the menu back.
    if (GameMain* screen = GameMain::Find())
        screen->BackGame();
    BaseMenuRect::Hide();
}

void DetectiveRect::DestroyUnUseRes() {
    // The menu may make the next panel in this very frame, and the hub must have ended with this one before.
    GetNode().DestroyNow();
}

float DetectiveRect::StopInterval() const {
    constexpr float whileLoading = 0.5f;
    return m_LoadCover->IsActiveSelf() ? whileLoading : usualStopInterval;
}

void DetectiveRect::Update() {
    if (duration)
        *duration += Time::Delta();
}

void DetectiveRect::SetCurrentLevelData(int levelID, int uid) {
    currentLevelID = levelID + 1;
    currentUID = uid;
}

void DetectiveRect::OnMMEvent(const DetectiveGameStateEvent& event) {
    if (event.State == LoadListComplete)
        return m_LoadCover->SetActive(false);
    currentGameState = event.State;
    if (event.State == InGame)
        return EnterGame();
    const bool opens = event.State == LoadGame;
    Debuger::Log(opens ? "Vexel:游戏模式开启打点:" : "Vexel:游戏模式关闭打点:", Bridge::GameType);
    VexelAgent::SendMessage(SystemDefine::ModeOpenOrClose, opens, Concat(Bridge::GameType));
    if (!opens)
        ExitGame();
}

void DetectiveRect::EnterGame() {
    constexpr float secondsUntilCovered = 2;
    GameCenterController& hub = GameCenterController::I();
    hub.IsInMainGame = false;
    UnaskedQueue::I().gate.Hold(this);
    hub.returnLogicAction.Set(this, [] { GlobalManager::I().OnReturnLogic(); });
    hub.ReleaseOtherMode(PlAreaID::Detective);
    TexturePool::ClearPool();
    if (BaseMenuRect* museum = UIMenuWindow::Find()->FindPanel(PanelID::Museum))
        museum->DestroyUnUseRes();
    hideOther.Kill();
    hideOther = tween::Delay(this, secondsUntilCovered, [this] { ShowOther(false); });
    PlReportHelper::PublicContentReport(PlAreaID::Detective, Concat(currentUID), currentLevelID);
}

void DetectiveRect::ExitGame() {
    hideOther.Kill();
    GameCenterController::I().IsInMainGame = true;
    UnaskedQueue::I().gate.Release(this);
    PurchaseManager::I().UnRegisterDetectivePurchaseCall();
    PlReportHelper::PublicContentReport(PlAreaID::Non);
    ShowOther(true);
}

void DetectiveRect::ShowOther(bool show) {
    detectiveLevelList->Child("Scroll View")->SetActive(show);
    if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->ActiveAllRect(show);
}

void DetectiveRect::OnMessageReceived(const Message&) {
    if (currentGameState == InGame && PurchaseManager::HasTakeOutAd())
        PurchaseManager::I().InvokeDetectivePurchaseCall();
}

} // namespace vistrel::cases

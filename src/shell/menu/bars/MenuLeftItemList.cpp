#include "shell/menu/bars/MenuLeftItemList.h"

#include "core/base/KeyValueUtils.h"
#include "core/base/SystemDefine.h"
#include "core/reports/PlReportHelper.h"
#include "engine/ui/CanvasGroup.h"
#include "host/MessageFlow.h"
#include "host/Schedulers.h"
#include "host/VexelAgent.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/OnlineParaManager.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/PropsHelper.h"
#include "shell/player/QuestionnaireHelper.h"
#include "shell/player/TurnTableHelper.h"
#include "shell/shop/SalePackage.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel {
namespace {

constexpr int surveyRewardState = 1;

void OpenTurnTable() {
    PlReportHelper::BtnClickReport("turn_guide_button");
    UICenterMasterManager::I().ShowWindow(WindowID_TurnTableWindow);
}

void OpenAdRemoval() {
    if (GameCenterController::I().CanClickBtn())
        UICenterMasterManager::I().ShowWindow(WindowID_PurchaseWindow, PurchaseWindowContextData{});
}

} // namespace

void MenuLeftItemList::Wake() {
    m_SalePackage = Child<SalePackage>("SalePackage");
    m_Questionnaire.Bind(this, Child<Button>("Questionnaire"), WindowID_Questionnaire,
                         [this] { QuestionnaireHelper::Open(OnlineParaManager::I().questionnaireInfo, openURL); });
    m_TurnTable.Bind(this, Child<Button>("TurnTable"), WindowID_TurnTableWindow, OpenTurnTable);
    m_AdBtn.Bind(this, Child<Button>("RemoveAds"), WindowID_PurchaseWindow, OpenAdRemoval);
    m_IOSTestflight.Bind(this, Child<Button>("Testflight"), WindowID_IOSTestflightWindow, [this] { OpenTestflight(); });
    Child<Button>("MoreGames")->onClick.Add(this, [] { VexelAgent::SendMessage(SystemDefine::MoreGame, 0); });

    EventRegister::MMEventStartListening<RedDotHelper::RedDotEvent>(this);
    EventRegister::MMEventStartListening<PurchaseEvent>(this);
    MessageFlow::Register(SystemDefine::ShowQuestion, this, Schedulers::MainFramelet());
    GameCenterController::I().onSalePackageCheck.Add(this, [this] { CheckSalePackage(); });
    OnlineParaManager::I().RegisterQuestionnaire(this, [this] { CheckQuestionnaire(); });
    OnlineParaManager::I().RegisterTurnTable(this, [this] { CheckTurnTable(); });
    OnlineParaManager::I().RegisterIOSTestflight(this, [this] { CheckIOSTestflight(); });
}

void MenuLeftItemList::CheckAllItem() {
    CheckSalePackage();
    CheckQuestionnaire();
    CheckTurnTable();
    CheckIOSTestflight();
    CheckAdBtn();
}

void MenuLeftItemList::CheckSalePackage() {
    m_SalePackage->Check(false);
}

void MenuLeftItemList::CheckQuestionnaire() {
    m_Questionnaire.Offer(QuestionnaireHelper::IsOffered(OnlineParaManager::I().questionnaireInfo, openURL));
}

// The event lasts some days and comes once, so it does not start before the player can spin.
void MenuLeftItemList::CheckTurnTable() {
    if (const auto& offer = OnlineParaManager::I().turnTableInfo)
        TurnTableHelper::TryStartEvent(*offer);
    m_TurnTable.Offer(TurnTableHelper::TurnTableEventVaild());
}

// Its event may end while the menu is open.
void MenuLeftItemList::Update() {
    if (!TurnTableHelper::TurnTableEventVaild())
        m_TurnTable.Offer(false);
}

// The game offers no test build.
void MenuLeftItemList::CheckIOSTestflight() {
    m_IOSTestflight.Offer(false);
}

void MenuLeftItemList::OpenTestflight() {
    PlReportHelper::BtnClickReport("before_testflight");
    const auto join = [this] {
        VexelAgent::SendMessage(SystemDefine::OpenUrl, 0, testflightUrl);
        if (!testflightId.empty())
            KeyValueUtils::SetInt(testflightId + "_Submit", 1);
        CheckIOSTestflight();
    };
    UICenterMasterManager::I().ShowWindow(WindowID_IOSTestflightWindow,
                                          IOSTestflightWindowContextData{.confirmAction = WhileAlive(this, join)});
}

void MenuLeftItemList::CheckAdBtn() {
    m_AdBtn.Offer(!PurchaseManager::HasTakeOutAd());
}

void MenuLeftItemList::ChangeVisiable(bool show) {
    GetNode().GetOrAdd<CanvasGroup>().alpha = show ? 1 : 0;
}

void MenuLeftItemList::OnMessageReceived(const Message& msg) {
    KeyValueUtils::SetInt(SystemDefine::ShowQuesionSaveKey, msg.State);
    CheckQuestionnaire();
    if (msg.State == surveyRewardState)
        PropsHelper::AcquireProp({{.id = PropID::Glass, .num = 1}});
}

void MenuLeftItemList::OnMMEvent(const RedDotHelper::RedDotEvent& event) {
    if (event.RedDotType == RedDotHelper::Questionnaire)
        CheckQuestionnaire();
}

} // namespace vistrel

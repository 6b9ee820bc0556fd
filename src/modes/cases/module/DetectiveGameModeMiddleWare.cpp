#include "modes/cases/module/DetectiveGameModeMiddleWare.h"

#include "core/base/ABTests.h"
#include "core/base/Debuger.h"
#include "core/base/SystemDefine.h"
#include "core/config/PlayerStore.h"
#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "modes/cases/list/DetectiveRect.h"
#include "modes/cases/module/PrefsData.h"
#include "modes/level/HintFeedback.h"
#include "shell/ads/AdDefine.h"
#include "shell/ads/AdManager.h"
#include "shell/ads/TableADHelper.h"
#include "shell/ads/VideoOffer.h"
#include "shell/hub/GameCenterController.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/menu/UIMenuWindow.h"
#include "shell/shop/Offer.h"
#include "shell/windows/GameUtility.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"
#include "shell/windows/contexts/PromptContexts.h"

namespace vistrel::cases {
namespace {

constexpr int adChannel = 4;
constexpr std::string_view propKey = BoosterUse::inLevel;

void ReturnToPanel(int panelID) {
    UICenterMasterManager::I().ShowWindow(WindowID_Menu, ShowWindowData{.forceClearBackSeqData = true});
    if (UIMenuWindow* menu = UIMenuWindow::Find())
        menu->GotoTargetPanel(panelID);
}

bool CheckUntilDelLevelPassed(int count) {
    for (int level = 0; level < count; ++level)
        if (!PrefsData::IsLevelPass(level))
            return false;
    return true;
}

} // namespace

Bridge::DetectiveGameModeMiddleWare() {
    EventRegister::MMEventStartListening<PropChangeEvent>(this);
    EventRegister::MMEventStartListening<LanguageChangeEvent>(this);
}

void Bridge::ChangeGameState(GameState state) {
    DetectiveGameStateEvent::Trigger(state);
}

void Bridge::SetCurrentLevelID(int levelID, int levelUID) {
    currentLevelID = levelID;
    currentUID = levelUID;
    SystemDefine& current = SystemDefine::I();
    current.CurrentGameType = static_cast<vistrel::GameType>(GameType);
    current.CurrentChapterID = 0;
    current.CurrentLevelID = levelID;
    if (DetectiveRect* panel = DetectiveRect::Find())
        panel->SetCurrentLevelData(levelID, levelUID);
}

// Ads

void Bridge::ShowBanner() const {
    if (PurchaseManager::HasTakeOutAd())
        return;
    Debuger::Log("Vexel:侦探模式:显示了Banner");
    const AdjustHelper::ADEvent_Old event{
        .stage_type = GameType, .stage = currentLevelID, .type = 3, .type_sub = 2, .channel = adChannel};
    AdManager::I().ShowBanner(event.ToText());
}

void Bridge::HideBanner() {
    Debuger::Log("Vexel:侦探模式:隐藏了Banner");
    AdManager::I().HideBanner();
}

void Bridge::ShowIncentiveVideo(std::string_view videoId, VideoReward reward, std::string subject) {
    VideoOffer video{.video = AdDefine::AD_Detective, .adId = std::string(videoId)};
    if (!subject.empty())
        video.contexts = {std::move(subject)};
    video.Ask(std::move(reward));
}

void Bridge::ShowInterstitial(Action completeAction, std::string_view pageName, int exit) const {
    if (!GameCenterController::I().CanSendAD())
        return Invoke(completeAction);
    const Json report = Json::Object({{"pageName", pageName},
                                      {"levelName", Concat(GameType, "_0_", currentLevelID + 1)},
                                      {"uid", Concat(ModeName, "_", currentUID)},
                                      {"state", exit}});
    Debuger::Log("Vexel:侦探模式:插屏打点数据：", report.Dump());
    Debuger::Log("Vexel:侦探模式:显示了插屏");
    TableADHelper::ShowAdIns(TableADHelper::GetADID(exit), TableADHelper::GetScenID(PlAreaID::Detective),
                             defaultAdScene, std::move(completeAction));
}

void Bridge::PurchaseTakeoutAD(Owner owner, Action purchaseAction) const {
    if constexpr (ABTest_009::ContainTakeoutAD())
        return UICenterMasterManager::I().ShowWindow(
            WindowID_TakeoutADWindow, TakeoutADWContextData{.purchaseAction = WhileAlive(owner, purchaseAction)});
    PurchaseManager::I().RegisterDetectivePurchaseCall(owner, std::move(purchaseAction));
    const AdjustHelper::PurchaseEvent request{.order_id = SystemDefine::SkuTakeoutad(),
                                              .stage_type = GameType,
                                              .stage = currentUID,
                                              .channel = adChannel,
                                              .product_id = Concat(Offer::AdRemoval),
                                              .product_num = "1",
                                              .num_before = PurchaseManager::HasTakeOutAd() ? "1" : "0"};
    PurchaseManager::I().Request(request);
}

// Windows

void Bridge::ShowPassLevelPackage(Action closeAction) const {
    UICenterMasterManager::I().ShowWindow(
        WindowID_Package, PackageContextData{.levelStr = Concat("71-", currentLevelID),
                                             .AdjustStr = Concat(ModeName, "-", currentLevelID),
                                             .closeCallback = [closeAction](bool) { Invoke(closeAction); },
                                             .titleText = GameUtility::GetText("Detectivemode_tips_4"),
                                             .GameType = GameType,
                                             .area_id = GameType});
}

void Bridge::ShowTipsFeedBackWindow(std::string tipUID, std::string tipStr) const {
    AskForHintFeedback(
        std::move(tipStr),
        {.gameMode = ModeName, .levelCode = Concat(currentUID), .position = currentLevelID, .tag = std::move(tipUID)});
}

void Bridge::ShowShopWindow() {
    GameCenterController::I().ShowShopWindow({ShopContextData{.GameType = GameType, .area_id = GameType}});
}

void Bridge::ReturnToMenu() {
    ReturnToPanel(PanelID::Detective);
}

void Bridge::ReturnToMuseum() {
    ReturnToPanel(PlayerStore::I().props.unlockMuseum ? PanelID::Museum : PanelID::Detective);
}

// Boosters

bool Bridge::IsInfiniteGlass() {
    return PropsHelper::HasInfiniteGlass();
}

bool Bridge::AcquireProp(const std::vector<int>& propIDs, const std::vector<int>& propNums) {
    if (propIDs.size() != propNums.size())
        return false;
    AcquireContextData granted;
    for (size_t index = 0; index < propIDs.size(); ++index) {
        PropsHelper::AcquirePropByID(propIDs[index], propNums[index], propKey);
        granted.AddItems(propIDs[index], propNums[index]);
    }
    UICenterMasterManager::I().ShowWindow(WindowID_AcquireItem, std::move(granted));
    return true;
}

bool Bridge::UseProp(int propID, int propNum, const Action& action) {
    const bool isUnlimited = propID == PropID::Glass && IsInfiniteGlass();
    if (!isUnlimited && PropsHelper::GetProp(propID) < 1)
        return false;
    PropsHelper::ConsumePropByID(propID, -propNum, propKey);
    if (!isUnlimited)
        PlReportHelper::ResUseReport(PropsHelper::ReportedName(propID), propKey, -propNum);
    Invoke(action);
    return true;
}

bool Bridge::AttachPropChangeListener(PropKind kind, const Action& action, Owner owner) {
    return _propChangeListenerDict[kind].Add(&action, std::move(owner));
}

bool Bridge::DetachPropChangeListener(PropKind kind, const Action& action) {
    return _propChangeListenerDict[kind].Remove(&action);
}

bool Bridge::AttachLanguageChangeListener(const Action& action, Owner owner) {
    return _languageChangeList.Add(&action, std::move(owner));
}

bool Bridge::DetachLanguageChangeListener(const Action& action) {
    return _languageChangeList.Remove(&action);
}

void Bridge::OnMMEvent(const PropChangeEvent& event) {
    const std::pair<std::string_view, PropKind> kinds[] = {{PropChangeEvent::ChangeGlass, Glass},
                                                           {PropChangeEvent::ChangeScanner, Scanner},
                                                           {PropChangeEvent::Change, AnyProp}};
    for (const auto& [type, kind] : kinds)
        if (event.EventType == type)
            _propChangeListenerDict[kind].ForEach([](const Action& action) { action(); });
}

void Bridge::OnMMEvent(const LanguageChangeEvent&) {
    _languageChangeList.ForEach([](const Action& action) { action(); });
}

// Reports

void Bridge::ReportStart() {
    PlReportHelper::LevelStartReport();
    if (DetectiveRect* panel = DetectiveRect::Find())
        panel->StartTimer();
}

void Bridge::ReportEnd(Finish finish) const {
    DetectiveRect* panel = DetectiveRect::Find();
    const int seconds = panel ? static_cast<int>(panel->StopTimer()) : 0;
    if (finish == Finish::Restarted)
        return PlReportHelper::LevelRestartReport(seconds);
    if (finish == Finish::Left)
        return PlReportHelper::LevelExitReport(seconds);

    constexpr int score = 3;
    Debuger::LogC(Format("侦探 通关第{0}关", currentLevelID));
    PlReportHelper::LevelCompleteReport(PlReportHelper::Normal, seconds, score);
    VexelAgent::SendMessage(SystemDefine::SendPassedLevel, 0);
    if (CheckUntilDelLevelPassed(1))
        AdjustHelper::SendOccasionOnce("detective.first");
    if (CheckUntilDelLevelPassed(5))
        AdjustHelper::SendOccasionOnce("detective.firstFive");
}

void Bridge::SendChoiceState(bool isRight, int questionOrder, bool usedProp) const {
    const std::string target = Concat("lv", currentUID, "_", questionOrder);
    if (isRight)
        PlReportHelper::LevelStepReport(usedProp ? PlReportHelper::Tools : PlReportHelper::Normal, target,
                                        questionOrder);
    else
        PlReportHelper::LevelStepFailedReport(target, questionOrder);
}

} // namespace vistrel::cases

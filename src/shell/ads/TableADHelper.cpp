#include "shell/ads/TableADHelper.h"

#include "core/base/Debuger.h"
#include "core/reports/ReportSink.h"
#include "shell/ads/AdManager.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {

namespace {

bool IsOfferShown() {
    const UICenterMasterManager* windows = UICenterMasterManager::Find();
    return windows && windows->HasWindowShown(WindowID_PurchaseWindow);
}

// Watches the window instead of trusting its close callback: it may fail to open, or be swept away.
Routine ContinueAfterOffer(Action continuation) {
    co_await WaitUntil([] { return !IsOfferShown(); });
    Invoke(continuation);
}

bool TakeOfferTurn() {
    return ReportSink::TakeFirstTime("InterstitialSecKey") || ReportSink::TakeFirstTime("TakeoutADWindowShownKey");
}

void ExecuteCallback(bool adWasShown, Action continuation) {
    if (adWasShown && !AdManager::HasAdRemoval() && TakeOfferTurn())
        Guard("the offer after an interstitial",
              [] { UICenterMasterManager::I().ShowWindow(WindowID_PurchaseWindow, PurchaseWindowContextData{}); });
    Routines::I().Start(Owner::None(), ContinueAfterOffer(std::move(continuation)));
}

} // namespace

std::string TableADHelper::GetADID(int exit) {
    constexpr const char* ids[] = {"next_stage", "replay", "return_menu", "return_art", "stage_list"};
    return exit >= NextStage && exit <= StageList ? ids[exit - NextStage] : "";
}

void TableADHelper::ShowAdIns(std::string_view adId, int sceneId, std::string_view scene, Action continuation) {
    const std::string request =
        Json::Object({{"message", adId}, {"huaweiSceneID", sceneId}, {"forceShow", false}, {"ad_id", adId}}).Dump();
    Debuger::Log("ShowAdIns ", request);
    AdManager::I().ShowAdIns(request, scene, [continuation](bool shown) { ExecuteCallback(shown, continuation); });
}

} // namespace vistrel

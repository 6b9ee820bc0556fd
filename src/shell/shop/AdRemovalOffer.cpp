#include "shell/shop/AdRemovalOffer.h"

#include "core/reports/FirebaseTapper.h"
#include "shell/hub/PurchaseManager.h"
#include "shell/player/CheckInUtils.h"
#include "shell/player/RedDotHelper.h"
#include "shell/windows/UICenterMasterManager.h"
#include "shell/windows/WindowID.h"
#include "shell/windows/contexts/OfferContexts.h"

namespace vistrel {
namespace {

enum Result { Shown = 1, Pressed = 2 };

constexpr std::string_view redDotKey = "Setting_TakeoutAD_RedDot";

} // namespace

bool AdRemovalOffer::IsPresented() {
    if constexpr (HasWindow())
        return !PurchaseManager::HasTakeOutAd();
    return false;
}

void AdRemovalOffer::ReportShown(Place place) {
    FirebaseTapper::SendTakeoutADBtnTapper({.result = Shown, .button = place});
}

void AdRemovalOffer::OpenWindow(Place place, Action onPurchase) {
    FirebaseTapper::SendTakeoutADBtnTapper({.result = Pressed, .button = place});
    UICenterMasterManager::I().ShowWindow(WindowID_TakeoutADWindow,
                                          TakeoutADWContextData{.purchaseAction = std::move(onPurchase)});
}

bool AdRemovalOffer::HasRedDot() {
    return IsPresented() && CheckInUtils::HasDailyBonus(redDotKey);
}

void AdRemovalOffer::ClearRedDot() {
    CheckInUtils::SaveGetDailyBonusDay(redDotKey);
    RedDotHelper::RedDotEvent::Trigger(RedDotHelper::MenuSetting);
}

} // namespace vistrel

#include "shell/shop/Payment.h"

#include "core/reports/AdjustHelper.h"
#include "core/reports/PlReportHelper.h"
#include "host/VexelAgent.h"
#include "shell/player/PropsHelper.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

bool Payment::OfferVideo(std::string_view adId) {
    const bool ready = VexelAgent::HasIncentiveVideo();
    AdjustHelper::SendADEventNew(adId, ready ? AdjustHelper::OfferedReady : AdjustHelper::OfferedNotReady);
    return ready;
}

bool Payment::AskForVideo(int videoName, std::string_view adId, std::vector<std::string> moreContexts,
                          const Action& onRefused, std::string_view layer) {
    AdjustHelper::SendADEventNew(adId, AdjustHelper::Pressed);
    moreContexts.insert(moreContexts.begin(), AdjustHelper::GetADEventMsg(adId, layer));
    if (GameUtility::SendADMessageButtonClick(videoName, std::move(moreContexts)))
        return true;
    Invoke(onRefused);
    AdjustHelper::SendADEventNew(adId, AdjustHelper::NoAd);
    GameUtility::ShowAdsNotReady();
    return false;
}

bool Payment::AskForVideo(int videoName, std::string_view adId, const AdjustHelper::ADEvent_Old& event,
                          std::string subject) {
    const std::string click = event.WithResult("onButtonClick");
    AdjustHelper::SendADEvent(click);
    return AskForVideo(videoName, adId, {click, std::move(subject)},
                       [&event] { AdjustHelper::SendADEvent(event.WithResult("noads")); });
}

bool Payment::SpendMagnifier() {
    if (PropsHelper::GetProp_Glass() < 1)
        return false;
    PropsHelper::Spend(PropID::Glass, {.place = "step_level_prop"});
    return true;
}

} // namespace vistrel

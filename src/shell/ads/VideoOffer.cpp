#include "shell/ads/VideoOffer.h"

#include "host/VexelAgent.h"
#include "shell/ads/AdManager.h"
#include "shell/windows/GameUtility.h"

namespace vistrel {

bool VideoOffer::ReportShown() const {
    ReportEvent("buttonShow");
    return ReportReady();
}

bool VideoOffer::ReportReady() const {
    const bool isReady = VexelAgent::HasIncentiveVideo();
    ReportState(isReady ? AdjustHelper::OfferedReady : AdjustHelper::OfferedNotReady);
    return isReady;
}

void VideoOffer::ReportEvent(std::string_view result) const {
    if (event)
        AdjustHelper::SendADEvent(event->WithResult(result));
}

void VideoOffer::ReportState(int state) const {
    if (adId)
        AdjustHelper::SendADEventNew(*adId, state);
}

bool VideoOffer::Ask(VideoReward reward) const {
    ReportEvent("onButtonClick");
    ReportState(AdjustHelper::Pressed);
    std::vector<std::string> allContexts;
    if (adId)
        allContexts.push_back(AdjustHelper::GetADEventMsg(*adId, layer));
    if (event && tellsEvent)
        allContexts.push_back(event->WithResult("onButtonClick"));
    allContexts.insert(allContexts.end(), contexts.begin(), contexts.end());
    if (AdManager::I().ShowAdVideo(video, scene, std::move(allContexts), std::move(reward)))
        return true;
    ReportEvent("noads");
    if (namesRefusal)
        ReportState(AdjustHelper::NoAd);
    GameUtility::ShowAdsNotReady();
    return false;
}

} // namespace vistrel

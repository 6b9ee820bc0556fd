#include "shell/ads/AdController.h"

#include "core/base/SystemDefine.h"
#include "core/base/TryHost.h"
#include "engine/data/Record.h"
#include "host/NativeRecords.h"
#include "host/VexelAgent.h"

namespace vistrel {

bool AdController::HasVideo() {
    return TryHost("a video", VexelAgent::HasIncentiveVideo);
}

bool AdController::HasInterstitial() {
    return TryHost("an interstitial", VexelAgent::HasInterstitial);
}

bool AdController::ShowVideo(const IncentiveVideoMessage& video) {
    return TryHost("a video", [&] {
        const StringNativeData request(ToJsonText(video));
        const auto reply = VexelAgent::CallNativeReturn<BoolNativeData>(SystemDefine::IncentiveVideo, request);
        return reply && reply->Data;
    });
}

bool AdController::ShowInterstitial(std::string_view request) {
    return TryHost("an interstitial", [&] {
        VexelAgent::ShowInterstitial(request);
        return true;
    });
}

void AdController::ShowBanner(std::string_view message) {
    TryHost("a banner", [&] {
        if (VexelAgent::HasBanner())
            VexelAgent::ShowBanner(message);
    });
}

void AdController::HideBanner() {
    TryHost("a banner", [] { VexelAgent::SendMessage(SystemDefine::HideBanner, 0); });
}

} // namespace vistrel

#pragma once

#include "shell/ads/IncentiveVideo.h"

namespace vistrel {

// The host's side of ads. Nothing here throws: a host that fails has no ad.
class AdController {
public:
    static bool HasVideo();
    static bool HasInterstitial();

    // True when the ad now shows; the host tells its end by a message.
    static bool ShowVideo(const IncentiveVideoMessage& video);
    static bool ShowInterstitial(std::string_view request);

    // Only when the host has one.
    static void ShowBanner(std::string_view message);
    static void HideBanner();
};

} // namespace vistrel

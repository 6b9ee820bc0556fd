#include "shell/ads/RegisterAds.h"

#include "engine/scene/Templates.h"
#include "shell/ads/LimitTimeAD.h"
#include "shell/ads/NativeAdView.h"

namespace vistrel {

void RegisterAds() {
    Templates& templates = Templates::I();
    templates.Register<LimitTimeAD>("LimitTimeAD");
    templates.Register<NativeAdView>("NativeAdView");
}

} // namespace vistrel
